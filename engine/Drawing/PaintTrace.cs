using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Records a drawing without painting it. For each shape, it calculates a number that changes whenever the shape looks different,
/// and the pixels that the shape touches. Every call of a <see cref="Painter"/> is recorded, so no change is missed.
/// </summary>
internal sealed class PaintTrace
{
    private const ulong Spread = 0x9E3779B97F4A7C15;

    private State[] saved = new State[16];
    private int depth;
    private State target;
    private State place;
    private State now;
    private ulong look;
    private bool isFragile;
    private PixelBox touched = PixelBox.Nothing;

    /// <summary>The shapes of all things that were recorded since <see cref="Begin"/>.</summary>
    public List<TracedShape> Shapes { get; private set; } = [];

    /// <summary>The camera's texture that the current thing shows. Changes in it don't count as another look, because the texture lists its changed parts itself.</summary>
    public ShownTexture Shown { get; private set; }

    /// <param name="shapes">The list that is cleared and filled.</param>
    /// <param name="left">The x coordinate of the left edge, in units.</param>
    public void Begin(SKRect pixels, float pixelsPerUnit, List<TracedShape> shapes, float left)
    {
        depth = 0;
        target = place = new()
        {
            ToPixels = new(pixelsPerUnit, 0, 0, -pixelsPerUnit, pixels.Left - left * pixelsPerUnit, pixels.Bottom),
            IsFlat = true,
            Clip = new(new(pixels.Left, pixels.Top), new(pixels.Right, pixels.Bottom)),
        };
        Shapes = shapes;
        shapes.Clear();
        StartThing();
    }

    /// <summary>Starts to record the clips in which the next things are drawn, until <see cref="EndPlace"/>.</summary>
    public void StartPlace() => now = target;

    public void EndPlace() => place = now;

    /// <summary>Starts another thing with the same clips.</summary>
    public void StartThing()
    {
        EndShape();
        now = place;
        if (Shown.Texture is not null)
            Shown = default;
    }

    /// <summary>Starts another shape. Add everything that affects its looks, except for the current transform, clips and layers.</summary>
    public PaintTrace StartShape(ulong kind = 0)
    {
        EndShape();
        look = LookOfSpace(kind);
        isFragile = now.IsFragile;
        return this;
    }

    public void EndShape()
    {
        if (touched.IsEmpty)
            return;
        Shapes.Add(new(touched, isFragile ? look | 1 : look & ~1ul));
        touched = PixelBox.Nothing;
    }

    private bool IsTurned => !now.IsFlat || now.ToPixels is not { M12: 0, M21: 0 };

    /// <summary>One number for everything that was added since <see cref="StartShape"/>.</summary>
    public ulong Look => look;

    public void Save()
    {
        if (depth == saved.Length)
            Array.Resize(ref saved, depth * 2);
        saved[depth++] = now;
    }

    public void Restore() => now = saved[--depth];

    public void Transform(in Matrix3x2 by) => now.ToPixels = by * now.ToPixels;

    public void Transform(in Matrix4x4 by)
    {
        if (by.M14 == 0 && by.M24 == 0 && by.M44 > 0)
        {
            var flat = new Matrix3x2(by.M11, by.M12, by.M21, by.M22, by.M41, by.M42);
            Transform(by.M44 == 1 ? flat : flat * (1 / by.M44));
            return;
        }
        now.IsFlat = false;
        now.Look = Mix(Mix(LookOfSpace(0), new Vector4(by.M11, by.M12, by.M14, by.M44)), new Vector4(by.M21, by.M22, by.M24, by.M41));
        now.Look = Mix(now.Look, new Vector4(by.M42));
    }

    /// <summary>Limits everything that follows to this rect.</summary>
    /// <param name="path">The look of a path to which drawing is also limited, or 0.</param>
    public void Cut(Rect rect, Corners corners = default, ulong path = 0)
    {
        // One pixel larger, because a clip with smooth edges lets something through even if it is narrower than a pixel.
        if (now.IsFlat)
            now.Clip = now.Clip.Intersect(PixelBox.Of(rect, now.ToPixels).Grow(1));
        now.Look = Mix(Mix(LookOfSpace(path), rect), corners);
        now.IsFragile |= IsTurned;
    }

    /// <summary>Does the same with a rect in another space.</summary>
    public void Cut(Rect rect, Corners corners, in Matrix4x4 matrix)
    {
        var space = now;
        Transform(matrix);
        Cut(rect, corners);
        now = space with { Clip = now.Clip, Look = now.Look, IsFragile = now.IsFragile };
    }

    /// <summary>Records something else that affects the looks of everything that follows.</summary>
    public void Change(ulong how, Rect where = default) => now.Look = Mix(LookOfSpace(how), where);

    public void StartLayer(ulong how, Rect where)
    {
        Change((ulong)PaintStep.Layer << 40 | how, where);
        now.IsFragile = true;
    }

    /// <summary>Starts a shape that touches this rect. Add everything else that affects its looks with <see cref="With(ulong)"/>.</summary>
    public PaintTrace Draw(PaintStep step, Rect rect, float opacity, Blend blend)
    {
        StartShape((ulong)step << 40 | (ulong)blend << 32 | BitConverter.SingleToUInt32Bits(opacity));
        isFragile |= step is PaintStep.Oval or PaintStep.Path or PaintStep.Shadow || step < PaintStep.Texture && IsTurned;
        Touch(rect);
        return With(rect);
    }

    /// <summary>Records that a camera's texture is shown. Returns false if it is turned or isn't the thing's first one: then add the texture's look to the shape.</summary>
    public bool TryShow(RenderTexture texture, Rect part, Rect rect)
    {
        if (Shown.Texture is not null || !now.IsFlat || now.ToPixels is not { M11: > 0, M12: 0, M21: 0, M22: < 0 })
            return false;
        var scale = rect.Size / part.Size;
        var corner = rect.Min - part.Min * scale;
        Shown = new(texture, texture.Version, PixelBox.Of(new(corner.X, corner.Y, texture.Width * scale.X, texture.Height * scale.Y), now.ToPixels));
        return true;
    }

    public void Touch(Rect rect) => Touch(now.IsFlat ? PixelBox.Of(rect, now.ToPixels).Intersect(now.Clip) : now.Clip);

    /// <summary>Adds the pixels that a blur around a rect reaches. A blur is equally wide in all directions, even if the space is scaled differently in x and y.</summary>
    public void TouchAround(Rect rect, float reach)
    {
        if (now.IsFlat)
            Touch(PixelBox.Of(rect, now.ToPixels).Grow(reach * MathF.Sqrt(MathF.Abs(now.ToPixels.GetDeterminant()))).Intersect(now.Clip));
    }

    public void TouchAll() => touched = touched.Union(now.Clip);

    private void Touch(PixelBox box)
    {
        if (!box.IsEmpty)
            touched = touched.Union(box);
    }

    public PaintTrace With(ulong value) => With(new Halves(value, Spread));

    public PaintTrace With(float value) => With(BitConverter.SingleToUInt32Bits(value));

    public PaintTrace With(Vector2 value) => With(Unsafe.BitCast<Vector2, ulong>(value));

    public PaintTrace With(Vector4 value) => With(Unsafe.BitCast<Vector4, Halves>(value));

    public PaintTrace With(Rect value) => With(Unsafe.BitCast<Rect, Halves>(value));

    public PaintTrace With(Color value) => With(Unsafe.BitCast<Color, Halves>(value));

    public PaintTrace With(Corners value)
    {
        isFragile |= !value.IsEven;
        return With(Unsafe.BitCast<Corners, Halves>(value));
    }

    public PaintTrace With(Fill value) => value.Gradient is { } gradient ? With(value.Color).With(gradient.Look) : With(value.Color);

    public PaintTrace With<T>(ReadOnlySpan<T> values) where T : unmanaged
    {
        var bytes = MemoryMarshal.AsBytes(values);
        foreach (ref readonly var part in MemoryMarshal.Cast<byte, Halves>(bytes))
            With(part);
        var rest = bytes[(bytes.Length & ~15)..];
        foreach (var part in rest)
            With(part);
        return With((ulong)bytes.Length);
    }

    private PaintTrace With(Halves value)
    {
        look = Mix(look, value);
        return this;
    }

    /// <summary>Returns one number for the current transform, clips and layers.</summary>
    private ulong LookOfSpace(ulong with)
    {
        ref readonly var to = ref now.ToPixels;
        return Mix(Mix(now.Look, new Vector4(to.M11, to.M12, to.M21, to.M22)), new Halves(Unsafe.BitCast<Vector2, ulong>(to.Translation), with));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static ulong Mix<T>(ulong sum, T value) where T : struct
    {
        var (a, b) = Unsafe.BitCast<T, Halves>(value);
        var high = Math.BigMul(a ^ sum, b ^ Spread ^ BitOperations.RotateLeft(sum, 32), out var low);
        return BitOperations.RotateLeft(sum, 23) * Spread + a ^ high ^ low;
    }

    private readonly record struct Halves(ulong A, ulong B);

    private struct State
    {
        public Matrix3x2 ToPixels;

        /// <summary>False with perspective: then the pixels that a shape touches are only limited by the clip.</summary>
        public bool IsFlat;

        /// <summary>Whether shapes are cut by a turned edge, or drawn on a layer first.</summary>
        public bool IsFragile;
        public PixelBox Clip;

        /// <summary>One number for clips, layers and perspective.</summary>
        public ulong Look;
    }
}

internal readonly record struct TracedShape(PixelBox Covered, ulong Look)
{
    /// <summary>Whether OpenGL paints the shape differently when it paints only a part of it. Stored in the look's last bit, as many shapes are compared per frame.</summary>
    public bool IsFragile => (Look & 1) != 0;
}

/// <summary>The kinds of drawing in a <see cref="PaintTrace"/>, so that two kinds in the same place never count as the same.</summary>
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

/// <param name="Place">The pixels of the target that the whole texture would cover.</param>
internal readonly record struct ShownTexture(RenderTexture? Texture, int Version, PixelBox Place)
{
    /// <summary>Returns the pixels of the target that show a part of the texture.</summary>
    public SKRectI Find(SKRectI part)
    {
        var pixels = Texture!.Pixels;
        var scale = (Place.Max - Place.Min) / new Vector2(pixels.Width, pixels.Height);

        // Smoothing mixes each pixel with its neighbours.
        return new PixelBox(Place.Min + (new Vector2(part.Left, part.Top) - Vector2.One) * scale, Place.Min + (new Vector2(part.Right, part.Bottom) + Vector2.One) * scale).ToPixels();
    }
}
