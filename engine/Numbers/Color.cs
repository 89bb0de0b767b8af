/*
 * Holds a colour as four floats and converts it to and from hex text. Nothing limits the parts
 * when a colour is made: Lerp clamps its step and ToString its bytes, so a part above 1 survives
 * until it is written as text.
 */
using System.Globalization;

namespace Nightlore.Engine;

/// <summary>Red, green, blue and opacity from 0 to 1, not premultiplied.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public static Color Lerp(Color from, Color to, float t)
    {
        // Easings that overshoot therefore stop at the end colours.
        t = Math.Clamp(t, 0, 1);
        return new(from.R + (to.R - from.R) * t, from.G + (to.G - from.G) * t, from.B + (to.B - from.B) * t, from.A + (to.A - from.A) * t);
    }

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    /// <summary>Reads RRGGBB or RRGGBBAA, with or without a leading #.</summary>
    public static Color Parse(string text) =>
        TryParse(text, out var color) ? color : throw new FormatException($"'{text}' is no colour; write it as #RRGGBB or #RRGGBBAA.");

    public static bool TryParse(string text, out Color color)
    {
        var digits = text.AsSpan().Trim().TrimStart('#');
        color = White;
        // The length is checked because the number parser alone would also take shorter text. On
        // failure the result is White.
        if (digits.Length is not (6 or 8) || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var bits))
            return false;

        // Opacity is the lowest byte: FF8000 becomes FF8000FF.
        if (digits.Length == 6)
            bits = bits << 8 | 0xFF;
        color = new((bits >> 24) / 255f, (bits >> 16 & 0xFF) / 255f, (bits >> 8 & 0xFF) / 255f, (bits & 0xFF) / 255f);
        return true;
    }

    public override string ToString() => $"#{ToByte(R):X2}{ToByte(G):X2}{ToByte(B):X2}{ToByte(A):X2}";

    /// <summary>
    /// 0.5 gives 127.5, rounded to 128, which reads back as about 0.502.
    /// </summary>
    private static int ToByte(float part) => (int)MathF.Round(Math.Clamp(part, 0, 1) * 255);
}
