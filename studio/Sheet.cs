using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Draws many pictures side by side in one file, so that they can be checked.</summary>
public static class Sheet
{
    public static void People(Cast cast, string file, string? only)
    {
        var people = cast.People
            .Where(p => only is null || only.Split(",").Any(o => o == p.House.Name || o == p.Who.Key || o == p.Who.Name || o == p.Who.Short)).ToArray();
        RefuseNone(people, only);
        var columns = Math.Min(8, people.Length);
        var cell = Math.Clamp(2400 / columns, 300, 640);
        var high = (int)(cell * 1.48);
        Picture.Save(file, columns * cell, (people.Length + columns - 1) / columns * high, canvas =>
        {
            for (var i = 0; i < people.Length; i++)
            {
                var (who, house) = people[i];
                canvas.Save();
                canvas.Translate(i % columns * cell, i / columns * high);
                canvas.ClipRect(new SKRect(0, 0, cell - 3, high - 3));
                canvas.Scale(cell / 1080f);
                var ink = new Ink(canvas);
                Portrait.Backdrop(ink, house, 1080, 1600);
                new Portrait(who, house).Draw(ink);
                canvas.Restore();
            }
        });
    }

    public static void Places(string file, string? only, int width = 360)
    {
        var places = PlaceMaker.All.Where(p => only is null || only.Split(",").Contains(p.Key)).ToArray();
        RefuseNone(places, only);
        var high = width * Nightscape.Height / Nightscape.Width;
        var columns = Math.Min(6, places.Length);
        var images = places.AsParallel().AsOrdered()
            .Select(p => Picture.Draw(Nightscape.Width, Nightscape.Height, canvas => p.Value(new Ink(canvas)))).ToArray();
        Picture.Save(file, columns * width, (places.Length + columns - 1) / columns * high, canvas =>
        {
            for (var i = 0; i < images.Length; i++)
                canvas.DrawImage(images[i], SKRect.Create(i % columns * width, i / columns * high, width - 4, high - 4),
                    new SKSamplingOptions(SKCubicResampler.Mitchell));
        });
    }

    /// <summary>Draws the small pictures of the sample world side by side, on the colour of a cell.</summary>
    public static void Icons(string world, string file, string? only, int cell = 110)
    {
        var files = Directory.GetFiles(world, "*.png").Where(f => !Path.GetFileName(f).Contains("Char") && !Path.GetFileName(f).StartsWith("HSS")
            && !Path.GetFileName(f).StartsWith("uibg") && !Path.GetFileName(f).Contains("Hero")
            && (only is null || Path.GetFileName(f).Contains(only, StringComparison.OrdinalIgnoreCase))).Order(StringComparer.Ordinal).ToArray();
        RefuseNone(files, only);
        if (files.Length < 60) cell = 320;
        var columns = 1980 / cell;
        Picture.Save(file, columns * cell, (files.Length + columns - 1) / columns * cell, canvas =>
        {
            canvas.Clear(Shade.Of("#1f3747"));
            for (var i = 0; i < files.Length; i++)
            {
                using var image = SKImage.FromEncodedData(files[i]);
                var k = (cell - 8f) / Math.Max(image.Width, image.Height);
                canvas.DrawImage(image, SKRect.Create(i % columns * cell + 4, i / columns * cell + 4, image.Width * k, image.Height * k),
                    new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            }
        });
    }

    public static void Small(Cast cast, string file, string? only, int cell = 240, int columns = 12)
    {
        var figures = cast.People.Where(p => only is null || p.House.Name == only || p.Who.Short == only).Select(p => SmallFigure.Of(p.Who, p.House))
            .Concat(Creatures.All.Where(c => only is null || c.Key.Contains(only)).Select(c => c.Value())).ToArray();
        RefuseNone(figures, only);
        columns = Math.Min(columns, figures.Length);
        var high = cell * Puppet.Height / Puppet.Width;
        Picture.Save(file, columns * cell, (figures.Length + columns - 1) / columns * high, canvas =>
        {
            canvas.Clear(Shade.Of("#1f3747"));
            for (var i = 0; i < figures.Length; i++)
            {
                canvas.Save();
                canvas.Translate(i % columns * cell, i / columns * high);
                canvas.Scale(cell / (float)Puppet.Width);
                figures[i].Draw(new Ink(canvas));
                canvas.Restore();
            }
        });
    }

    /// <summary>Draws a character in front of a place, as home and stories show it.</summary>
    public static void Stage(Cast cast, string file, string? only)
    {
        var (who, house) = cast.Find(only ?? "CharWesAcademy");
        Picture.Save(file, Nightscape.Width, Nightscape.Height, canvas =>
        {
            var ink = new Ink(canvas);
            Studio.Places.All["academy"](ink);
            canvas.Translate(0, Nightscape.Height - Portrait.Height - 200);
            new Portrait(who, house).Draw(ink, Look.All[1]);
        });
    }

    private static void RefuseNone(Array found, string? only)
    {
        if (found.Length == 0)
            throw new ArgumentException($"There is no \"{only}\" to show.");
    }
}
