using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>The native side of a texture: its picture, the filling made of it, and the surface it is drawn on.</summary>
internal sealed class TextureMemory(SKImage? image, SKSurface? surface = null) : IDisposable
{
    private SKImage? image = image;
    private readonly List<SKImage> smaller = [];
    private SKShader? shader;

    public SKSurface? Surface { get; private set; } = surface;

    /// <summary>The picture as it is now. Forget it before drawing on the surface, or the surface is copied.</summary>
    public SKImage? Image => image ??= Surface?.Snapshot();

    /// <summary>The picture as a filling, stretched over the square from (0, 0) to (1, 1).</summary>
    public SKShader? UnitShader(bool repeats, SKSamplingOptions sampling)
    {
        if (shader is not null || Image is not { } now)
            return shader;
        var tile = repeats ? SKShaderTileMode.Repeat : SKShaderTileMode.Clamp;
        return shader = SKShader.CreateImage(now, tile, tile, sampling, SKMatrix.CreateScaleTranslation(1f / now.Width, -1f / now.Height, 0, 1));
    }

    /// <summary>The picture in half its size, or halved several times.</summary>
    public SKImage Shrink(int times)
    {
        while (smaller.Count < times)
        {
            var larger = smaller.Count == 0 ? Image! : smaller[^1];
            var info = new SKImageInfo(Math.Max(1, larger.Width / 2), Math.Max(1, larger.Height / 2), SKImageInfo.PlatformColorType, SKAlphaType.Premul);
            var half = SKImage.Create(info);
            using var pixels = half.PeekPixels();
            larger.ScalePixels(pixels, Painter.Plain);
            smaller.Add(half);
        }
        return smaller[times - 1];
    }

    public void ForgetImage()
    {
        foreach (var copy in smaller)
            copy.Dispose();
        smaller.Clear();
        shader?.Dispose();
        shader = null;
        image?.Dispose();
        image = null;
    }

    public void Dispose()
    {
        ForgetImage();
        Surface?.Dispose();
        Surface = null;
    }
}
