/*
 * Describes how a shape is coloured and builds the matching paint once the shape's bounds are
 * known. Colours and hex strings convert implicitly to flat brushes, so drawing methods accept
 * them directly.
 */
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>A colour, a gradient from the top of a shape to its bottom, or a glow that fades from its middle.</summary>
public readonly record struct Brush(SKColor From, SKColor To, Brush.Spread Kind)
{
    public enum Spread { Flat, Down, Glow, Across }

    public static implicit operator Brush(SKColor c) => new(c, c, Spread.Flat);

    public static implicit operator Brush(string hex) => Shade.Of(hex);

    public static Brush Down(SKColor top, SKColor bottom) => new(top, bottom, Spread.Down);

    public static Brush Across(SKColor left, SKColor right) => new(left, right, Spread.Across);

    /// <summary>
    /// The edge keeps the same colour at zero alpha, so the glow fades without shifting towards
    /// another colour.
    /// </summary>
    public static Brush Glow(SKColor c, double opacity = 1) => new(c.Faded(opacity), c.WithAlpha(0), Spread.Glow);

    public static Brush Glow(SKColor middle, SKColor edge) => new(middle, edge, Spread.Glow);

    /// <summary>
    /// The caller owns the returned paint and must dispose it. Under a gradient, the paint's black
    /// colour contributes only its alpha, which carries the opacity.
    /// </summary>
    public SKPaint Paint(SKRect bounds, double opacity)
    {
        var paint = new SKPaint
        {
            IsAntialias = true, IsDither = Kind != Spread.Flat,
            Color = Kind == Spread.Flat ? From.Faded(opacity) : SKColors.Black.Faded(opacity)
        };
        // Glow stretches a unit circle to the bounds: 40 by 20 gives radii 20 and 10. The paint
        // keeps its own reference to the shader, so disposing it here is fine.
        using var shader = Kind switch
        {
            Spread.Down => SKShader.CreateLinearGradient(new SKPoint(0, bounds.Top), new SKPoint(0, bounds.Bottom), [From, To], SKShaderTileMode.Clamp),
            Spread.Across => SKShader.CreateLinearGradient(new SKPoint(bounds.Left, 0), new SKPoint(bounds.Right, 0), [From, To], SKShaderTileMode.Clamp),
            Spread.Glow => SKShader.CreateRadialGradient(new SKPoint(0, 0), 1, [From, To], null, SKShaderTileMode.Clamp,
                SKMatrix.CreateScale(bounds.Width / 2, bounds.Height / 2).PostConcat(SKMatrix.CreateTranslation(bounds.MidX, bounds.MidY))),
            _ => null,
        };
        paint.Shader = shader;
        return paint;
    }
}
