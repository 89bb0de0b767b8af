using System.Runtime.InteropServices;
using System.Text.Json;
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>
/// Saves a picture as separate layers, each cut to its visible part and packed into one file. A list beside it contains the place of each
/// piece in the file and on the stage, so that an actor can show another face by drawing other pieces.
/// </summary>
public static class LayerSheet
{
    private const int Gap = 2;

    /// <summary>How far the layers extend below and beside the stage, because some actors are shown higher and need more of the body.</summary>
    private const int Below = 250;
    private const int Beside = 140;

    /// <summary>A layer's visible part: its place in the packed file (x, y, width, height) and on the stage.</summary>
    public sealed record Piece(SKImage Image, int[] From, int[] To)
    {
        public void DrawTo(SKCanvas canvas)
        {
            canvas.DrawImage(Image, From[0], From[1], SKSamplingOptions.Default);
            Image.Dispose();
        }
    }

    public static void Save(string file, Portrait portrait)
    {
        var layers = portrait.Layers().ToArray();
        var (pieces, width, height) = Cut(Portrait.Width + 2 * Beside, Portrait.Height + Below, Array.ConvertAll(layers, l => new Action<Ink>(ink =>
        {
            ink.Canvas.Save();
            ink.Canvas.Translate(Beside, 0);
            l.Draw(ink);
            ink.Canvas.Restore();
        })));
        foreach (var piece in pieces) if (piece is not null) piece.To[0] -= Beside;
        Picture.Save(file, width, height, canvas =>
        {
            foreach (var piece in pieces) piece?.DrawTo(canvas);
        });
        var list = layers.Zip(pieces).Where(p => p.Second is not null)
            .Select(p => new { p.First.Name, p.First.Choice, p.First.Pivot, p.First.Inside, p.Second!.From, p.Second.To });
        var (x, y, scale) = portrait.Face;
        File.WriteAllText(Path.ChangeExtension(file, ".json"), JsonSerializer.Serialize(new
        {
            Size = new[] { Portrait.Width, Portrait.Height },
            Portrait.Neck,
            Face = new[] { x, y, scale },
            Turn = portrait.Who.HeadTurn,
            portrait.Who.Manner,
            Layers = list,
        }));
    }

    /// <returns>One piece per layer, null for layers without a visible part, and the size of the packed picture.</returns>
    public static (Piece?[] Pieces, int Width, int Height) Cut(int width, int height, Action<Ink>[] layers)
    {
        using var stage = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        var ink = new Ink(stage.Canvas);
        var pieces = new Piece?[layers.Length];
        for (var i = 0; i < layers.Length; i++)
        {
            stage.Canvas.Clear();
            layers[i](ink);
            using var pixels = stage.PeekPixels();
            if (Visible(pixels) is { } area) pieces[i] = new(stage.Snapshot(area), [0, 0, area.Width, area.Height], [area.Left, area.Top]);
        }

        // Tall pieces are placed first, each at the lowest free height, which leaves few gaps.
        var wide = Math.Max(width * 9 / 8, pieces.Max(p => p?.From[2] ?? 0) + 2 * Gap);
        var filled = new int[wide];
        foreach (var piece in pieces.OfType<Piece>().OrderByDescending(p => p.From[3]))
        {
            var (x, y) = LowestPlace(filled, piece.From[2] + Gap);
            (piece.From[0], piece.From[1]) = (x + Gap, y + Gap);
            filled.AsSpan(x, piece.From[2] + Gap).Fill(y + Gap + piece.From[3]);
        }
        return (pieces, wide, filled.Max() + Gap);
    }

    private static (int X, int Y) LowestPlace(int[] filled, int wide)
    {
        var best = (X: 0, Y: int.MaxValue);
        for (var x = 0; x + wide <= filled.Length - Gap; x += 4)
        {
            var y = 0;
            foreach (var height in filled.AsSpan(x, wide))
            {
                y = Math.Max(y, height);
                if (y >= best.Y) break;
            }
            if (y < best.Y) best = (x, y);
        }
        return best;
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
}
