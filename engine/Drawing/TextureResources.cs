using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>The native objects of a texture: its picture with mipmaps, the shader made from it, and the surface to draw on.</summary>
internal sealed class TextureResources(SKImage? image, SKSurface? surface = null) : IDisposable
{
    /// <summary>
    /// The rows that are read at once. Half and three quarters of them are whole numbers, so that no row of a smaller picture needs two reads.
    /// </summary>
    private const int RowsAtOnce = 64;

    private SKImage? image = image;
    private readonly List<SKImage> mipmaps = [];
    private SKShader? shader;

    public SKSurface? Surface { get; private set; } = surface;

    /// <summary>The picture as it is now. Call <see cref="ReleaseImage"/> before drawing on the surface, or the surface is copied.</summary>
    public SKImage? Image => image ??= Surface?.Snapshot();

    /// <summary>The number of the present picture. Another size of it has another number, as it looks a little different.</summary>
    public uint ImageId => Image?.UniqueId ?? 0;

    /// <summary>Replaces the picture by its first mipmap, if there is one.</summary>
    public bool DropFullSize()
    {
        if (mipmaps.Count == 0)
            return false;
        shader?.Dispose();
        shader = null;
        image!.Dispose();
        image = mipmaps[0];
        mipmaps.RemoveAt(0);
        return true;
    }

    /// <summary>Returns a shader that shows the picture, stretched over the square from (0, 0) to (1, 1).</summary>
    public SKShader? UnitShader(bool repeats, SKSamplingOptions sampling)
    {
        if (shader is not null || Image is not { } now)
            return shader;
        var tile = repeats ? SKShaderTileMode.Repeat : SKShaderTileMode.Clamp;
        return shader = SKShader.CreateImage(now, tile, tile, sampling, SKMatrix.CreateScaleTranslation(1f / now.Width, -1f / now.Height, 0, 1));
    }

    /// <summary>Returns the picture in half its size, or halved several times: once for each level.</summary>
    public SKImage Mipmap(int level)
    {
        while (mipmaps.Count < level)
            mipmaps.Add(Downscale(mipmaps.Count == 0 ? Image! : mipmaps[^1], 0.5f));
        return mipmaps[level - 1];
    }

    /// <summary>
    /// Returns a smaller copy. The graphics library would take fifty times as long, and a list that scrolls fast shows many new pictures in a frame.
    /// </summary>
    /// <param name="size">The fraction of width and height that the copy has.</param>
    public static unsafe SKImage Downscale(SKImage picture, float size)
    {
        var small = AllocateDownscaled(picture.Info.Size, size);
        using var from = picture.PeekPixels();
        using var to = small.PeekPixels();
        var scale = Matrix3x2.CreateScale((float)small.Width / picture.Width, (float)small.Height / picture.Height);
        new ImageSampler(from, SKRect.Create(picture.Width, picture.Height), scale)
            .Sample(SKRectI.Create(small.Width, small.Height), (uint*)to.GetPixels(), small.Width);
        return small;
    }

    /// <summary>Returns a smaller copy of a file's picture. Only some rows of the full size are in memory at a time.</summary>
    /// <param name="size">Half or three quarters of its width and height.</param>
    /// <exception cref="FormatException">It is damaged.</exception>
    public static unsafe SKImage Downscale(PngReader picture, float size)
    {
        var (width, height) = (picture.Size.Width, picture.Size.Height);
        var small = AllocateDownscaled(picture.Size, size);
        using var to = small.PeekPixels();
        var rows = (uint*)NativeMemory.Alloc((nuint)(width * RowsAtOnce), sizeof(uint));
        try
        {
            var line = 0;
            for (var top = 0; line < small.Height; top += RowsAtOnce)
            {
                var count = Math.Min(RowsAtOnce, height - top);
                picture.Read(rows, count);
                var lines = Math.Min((int)MathF.Ceiling(count * size), small.Height - line);
                using var from = new SKPixmap(new(width, count, SKImageInfo.PlatformColorType, SKAlphaType.Premul), (nint)rows);
                var scale = Matrix3x2.CreateScale((float)small.Width / width, (float)lines / count);
                new ImageSampler(from, SKRect.Create(width, count), scale)
                    .Sample(SKRectI.Create(small.Width, lines), (uint*)to.GetPixels() + line * small.Width, small.Width);
                line += lines;
            }
            return small;
        }
        catch (FormatException)
        {
            small.Dispose();
            throw;
        }
        finally
        {
            NativeMemory.Free(rows);
        }
    }

    private static SKImage AllocateDownscaled(SKSizeI whole, float size) =>
        SKImage.Create(new(Math.Max(1, (int)(whole.Width * size)), Math.Max(1, (int)(whole.Height * size)), SKImageInfo.PlatformColorType, SKAlphaType.Premul));

    public void ReleaseImage()
    {
        foreach (var copy in mipmaps)
            copy.Dispose();
        mipmaps.Clear();
        shader?.Dispose();
        shader = null;
        image?.Dispose();
        image = null;
    }

    public void Dispose()
    {
        ReleaseImage();
        Surface?.Dispose();
        Surface = null;
    }
}
