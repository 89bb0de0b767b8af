namespace Nightlore.Engine;

/// <summary>Names for the coarse drawing order of what stands in the world; within a layer the sorting orders count.</summary>
public static class SortingLayers
{
    public const int Background = -1;
    public const int Default = 0;
    public const int Foreground = 1;

    private static readonly string[] names = [nameof(Background), nameof(Default), nameof(Foreground)];

    /// <summary>A name that isn't known, or none, is the default layer.</summary>
    public static int Find(string? name)
    {
        var index = Array.FindIndex(names, x => string.Equals(x, name, StringComparison.OrdinalIgnoreCase));
        if (index < 0 && !string.IsNullOrEmpty(name))
            Log.Warning($"There is no sorting layer '{name}'{NearMiss.Hint(name, names)}");
        return index < 0 ? Default : index + Background;
    }

    public static string NameOf(int layer) => layer is >= Background and <= Foreground ? names[layer - Background] : layer.ToString(System.Globalization.CultureInfo.InvariantCulture);
}
