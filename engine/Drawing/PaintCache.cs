using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>Native objects that are costly to make and the same in every frame. One per thread, shared by its painters.</summary>
internal sealed class PaintCache
{
    private const int MostOfEach = 1024;

    [ThreadStatic]
    private static PaintCache? ofThisThread;

    private readonly Dictionary<(Gradient, Rect), SKShader> gradients = [];
    private readonly Dictionary<float, SKMaskFilter> blurs = [];
    private readonly Dictionary<VertexColor, SKColorFilter> tints = [];
    private readonly Dictionary<(VertexColor Tint, VertexColor Light), SKColorFilter> lights = [];

    public static PaintCache OfThisThread => ofThisThread ??= new();

    public SKShader Shader(Gradient gradient, Rect bounds)
    {
        if (gradients.TryGetValue((gradient, bounds), out var shader))
            return shader;
        return Keep(gradients, (gradient, bounds), Make(gradient, bounds));
    }

    public SKMaskFilter Blur(float sigma)
    {
        if (blurs.TryGetValue(sigma, out var blur))
            return blur;
        return Keep(blurs, sigma, SKMaskFilter.CreateBlur(SKBlurStyle.Normal, sigma));
    }

    /// <summary>Multiplies red, green and blue; opacity is left to the paint.</summary>
    public SKColorFilter Tint(Color color)
    {
        VertexColor key = color.WithAlpha(1);
        if (tints.TryGetValue(key, out var tint))
            return tint;
        return Keep(tints, key, SKColorFilter.CreateBlendMode(new SKColor(key.Argb), SKBlendMode.Modulate));
    }

    /// <summary>Multiplies with the tint, then lays the light over it: what is bright can't get brighter than white.</summary>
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
