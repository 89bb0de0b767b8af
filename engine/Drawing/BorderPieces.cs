using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Upright borders in memory, drawn as four lines and four corners whose paths are kept. As one shape, a border takes the library twice as long
/// for a button and ten times as long for a sheet, and as a thin line it comes out differently where only a part of it is painted.
/// </summary>
internal sealed class BorderPieces
{
    private const int Most = 1024;

    /// <summary>Places within a pixel that are told apart. Nobody sees finer ones.</summary>
    private const float Places = 8;

    private readonly Dictionary<Corner, SKPath> kept = [];

    /// <returns>False if it is turned or too small.</returns>
    public bool TryDraw(SKCanvas canvas, Rect rect, float radius, float width, SKPaint paint)
    {
        var space = canvas.TotalMatrix;
        var scale = space.ScaleX;
        if (space.SkewX != 0 || space.SkewY != 0 || space.Persp0 != 0 || space.Persp1 != 0 || space.Persp2 != 1 || scale <= 0 || MathF.Abs(scale + space.ScaleY) > 1e-4f * scale)
            return false;

        (radius, width) = (Round(radius * scale), MathF.Max(width * scale, 1 / Places));
        var edge = new SKRect(
            Round(rect.X * scale + space.TransX), Round(space.TransY - rect.YMax * scale),
            Round(rect.XMax * scale + space.TransX), Round(space.TransY - rect.Y * scale));
        var all = SKRectI.Ceiling(edge, true);
        var (middleX, middleY) = (all.MidX, all.MidY);
        var size = (int)MathF.Ceiling(MathF.Max(radius, width)) + 1;
        var inner = new SKRectI(
            Math.Min(all.Left + size, middleX), Math.Min(all.Top + size, middleY),
            Math.Max(all.Right - size, middleX), Math.Max(all.Bottom - size, middleY));
        if (inner.Left - edge.Left < width || inner.Top - edge.Top < width || edge.Right - inner.Right < width || edge.Bottom - inner.Bottom < width)
            return false;

        var (left, top, right, bottom) = (edge.Left - all.Left, edge.Top - all.Top, all.Right - edge.Right, all.Bottom - edge.Bottom);
        Draw(canvas, all.Left, all.Top, 1, 1, new(left, top, radius, width, inner.Left - all.Left, inner.Top - all.Top), paint);
        Draw(canvas, all.Right, all.Top, -1, 1, new(right, top, radius, width, all.Right - inner.Right, inner.Top - all.Top), paint);
        Draw(canvas, all.Left, all.Bottom, 1, -1, new(left, bottom, radius, width, inner.Left - all.Left, all.Bottom - inner.Bottom), paint);
        Draw(canvas, all.Right, all.Bottom, -1, -1, new(right, bottom, radius, width, all.Right - inner.Right, all.Bottom - inner.Bottom), paint);
        canvas.ResetMatrix();
        if (inner.Width > 0)
        {
            canvas.DrawRect(new(inner.Left, edge.Top, inner.Right, edge.Top + width), paint);
            canvas.DrawRect(new(inner.Left, edge.Bottom - width, inner.Right, edge.Bottom), paint);
        }
        if (inner.Height > 0)
        {
            canvas.DrawRect(new(edge.Left, inner.Top, edge.Left + width, inner.Bottom), paint);
            canvas.DrawRect(new(edge.Right - width, inner.Top, edge.Right, inner.Bottom), paint);
        }
        canvas.SetMatrix(space);
        return true;
    }

    private static float Round(float value) => MathF.Round(value * Places) / Places;

    private void Draw(SKCanvas canvas, int x, int y, int right, int down, in Corner corner, SKPaint paint)
    {
        if (!kept.TryGetValue(corner, out var path))
        {
            if (kept.Count >= Most)
                Forget();
            kept.Add(corner, path = corner.Build());
        }
        var place = SKMatrix.CreateScaleTranslation(right, down, x, y);
        canvas.SetMatrix(place);
        canvas.DrawPath(path, paint);
    }

    private void Forget()
    {
        foreach (var path in kept.Values)
            path.Dispose();
        kept.Clear();
    }

    /// <summary>The upper left one; the others are its mirror images.</summary>
    /// <param name="X">From the first pixel to the border.</param>
    /// <param name="Right">Whole pixels, as the lines begin there.</param>
    private readonly record struct Corner(float X, float Y, float Radius, float Width, int Right, int Bottom)
    {
        public SKPath Build()
        {
            var (across, down) = (MathF.Min(Radius, Right - X), MathF.Min(Radius, Bottom - Y));
            var (x, y) = (X + Width, Y + Width);
            var (innerAcross, innerDown) = (MathF.Max(0, across - Width), MathF.Max(0, down - Width));
            using var path = new SKPathBuilder();
            path.MoveTo(X, Bottom);
            path.LineTo(X, Y + down);
            path.ConicTo(X, Y, X + across, Y, MathF.Sqrt(0.5f));
            path.LineTo(Right, Y);
            path.LineTo(Right, y);
            path.LineTo(x + innerAcross, y);
            path.ConicTo(x, y, x, y + innerDown, MathF.Sqrt(0.5f));
            path.LineTo(x, Bottom);
            path.Close();
            return path.Snapshot();
        }
    }
}
