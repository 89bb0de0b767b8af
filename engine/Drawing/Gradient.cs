using System.Numerics;

namespace Nightlore.Engine;

public readonly record struct GradientStop(float Position, Color Color);

/// <summary>
/// Colours that change over a shape. Points are fractions of the shape's bounds, (0, 0) its lower left corner;
/// a radius is a fraction of its width, and circles stay round.
/// </summary>
public sealed class Gradient
{
    private Gradient(bool isRadial, Vector2 from, Vector2 to, float radius, GradientStop[] stops)
    {
        if (stops.Length < 2)
            throw new ArgumentException("A gradient needs at least two colours.", nameof(stops));
        IsRadial = isRadial;
        From = from;
        To = to;
        Radius = radius;
        Stops = stops;
        Hash = new PaintTrace().StartShape().With(isRadial ? radius : -1).With(from).With(to).With<GradientStop>(stops).Hash;
    }

    public bool IsRadial { get; }

    /// <summary>Whether the colours change only from top to bottom.</summary>
    internal bool IsVertical => !IsRadial && From.X == To.X;
    public Vector2 From { get; }
    public Vector2 To { get; }
    public float Radius { get; }
    public IReadOnlyList<GradientStop> Stops { get; }

    /// <summary>The same for gradients with the same colours in the same places.</summary>
    internal ulong Hash { get; }

    public static Gradient Vertical(Color top, Color bottom) => Linear(new(0, 1), new(0, 0), top, bottom);

    public static Gradient Horizontal(Color left, Color right) => Linear(new(0, 0), new(1, 0), left, right);

    public static Gradient Linear(Vector2 from, Vector2 to, params Color[] colors) => Linear(from, to, Spread(colors));

    public static Gradient Linear(Vector2 from, Vector2 to, params GradientStop[] stops) => new(false, from, to, 0, stops);

    public static Gradient Radial(Vector2 center, float radius, params Color[] colors) => Radial(center, radius, Spread(colors));

    public static Gradient Radial(Vector2 center, float radius, params GradientStop[] stops) => new(true, center, center, radius, stops);

    /// <summary>
    /// Reads a gradient from left to right: colours of the theme, with places from 0 to 1 if they aren't spread evenly, as in `lamp300, ember 0.2, wine`.
    /// </summary>
    public static Gradient Parse(string text)
    {
        var theme = Host.Current.Part<Theme>();
        var parts = text.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        var stops = parts.Select((part, i) => part.Split(' ', 2) is [var color, var place]
            ? new GradientStop(float.Parse(place, System.Globalization.CultureInfo.InvariantCulture), theme.ColorOf(color))
            : new GradientStop(i / MathF.Max(1, parts.Length - 1), theme.ColorOf(part)));
        return Linear(new(0, 0), new(1, 0), [.. stops]);
    }

    /// <summary>Returns the colour at a fraction of the way from the first to the last.</summary>
    public Color ColorAt(float part) => ColorAt(IsRadial ? From + new Vector2(Radius * part, 0) : Vector2.Lerp(From, To, part));

    /// <summary>Returns the colour at a point given in fractions of the bounds.</summary>
    public Color ColorAt(Vector2 point)
    {
        var along = To - From;
        var t = IsRadial
            ? Vector2.Distance(point, From) / MathF.Max(0.001f, Radius)
            : Vector2.Dot(point - From, along) / MathF.Max(1e-6f, along.LengthSquared());
        var i = 1;
        while (i < Stops.Count - 1 && Stops[i].Position < t)
            i++;
        var (before, after) = (Stops[i - 1], Stops[i]);
        return Color.Lerp(before.Color, after.Color, (t - before.Position) / MathF.Max(1e-6f, after.Position - before.Position));
    }

    private static GradientStop[] Spread(Color[] colors) =>
        [.. colors.Select((color, i) => new GradientStop(i / MathF.Max(1, colors.Length - 1), color))];
}
