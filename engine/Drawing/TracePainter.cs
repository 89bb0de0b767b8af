/*
 * Turns painting calls into entries of a PaintTrace and puts no pixels on a surface. Begin
 * attaches the trace and resets the painter's state, End detaches it, and a call that needs the
 * trace outside that span throws. Transforms and clips go straight to the trace, while most shapes
 * pass through one of the Record methods, which hand over kind, bounds, opacity and blend. The
 * drawing method then chains on further values that tell this shape from another with the same
 * bounds.
 */
using System.Numerics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>Paints nothing, but notes in a <see cref="PaintTrace"/> what would be painted, and where: so only what has changed is painted.</summary>
internal sealed class TracePainter : Painter
{
    private PaintTrace? trace;

    public PaintTrace Trace => trace ?? throw new InvalidOperationException("This painter has no trace now; draw only while it is being followed.");

    public void Begin(PaintTrace into, SKRect pixels, float pixelsPerUnit, List<TracedShape> shapes, float left)
    {
        trace = into;
        into.Begin(pixels, pixelsPerUnit, shapes, left);
        Reset(pixelsPerUnit);
    }

    /// <summary>
    /// Only lets go of the reference; the trace itself isn't disposed, so whoever passed it to
    /// Begin can go on using it.
    /// </summary>
    public void End() => trace = null;

    public override void Dispose() => End();

    public override void Translate(Vector2 by) => Trace.Transform(Matrix3x2.CreateTranslation(by));

    public override void Scale(Vector2 by) => Trace.Transform(Matrix3x2.CreateScale(by));

    public override void Rotate(float degrees) => Trace.Transform(Matrix3x2.CreateRotation(float.DegreesToRadians(degrees)));

    public override void Transform(in Matrix3x2 by) => Trace.Transform(by);

    public override void Transform(in Matrix4x4 by) => Trace.Transform(by);

    public override void ClipRect(Rect rect) => Trace.Clip(rect);

    public override void ClipRect(Rect rect, Corners corners, in Matrix4x4 matrix) => Trace.Clip(rect, corners, matrix);

    public override void ClipRounded(Rect rect, Corners corners) => Trace.Clip(rect, corners);

    public override void ClipPath(VectorPath path, bool outside = false)
    {
        // What stays visible outside a path isn't limited by the path's bounds, so only the
        // shape's number is noted. Inside, the control bounds can serve as the clip because they
        // are never too small.
        if (outside)
            Trace.Change(path.ShapeId);
        else
            Trace.Clip(path.ControlBounds, default, path.ShapeId);
    }

    public override void BeginLayer(float alpha = 1, Blend blend = Blend.Normal, Rect? bounds = null)
    {
        Trace.Save();
        // The blend takes the upper 32 bits and the exact bits of alpha the lower 32, so neither
        // can disturb the other: an alpha of 1 gives 0x3F800000 below the blend.
        Trace.StartLayer((ulong)blend << 32 | BitConverter.SingleToUInt32Bits(alpha), bounds ?? default);
        // Where the layer is empty, these blends erase the picture below.
        if (blend is Blend.Mask or Blend.Copy)
            Trace.StartShape().CoverAll();
        PushState();
    }

    public override void Clear(Color color)
    {
        Trace.StartShape().With((ulong)DrawKind.Clear).With(color);
        Trace.CoverAll();
    }

    public override void FillRect(Rect rect, Fill fill) => Record(DrawKind.Rect, rect).With(fill);

    public override void FillRounded(Rect rect, Corners corners, Fill fill) => Record(DrawKind.Rounded, rect).With(corners).With(fill);

    public override void DrawBorder(Rect rect, Corners corners, float width, Fill fill)
    {
        // A border without width notes nothing at all.
        if (width > 0)
            Record(DrawKind.Border, rect).With(corners).With(width).With(fill);
    }

    public override void FillOval(Rect rect, Fill fill) => Record(DrawKind.Oval, rect).With(fill);

    public override void FillPath(VectorPath path, Fill fill) => Record(DrawKind.Path, path.ControlBounds).With(path.ShapeId).With(fill);

    public override void StrokePath(VectorPath path, float width, Fill fill) =>
        Record(DrawKind.Stroke, path.ControlBounds.Grow(width / 2)).With(path.ShapeId).With(fill);

    /// <summary>
    /// Both ends are noted because the bounds don't tell the direction: (0, 0) to (4, 2) and (0, 2)
    /// to (4, 0) fill the same box.
    /// </summary>
    public override void DrawLine(Vector2 from, Vector2 to, float width, Fill fill) =>
        Record(DrawKind.Line, Rect.FromMinMax(Vector2.Min(from, to), Vector2.Max(from, to)).Grow(width / 2)).With(from).With(to).With(fill);

    public override void DrawShadow(Rect rect, Corners corners, float blur, Color color)
    {
        Record(DrawKind.Shadow, rect.Grow(BlurExtent(blur))).With(corners).With(blur).With(color);
        Trace.CoverAround(rect, BlurExtent(blur));
    }

    public override void DrawTexture(Texture texture, Rect part, Rect rect, Color? tint = null, Mirror mirror = Mirror.None, Color? screen = null)
    {
        if (texture.Image is null || rect.Width <= 0 || rect.Height <= 0)
            return;
        // The order of tests matters: TryShow is asked only for an unmirrored film with a series.
        // If it agrees, the series, shifted to bit 40, replaces the content number, so new content
        // alone leaves this record as it was.
        var contentId = texture is RenderTexture { Series: > 0 } film && mirror == Mirror.None && Trace.TryShow(film, part, rect)
            ? film.Series << 40 : texture.ContentId;
        // The mirror goes in from bit 32 on. A missing tint counts as white and a missing screen
        // as black, so leaving them out gives the same record as naming them.
        Record(DrawKind.Texture, rect).With(part).With(contentId | (ulong)mirror << 32).With(tint ?? Color.White).With(screen ?? Color.Black);
    }

    public override void DrawTiled(Sprite sprite, Rect rect, Color? tint = null, float scale = 1)
    {
        var size = sprite.Size * scale;
        if (sprite.Texture.IsValid && size.X > 0 && size.Y > 0)
            Record(DrawKind.Tiled, rect).With(sprite.Part).With(sprite.Texture.ContentId).With(tint ?? Color.White).With(scale);
    }

    public override void DrawMesh(MeshSpans mesh, Texture? texture = null, Color? tint = null)
    {
        // A missing texture passes this test, and its content number is noted as 0; only a texture
        // that is there but invalid stops the drawing.
        if (texture is not { IsValid: false })
            Record(DrawKind.Mesh, mesh).With(texture?.ContentId ?? 0).With(tint ?? Color.White);
    }

    public override void DrawPictures(Mesh mesh, Texture texture) => DrawMesh(mesh, texture);

    public override void DrawMaterial(Material material, Rect rect, Texture? texture = null, Color? tint = null, PropertyBlock? overrides = null)
    {
        // The record is opened first, with bounds, opacity and blend, and the effect then receives
        // it along with the material, overrides, texture and tint.
        if (texture is not { IsValid: false } && rect.Width > 0 && rect.Height > 0)
            material.Effect.Trace(Record(DrawKind.Material, rect), material, overrides, texture, tint ?? Color.White);
    }

    public override void DrawMesh(MeshSpans mesh, Material material, Texture? texture = null, Color? tint = null, PropertyBlock? overrides = null)
    {
        if (texture is not { IsValid: false })
            material.Effect.Trace(Record(DrawKind.Mesh, mesh), material, overrides, texture, tint ?? Color.White);
    }

    private protected override void SaveTransformAndClip() => Trace.Save();

    private protected override void RestoreTransformAndClip() => Trace.Restore();

    private PaintTrace Record(DrawKind kind, Rect rect) => Trace.Draw(kind, rect, Opacity, Blend);

    /// <summary>
    /// Meshes can share bounds and still differ inside, so positions, texture coordinates, colours
    /// and triangles are noted too.
    /// </summary>
    private PaintTrace Record(DrawKind kind, MeshSpans mesh) =>
        Record(kind, mesh.Bounds).With(mesh.Positions).With(mesh.TextureCoordinates).With(mesh.Colors).With(mesh.Triangles);
}
