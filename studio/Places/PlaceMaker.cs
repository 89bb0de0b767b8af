using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>The places as full screens, and small for lists.</summary>
public sealed class PlaceMaker : IMaker
{
    public IEnumerable<Work> Works(string content)
    {
        foreach (var (name, draw) in Places.All)
        {
            yield return new Work($"uibg_{name}.png", name, file => Picture.Save(file, Nightscape.Width, Nightscape.Height, canvas => draw(new Ink(canvas))));
            yield return new Work($"HSSBG_{name}.png", name, file => Small(file, draw)) { Aliases = name == "academy" ? ["HSSBG_default"] : [] };
        }
    }

    private static void Small(string file, Action<Ink> draw)
    {
        using var place = Picture.Draw(Nightscape.Width, Nightscape.Height, canvas => draw(new Ink(canvas)));
        Picture.Save(file, 360, 540, canvas => canvas.DrawImage(place, new SKRect(0, 300, 1080, 1920), new SKRect(0, 0, 360, 540), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)));
    }
}
