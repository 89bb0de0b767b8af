using System.Numerics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>Edges that keep their size when a sprite is stretched, in pixels of its texture.</summary>
public readonly record struct SpriteBorder(float Left, float Bottom, float Right, float Top);

/// <summary>A texture, or a part of one, and how it is to be shown.</summary>
public sealed class Sprite
{
    private const int MaxPixels = 2048;
    private const int MaxSizes = 16;

    private readonly Dictionary<(SKSizeI Size, bool WithCenter), Texture> stretched = [];
    private SKImage? stretchedFrom;

    /// <param name="part">In pixels from the texture's lower left corner; the whole texture if left out.</param>
    public Sprite(Texture texture, Rect? part = null)
    {
        Texture = texture;
        Part = part ?? texture.Bounds;
    }

    public Texture Texture { get; }
    public Rect Part { get; }
    public string Name { get; init; } = "";
    public SpriteBorder Border { get; init; }

    /// <summary>The point that is placed at the object's position, as a fraction of the size.</summary>
    public Vector2 Pivot { get; init; } = new(0.5f, 0.5f);

    public float PixelsPerUnit { get; init; } = 100;

    public Vector2 Size => Part.Size;

    /// <summary>The area that it covers in the world, around its pivot.</summary>
    public Rect WorldBounds =>
        new(-Pivot.X * Part.Width / PixelsPerUnit, -Pivot.Y * Part.Height / PixelsPerUnit, Part.Width / PixelsPerUnit, Part.Height / PixelsPerUnit);

    /// <summary>The part in fractions of the texture, as meshes need it.</summary>
    public Rect TextureCoordinates => new(Part.X / Texture.Width, Part.Y / Texture.Height, Part.Width / Texture.Width, Part.Height / Texture.Height);

    /// <summary>Returns a small blurred copy, to be drawn as large as the sprite.</summary>
    /// <param name="width">In pixels.</param>
    /// <param name="radius">In pixels of the copy.</param>
    public Texture CopyOutOfFocus(int width, float radius)
    {
        var height = Math.Max(1, (int)MathF.Round(width * Part.Height / Part.Width));
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var surface = SKSurface.Create(info);
        if (Texture.FullSizeImage is { } image)
        {
            // The picture's edge is repeated beyond it, or the edge would fade out.
            using var blur = SKImageFilter.CreateBlur(radius, radius, SKShaderTileMode.Clamp);
            using var paint = new SKPaint { ImageFilter = blur };
            var part = SKRect.Create(Part.X, Texture.Height - Part.YMax, Part.Width, Part.Height);
            surface.Canvas.DrawImage(image, part, new SKRect(0, 0, width, height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
        }
        using var pixels = surface.PeekPixels();
        return Texture.FromPixels(width, height, pixels.GetPixelSpan());
    }

    /// <summary>Returns the sprite in another size, with its border as wide as before. Some sizes are kept, as several objects may show the sprite.</summary>
    internal Texture? Stretch(Vector2 size, bool withCenter)
    {
        var pixels = new SKSizeI((int)Math.Clamp(MathF.Round(size.X), 1, MaxPixels), (int)Math.Clamp(MathF.Round(size.Y), 1, MaxPixels));
        if (Texture.FullSizeImage is not { } image)
            return null;
        if (stretchedFrom != image || stretched.Count == MaxSizes)
        {
            foreach (var copy in stretched.Values)
                copy.Dispose();
            stretched.Clear();
        }
        stretchedFrom = image;
        if (stretched.TryGetValue((pixels, withCenter), out var picture))
            return picture;

        using var surface = SKSurface.Create(new SKImageInfo(pixels.Width, pixels.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        surface.Canvas.DrawImageLattice(image, Slice(withCenter ? SKLatticeRectType.Default : SKLatticeRectType.Transparent),
            SKRect.Create(pixels), SKFilterMode.Linear);
        using var drawn = surface.PeekPixels();
        return stretched[(pixels, withCenter)] = Texture.FromPixels(pixels.Width, pixels.Height, drawn.GetPixelSpan());
    }

    /// <summary>Drops copies in other sizes that weren't drawn since the last call.</summary>
    /// <returns>The bytes that the remaining copies use.</returns>
    internal long EvictUnused()
    {
        var loaded = 0L;
        foreach (var (size, copy) in stretched)
        {
            if (copy.WasUsed())
            {
                loaded += copy.BytesLoaded;
                continue;
            }
            copy.Dispose();
            stretched.Remove(size);
        }
        return loaded;
    }

    private SKLattice Slice(SKLatticeRectType center)
    {
        var left = (int)Part.X;
        var top = (int)(Texture.Height - Part.YMax);
        var right = left + (int)Part.Width;
        var bottom = top + (int)Part.Height;
        const SKLatticeRectType shown = SKLatticeRectType.Default;
        return new()
        {
            Bounds = new(left, top, right, bottom),
            XDivs = [left + (int)Border.Left, right - (int)Border.Right],
            YDivs = [top + (int)Border.Top, bottom - (int)Border.Bottom],
            RectTypes = [shown, shown, shown, shown, center, shown, shown, shown, shown],
            Colors = new SKColor[9],
        };
    }
}
