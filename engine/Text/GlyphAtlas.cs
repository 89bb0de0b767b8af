using SkiaSharp;

namespace Nightlore.Engine;

/// <param name="Pixels">The size at which the glyph is drawn into the atlas.</param>
/// <param name="Stroke">How far its outline reaches out, in pixels; 0 for the glyph itself.</param>
/// <param name="Blur">In pixels.</param>
internal readonly record struct GlyphKey(TextFace Face, ushort Glyph, int Pixels, float Stroke, float Blur);

/// <param name="TextureCoordinates">Where the glyph is in the atlas, as texture coordinates.</param>
/// <param name="Bounds">The rect that this picture covers in a text of size 1, relative to the glyph's origin.</param>
internal readonly record struct AtlasGlyph(Rect TextureCoordinates, Rect Bounds);

/// <summary>White pictures of glyphs, for texts whose characters move or change colour one by one.</summary>
internal sealed class GlyphAtlas : Texture
{
    private const int Side = 1024;
    private const int LargestGlyph = 256;

    private readonly Dictionary<GlyphKey, AtlasGlyph> glyphs = [];
    private readonly SKCanvas canvas;
    private readonly SKPaint paint = new() { IsAntialias = true, Color = SKColors.White, StrokeJoin = SKStrokeJoin.Round };
    private readonly SKTextBlobBuilder blobs = new();
    private int x;
    private int y;
    private int rowHeight;

    public GlyphAtlas() : base(Side, Side)
    {
        var surface = SKSurface.Create(new SKImageInfo(Side, Side, SKColorType.Rgba8888, SKAlphaType.Premul));
        Resources = new(null, surface);
        canvas = surface.Canvas;
        Clear();
    }

    /// <summary>A completely white area, for drawing lines.</summary>
    public Rect White { get; } = new(1.5f / Side, (Side - 2.5f) / Side, 1f / Side, 1f / Side);

    internal override SKSamplingOptions Sampling => Painter.Bilinear;

    /// <summary>Rounds up to steps of four pixels, so that a growing text doesn't fill the atlas with every size.</summary>
    public static int PixelsFor(float size) => Math.Clamp((int)MathF.Ceiling(size / 4) * 4, 8, LargestGlyph);

    /// <summary>Returns false when the atlas is full. The caller then draws what was found so far, clears the atlas and tries again.</summary>
    public bool TryGet(in GlyphKey key, out AtlasGlyph glyph)
    {
        if (glyphs.TryGetValue(key, out glyph))
            return true;

        var bounds = key.Face.Font.BoundsOf(key.Glyph);
        if (bounds.Width <= 0 || bounds.Height <= 0)
        {
            glyphs.Add(key, glyph);
            return true;
        }

        var edge = 2 + key.Stroke + key.Blur + (key.Face.Embolden ? key.Pixels / 24f : 0);
        var slant = key.Face.Slant ? 0.2f * bounds.YMax * key.Pixels : 0;
        var left = (int)MathF.Floor(bounds.XMin * key.Pixels - edge);
        var right = (int)MathF.Ceiling(bounds.XMax * key.Pixels + edge + slant);
        var bottom = (int)MathF.Floor(bounds.YMin * key.Pixels - edge);
        var top = (int)MathF.Ceiling(bounds.YMax * key.Pixels + edge);
        if (!Allocate(Math.Min(right - left, Side), Math.Min(top - bottom, Side), out var atX, out var atY))
            return false;

        Draw(key, atX - left, atY + top);
        var width = right - left;
        var height = top - bottom;
        var unit = 1f / key.Pixels;
        glyph = new(
            new((float)atX / Side, (float)(Side - atY - height) / Side, (float)width / Side, (float)height / Side),
            new(left * unit, bottom * unit, width * unit, height * unit));
        glyphs.Add(key, glyph);
        return true;
    }

    public void Clear()
    {
        Resources!.ReleaseImage();
        glyphs.Clear();
        canvas.Clear();
        paint.Style = SKPaintStyle.Fill;
        paint.MaskFilter = null;
        canvas.DrawRect(0, 0, 4, 4, paint);
        x = 5;
        y = 0;
        rowHeight = 5;
    }

    public override void Dispose()
    {
        paint.Dispose();
        blobs.Dispose();
        base.Dispose();
    }

    private void Draw(in GlyphKey key, float originX, float originY)
    {
        Resources!.ReleaseImage();
        var run = blobs.AllocateRawPositionedRun(key.Face.Font.At(key.Pixels, key.Face.Embolden, key.Face.Slant), 1, null);
        run.Glyphs[0] = key.Glyph;
        run.Positions[0] = new(0, 0);
        using var blob = blobs.Build();

        paint.Style = key.Stroke > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        paint.StrokeWidth = key.Stroke * 2;
        paint.MaskFilter = key.Blur > 0 ? PaintCache.OfThisThread.Blur(key.Blur / 2) : null;
        canvas.DrawText(blob, originX, originY, paint);
    }

    private bool Allocate(int width, int height, out int atX, out int atY)
    {
        if (x + width > Side)
        {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        (atX, atY) = (x, y);
        if (y + height > Side)
            return false;
        x += width + 1;
        rowHeight = Math.Max(rowHeight, height + 1);
        return true;
    }
}
