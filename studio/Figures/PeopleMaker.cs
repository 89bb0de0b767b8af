using System.Text.Json;
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>All pictures of people: portraits, thumbnails, small figures, and the layers that let them speak and blink.</summary>
public sealed class PeopleMaker : IMaker
{
    public IEnumerable<Work> Works(string content)
    {
        foreach (var (who, house) in Cast.Load(Path.Combine(content, "cast")).People)
        {
            var recipe = JsonSerializer.Serialize(who) + JsonSerializer.Serialize(house with { People = [] });
            yield return new Work($"FS{who.Key}.png", recipe, file => Picture.Save(file, Portrait.Width, Portrait.Height, canvas => new Portrait(who, house).Draw(new Ink(canvas))))
            {
                Parts = new() { [""] = [0, 0, 1080, 1600], ["Wide"] = [0, 90, 1080, 620], ["Square"] = [170, 105, 740, 740] },
            };
            yield return new Work($"{who.Key}.png", recipe, file => Framed(file, who, house, 320, 552, new SKRect(150, 80, 930, 1425), .3))
            {
                Parts = new() { [""] = [0, 0, 320, 552], ["Rectangle"] = [0, 0, 320, 552], ["Square"] = [8, 8, 304, 304] },
            };
            yield return new Work($"W{who.Key}.png", recipe, file => Framed(file, who, house, 640, 300, new SKRect(-480, 150, 1560, 1106), .5));
            yield return new Work($"Actor{who.Key}.png", recipe, file => LayerSheet.Save(file, new Portrait(who, house)));
            yield return new Work($"HSS{who.Key}.png", recipe, file => Picture.Save(file, Puppet.Width, Puppet.Height, canvas => SmallFigure.Of(who, house).Draw(new Ink(canvas))));
            yield return new Work($"Small{who.Key}.png", recipe, file => SmallFigure.Of(who, house).Save(file));
            if (who.Short != "") yield return new Work($"HSSFace_{who.Short}.png", recipe, file => Framed(file, who, house, 256, 256, new SKRect(240, 170, 840, 770), .5));
        }
    }

    private static void Framed(string file, Character who, House house, int width, int height, SKRect view, double cy) => Picture.Save(file, width, height, canvas =>
    {
        var ink = new Ink(canvas);
        Portrait.Backdrop(ink, house, width, height, cy, Math.Min(.44, .44 * height / width * (height < width ? 1.1 : 1)));
        canvas.Scale(width / view.Width);
        canvas.Translate(-view.Left, -view.Top);
        new Portrait(who, house).Draw(ink, who.Age < 45 && who.Smirk >= 4 ? Look.All[1] : null);
    });
}
