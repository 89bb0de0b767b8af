using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>The native side of a texture: its picture, the filling made of it, and the surface it is drawn on.</summary>
internal sealed class TextureMemory(SKImage? image, SKSurface? surface = null) : IDisposable
{
    private SKImage? image = image;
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

    public void ForgetImage()
    {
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
