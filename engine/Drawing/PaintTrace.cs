using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Follows a drawing without painting it, and tells two things of it: a number that changes with whatever would look different,
/// and the pixels that it touches. It is told of everything that a <see cref="Painter"/> does, so nothing can change unseen.
/// </summary>
internal sealed class PaintTrace
{
    private const ulong Spread = 0x9E3779B97F4A7C15;

    private State[] saved = new State[16];
    private int depth;
    private State now;
    private PixelBox touched;

    /// <summary>The number for all that was done since the last <see cref="Restart"/>.</summary>
    public ulong Look { get; private set; }

    /// <summary>Whole pixels from the target's upper left corner, smooth edges included.</summary>
    public SKRectI Touched => touched.ToPixels();

    /// <summary>Nothing outside of it is touched.</summary>
    public PixelBox Clip => now.Clip;

    public Matrix3x2 ToPixels => now.ToPixels;

    /// <summary>False when depth makes things smaller: then only the clip tells what they touch.</summary>
    public bool IsFlat => now.IsFlat;

    public void Begin(SKRect pixels, float pixelsPerUnit)
    {
        depth = 0;
        now = new(new(pixelsPerUnit, 0, 0, -pixelsPerUnit, pixels.Left, pixels.Bottom), true, new(pixels.Left, pixels.Top, pixels.Right, pixels.Bottom));
        Restart(0);
    }

    /// <summary>Starts to follow another thing, which builds on this.</summary>
    public void Restart(ulong look)
    {
        Look = look;
        touched = PixelBox.Nothing;
    }

    public void Save()
    {
        if (depth == saved.Length)
            Array.Resize(ref saved, depth * 2);
        saved[depth++] = now;
        Note(1);
    }

    public void Restore()
    {
        now = saved[--depth];
        Note(2);
    }

    public void Transform(in Matrix3x2 by)
    {
        now.ToPixels = by * now.ToPixels;
        With(new Vector4(by.M11, by.M12, by.M21, by.M22)).With(by.Translation);
    }

    public void Transform(in Matrix4x4 by)
    {
        With(new Vector4(by.M11, by.M12, by.M14, by.M44)).With(new Vector4(by.M21, by.M22, by.M24, 0)).With(new Vector2(by.M41, by.M42));
        if (by.M14 == 0 && by.M24 == 0 && by.M44 > 0)
            now.ToPixels = new Matrix3x2(by.M11 / by.M44, by.M12 / by.M44, by.M21 / by.M44, by.M22 / by.M44, by.M41 / by.M44, by.M42 / by.M44) * now.ToPixels;
        else
            now.IsFlat = false;
    }

    /// <summary>What follows can only touch what lies in this rect, too.</summary>
    public PaintTrace Cut(Rect rect)
    {
        // Two smooth edges within one pixel still let something through.
        if (now.IsFlat)
            now.Clip = now.Clip.Intersect(PixelBox.Of(rect, now.ToPixels).Grow(1));
        return With(rect);
    }

    /// <summary>The same with a rect that lies in another space.</summary>
    public void Cut(Rect rect, Corners corners, in Matrix4x4 matrix)
    {
        var space = now;
        Transform(matrix);
        Cut(rect).With(corners);
        now = space with { Clip = now.Clip };
    }

    /// <summary>A drawing that touches this rect. What else decides about its looks is to follow with <see cref="With(ulong)"/>.</summary>
    public PaintTrace Draw(PaintStep step, Rect rect, float opacity, Blend blend)
    {
        Touch(rect);
        return With((ulong)step << 40 | (ulong)blend << 32 | BitConverter.SingleToUInt32Bits(opacity)).With(rect);
    }

    public void Touch(Rect rect)
    {
        if (!now.IsFlat)
        {
            TouchAll();
            return;
        }
        var box = PixelBox.Of(rect, now.ToPixels).Intersect(now.Clip);
        if (box.Left <= box.Right && box.Top <= box.Bottom)
            touched = touched.Union(box);
    }

    public void TouchAll() => touched = touched.Union(now.Clip);

    public PaintTrace With(ulong value)
    {
        Note(value);
        return this;
    }

    public PaintTrace With(float value) => With(BitConverter.SingleToUInt32Bits(value));

    public PaintTrace With(Vector2 value) => With(Unsafe.BitCast<Vector2, ulong>(value));

    public PaintTrace With(Vector4 value) => Mix(Unsafe.BitCast<Vector4, Halves>(value));

    public PaintTrace With(Rect value) => Mix(Unsafe.BitCast<Rect, Halves>(value));

    public PaintTrace With(Color value) => Mix(Unsafe.BitCast<Color, Halves>(value));

    public PaintTrace With(Corners value) => Mix(Unsafe.BitCast<Corners, Halves>(value));

    public PaintTrace With(Fill value) => With(value.Color).With(value.Gradient?.Look ?? 0);

    public PaintTrace With<T>(ReadOnlySpan<T> values) where T : unmanaged
    {
        var bytes = MemoryMarshal.AsBytes(values);
        foreach (ref readonly var part in MemoryMarshal.Cast<byte, Halves>(bytes))
            Mix(part);
        var rest = bytes[(bytes.Length & ~15)..];
        foreach (var part in rest)
            Note(part);
        return With((ulong)bytes.Length);
    }

    private void Note(ulong value) => Mix(new(value, Spread));

    private PaintTrace Mix(Halves value)
    {
        var high = Math.BigMul(value.A ^ Look, value.B ^ Spread ^ BitOperations.RotateLeft(Look, 32), out var low);
        Look = BitOperations.RotateLeft(Look, 23) * Spread + value.A ^ high ^ low;
        return this;
    }

    private readonly record struct Halves(ulong A, ulong B);

    private record struct State(Matrix3x2 ToPixels, bool IsFlat, PixelBox Clip);
}

/// <summary>What a <see cref="PaintTrace"/> is told of, so that two kinds of drawing in the same place never seem to be the same.</summary>
internal enum PaintStep
{
    Clear = 3,
    Rect,
    Rounded,
    Border,
    Oval,
    Path,
    Stroke,
    Line,
    Shadow,
    Texture,
    Sliced,
    Tiled,
    Mesh,
    Material,
    Layer,
    Text,
}

/// <summary>Part of a target, in pixels from its upper left corner.</summary>
internal readonly record struct PixelBox(float Left, float Top, float Right, float Bottom)
{
    public static readonly PixelBox Nothing = new(float.MaxValue, float.MaxValue, float.MinValue, float.MinValue);

    /// <summary>The upright box round a moved rect.</summary>
    public static PixelBox Of(Rect rect, in Matrix3x2 by)
    {
        var half = rect.Size / 2;
        var middle = Vector2.Transform(rect.Min + half, by);
        var x = MathF.Abs(by.M11 * half.X) + MathF.Abs(by.M21 * half.Y);
        var y = MathF.Abs(by.M12 * half.X) + MathF.Abs(by.M22 * half.Y);
        return new(middle.X - x, middle.Y - y, middle.X + x, middle.Y + y);
    }

    public PixelBox Intersect(PixelBox other) =>
        new(MathF.Max(Left, other.Left), MathF.Max(Top, other.Top), MathF.Min(Right, other.Right), MathF.Min(Bottom, other.Bottom));

    public PixelBox Union(PixelBox other) =>
        new(MathF.Min(Left, other.Left), MathF.Min(Top, other.Top), MathF.Max(Right, other.Right), MathF.Max(Bottom, other.Bottom));

    public PixelBox Grow(float by) => new(Left - by, Top - by, Right + by, Bottom + by);

    /// <summary>With the pixels that a smooth edge reaches.</summary>
    public SKRectI ToPixels() => Right < Left || Bottom < Top
        ? default
        : new((int)MathF.Floor(Left) - 1, (int)MathF.Floor(Top) - 1, (int)MathF.Ceiling(Right) + 1, (int)MathF.Ceiling(Bottom) + 1);
}
