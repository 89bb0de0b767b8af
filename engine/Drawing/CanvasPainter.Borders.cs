using SkiaSharp;

namespace Nightlore.Engine;

internal sealed unsafe partial class CanvasPainter
{
    /// <summary>
    /// Draws an upright border in memory as four lines and four corners, which are kept as pictures. As one shape, it takes the library three times
    /// as long for a button and ten times for a sheet, and where it is no wider than a pixel, it comes out differently if only a part is painted.
    /// </summary>
    /// <returns>False if it is turned, scaled or too small.</returns>
    private bool TryDrawInPieces(Rect rect, float radius, float width, Fill fill)
    {
        if (!isInMemory || fill.Gradient is not null)
            return false;
        var space = Canvas.TotalMatrix;
        var scale = PixelsPerUnit;
        if (space is not { SkewX: 0, SkewY: 0, Persp0: 0, Persp1: 0, Persp2: 1 } || !IsNear(space.ScaleX, scale) || !IsNear(space.ScaleY, -scale))
            return false;

        (radius, width) = (radius * scale, width * scale);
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

        Canvas.ResetMatrix();
        SetImagePaint(Color.White.WithAlpha(fill.Color.A));
        for (var i = 0; i < 4; i++)
        {
            var (isRight, isBottom) = (i % 2 == 1, i > 1);
            var (x, inset, across) = isRight
                ? (inner.Right, all.Right - edge.Right, all.Right - inner.Right)
                : (all.Left, edge.Left - all.Left, inner.Left - all.Left);
            var (y, drop, down) = isBottom
                ? (inner.Bottom, all.Bottom - edge.Bottom, all.Bottom - inner.Bottom)
                : (all.Top, edge.Top - all.Top, inner.Top - all.Top);
            var corner = cache.Corner(new(inset, drop, radius, width, across, down, isRight, isBottom, fill.Color.WithAlpha(1)));
            Canvas.DrawImage(corner, x, y, SKSamplingOptions.Default, picture);
        }
        var line = Paint(fill, rect);
        if (inner.Width > 0)
        {
            Canvas.DrawRect(new(inner.Left, edge.Top, inner.Right, edge.Top + width), line);
            Canvas.DrawRect(new(inner.Left, edge.Bottom - width, inner.Right, edge.Bottom), line);
        }
        if (inner.Height > 0)
        {
            Canvas.DrawRect(new(edge.Left, inner.Top, edge.Left + width, inner.Bottom), line);
            Canvas.DrawRect(new(edge.Right - width, inner.Top, edge.Right, inner.Bottom), line);
        }
        Canvas.SetMatrix(space);
        return true;

        static bool IsNear(float a, float b) => MathF.Abs(a - b) < 0.0005f;

        // Finer steps can't be seen, and coarser ones need fewer corners in memory.
        static float Round(float pixels) => MathF.Round(pixels * 8) / 8;
    }
}
