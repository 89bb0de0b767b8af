namespace Nightlore.Engine;

/// <summary>The named layers of objects in the world, drawn one after the other. Within a layer, the objects' sorting orders decide.</summary>
public static class SortingLayers
{
    public const int Background = -1;
    public const int Default = 0;
    public const int Foreground = 1;

    private static readonly string[] names = [nameof(Background), nameof(Default), nameof(Foreground)];

    /// <summary>Returns the layer with this name, or the default layer if the name is empty or unknown.</summary>
    public static int Find(string? name)
    {
        var index = Array.FindIndex(names, x => string.Equals(x, name, StringComparison.OrdinalIgnoreCase));
        if (index < 0 && !string.IsNullOrEmpty(name))
            Log.Warning($"There is no sorting layer '{name}'{NearMiss.Hint(name, names)}");
        return index < 0 ? Default : index + Background;
    }

    public static string NameOf(int layer) =>
        layer is >= Background and <= Foreground ? names[layer - Background] : layer.ToString(System.Globalization.CultureInfo.InvariantCulture);
}
