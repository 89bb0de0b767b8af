using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Makes the pictures of the comic: its panels, the things that move in them, and short films.</summary>
public sealed class ComicMaker : IMaker
{
    private const int FramesPerSecond = 12;

    public IEnumerable<Work> Works(string content)
    {
        var cast = Cast.Load(Path.Combine(content, "cast"));
        var people = string.Concat(cast.People.Where(x => x.Who.Short is "Wes" or "Gar" or "Lin" or "Qui" or "Cas" || x.Who.Key == "Hero01")
            .Select(x => Cast.RecipeOf(x.Who, x.House)));
        foreach (var (name, height, draw) in ComicScenes.All)
        {
            // Two panels of these heights stand side by side, so they are drawn at half size.
            var scale = height is 1300 or 900 or 780 ? .5f : 1;
            yield return new Work($"Comic{name}.png", name + height + people,
                file => Picture.Save(file, (int)(Nightscape.Width * scale), (int)(height * scale), canvas =>
            {
                canvas.Scale(scale);
                draw(new Ink(canvas), cast);
            }));
        }
        yield return new Work("ComicPaperBoat.png", "", file => Picture.Save(file, 420, 260, canvas => ComicScenes.PaperBoat(new Ink(canvas), 210, 164, 1)));
        yield return new Work("FilmDuck.webp", "", SaveDuck);
        yield return new Work("FilmLake.webp", "", SaveLake);
    }

    /// <summary>A duck that overtakes a paper boat. The film takes four seconds and repeats.</summary>
    private static void SaveDuck(string file)
    {
        const int Width = 540, Height = 780, Count = 4 * FramesPerSecond;
        using var river = Picture.Draw(Width, Height, canvas => At(canvas, ComicScenes.River));
        using var reeds = Picture.Draw(Width, Height, canvas => At(canvas, ComicScenes.Reeds));
        var pictures = Enumerable.Range(0, Count).Select(i => Picture.Draw(Width, Height, canvas =>
        {
            var t = i / (double)Count;
            var wave = t * Math.Tau;
            canvas.DrawImage(river, 0, 0, SKSamplingOptions.Default);
            At(canvas, ink =>
            {
                for (var k = 0; k < 26; k++)
                {
                    double y = 640 + k * 34, x = (k * 397 + t * 1300 * (1 + k % 2)) % 1300 - 110;
                    ink.Fill(Outline.Leaf([(x - 60 - k * 2, y), (x, y + 2), (x + 60 + k * 2, y)], 5 + k * .2), "#dcebe6", .2);
                }
                ComicScenes.PaperBoat(ink, 560 + 16 * Math.Sin(wave), 930 + 7 * Math.Sin(2 * wave), 1, 4 * Math.Sin(2 * wave + 1));
                ComicScenes.Duck(ink, -260 + 1600 * t, 1130 + 6 * Math.Sin(4 * wave), 1.1);
            });
            canvas.DrawImage(reeds, 0, 0, SKSamplingOptions.Default);
        })).ToArray();
        Picture.SaveFilm(file, pictures, FramesPerSecond, 95);
        foreach (var picture in pictures) picture.Dispose();
    }

    /// <summary>A lake at midnight, seen from a roof. Once, rings run over the water.</summary>
    private static void SaveLake(string file)
    {
        const int Width = 540, Height = 780, Count = 4 * FramesPerSecond;
        using var lake =
            Picture.Draw(Width, Height, canvas => At(canvas, ink => ink.Within(SKMatrix.CreateTranslation(0, -180), () => SeasonPlaces.All["lake"](ink))));
        var pictures = Enumerable.Range(0, Count).Select(i => Picture.Draw(Width, Height, canvas =>
        {
            var t = i / (double)Count;
            canvas.DrawImage(lake, 0, 0, SKSamplingOptions.Default);
            At(canvas, ink =>
            {
                for (var ring = 0; ring < 5; ring++)
                {
                    var age = t - .1 - ring * .07;
                    if (age <= 0) continue;
                    var r = 20 + 820 * age;
                    ink.Line(FormattableString.Invariant($"M{430 - r} 1120a{r} {r * .2} 0 1 0 {2 * r} 0a{r} {r * .2} 0 1 0 {-2 * r} 0"),
                        Shade.Of("#dcebe6"), 7 - ring, .7 * (1 - t));
                }
            });
        })).ToArray();
        Picture.SaveFilm(file, pictures, FramesPerSecond, 95);
        foreach (var picture in pictures) picture.Dispose();
    }

    private static void At(SKCanvas canvas, Action<Ink> draw)
    {
        canvas.Save();
        canvas.Scale(.5f);
        draw(new Ink(canvas));
        canvas.Restore();
    }
}
