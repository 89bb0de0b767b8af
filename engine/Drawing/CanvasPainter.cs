/*
 * Paints shapes, borders, lines, shadows, clips and layers on a SkiaSharp canvas. Begin takes a
 * target and turns its space upright, drawing follows, and End gives the target back as it was;
 * outside of that, Canvas throws. Paints and round rects are kept and reused, so each drawing sets
 * them up anew from Opacity and Blend and undoes what the next one doesn't set. Several methods
 * choose another way for a target in memory than for one on a graphics card, to save time or to
 * get the same pixels when a part is repainted.
 */
using System.Numerics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>Paints on a canvas of the graphics library.</summary>
internal sealed partial class CanvasPainter : Painter
{
    private readonly PaintCache cache = PaintCache.OfThisThread;
    /// <summary>
    /// Serves plain colours and gets neither shader nor filter; gradients use the next paint, so
    /// theirs needn't be removed.
    /// </summary>
    private readonly SKPaint shape = new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round };
    private readonly SKPaint shaded = new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round };
    private readonly SKPaint blurred = new() { IsAntialias = true };
    private readonly SKPaint picture = new() { IsAntialias = true };
    private readonly SKPaint layer = new();
    private readonly SKPaint triangles = new();
    private readonly SKRoundRect outer = new();
    private readonly SKRoundRect inner = new();
    private SKCanvas? canvas;
    /// <summary>
    /// The shader to dispose after the current drawing; null if it belongs to someone else.
    /// </summary>
    private SKShader? transientShader;
    private bool isInMemory;
    /// <summary>
    /// The canvas's save count before Begin, to which End returns.
    /// </summary>
    private int firstSave;

    /// <summary>The only parts of the target that are painted; null for all.</summary>
    internal List<SKRectI>? DirtyRects { get; set; }

    internal SKCanvas Canvas => canvas ?? throw new InvalidOperationException("This painter has no target now; draw only while it is being shown.");

    /// <summary>Starts to draw on a canvas whose y grows downwards. The lower left corner of the given part of it becomes (left, 0).</summary>
    internal void Begin(SKCanvas target, SKRect pixels, float pixelsPerUnit, bool hasGpu, float left = 0)
    {
        // Without a graphics card, hiding the steps in gradients would take half of a frame.
        shaded.IsDither = hasGpu;
        canvas = target;
        isInMemory = target.Context is null;
        firstSave = target.Save();
        Reset(pixelsPerUnit);
        // Comes before the transform, because these are still the target's own pixels.
        target.ClipRect(pixels);
        // With 2 pixels per unit, a part whose lower left corner is at (100, 600) and a left of
        // 10, x moves by 100 - 20 = 80. So (10, 0) lands at (100, 600), and (10, 50) above it at
        // (100, 500).
        var upright = SKMatrix.CreateScaleTranslation(pixelsPerUnit, -pixelsPerUnit, pixels.Left - left * pixelsPerUnit, pixels.Bottom);
        target.Concat(in upright);
    }

    public override void Translate(Vector2 by) => Canvas.Translate(by.X, by.Y);

    public override void Scale(Vector2 by) => Canvas.Scale(by.X, by.Y);

    public override void Rotate(float degrees) => Canvas.RotateDegrees(degrees);

    public override void Transform(in Matrix3x2 by)
    {
        var matrix = ToSkia(by);
        Canvas.Concat(in matrix);
    }

    public override void Transform(in Matrix4x4 by)
    {
        // Numerics multiplies rows and Skia columns, so the entries are transposed. The z row and
        // column drop out, as everything drawn lies at z = 0.
        var matrix = new SKMatrix(by.M11, by.M21, by.M41, by.M12, by.M22, by.M42, by.M14, by.M24, by.M44);
        Canvas.Concat(in matrix);
    }

    public override void ClipRect(Rect rect)
    {
        var space = Canvas.TotalMatrix;
        var isUpright = space is { SkewX: 0, SkewY: 0, Persp0: 0, Persp1: 0 };
        // A turned clip needs smooth edges. The flag is only added to, so an upright clip inside a
        // smooth one doesn't clear it; SetImagePaint relies on it.
        HasSmoothClip |= !isUpright;
        if (isInMemory || !isUpright)
        {
            Canvas.ClipRect(ToSkia(rect), SKClipOperation.Intersect, !isUpright);
            return;
        }

        // OpenGL ignores a clip that contains a whole shape, even if it would cut the shape's smooth edge. So the clip is rounded to whole pixels.
        var pixels = space.MapRect(ToSkia(rect));
        // The rounded clip is given in pixels, so the transform is put aside for a moment. The
        // clip stays when the transform returns.
        Canvas.ResetMatrix();
        Canvas.ClipRect(new(Round(pixels.Left), Round(pixels.Top), Round(pixels.Right), Round(pixels.Bottom)));
        Canvas.SetMatrix(in space);

        // Halves go up throughout, so a clip from 12.5 to 13.5 stays one pixel wide, from 13 to
        // 14. MathF.Round would give 12 to 14.
        static float Round(float at) => MathF.Floor(at + 0.5f);
    }

    public override void ClipRect(Rect rect, Corners corners, in Matrix4x4 matrix)
    {
        var space = Canvas.TotalMatrix;
        Transform(matrix);
        if (corners != default)
            ClipRounded(rect, corners);
        else
            ClipRect(rect);
        // Takes back the transform alone. Canvas.Restore would remove the new clip too.
        Canvas.SetMatrix(in space);
    }

    public override void ClipRounded(Rect rect, Corners corners)
    {
        HasSmoothClip = true;
        SetRounded(outer, rect, corners);
        Canvas.ClipRoundRect(outer, SKClipOperation.Intersect, true);
    }

    public override void ClipPath(VectorPath path, bool outside = false)
    {
        HasSmoothClip = true;
        Canvas.ClipPath(path.Built, outside ? SKClipOperation.Difference : SKClipOperation.Intersect, true);
    }

    public override void BeginLayer(float alpha = 1, Blend blend = Blend.Normal, Rect? bounds = null)
    {
        // The opacity and the blend take effect when the finished layer is merged with the picture
        // below, not for the single drawings in it.
        layer.ColorF = new(1, 1, 1, alpha);
        layer.BlendMode = ToSkia(blend);
        if (bounds is { } limit)
            Canvas.SaveLayer(ToSkia(limit), layer);
        else
            Canvas.SaveLayer(layer);
        PushState();
    }

    public override void Clear(Color color) => Canvas.Clear(ToSkia(color));

    public override void FillRect(Rect rect, Fill fill) => Canvas.DrawRect(ToSkia(rect), Paint(fill, rect));

    public override void FillRounded(Rect rect, Corners corners, Fill fill)
    {
        if (corners.IsEven)
        {
            Canvas.DrawRoundRect(ToSkia(rect), corners.TopLeft, corners.TopLeft, Paint(fill, rect));
            return;
        }
        SetRounded(outer, rect, corners);
        Canvas.DrawRoundRect(outer, Paint(fill, rect));
    }

    public override void DrawBorder(Rect rect, Corners corners, float width, Fill fill)
    {
        if (width <= 0)
            return;
        // The lines would meet in the middle and leave no hole, as with a width of 5 in a rect 10
        // high.
        if (width * 2 >= MathF.Min(rect.Width, rect.Height))
        {
            FillRounded(rect, corners, fill);
            return;
        }
        if (corners.IsEven && TryDrawInPieces(rect, corners.TopLeft, width, fill))
            return;
        var line = Paint(fill, rect);
        // The radius must exceed the width, or the border's inner corners wouldn't be round.
        if (corners.IsEven && corners.TopLeft > width && !isInMemory)
        {
            // Takes half as long as the general way. With round joins, it would take three times as long, and some pixels would depend on other borders.
            line.Style = SKPaintStyle.Stroke;
            line.StrokeWidth = width;
            line.StrokeJoin = SKStrokeJoin.Miter;
            // A stroke reaches half its width to both sides, so its middle line lies that far
            // inside. A radius of 8 and a width of 2 give a line with radius 7, which covers radii
            // from 6 to 8.
            var radius = corners.TopLeft - width / 2;
            Canvas.DrawRoundRect(ToSkia(rect.Grow(-width / 2)), radius, radius, line);
            // The paint is shared, and Paint doesn't reset the style; the next fill would come out
            // as an outline.
            line.Style = SKPaintStyle.Fill;
            return;
        }
        SetRounded(outer, rect, corners);
        SetRounded(inner, rect.Grow(-width), corners.Grow(-width));
        Canvas.DrawRoundRectDifference(outer, inner, line);
    }

    public override void FillOval(Rect rect, Fill fill) => Canvas.DrawOval(ToSkia(rect), Paint(fill, rect));

    public override void FillPath(VectorPath path, Fill fill) => Canvas.DrawPath(path.Built, Paint(fill, BoundsFor(fill, path)));

    public override void StrokePath(VectorPath path, float width, Fill fill)
    {
        // Must precede SetStroke, which may fade the colour that is set here.
        var paint = Paint(fill, BoundsFor(fill, path));
        SetStroke(paint, width);
        Canvas.DrawPath(path.Built, paint);
        paint.Style = SKPaintStyle.Fill;
    }

    public override void DrawLine(Vector2 from, Vector2 to, float width, Fill fill)
    {
        // Sorts the ends, as the line may run in any direction; a gradient spans the box between
        // them.
        var paint = Paint(fill, Rect.FromMinMax(Vector2.Min(from, to), Vector2.Max(from, to)));
        SetStroke(paint, width);
        Canvas.DrawLine(from.X, from.Y, to.X, to.Y, paint);
        paint.Style = SKPaintStyle.Fill;
    }

    public override void DrawShadow(Rect rect, Corners corners, float blur, Color color)
    {
        SetBlur(blur, color);
        SetRounded(outer, rect, corners);
        Canvas.DrawRoundRect(outer, blurred);
    }

    public override void Dispose()
    {
        // Gives back the target first, if there still is one. The cache is left alone, since it
        // isn't the painter's own.
        End();
        shape.Dispose();
        shaded.Dispose();
        blurred.Dispose();
        picture.Dispose();
        layer.Dispose();
        triangles.Dispose();
        outer.Dispose();
        inner.Dispose();
    }

    /// <summary>Without a slope, perspective only makes a picture smaller: the divisor is the same everywhere.</summary>
    private static Matrix3x2 FromSkia(in SKMatrix by) =>
        new Matrix3x2(by.ScaleX, by.SkewY, by.SkewX, by.ScaleY, by.TransX, by.TransY) * (1 / by.Persp2);

    /// <summary>
    /// Ignores the opacity, which travels in the paint's colour and needs no filter.
    /// </summary>
    private static bool IsWhite(Color color) => color is { R: 1, G: 1, B: 1 };

    /// <summary>
    /// Paint reads the bounds just for gradients, so a plain colour doesn't ask the path for them.
    /// </summary>
    private static Rect BoundsFor(Fill fill, VectorPath path) => fill.Gradient is null ? default : path.Bounds;

    /// <summary>
    /// Returns a shared paint that holds until the next call. Callers that change its style must
    /// set it back to Fill.
    /// </summary>
    private SKPaint Paint(Fill fill, Rect bounds)
    {
        var paint = shape;
        if (fill.Gradient is { } gradient)
        {
            paint = shaded;
            // Without dithering, which Begin turns off for lack of a graphics card, vertical
            // gradients come from a ramp. The ramp is made with the fill's colour, so no tint
            // filter follows.
            var usesRamp = !paint.IsDither && gradient.IsVertical;
            paint.Shader = usesRamp ? cache.RampShader(gradient, bounds, fill.Color) : cache.Shader(gradient, bounds);
            paint.ColorFilter = usesRamp || IsWhite(fill.Color) ? null : cache.Tint(fill.Color);
        }
        paint.ColorF = ToSkia(fill.Color.WithAlpha(fill.Color.A * Opacity));
        paint.BlendMode = ToSkia(Blend);
        return paint;
    }

    private void SetStroke(SKPaint paint, float width)
    {
        // Lines no wider than a pixel would look different when only a part of them is painted. So they are drawn wider, but fainter.
        if (isInMemory && MinStrokeWidth() is var min && width < min)
        {
            // At one pixel per unit, a width of 0.5 becomes 1.01 with 0.5 / 1.01, about half, of
            // the opacity. A width of 0 becomes invisible.
            paint.ColorF = paint.ColorF.WithAlpha(paint.ColorF.Alpha * width / min);
            width = min;
        }
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = width;
        paint.StrokeJoin = SKStrokeJoin.Round;
    }

    private float MinStrokeWidth()
    {
        var space = Canvas.TotalMatrix;
        // The root of the determinant is the mean scale, also when turned: at 2 pixels per unit,
        // the least width is 0.505. The lower limit prevents a division by zero.
        return 1.01f / MathF.Max(1e-4f, MathF.Sqrt(MathF.Abs(space.ScaleX * space.ScaleY - space.SkewX * space.SkewY)));
    }

    private void SetBlur(float blur, Color color)
    {
        // Without a blur, the mask of an earlier shadow must go, and the shape gets plain edges.
        blurred.MaskFilter = blur > 0 ? cache.Blur(blur / 2) : null;
        blurred.ColorF = ToSkia(color with { A = color.A * Opacity });
        blurred.BlendMode = ToSkia(Blend);
    }

    public void End()
    {
        // Also closes saves and layers that were left open. Without a target nothing is restored,
        // so End may be called twice.
        canvas?.RestoreToCount(firstSave);
        canvas = null;
        // These parts belong to the old target and mustn't limit the next one.
        DirtyRects = null;
    }

    private protected override void SaveTransformAndClip() => Canvas.Save();

    private protected override void RestoreTransformAndClip() => Canvas.Restore();
}
