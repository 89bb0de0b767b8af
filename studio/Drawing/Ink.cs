using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Paints shapes on a canvas. Every figure, place and icon is drawn with these methods.</summary>
public sealed class Ink(SKCanvas canvas)
{
    private const double Broad = 6;

    public SKCanvas Canvas { get; } = canvas;

    /// <summary>The left and the right edge of a place that is painted for a wide window. The upright screen is in its middle, from 0 to its width.</summary>
    public double Left { get; init; }
    public double Right { get; init; } = Nightscape.Width;

    /// <summary>Moves the points of every outline before it is drawn. Bodies use it to stand in a natural pose.</summary>
    public Func<double, double, (double X, double Y)>? Warp { get; set; }

    public SKPath Path(Dot[] shape) =>
        Outline.Curve(Warp is { } warp ? Array.ConvertAll(shape, d => { var (x, y) = warp(d.X, d.Y); return d.At(x, y); }) : shape);

    public (double X, double Y) Place(double x, double y) => Warp?.Invoke(x, y) ?? (x, y);

    public void Fill(Dot[] shape, Brush brush, double opacity = 1)
    {
        using var path = Path(shape);
        Fill(path, brush, opacity);
    }

    public void Fill(SKPath path, Brush brush, double opacity = 1)
    {
        using var paint = brush.Paint(path.Bounds, opacity);
        Canvas.DrawPath(path, paint);
    }

    public void FillPath(string data, Brush brush, double opacity = 1)
    {
        using var path = SKPath.ParseSvgPathData(data);
        Fill(path, brush, opacity);
    }

    /// <summary>Draws a filled shape, then the contents inside it, then the light on its edges.</summary>
    public void Form(Dot[] shape, Brush fill, Action? inside = null, Rim rim = default)
    {
        using var path = Path(shape);
        Form(path, fill, inside, rim);
    }

    public void Form(SKPath path, Brush fill, Action? inside = null, Rim rim = default)
    {
        Fill(path, fill);
        if (inside is null && !rim.Lamp && !rim.Moon) return;
        Canvas.Save();
        Canvas.ClipPath(path, antialias: true);
        inside?.Invoke();
        var (lampDrop, moonDrop) = rim.Slanted ? (.5, .4) : (.35, .3);
        if (IsSoft && rim.Width >= Broad)
        {
            if (rim.Lamp)
                Edge(path, rim.Width * 2.6, rim.Width * 1.3, Shade.Lamp, rim.Span.LampFrom, rim.Span.LampTo, rim.Slanted, rim.Strength * .82, rim.Width * 1.5);
            if (rim.Moon)
                Edge(path, -rim.Width * 2.3, rim.Width * 1.1, Shade.Moon, rim.Span.MoonFrom, rim.Span.MoonTo, rim.Slanted, rim.Strength * .7, rim.Width * 1.5);
            rim = rim with { Width = rim.Width * .6, Strength = rim.Strength * .5 };
        }
        if (rim.Lamp) Edge(path, rim.Width, rim.Width * lampDrop, Shade.Lamp, rim.Span.LampFrom, rim.Span.LampTo, rim.Slanted, rim.Strength);
        if (rim.Moon) Edge(path, -rim.Width * .8, rim.Width * moonDrop, Shade.Moon, rim.Span.MoonFrom, rim.Span.MoonTo, rim.Slanted, rim.Strength * .85);
        Canvas.Restore();
    }

    /// <summary>Paints everything outside the moved shape. As the canvas is clipped to the shape itself, only a strip along its edge is visible.</summary>
    private void Edge(SKPath path, double dx, double dy, SKColor colour, double from, double to, bool slanted, double strength, double blur = 0)
    {
        using var builder = new SKPathBuilder { FillType = SKPathFillType.EvenOdd };
        builder.AddRect(new SKRect(-9000, -9000, 9000, 9000), SKPathDirection.Clockwise);
        builder.AddPath(path, (float)dx, (float)dy, SKPathAddMode.Append);
        using var outside = builder.Detach();
        var (a, b) = slanted
            ? (new SKPoint(Math.Sign(from) * 165, -150), new SKPoint(Math.Sign(from) * 95, 30))
            : (new SKPoint((float)from, 0), new SKPoint((float)to, 0));
        using var shader = SKShader.CreateLinearGradient(a, b, [colour, colour.WithAlpha(0)], SKShaderTileMode.Clamp);
        using var haze = blur > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, (float)blur) : null;
        using var paint = new SKPaint { IsAntialias = true, Shader = shader, Color = SKColors.Black.Faded(strength), MaskFilter = haze };
        Canvas.DrawPath(outside, paint);
    }

    public void Disc(double x, double y, double r, Brush brush, double opacity = 1) => Oval(x, y, r, r, brush, opacity);

    public void Oval(double x, double y, double rx, double ry, Brush brush, double opacity = 1)
    {
        var bounds = new SKRect((float)(x - rx), (float)(y - ry), (float)(x + rx), (float)(y + ry));
        using var paint = brush.Paint(bounds, opacity);
        Canvas.DrawOval(bounds, paint);
    }

    public void Box(double x, double y, double width, double height, Brush brush, double opacity = 1, double radius = 0)
    {
        var bounds = SKRect.Create((float)x, (float)y, (float)width, (float)height);
        using var paint = brush.Paint(bounds, opacity);
        Canvas.DrawRoundRect(bounds, (float)radius, (float)radius, paint);
    }

    /// <summary>Whether only the middle of a wide place is painted. Effects for the whole place, such as dark corners, are then added later.</summary>
    public bool IsAmid { get; init; }

    public bool IsWide => Left < 0;

    /// <summary>Whether light falls broadly on large shapes instead of drawing a thin line along their edges.</summary>
    public bool IsSoft { get; set; }

    /// <summary>Draws a box from the left to the right edge of the place.</summary>
    public void Band(double y, double height, Brush brush, double opacity = 1) => Box(Left, y, Right - Left, height, brush, opacity);

    public void Line(string data, SKColor colour, double width, double opacity = 1)
    {
        using var path = SKPath.ParseSvgPathData(data);
        Line(path, colour, width, opacity);
    }

    public void Line(SKPath path, SKColor colour, double width, double opacity = 1)
    {
        using var paint = new SKPaint
        {
            IsAntialias = true,
            Style = SKPaintStyle.Stroke,
            StrokeWidth = (float)width,
            Color = colour.Faded(opacity),
            StrokeCap = SKStrokeCap.Round,
            StrokeJoin = SKStrokeJoin.Round,
        };
        Canvas.DrawPath(path, paint);
    }

    /// <summary>Draws a number in simple strokes, as if it were cut into wood.</summary>
    public void Digits(string number, double x, double y, double size, SKColor colour)
    {
        foreach (var digit in number)
        {
            string strokes = digit switch
            {
                '0' => "M.45 0Q.08 0 .08 .5T.45 1T.82 .5T.45 0",
                '1' => "M.3 .2L.55 0V1",
                '2' => "M.1 .22Q.15 0 .45 0Q.8 0 .8 .28Q.8 .5 .1 1H.85",
                '3' => "M.1 .1Q.8 -.15 .75 .25Q.7 .45 .35 .46Q.85 .5 .8 .8Q.7 1.1 .1 .92",
                '5' => "M.8 0H.22L.16 .44Q.8 .28 .8 .68Q.72 1.1 .1 .92",
                '6' => "M.72 0Q.1 .3 .12 .7Q.18 1.04 .5 1Q.86 .92 .8 .64Q.6 .36 .14 .64",
                '7' => "M.1 0H.84L.36 1",
                '8' => "M.45 .46Q.1 .4 .14 .2T.45 0T.76 .2T.45 .46Q.06 .54 .08 .76T.45 1T.82 .76T.45 .46",
                '9' => "M.78 .36Q.6 .62 .3 .54Q.04 .4 .14 .18Q.3 -.06 .6 .02Q.86 .14 .78 .4L.5 1",
                _ => "M.6 1V0L.05 .68H.9",
            };
            Within(SKMatrix.CreateScale((float)size, (float)(size * 1.5)).PostConcat(SKMatrix.CreateTranslation((float)x, (float)y)),
                () => Line(strokes, colour, .13));
            x += size * 1.25;
        }
    }

    public void Moved(double dx, double dy, Action draw) => Within(SKMatrix.CreateTranslation((float)dx, (float)dy), draw);

    public void Within(SKMatrix matrix, Action draw)
    {
        Canvas.Save();
        Canvas.Concat(matrix);
        draw();
        Canvas.Restore();
    }

    public void Clipped(SKPath path, Action draw)
    {
        Canvas.Save();
        Canvas.ClipPath(path, antialias: true);
        draw();
        Canvas.Restore();
    }

    /// <summary>Draws something out of focus.</summary>
    public void Blurred(double radius, Action draw, double opacity = 1)
    {
        using var filter = radius > 0 ? SKImageFilter.CreateBlur((float)radius, (float)radius) : null;
        using var paint = new SKPaint { ImageFilter = filter, Color = SKColors.Black.Faded(opacity) };
        Canvas.SaveLayer(paint);
        draw();
        Canvas.Restore();
    }

    public void Unwarped(Action draw)
    {
        var warp = Warp;
        Warp = null;
        draw();
        Warp = warp;
    }
}
