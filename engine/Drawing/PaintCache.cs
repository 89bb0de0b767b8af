using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>Native objects that are costly to make and the same in every frame. One per thread, shared by its painters.</summary>
internal sealed class PaintCache
{
    private const int MostOfEach = 1024;

    [ThreadStatic]
    private static PaintCache? ofThisThread;

    /// <summary>The height of a picture that is used as a gradient, in pixels: more than there are steps between two colours.</summary>
    private const int Steps = 512;

    private readonly Dictionary<(ulong Gradient, Rect), SKShader> gradients = [];
    private readonly Dictionary<(ulong Gradient, VertexColor Tint), SKImage> columns = [];
    private readonly Dictionary<(ulong Gradient, VertexColor Tint, float From, float Length), SKShader> stretched = [];
    private readonly Dictionary<BorderCorner, SKImage> corners = [];
    private readonly Dictionary<float, SKMaskFilter> blurs = [];
    private readonly Dictionary<VertexColor, SKColorFilter> tints = [];
    private readonly Dictionary<(VertexColor Tint, VertexColor Light), SKColorFilter> lights = [];

    public static PaintCache OfThisThread => ofThisThread ??= new();

    public PictureCopies Pictures { get; } = new();

    public SKShader Shader(Gradient gradient, Rect bounds)
    {
        if (gradients.TryGetValue((gradient.Look, bounds), out var shader))
            return shader;
        return Keep(gradients, (gradient.Look, bounds), Make(gradient, bounds));
    }

    /// <summary>An upright gradient as a picture one pixel wide: without a graphics card that is fifty times cheaper than to compute each pixel.</summary>
    public SKShader Column(Gradient gradient, Rect bounds, Color tint)
    {
        VertexColor shade = tint.WithAlpha(1);
        var key = (gradient.Look, shade, bounds.Y, bounds.Height);
        if (stretched.TryGetValue(key, out var shader))
            return shader;
        if (!columns.TryGetValue((gradient.Look, shade), out var column))
            column = Keep(columns, (gradient.Look, shade), MakeColumn(gradient, tint.WithAlpha(1)));
        var place = SKMatrix.CreateScaleTranslation(1, -bounds.Height / Steps, 0, bounds.YMax);
        return Keep(stretched, key, SKShader.CreateImage(column, SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, Painter.Plain, place));
    }

    public SKImage Corner(in BorderCorner corner) => corners.TryGetValue(corner, out var drawn) ? drawn : Keep(corners, corner, corner.Draw());

    public SKMaskFilter Blur(float sigma)
    {
        if (blurs.TryGetValue(sigma, out var blur))
            return blur;
        return Keep(blurs, sigma, SKMaskFilter.CreateBlur(SKBlurStyle.Normal, sigma));
    }

    /// <summary>Multiplies red, green and blue. The paint sets the opacity.</summary>
    public SKColorFilter Tint(Color color)
    {
        VertexColor key = color.WithAlpha(1);
        if (tints.TryGetValue(key, out var tint))
            return tint;
        return Keep(tints, key, SKColorFilter.CreateBlendMode(new SKColor(key.Argb), SKBlendMode.Modulate));
    }

    /// <summary>Multiplies with the tint, then adds the light in a way that makes no colour brighter than white.</summary>
    public SKColorFilter Light(Color tint, Color light)
    {
        (VertexColor, VertexColor) key = (tint.WithAlpha(1), light.WithAlpha(1));
        if (lights.TryGetValue(key, out var filter))
            return filter;
        return Keep(lights, key, SKColorFilter.CreateColorMatrix(
        [
            tint.R * (1 - light.R), 0, 0, 0, light.R,
            0, tint.G * (1 - light.G), 0, 0, light.G,
            0, 0, tint.B * (1 - light.B), 0, light.B,
            0, 0, 0, 1, 0,
        ]));
    }

    private static SKImage MakeColumn(Gradient gradient, Color tint)
    {
        using var surface = SKSurface.Create(new SKImageInfo(1, Steps, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using var colors = Make(gradient, new(0, 0, 1, Steps));
        using var filter = SKColorFilter.CreateBlendMode(new SKColor(((VertexColor)tint).Argb), SKBlendMode.Modulate);
        using var paint = new SKPaint { Shader = colors, ColorFilter = filter };
        surface.Canvas.Translate(0, Steps);
        surface.Canvas.Scale(1, -1);
        surface.Canvas.DrawRect(0, 0, 1, Steps, paint);
        return surface.Snapshot();
    }

    private static SKShader Make(Gradient gradient, Rect bounds)
    {
        var colors = new SKColorF[gradient.Stops.Count];
        var positions = new float[gradient.Stops.Count];
        for (var i = 0; i < colors.Length; i++)
        {
            colors[i] = Painter.ToSkia(gradient.Stops[i].Color);
            positions[i] = gradient.Stops[i].Position;
        }
        var from = new SKPoint(bounds.X + gradient.From.X * bounds.Width, bounds.Y + gradient.From.Y * bounds.Height);
        var to = new SKPoint(bounds.X + gradient.To.X * bounds.Width, bounds.Y + gradient.To.Y * bounds.Height);
        return gradient.IsRadial
            ? SKShader.CreateRadialGradient(from, MathF.Max(0.001f, gradient.Radius * bounds.Width), colors, null, positions, SKShaderTileMode.Clamp)
            : SKShader.CreateLinearGradient(from, to, colors, null, positions, SKShaderTileMode.Clamp);
    }

    private static TValue Keep<TKey, TValue>(Dictionary<TKey, TValue> kept, TKey key, TValue value) where TKey : notnull where TValue : IDisposable
    {
        if (kept.Count >= MostOfEach)
        {
            foreach (var old in kept.Values)
                old.Dispose();
            kept.Clear();
        }
        kept.Add(key, value);
        return value;
    }
}
