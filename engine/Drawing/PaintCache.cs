/*
 * Builds shaders, colour filters, blur filters and small images on first request and hands the
 * same object out again for an equal key. Each lookup method tries its dictionary, and on a miss
 * makes the object and stores it through Add, which also limits the dictionary's size. Vertical
 * gradients take two steps: a ramp image per gradient and tint, then a shader that places this
 * image at a certain height. The cache owns what it returns, so callers must not dispose it, and
 * should fetch it again for each use, as a later miss may dispose it.
 */
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>Native objects that are costly to make and the same in every frame. One per thread, shared by its painters.</summary>
internal sealed class PaintCache
{
    /// <summary>
    /// Applies to each dictionary by itself, not to their sum.
    /// </summary>
    private const int MaxEntries = 1024;

    /// <summary>
    /// An initializer on a thread-static field would run for one thread only, so OfThisThread fills
    /// it on demand.
    /// </summary>
    [ThreadStatic]
    private static PaintCache? ofThisThread;

    /// <summary>The height of a gradient's ramp, in pixels: more than there are steps between two colours.</summary>
    private const int RampLength = 512;

    private readonly Dictionary<(ulong Gradient, Rect), SKShader> gradients = [];
    private readonly Dictionary<(ulong Gradient, VertexColor Tint), SKImage> ramps = [];
    /// <summary>
    /// Holds no x or width: the ramp is one pixel wide and clamped, so the shader looks the same at
    /// every x.
    /// </summary>
    private readonly Dictionary<(ulong Gradient, VertexColor Tint, float From, float Length), SKShader> rampShaders = [];
    private readonly Dictionary<BorderCorner, SKImage> corners = [];
    private readonly Dictionary<float, SKMaskFilter> blurs = [];
    private readonly Dictionary<VertexColor, SKColorFilter> tints = [];
    private readonly Dictionary<(VertexColor Tint, VertexColor Light), SKColorFilter> lights = [];

    public static PaintCache OfThisThread => ofThisThread ??= new();

    public ScaledImageCache ScaledImages { get; } = new();

    public SKShader Shader(Gradient gradient, Rect bounds)
    {
        if (gradients.TryGetValue((gradient.Hash, bounds), out var shader))
            return shader;
        return Add(gradients, (gradient.Hash, bounds), Make(gradient, bounds));
    }

    /// <summary>
    /// A vertical gradient as a ramp, a picture one pixel wide: without a graphics card that is fifty times cheaper than to compute each pixel.
    /// </summary>
    public SKShader RampShader(Gradient gradient, Rect bounds, Color tint)
    {
        // Opacity is left out of the key, so a shape that fades keeps using one ramp.
        VertexColor shade = tint.WithAlpha(1);
        var key = (gradient.Hash, shade, bounds.Y, bounds.Height);
        if (rampShaders.TryGetValue(key, out var shader))
            return shader;
        if (!ramps.TryGetValue((gradient.Hash, shade), out var ramp))
            ramp = Add(ramps, (gradient.Hash, shade), MakeRamp(gradient, tint.WithAlpha(1)));
        // Row 0 of the ramp lands on YMax and its end on Y. With Y = 10 and a height of 100, row 0
        // goes to 110 and row 512 to 110 - 512 * 100 / 512 = 10.
        var place = SKMatrix.CreateScaleTranslation(1, -bounds.Height / RampLength, 0, bounds.YMax);
        return Add(rampShaders, key, SKShader.CreateImage(ramp, SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, Painter.Bilinear, place));
    }

    public SKImage Corner(in BorderCorner corner) => corners.TryGetValue(corner, out var drawn) ? drawn : Add(corners, corner, corner.Draw());

    public SKMaskFilter Blur(float sigma)
    {
        if (blurs.TryGetValue(sigma, out var blur))
            return blur;
        return Add(blurs, sigma, SKMaskFilter.CreateBlur(SKBlurStyle.Normal, sigma));
    }

    /// <summary>Multiplies red, green and blue. The paint sets the opacity.</summary>
    public SKColorFilter Tint(Color color)
    {
        VertexColor key = color.WithAlpha(1);
        if (tints.TryGetValue(key, out var tint))
            return tint;
        return Add(tints, key, SKColorFilter.CreateBlendMode(new SKColor(key.Argb), SKBlendMode.Modulate));
    }

    /// <summary>Multiplies with the tint, then adds the light in a way that makes no colour brighter than white.</summary>
    public SKColorFilter Light(Color tint, Color light)
    {
        (VertexColor, VertexColor) key = (tint.WithAlpha(1), light.WithAlpha(1));
        if (lights.TryGetValue(key, out var filter))
            return filter;
        // Each channel becomes c * tint * (1 - light) + light. With c = 0.8, tint 1 and light 0.5
        // that is 0.9, and c = 1 stays at 1. The last row keeps alpha as it is.
        return Add(lights, key, SKColorFilter.CreateColorMatrix(
        [
            tint.R * (1 - light.R), 0, 0, 0, light.R,
            0, tint.G * (1 - light.G), 0, 0, light.G,
            0, 0, tint.B * (1 - light.B), 0, light.B,
            0, 0, 0, 1, 0,
        ]));
    }

    private static SKImage MakeRamp(Gradient gradient, Color tint)
    {
        using var surface = SKSurface.Create(new SKImageInfo(1, RampLength, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using var colors = Make(gradient, new(0, 0, 1, RampLength));
        using var filter = SKColorFilter.CreateBlendMode(new SKColor(((VertexColor)tint).Argb), SKBlendMode.Modulate);
        using var paint = new SKPaint { Shader = colors, ColorFilter = filter };
        // Turns the y axis up, so that the gradient's top is in row 0, as RampShader's matrix
        // expects.
        surface.Canvas.Translate(0, RampLength);
        surface.Canvas.Scale(1, -1);
        surface.Canvas.DrawRect(0, 0, 1, RampLength, paint);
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
        // From and To are fractions of the bounds: 0.5 with X = 10 and a width of 200 gives 110.
        var from = new SKPoint(bounds.X + gradient.From.X * bounds.Width, bounds.Y + gradient.From.Y * bounds.Height);
        var to = new SKPoint(bounds.X + gradient.To.X * bounds.Width, bounds.Y + gradient.To.Y * bounds.Height);
        // The radius follows the width alone, so the gradient stays a circle in bounds that aren't
        // square. The minimum keeps it above zero for empty bounds.
        return gradient.IsRadial
            ? SKShader.CreateRadialGradient(from, MathF.Max(0.001f, gradient.Radius * bounds.Width), colors, null, positions, SKShaderTileMode.Clamp)
            : SKShader.CreateLinearGradient(from, to, colors, null, positions, SKShaderTileMode.Clamp);
    }

    private static TValue Add<TKey, TValue>(Dictionary<TKey, TValue> kept, TKey key, TValue value) where TKey : notnull where TValue : IDisposable
    {
        // Drops everything at once instead of tracking use. The new value is added afterwards, so
        // it survives.
        if (kept.Count >= MaxEntries)
        {
            foreach (var old in kept.Values)
                old.Dispose();
            kept.Clear();
        }
        kept.Add(key, value);
        return value;
    }
}
