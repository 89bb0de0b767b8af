using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Records a drawing without painting it. For each shape, it calculates a hash of everything that affects its looks,
/// and the pixels that the shape touches. Every call of a <see cref="Painter"/> is recorded, so no change is missed.
/// </summary>
internal sealed class PaintTrace
{
    private const ulong HashMultiplier = 0x9E3779B97F4A7C15;

    private State[] stateStack = new State[16];
    private int depth;
    private State targetState;
    private State itemState;
    private State state;
    private ulong hash;
    private bool needsFullRepaint;
    private PixelBox bounds = PixelBox.Nothing;

    /// <summary>The shapes of all items that were recorded since <see cref="Begin"/>.</summary>
    public List<TracedShape> Shapes { get; private set; } = [];

    /// <summary>
    /// The camera's texture that the current item shows. Its picture isn't part of the hash, because the texture lists its changed parts itself.
    /// </summary>
    public ShownTexture Shown { get; private set; }

    /// <param name="shapes">The list that is cleared and filled.</param>
    /// <param name="left">The x coordinate of the left edge, in units.</param>
    public void Begin(SKRect pixels, float pixelsPerUnit, List<TracedShape> shapes, float left)
    {
        depth = 0;
        targetState = itemState = new()
        {
            ToPixels = new(pixelsPerUnit, 0, 0, -pixelsPerUnit, pixels.Left - left * pixelsPerUnit, pixels.Bottom),
            IsFlat = true,
            Clip = new(new(pixels.Left, pixels.Top), new(pixels.Right, pixels.Bottom)),
        };
        Shapes = shapes;
        shapes.Clear();
        StartItem();
    }

    /// <summary>Starts to record the clips in which the next items are drawn, until <see cref="EndClips"/>.</summary>
    public void StartClips() => state = targetState;

    public void EndClips() => itemState = state;

    /// <summary>Starts another item with the same clips.</summary>
    public void StartItem()
    {
        EndShape();
        state = itemState;
        if (Shown.Texture is not null)
            Shown = default;
    }

    /// <summary>Starts another shape. Add everything that affects its looks, except for the current transform, clips and layers.</summary>
    public PaintTrace StartShape(ulong kind = 0)
    {
        EndShape();
        hash = HashOfState(kind);
        needsFullRepaint = state.NeedsFullRepaint;
        return this;
    }

    public void EndShape()
    {
        if (bounds.IsEmpty)
            return;
        Shapes.Add(new(bounds, needsFullRepaint ? hash | 1 : hash & ~1ul));
        bounds = PixelBox.Nothing;
    }

    private bool IsTurned => !state.IsFlat || state.ToPixels is not { M12: 0, M21: 0 };

    /// <summary>The hash of everything that was added since <see cref="StartShape"/>.</summary>
    public ulong Hash => hash;

    public void Save()
    {
        if (depth == stateStack.Length)
            Array.Resize(ref stateStack, depth * 2);
        stateStack[depth++] = state;
    }

    public void Restore() => state = stateStack[--depth];

    public void Transform(in Matrix3x2 by) => state.ToPixels = by * state.ToPixels;

    public void Transform(in Matrix4x4 by)
    {
        if (by.M14 == 0 && by.M24 == 0 && by.M44 > 0)
        {
            var flat = new Matrix3x2(by.M11, by.M12, by.M21, by.M22, by.M41, by.M42);
            Transform(by.M44 == 1 ? flat : flat * (1 / by.M44));
            return;
        }
        state.IsFlat = false;
        state.Hash = Mix(Mix(HashOfState(0), new Vector4(by.M11, by.M12, by.M14, by.M44)), new Vector4(by.M21, by.M22, by.M24, by.M41));
        state.Hash = Mix(state.Hash, new Vector4(by.M42));
    }

    /// <summary>Limits everything that follows to this rect.</summary>
    /// <param name="pathId">The <see cref="VectorPath.ShapeId"/> of a path to which drawing is also limited, or 0.</param>
    public void Clip(Rect rect, Corners corners = default, ulong pathId = 0)
    {
        // One pixel larger, because a clip with smooth edges lets something through even if it is narrower than a pixel.
        if (state.IsFlat)
            state.Clip = state.Clip.Intersect(PixelBox.Of(rect, state.ToPixels).Grow(1));
        state.Hash = Mix(Mix(HashOfState(pathId), rect), corners);
        state.NeedsFullRepaint |= IsTurned;
    }

    /// <summary>Does the same with a rect in another space.</summary>
    public void Clip(Rect rect, Corners corners, in Matrix4x4 matrix)
    {
        var space = state;
        Transform(matrix);
        Clip(rect, corners);
        state = space with { Clip = state.Clip, Hash = state.Hash, NeedsFullRepaint = state.NeedsFullRepaint };
    }

    /// <summary>Records something else that affects the looks of everything that follows.</summary>
    public void Change(ulong how, Rect where = default) => state.Hash = Mix(HashOfState(how), where);

    public void StartLayer(ulong how, Rect where)
    {
        Change((ulong)DrawKind.Layer << 40 | how, where);
        state.NeedsFullRepaint = true;
    }

    /// <summary>Starts a shape that touches this rect. Add everything else that affects its looks with <see cref="With(ulong)"/>.</summary>
    public PaintTrace Draw(DrawKind kind, Rect rect, float opacity, Blend blend)
    {
        StartShape((ulong)kind << 40 | (ulong)blend << 32 | BitConverter.SingleToUInt32Bits(opacity));
        needsFullRepaint |= kind is DrawKind.Oval or DrawKind.Path or DrawKind.Shadow || kind < DrawKind.Texture && IsTurned;
        Cover(rect);
        return With(rect);
    }

    /// <summary>
    /// Records that a camera's texture is shown. Returns false if it is turned or isn't the item's first one: then add the texture's content to the shape.
    /// </summary>
    public bool TryShow(RenderTexture texture, Rect part, Rect rect)
    {
        if (Shown.Texture is not null || !state.IsFlat || state.ToPixels is not { M11: > 0, M12: 0, M21: 0, M22: < 0 })
            return false;
        var scale = rect.Size / part.Size;
        var corner = rect.Min - part.Min * scale;
        Shown = new(texture, texture.Version, PixelBox.Of(new(corner.X, corner.Y, texture.Width * scale.X, texture.Height * scale.Y), state.ToPixels));
        return true;
    }

    public void Cover(Rect rect) => Cover(state.IsFlat ? PixelBox.Of(rect, state.ToPixels).Intersect(state.Clip) : state.Clip);

    /// <summary>
    /// Adds the pixels that a blur around a rect reaches. A blur is equally wide in all directions, even if the space is scaled differently in x and y.
    /// </summary>
    public void CoverAround(Rect rect, float reach)
    {
        if (state.IsFlat)
            Cover(PixelBox.Of(rect, state.ToPixels).Grow(reach * MathF.Sqrt(MathF.Abs(state.ToPixels.GetDeterminant()))).Intersect(state.Clip));
    }

    public void CoverAll() => bounds = bounds.Union(state.Clip);

    private void Cover(PixelBox box)
    {
        if (!box.IsEmpty)
            bounds = bounds.Union(box);
    }

    public PaintTrace With(ulong value) => With(new Halves(value, HashMultiplier));

    public PaintTrace With(float value) => With(BitConverter.SingleToUInt32Bits(value));

    public PaintTrace With(Vector2 value) => With(Unsafe.BitCast<Vector2, ulong>(value));

    public PaintTrace With(Vector4 value) => With(Unsafe.BitCast<Vector4, Halves>(value));

    public PaintTrace With(Rect value) => With(Unsafe.BitCast<Rect, Halves>(value));

    public PaintTrace With(Color value) => With(Unsafe.BitCast<Color, Halves>(value));

    public PaintTrace With(Corners value)
    {
        needsFullRepaint |= !value.IsEven;
        return With(Unsafe.BitCast<Corners, Halves>(value));
    }

    public PaintTrace With(Fill value) => value.Gradient is { } gradient ? With(value.Color).With(gradient.Hash) : With(value.Color);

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
        hash = Mix(hash, value);
        return this;
    }

    /// <summary>Returns a hash of the current transform, clips and layers.</summary>
    private ulong HashOfState(ulong with)
    {
        ref readonly var to = ref state.ToPixels;
        return Mix(Mix(state.Hash, new Vector4(to.M11, to.M12, to.M21, to.M22)), new Halves(Unsafe.BitCast<Vector2, ulong>(to.Translation), with));
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static ulong Mix<T>(ulong sum, T value) where T : struct
    {
        var (a, b) = Unsafe.BitCast<T, Halves>(value);
        var high = Math.BigMul(a ^ sum, b ^ HashMultiplier ^ BitOperations.RotateLeft(sum, 32), out var low);
        return BitOperations.RotateLeft(sum, 23) * HashMultiplier + a ^ high ^ low;
    }

    private readonly record struct Halves(ulong A, ulong B);

    private struct State
    {
        public Matrix3x2 ToPixels;

        /// <summary>False with perspective: then the pixels that a shape touches are only limited by the clip.</summary>
        public bool IsFlat;

        /// <summary>Whether shapes are cut by a turned edge, or drawn on a layer first.</summary>
        public bool NeedsFullRepaint;
        public PixelBox Clip;

        /// <summary>Of clips, layers and perspective.</summary>
        public ulong Hash;
    }
}

internal readonly record struct TracedShape(PixelBox Bounds, ulong Hash)
{
    /// <summary>
    /// Whether OpenGL paints the shape differently when it paints only a part of it. Stored in the hash's last bit, as many shapes are compared per frame.
    /// </summary>
    public bool NeedsFullRepaint => (Hash & 1) != 0;
}

/// <summary>The kinds of drawing in a <see cref="PaintTrace"/>, so that two kinds in the same place never count as the same.</summary>
internal enum DrawKind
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

/// <param name="TargetBounds">The pixels of the target that the whole texture would cover.</param>
internal readonly record struct ShownTexture(RenderTexture? Texture, int Version, PixelBox TargetBounds)
{
    /// <summary>Returns the pixels of the target that show a part of the texture.</summary>
    public SKRectI ToTarget(SKRectI part)
    {
        var pixels = Texture!.Pixels;
        var scale = (TargetBounds.Max - TargetBounds.Min) / new Vector2(pixels.Width, pixels.Height);

        // Smoothing mixes each pixel with its neighbours.
        return new PixelBox(TargetBounds.Min + (new Vector2(part.Left, part.Top) - Vector2.One) * scale,
            TargetBounds.Min + (new Vector2(part.Right, part.Bottom) + Vector2.One) * scale).ToPixels();
    }
}
