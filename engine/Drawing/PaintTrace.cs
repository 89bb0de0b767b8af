using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Follows a drawing without painting it, and tells two things of each of its shapes: a number that changes with whatever would look different,
/// and the pixels that it touches. It is told of everything that a <see cref="Painter"/> does, so nothing can change unseen.
/// </summary>
internal sealed class PaintTrace
{
    private const ulong Spread = 0x9E3779B97F4A7C15;

    private State[] saved = new State[16];
    private int depth;
    private State now;
    private bool isInShape;
    private ulong look;
    private PixelBox touched;
    private PixelBox all = PixelBox.Nothing;

    /// <summary>The shapes of all things that were followed since <see cref="Begin"/>.</summary>
    public List<TracedShape> Shapes { get; private set; } = [];

    /// <summary>What was shown of a camera's texture. Its changes don't count for the look, as they can be found by themselves.</summary>
    public ShownTexture Shown { get; private set; }

    /// <summary>Whole pixels from the target's upper left corner that the present thing touches, smooth edges included.</summary>
    public SKRectI Touched => all.ToPixels();

    /// <param name="shapes">Is cleared and filled.</param>
    public void Begin(SKRect pixels, float pixelsPerUnit, List<TracedShape> shapes)
    {
        depth = 0;
        now = new()
        {
            ToPixels = new(pixelsPerUnit, 0, 0, -pixelsPerUnit, pixels.Left, pixels.Bottom),
            IsFlat = true,
            Clip = new(pixels.Left, pixels.Top, pixels.Right, pixels.Bottom),
        };
        Shapes = shapes;
        shapes.Clear();
        StartThing();
    }

    /// <summary>What follows is another thing, in the place that was prepared for it.</summary>
    public void StartThing()
    {
        EndShape();
        all = PixelBox.Nothing;
        Shown = default;
    }

    /// <summary>What follows is another shape. Tell all that decides about its looks, but for the space that it lies in.</summary>
    public PaintTrace StartShape()
    {
        EndShape();
        isInShape = true;
        look = now.Look;
        touched = PixelBox.Nothing;
        return this;
    }

    public void EndShape()
    {
        if (!isInShape)
            return;
        isInShape = false;
        if (touched.Left > touched.Right)
            return;
        Shapes.Add(new(look, touched.ToPixels()));
        all = all.Union(touched);
    }

    /// <summary>One number for all that was told since <see cref="StartShape"/>.</summary>
    public ulong Look => look;

    public void Save()
    {
        EndShape();
        if (depth == saved.Length)
            Array.Resize(ref saved, depth * 2);
        saved[depth++] = now;
    }

    public void Restore()
    {
        EndShape();
        now = saved[--depth];
    }

    public void Transform(in Matrix3x2 by)
    {
        EndShape();
        now.ToPixels = by * now.ToPixels;
        With(new Vector4(by.M11, by.M12, by.M21, by.M22)).With(by.Translation);
    }

    public void Transform(in Matrix4x4 by)
    {
        EndShape();
        With(new Vector4(by.M11, by.M12, by.M14, by.M44)).With(new Vector4(by.M21, by.M22, by.M24, 0)).With(new Vector2(by.M41, by.M42));
        if (by.M14 == 0 && by.M24 == 0 && by.M44 > 0)
            now.ToPixels = new Matrix3x2(by.M11 / by.M44, by.M12 / by.M44, by.M21 / by.M44, by.M22 / by.M44, by.M41 / by.M44, by.M42 / by.M44) * now.ToPixels;
        else
            now.IsFlat = false;
    }

    /// <summary>What follows can only touch what lies in this rect, too.</summary>
    public PaintTrace Cut(Rect rect)
    {
        EndShape();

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
        now = space with { Clip = now.Clip, Look = now.Look };
    }

    /// <summary>A shape that touches this rect. What else decides about its looks is to follow with <see cref="With(ulong)"/>.</summary>
    public PaintTrace Draw(PaintStep step, Rect rect, float opacity, Blend blend)
    {
        StartShape();
        Touch(rect);
        return With((ulong)step << 40 | (ulong)blend << 32 | BitConverter.SingleToUInt32Bits(opacity)).With(rect);
    }

    /// <summary>False when it stands askew, or is not the first one: then its look must count.</summary>
    public bool TryShow(RenderTexture texture, Rect part, Rect rect)
    {
        if (Shown.Texture is not null || !now.IsFlat || now.ToPixels is not { M11: > 0, M12: 0, M21: 0, M22: < 0 })
            return false;
        var scale = rect.Size / part.Size;
        var corner = rect.Min - part.Min * scale;
        Shown = new(texture, texture.Version, PixelBox.Of(new(corner.X, corner.Y, texture.Width * scale.X, texture.Height * scale.Y), now.ToPixels));
        return true;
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

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private PaintTrace Mix(Halves value)
    {
        ref var sum = ref (isInShape ? ref look : ref now.Look);
        var high = Math.BigMul(value.A ^ sum, value.B ^ Spread ^ BitOperations.RotateLeft(sum, 32), out var low);
        sum = BitOperations.RotateLeft(sum, 23) * Spread + value.A ^ high ^ low;
        return this;
    }

    private readonly record struct Halves(ulong A, ulong B);

    private struct State
    {
        public Matrix3x2 ToPixels;

        /// <summary>False when depth makes things smaller: then only the clip tells what they touch.</summary>
        public bool IsFlat;
        public PixelBox Clip;

        /// <summary>One number for space, clips and layers.</summary>
        public ulong Look;
    }
}

internal readonly record struct TracedShape(ulong Look, SKRectI Covered);

/// <summary>What a <see cref="PaintTrace"/> is told of, so that two kinds of drawing in the same place never seem to be the same.</summary>
internal enum PaintStep
{
    Clear = 1,
    Rect,
    Rounded,
    Border,
    Oval,
    Path,
    Stroke,
    Line,
    Shadow,
    Texture,
    Tiled,
    Mesh,
    Material,
    Layer,
    Text,
}

/// <param name="Place">Where on the target the whole texture would lie.</param>
internal readonly record struct ShownTexture(RenderTexture? Texture, int Version, PixelBox Place)
{
    /// <summary>A part of the texture as it is seen on the target.</summary>
    public SKRectI Find(SKRectI part)
    {
        var pixels = Texture!.Pixels;
        var (across, down) = ((Place.Right - Place.Left) / pixels.Width, (Place.Bottom - Place.Top) / pixels.Height);

        // Smoothing mixes each pixel with its neighbours.
        return new PixelBox(
            Place.Left + (part.Left - 1) * across, Place.Top + (part.Top - 1) * down,
            Place.Left + (part.Right + 1) * across, Place.Top + (part.Bottom + 1) * down).ToPixels();
    }
}

/// <summary>Part of a target, in pixels from its upper left corner. Thousands are made in a frame, so they take the processor's own Min and Max.</summary>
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

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public PixelBox Intersect(PixelBox other) =>
        new(float.MaxNative(Left, other.Left), float.MaxNative(Top, other.Top), float.MinNative(Right, other.Right), float.MinNative(Bottom, other.Bottom));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public PixelBox Union(PixelBox other) =>
        new(float.MinNative(Left, other.Left), float.MinNative(Top, other.Top), float.MaxNative(Right, other.Right), float.MaxNative(Bottom, other.Bottom));

    public PixelBox Grow(float by) => new(Left - by, Top - by, Right + by, Bottom + by);

    /// <summary>With the pixels that a smooth edge reaches.</summary>
    public SKRectI ToPixels() => Right < Left || Bottom < Top
        ? default
        : new((int)MathF.Floor(Left) - 1, (int)MathF.Floor(Top) - 1, (int)MathF.Ceiling(Right) + 1, (int)MathF.Ceiling(Bottom) + 1);
}
