using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Upright borders in memory, as four lines and four corners whose paths are kept. As one shape, a border takes the library half as long again
/// for a button, and five times as long for a sheet. As a thin line, it comes out differently where only a part of it is painted.
/// </summary>
internal sealed class BorderPieces
{
    private const int Most = 1024;

    private readonly Dictionary<Corner, SKPath> kept = [];

    /// <returns>False if it is turned or too small.</returns>
    public bool TryDraw(SKCanvas canvas, Rect rect, float radius, float width, SKPaint paint)
    {
        var space = canvas.TotalMatrix;
        var scale = space.ScaleX;
        if (space is not { SkewX: 0, SkewY: 0, Persp0: 0, Persp1: 0, Persp2: 1 } || scale <= 0 || MathF.Abs(scale + space.ScaleY) > scale * 1e-4f)
            return false;

        radius = Round(radius * scale);
        width = MathF.Max(Round(width * scale), 0.125f);
        var edge = new SKRect(
            Round(rect.X * scale + space.TransX), Round(space.TransY - rect.YMax * scale),
            Round(rect.XMax * scale + space.TransX), Round(space.TransY - rect.Y * scale));

        // Corners and lines meet between two pixels.
        var all = SKRectI.Ceiling(edge, true);
        var size = (int)MathF.Ceiling(MathF.Max(radius, width)) + 1;
        var inner = new SKRectI(
            Math.Min(all.Left + size, all.MidX), Math.Min(all.Top + size, all.MidY),
            Math.Max(all.Right - size, all.MidX), Math.Max(all.Bottom - size, all.MidY));
        if (MathF.Min(MathF.Min(inner.Left - edge.Left, edge.Right - inner.Right), MathF.Min(inner.Top - edge.Top, edge.Bottom - inner.Bottom)) < width)
            return false;

        for (var i = 0; i < 4; i++)
        {
            var (x, inset, across, right) = i % 2 == 0
                ? (all.Left, edge.Left - all.Left, inner.Left - all.Left, 1)
                : (all.Right, all.Right - edge.Right, all.Right - inner.Right, -1);
            var (y, drop, high, down) = i < 2
                ? (all.Top, edge.Top - all.Top, inner.Top - all.Top, 1)
                : (all.Bottom, all.Bottom - edge.Bottom, all.Bottom - inner.Bottom, -1);
            canvas.SetMatrix(SKMatrix.CreateScaleTranslation(right, down, x, y));
            canvas.DrawPath(Find(new(inset, drop, radius, width, across, high)), paint);
        }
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

    /// <summary>Nobody sees finer places, and fewer corners have to be kept.</summary>
    private static float Round(float pixels) => MathF.Round(pixels * 8) / 8;

    private SKPath Find(in Corner corner)
    {
        if (kept.TryGetValue(corner, out var path))
            return path;
        if (kept.Count >= Most)
        {
            foreach (var old in kept.Values)
                old.Dispose();
            kept.Clear();
        }
        kept.Add(corner, path = corner.Build());
        return path;
    }

    /// <summary>The upper left one; the others are its mirror images.</summary>
    /// <param name="X">From the corner's first pixel to the border.</param>
    /// <param name="Across">Where the lines begin.</param>
    private readonly record struct Corner(float X, float Y, float Radius, float Width, int Across, int Down)
    {
        public SKPath Build()
        {
            // Where a round border has no lines, half a pixel may be missing from the curve.
            var (across, down) = (MathF.Min(Radius, Across - X), MathF.Min(Radius, Down - Y));
            var (x, y) = (X + Width, Y + Width);
            using var path = new SKPathBuilder();
            path.MoveTo(X, Down);
            path.LineTo(X, Y + down);
            path.ConicTo(X, Y, X + across, Y, MathF.Sqrt(0.5f));
            path.LineTo(Across, Y);
            path.LineTo(Across, y);
            path.LineTo(MathF.Max(x, X + across), y);
            path.ConicTo(x, y, x, MathF.Max(y, Y + down), MathF.Sqrt(0.5f));
            path.LineTo(x, Down);
            path.Close();
            return path.Snapshot();
        }
    }
}
