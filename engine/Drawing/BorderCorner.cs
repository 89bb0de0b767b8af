using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>A corner of an upright border, as a picture in memory: in pixels, as the upper left one, of which the others are mirror images.</summary>
/// <param name="X">From the picture's edge to the border.</param>
/// <param name="Across">Of the picture; a line goes on from there.</param>
internal readonly record struct BorderCorner(float X, float Y, float Radius, float Width, int Across, int Down, bool IsRight, bool IsBottom, VertexColor Color)
{
    public SKImage Draw()
    {
        using var surface = SKSurface.Create(new SKImageInfo(Across, Down, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using var paint = new SKPaint { IsAntialias = true, Color = new(Color.Argb) };
        using var path = Build();
        surface.Canvas.Translate(IsRight ? Across : 0, IsBottom ? Down : 0);
        surface.Canvas.Scale(IsRight ? -1 : 1, IsBottom ? -1 : 1);
        surface.Canvas.DrawPath(path, paint);
        return surface.Snapshot();
    }

    private SKPath Build()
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
