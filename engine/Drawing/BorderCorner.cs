using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// A corner of an upright border, as a picture in memory. All measures are in pixels, for the upper left corner; the others are mirror images of it.
/// </summary>
/// <param name="X">The distance from the picture's edge to the border.</param>
/// <param name="Across">The width of the picture. Beyond it, the border continues as a straight line.</param>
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
        // If a round border has no straight lines, the curve may be half a pixel larger than the picture.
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
