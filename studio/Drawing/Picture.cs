/*
 * Renders drawings in memory and writes them out as PNG stills or as an animated WebP. A drawing
 * passes from a canvas callback through Draw to an SKImage, which the Save methods encode. Data is
 * encoded before a file is touched and written under a temporary name, so the target changes only
 * in the final move.
 */
using SkiaSharp;

namespace Nightlore.Studio;

public static class Picture
{
    public static SKImage Draw(int width, int height, Action<SKCanvas> draw)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        draw(surface.Canvas);
        return surface.Snapshot();
    }

    public static void Save(string file, int width, int height, Action<SKCanvas> draw)
    {
        using var image = Draw(width, height, draw);
        Save(file, image);
    }

    /// <summary>Saves a picture. An interrupted run leaves no incomplete file.</summary>
    public static void Save(string file, SKImage image)
    {
        using var pixels = image.PeekPixels();
        using var data = pixels.Encode(new SKPngEncoderOptions(SKPngEncoderFilterFlags.Sub, 4)) ?? throw new IOException($"{file} could not be encoded.");
        var half = file + ".half";
        // The stream must be closed before the move, hence the using block around this one
        // statement.
        using (var stream = File.Create(half)) data.SaveTo(stream);
        File.Move(half, file, overwrite: true);
    }

    /// <summary>Saves a film made of pictures of the same size. An interrupted run leaves no incomplete file.</summary>
    public static void SaveFilm(string file, IEnumerable<SKImage> pictures, int framesPerSecond, int quality)
    {
        // The 1.0 forces a fractional division: 25 frames per second give 40 ms each, where
        // integers would give 0.
        var each = TimeSpan.FromSeconds(1.0 / framesPerSecond);
        using var film = SKWebpEncoder.EncodeAnimated([.. pictures.Select(x => new SKWebpEncoderFrame(x, each))],
            new SKWebpEncoderOptions(SKWebpEncoderCompression.Lossy, quality))
            ?? throw new IOException($"{file} could not be encoded.");
        var half = file + ".half";
        using (var stream = File.Create(half)) film.SaveTo(stream);
        File.Move(half, file, overwrite: true);
    }
}
