using System.Runtime.InteropServices;
using System.Text.Json;
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>
/// A portrait taken apart: every layer, cut to what is visible, packed into one picture. A list beside it tells where each
/// piece lies and where it belongs on the stage, so an actor changes a face by drawing other pieces.
/// </summary>
public static class LayerSheet
{
    private const int Gap = 2;

    public sealed record Piece(string Name, string? Choice, int[] From, int[] To);

    public static void Save(string file, Portrait portrait)
    {
        using var stage = SKSurface.Create(new SKImageInfo(Portrait.Width, Portrait.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        var ink = new Ink(stage.Canvas);
        var cuts = new List<(Layer Layer, SKRectI Area, SKImage Image)>();
        foreach (var layer in portrait.Layers())
        {
            stage.Canvas.Clear();
            layer.Draw(ink);
            using var pixels = stage.PeekPixels();
            if (Visible(pixels) is not { } area) continue;
            cuts.Add((layer, area, stage.Snapshot(area)));
        }

        var (places, width, height) = Pack([.. cuts.Select(c => c.Area)]);
        var pieces = new Piece[cuts.Count];
        Picture.Save(file, width, height, canvas =>
        {
            for (var i = 0; i < pieces.Length; i++)
            {
                var (layer, area, image) = cuts[i];
                canvas.DrawImage(image, places[i].X, places[i].Y, SKSamplingOptions.Default);
                image.Dispose();
                pieces[i] = new(layer.Name, layer.Choice, [places[i].X, places[i].Y, area.Width, area.Height], [area.Left, area.Top]);
            }
        });
        File.WriteAllText(Path.ChangeExtension(file, ".json"), JsonSerializer.Serialize(new { Size = new[] { Portrait.Width, Portrait.Height }, Neck = Portrait.Neck, Layers = pieces }));
    }

    private static SKRectI? Visible(SKPixmap pixels)
    {
        var all = MemoryMarshal.Cast<byte, uint>(pixels.GetPixelSpan());
        int left = pixels.Width, right = -1, top = -1, bottom = -1;
        for (var y = 0; y < pixels.Height; y++)
        {
            var row = all.Slice(y * pixels.Width, pixels.Width);
            var first = row.IndexOfAnyExcept(0u);
            if (first < 0) continue;
            if (top < 0) top = y;
            bottom = y;
            left = Math.Min(left, first);
            right = Math.Max(right, row.LastIndexOfAnyExcept(0u));
        }
        return top < 0 ? null : new SKRectI(left, top, right + 1, bottom + 1);
    }

    /// <summary>Tall ones first, in rows: wastes little, as most pieces are eyes and mouths of one height.</summary>
    private static (SKPointI[] Places, int Width, int Height) Pack(SKRectI[] areas)
    {
        var width = Math.Max(1400, areas.Max(a => a.Width) + 2 * Gap);
        var places = new SKPointI[areas.Length];
        int x = Gap, y = Gap, row = 0;
        foreach (var i in Enumerable.Range(0, areas.Length).OrderByDescending(i => areas[i].Height))
        {
            if (x + areas[i].Width + Gap > width)
            {
                x = Gap;
                y += row + Gap;
                row = 0;
            }
            places[i] = new(x, y);
            x += areas[i].Width + Gap;
            row = Math.Max(row, areas[i].Height);
        }
        return (places, width, y + row + Gap);
    }
}
