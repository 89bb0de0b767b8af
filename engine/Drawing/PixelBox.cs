using System.Numerics;
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>A part of a target, in pixels from its upper left corner. Thousands are made in a frame, so it uses the processor's own Min and Max.</summary>
internal readonly record struct PixelBox(Vector2 Min, Vector2 Max)
{
    public static readonly PixelBox Nothing = new(new(float.MaxValue), new(float.MinValue));

    public bool IsEmpty
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get => Min.X > Max.X || Min.Y > Max.Y;
    }

    public static PixelBox Of(SKRectI pixels) => new(new Vector2(pixels.Left, pixels.Top), new Vector2(pixels.Right, pixels.Bottom));

    /// <summary>Returns the upright box around a transformed rect.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static PixelBox Of(Rect rect, in Matrix3x2 by)
    {
        var half = rect.Size / 2;
        var middle = Vector2.Transform(rect.Min + half, by);
        var reach = Vector2.Abs(by.X) * half.X + Vector2.Abs(by.Y) * half.Y;
        return new(middle - reach, middle + reach);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public PixelBox Intersect(PixelBox other) => new(Vector2.MaxNative(Min, other.Min), Vector2.MinNative(Max, other.Max));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public PixelBox Union(PixelBox other) => new(Vector2.MinNative(Min, other.Min), Vector2.MaxNative(Max, other.Max));

    public PixelBox Grow(float by) => new(Min - new Vector2(by), Max + new Vector2(by));

    /// <summary>Returns the box in whole pixels, including those that a smooth edge reaches.</summary>
    public SKRectI ToPixels() => IsEmpty
        ? default
        : new((int)MathF.Floor(Min.X) - 1, (int)MathF.Floor(Min.Y) - 1, (int)MathF.Ceiling(Max.X) + 1, (int)MathF.Ceiling(Max.Y) + 1);
}
