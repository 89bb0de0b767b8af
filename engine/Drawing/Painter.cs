using System.Numerics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Draws shapes, pictures and meshes. y grows upwards, angles turn counter-clockwise.
/// Shapes are drawn in the order of the calls, the later ones on top.
/// </summary>
public sealed partial class Painter : IDisposable
{
    /// <summary>For pictures that are shown smaller than they are. Without a graphics card, mixing two smaller copies would take ten times as long.</summary>
    internal static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear, SKMipmapMode.Nearest);
    internal static readonly SKSamplingOptions Plain = new(SKFilterMode.Linear);

    private readonly PaintCache cache = PaintCache.OfThisThread;
    private readonly SKPaint shape = new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round };
    private readonly SKPaint shaded = new() { IsAntialias = true, StrokeCap = SKStrokeCap.Round };
    private readonly SKPaint soft = new() { IsAntialias = true };
    private readonly SKPaint picture = new() { IsAntialias = true };
    private readonly SKPaint layer = new();
    private readonly SKPaint triangles = new();
    private readonly SKRoundRect outer = new();
    private readonly SKRoundRect inner = new();
    private readonly Stack<(float Opacity, bool HasSmoothClip)> saved = new();
    private SKCanvas? canvas;
    private SKShader? passing;
    private PaintTrace? trace;
    private bool isInMemory;
    private bool hasSmoothClip;
    private int firstSave;

    internal Painter() { }

    /// <summary>The real pixels per unit of the target, for drawings that must be sharp on it.</summary>
    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Multiplies the opacity of all that follows, up to the next <see cref="Restore"/>.</summary>
    public float Opacity { get; set; } = 1;

    /// <summary>How everything that follows is mixed with the picture below, until it is set again.</summary>
    public Blend Blend { get; set; }

    /// <summary>The only parts of the target that are painted; null for all.</summary>
    internal List<SKRectI>? Wanted { get; set; }

    /// <summary>Set while a drawing is only recorded: then there is no canvas.</summary>
    internal PaintTrace? Trace => trace;

    /// <summary>The number of <see cref="Restore"/> calls that are still due.</summary>
    internal int Saves => saved.Count;

    internal SKCanvas Canvas => canvas ?? throw new InvalidOperationException("This painter has no target now; draw only while it is being shown.");

    /// <summary>Starts to draw on a canvas whose y grows downwards. The lower left corner of the given part of it becomes (left, 0).</summary>
    internal void Begin(SKCanvas target, SKRect pixels, float pixelsPerUnit, bool isFast, float left = 0)
    {
        // Without a graphics card, hiding the steps in gradients would take half of a frame.
        shaded.IsDither = isFast;
        canvas = target;
        isInMemory = target.Context is null;
        firstSave = target.Save();
        Reset(pixelsPerUnit);
        target.ClipRect(pixels);
        var upright = SKMatrix.CreateScaleTranslation(pixelsPerUnit, -pixelsPerUnit, pixels.Left - left * pixelsPerUnit, pixels.Bottom);
        target.Concat(in upright);
    }

    /// <summary>Starts a drawing that isn't painted, but recorded in the trace.</summary>
    internal void Begin(PaintTrace follower, SKRect pixels, float pixelsPerUnit, List<TracedShape> shapes, float left)
    {
        trace = follower;
        follower.Begin(pixels, pixelsPerUnit, shapes, left);
        Reset(pixelsPerUnit);
    }

    internal void End()
    {
        canvas?.RestoreToCount(firstSave);
        canvas = null;
        trace = null;
        Wanted = null;
    }

    private void Reset(float pixelsPerUnit)
    {
        PixelsPerUnit = pixelsPerUnit;
        Opacity = 1;
        saved.Clear();
        hasSmoothClip = false;
        Blend = Blend.Normal;
    }

    /// <summary>Remembers transform, clip and opacity until the matching <see cref="Restore"/>.</summary>
    public void Save()
    {
        if (trace is null)
            Canvas.Save();
        else
            trace.Save();
        saved.Push((Opacity, hasSmoothClip));
    }

    public void Restore()
    {
        if (!saved.TryPop(out var before))
            throw new InvalidOperationException("There is nothing to restore: every Restore needs a Save or a BeginLayer before it.");
        if (trace is null)
            Canvas.Restore();
        else
            trace.Restore();
        (Opacity, hasSmoothClip) = before;
    }

    public void Translate(Vector2 by)
    {
        if (trace is null)
            Canvas.Translate(by.X, by.Y);
        else
            trace.Transform(Matrix3x2.CreateTranslation(by));
    }

    public void Scale(Vector2 by)
    {
        if (trace is null)
            Canvas.Scale(by.X, by.Y);
        else
            trace.Transform(Matrix3x2.CreateScale(by));
    }

    public void Rotate(float degrees)
    {
        if (trace is null)
            Canvas.RotateDegrees(degrees);
        else
            trace.Transform(Matrix3x2.CreateRotation(float.DegreesToRadians(degrees)));
    }

    public void Transform(in Matrix3x2 by)
    {
        if (trace is not null)
        {
            trace.Transform(by);
            return;
        }
        var matrix = ToSkia(by);
        Canvas.Concat(in matrix);
    }

    /// <summary>Uses only the flat part of the matrix: what it does to points whose z is 0, seen along z.</summary>
    public void Transform(in Matrix4x4 by)
    {
        if (trace is not null)
        {
            trace.Transform(by);
            return;
        }
        var matrix = new SKMatrix(by.M11, by.M21, by.M41, by.M12, by.M22, by.M42, by.M14, by.M24, by.M44);
        Canvas.Concat(in matrix);
    }

    /// <summary>Limits drawing to a rect. Unless it is turned, the clip has no smooth edges: these are slower, and fade shapes that have smooth edges there, too.</summary>
    public void ClipRect(Rect rect)
    {
        if (trace is not null)
        {
            trace.Cut(rect);
            return;
        }
        var space = Canvas.TotalMatrix;
        var isUpright = space is { SkewX: 0, SkewY: 0, Persp0: 0, Persp1: 0 };
        hasSmoothClip |= !isUpright;
        if (isInMemory || !isUpright)
        {
            Canvas.ClipRect(ToSkia(rect), SKClipOperation.Intersect, !isUpright);
            return;
        }

        // OpenGL ignores a clip that contains a whole shape, even if it would cut the shape's smooth edge. So the clip is rounded to whole pixels.
        var pixels = space.MapRect(ToSkia(rect));
        Canvas.ResetMatrix();
        Canvas.ClipRect(new(Round(pixels.Left), Round(pixels.Top), Round(pixels.Right), Round(pixels.Bottom)));
        Canvas.SetMatrix(in space);

        static float Round(float at) => MathF.Floor(at + 0.5f);
    }

    /// <summary>Limits drawing to a rect in another space. The matrix converts from there to the current space.</summary>
    public void ClipRect(Rect rect, Corners corners, in Matrix4x4 matrix)
    {
        if (trace is not null)
        {
            trace.Cut(rect, corners, matrix);
            return;
        }
        var space = Canvas.TotalMatrix;
        Transform(matrix);
        if (corners != default)
            ClipRounded(rect, corners);
        else
            ClipRect(rect);
        Canvas.SetMatrix(in space);
    }

    public void ClipRounded(Rect rect, Corners corners)
    {
        if (trace is not null)
        {
            trace.Cut(rect, corners);
            return;
        }
        hasSmoothClip = true;
        SetRounded(outer, rect, corners);
        Canvas.ClipRoundRect(outer, SKClipOperation.Intersect, true);
    }

    public void ClipPath(VectorPath path, bool outside = false)
    {
        if (trace is null)
        {
            hasSmoothClip = true;
            Canvas.ClipPath(path.Built, outside ? SKClipOperation.Difference : SKClipOperation.Intersect, true);
        }
        else if (outside)
        {
            trace.Change(path.Look);
        }
        else
        {
            trace.Cut(path.Reach, default, path.Look);
        }
    }

    /// <summary>
    /// All that follows up to the matching <see cref="Restore"/> is drawn as one picture and then blended.
    /// Pass the bounds if you know them: a layer as large as the screen is the slowest drawing of all.
    /// </summary>
    public void BeginLayer(float alpha = 1, Blend blend = Blend.Normal, Rect? bounds = null)
    {
        if (trace is not null)
        {
            trace.Save();
            trace.StartLayer((ulong)blend << 32 | BitConverter.SingleToUInt32Bits(alpha), bounds ?? default);
            // Where the layer is empty, these blends erase the picture below.
            if (blend is Blend.Mask or Blend.Copy)
                trace.StartShape().TouchAll();
            saved.Push((Opacity, hasSmoothClip));
            return;
        }
        layer.ColorF = new(1, 1, 1, alpha);
        layer.BlendMode = ToSkia(blend);
        if (bounds is { } limit)
            Canvas.SaveLayer(ToSkia(limit), layer);
        else
            Canvas.SaveLayer(layer);
        saved.Push((Opacity, hasSmoothClip));
    }

    /// <summary>Fills everything within the clip with a colour and replaces what was there.</summary>
    public void Clear(Color color)
    {
        if (trace is null)
        {
            Canvas.Clear(ToSkia(color));
            return;
        }
        trace.StartShape().With((ulong)PaintStep.Clear).With(color);
        trace.TouchAll();
    }

    public void FillRect(Rect rect, Fill fill)
    {
        if (trace is null)
            Canvas.DrawRect(ToSkia(rect), Paint(fill, rect));
        else
            Note(PaintStep.Rect, rect).With(fill);
    }

    public void FillRounded(Rect rect, Corners corners, Fill fill)
    {
        if (trace is not null)
        {
            Note(PaintStep.Rounded, rect).With(corners).With(fill);
            return;
        }
        if (corners.IsEven)
        {
            Canvas.DrawRoundRect(ToSkia(rect), corners.TopLeft, corners.TopLeft, Paint(fill, rect));
            return;
        }
        SetRounded(outer, rect, corners);
        Canvas.DrawRoundRect(outer, Paint(fill, rect));
    }

    /// <summary>Draws a line of this width along the inside of the edge.</summary>
    public void DrawBorder(Rect rect, Corners corners, float width, Fill fill)
    {
        if (width <= 0)
            return;
        if (trace is not null)
        {
            Note(PaintStep.Border, rect).With(corners).With(width).With(fill);
            return;
        }
        if (width * 2 >= MathF.Min(rect.Width, rect.Height))
        {
            FillRounded(rect, corners, fill);
            return;
        }
        if (corners.IsEven && TryDrawInPieces(rect, corners.TopLeft, width, fill))
            return;
        var line = Paint(fill, rect);
        if (corners.IsEven && corners.TopLeft > width && !isInMemory)
        {
            // Takes half as long as the general way. With round joins, it would take three times as long, and some pixels would depend on other borders.
            line.Style = SKPaintStyle.Stroke;
            line.StrokeWidth = width;
            line.StrokeJoin = SKStrokeJoin.Miter;
            var radius = corners.TopLeft - width / 2;
            Canvas.DrawRoundRect(ToSkia(rect.Grow(-width / 2)), radius, radius, line);
            line.Style = SKPaintStyle.Fill;
            return;
        }
        SetRounded(outer, rect, corners);
        SetRounded(inner, rect.Grow(-width), corners.Grow(-width));
        Canvas.DrawRoundRectDifference(outer, inner, line);
    }

    public void FillOval(Rect rect, Fill fill)
    {
        if (trace is null)
            Canvas.DrawOval(ToSkia(rect), Paint(fill, rect));
        else
            Note(PaintStep.Oval, rect).With(fill);
    }

    public void FillPath(VectorPath path, Fill fill)
    {
        if (trace is null)
            Canvas.DrawPath(path.Built, Paint(fill, BoundsFor(fill, path)));
        else
            Note(PaintStep.Path, path.Reach).With(path.Look).With(fill);
    }

    /// <summary>Draws a line along the path, with round ends and joins.</summary>
    public void StrokePath(VectorPath path, float width, Fill fill)
    {
        if (trace is not null)
        {
            Note(PaintStep.Stroke, path.Reach.Grow(width / 2)).With(path.Look).With(fill);
            return;
        }
        var paint = Paint(fill, BoundsFor(fill, path));
        SetStroke(paint, width);
        Canvas.DrawPath(path.Built, paint);
        paint.Style = SKPaintStyle.Fill;
    }

    public void DrawLine(Vector2 from, Vector2 to, float width, Fill fill)
    {
        if (trace is not null)
        {
            Note(PaintStep.Line, Rect.FromMinMax(Vector2.Min(from, to), Vector2.Max(from, to)).Grow(width / 2)).With(from).With(to).With(fill);
            return;
        }
        var paint = Paint(fill, Rect.FromMinMax(Vector2.Min(from, to), Vector2.Max(from, to)));
        SetStroke(paint, width);
        Canvas.DrawLine(from.X, from.Y, to.X, to.Y, paint);
        paint.Style = SKPaintStyle.Fill;
    }

    /// <summary>Draws a soft copy of the shape, for shadows and glows. The blur is the width over which it fades, half of it outside.</summary>
    public void DrawShadow(Rect rect, Corners corners, float blur, Color color)
    {
        if (trace is not null)
        {
            Note(PaintStep.Shadow, rect.Grow(ReachOf(blur))).With(corners).With(blur).With(color);
            trace.TouchAround(rect, ReachOf(blur));
            return;
        }
        SetSoft(blur, color);
        SetRounded(outer, rect, corners);
        Canvas.DrawRoundRect(outer, soft);
    }

    public void Dispose()
    {
        End();
        shape.Dispose();
        shaded.Dispose();
        soft.Dispose();
        picture.Dispose();
        layer.Dispose();
        triangles.Dispose();
        outer.Dispose();
        inner.Dispose();
    }

    internal static SKRect ToSkia(Rect rect) => new(rect.X, rect.Y, rect.XMax, rect.YMax);

    internal static SKColorF ToSkia(Color color) => new(color.R, color.G, color.B, color.A);

    internal static SKMatrix ToSkia(in Matrix3x2 by) => new(by.M11, by.M21, by.M31, by.M12, by.M22, by.M32, 0, 0, 1);

    /// <summary>Without a slope, perspective only makes a picture smaller: the divisor is the same everywhere.</summary>
    private static Matrix3x2 FromSkia(in SKMatrix by) =>
        new Matrix3x2(by.ScaleX, by.SkewY, by.SkewX, by.ScaleY, by.TransX, by.TransY) * (1 / by.Persp2);

    internal static SKBlendMode ToSkia(Blend blend) => blend switch
    {
        Blend.Add => SKBlendMode.Plus,
        Blend.Multiply => SKBlendMode.Multiply,
        Blend.Screen => SKBlendMode.Screen,
        Blend.Mask => SKBlendMode.DstIn,
        Blend.Erase => SKBlendMode.DstOut,
        Blend.Inside => SKBlendMode.SrcATop,
        Blend.Copy => SKBlendMode.Src,
        _ => SKBlendMode.SrcOver,
    };

    /// <summary>The graphics library counts corners from its own top, which is the bottom here.</summary>
    internal static void SetRounded(SKRoundRect rounded, Rect rect, Corners corners)
    {
        ReadOnlySpan<SKPoint> radii =
        [
            new(corners.BottomLeft, corners.BottomLeft), new(corners.BottomRight, corners.BottomRight),
            new(corners.TopRight, corners.TopRight), new(corners.TopLeft, corners.TopLeft),
        ];
        rounded.SetRectRadii(ToSkia(rect), radii);
    }

    /// <summary>Returns how far a blur reaches. Beyond three times its sigma, it can't be seen.</summary>
    internal static float ReachOf(float blur) => 1.5f * MathF.Max(0, blur) + 1;

    private PaintTrace Note(PaintStep step, Rect rect) => trace!.Draw(step, rect, Opacity, Blend);

    private PaintTrace Note(PaintStep step, MeshSpans mesh) =>
        Note(step, mesh.Bounds).With(mesh.Positions).With(mesh.TexturePlaces).With(mesh.Colors).With(mesh.Triangles);

    private static bool IsWhite(Color color) => color is { R: 1, G: 1, B: 1 };

    private static Rect BoundsFor(Fill fill, VectorPath path) => fill.Gradient is null ? default : path.Bounds;

    private SKPaint Paint(Fill fill, Rect bounds)
    {
        var paint = shape;
        if (fill.Gradient is { } gradient)
        {
            paint = shaded;
            var isColumn = !paint.IsDither && gradient.IsUpright;
            paint.Shader = isColumn ? cache.Column(gradient, bounds, fill.Color) : cache.Shader(gradient, bounds);
            paint.ColorFilter = isColumn || IsWhite(fill.Color) ? null : cache.Tint(fill.Color);
        }
        paint.ColorF = ToSkia(fill.Color.WithAlpha(fill.Color.A * Opacity));
        paint.BlendMode = ToSkia(Blend);
        return paint;
    }

    private void SetStroke(SKPaint paint, float width)
    {
        // Lines no wider than a pixel would look different when only a part of them is painted. So they are drawn wider, but fainter.
        if (isInMemory && LeastWidth() is var least && width < least)
        {
            paint.ColorF = paint.ColorF.WithAlpha(paint.ColorF.Alpha * width / least);
            width = least;
        }
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = width;
        paint.StrokeJoin = SKStrokeJoin.Round;
    }

    private float LeastWidth()
    {
        var space = Canvas.TotalMatrix;
        return 1.01f / MathF.Max(1e-4f, MathF.Sqrt(MathF.Abs(space.ScaleX * space.ScaleY - space.SkewX * space.SkewY)));
    }

    private void SetSoft(float blur, Color color)
    {
        soft.MaskFilter = blur > 0 ? cache.Blur(blur / 2) : null;
        soft.ColorF = ToSkia(color with { A = color.A * Opacity });
        soft.BlendMode = ToSkia(Blend);
    }
}
