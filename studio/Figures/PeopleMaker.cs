using System.Text.Json;
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Makes all pictures of people: portraits, thumbnails, small figures, and the layers with which they speak and blink.</summary>
public sealed class PeopleMaker : IMaker
{
    public IEnumerable<Work> Works(string content)
    {
        var cast = Cast.Load(Path.Combine(content, "cast"));
        foreach (var house in cast.Houses)
            yield return new Work($"BTNSD{house.Name}.png", JsonSerializer.Serialize(house),
                file => Button(file, house, [.. house.People.Select(p => SmallFigure.Of(p, house))]));
        foreach (var (who, house) in cast.People)
        {
            var recipe = Cast.RecipeOf(who, house);
            yield return new Work($"FS{who.Key}.png", recipe,
                file => Picture.Save(file, Portrait.Width, Portrait.Height, canvas => new Portrait(who, house).Draw(new Ink(canvas))))
            {
                Parts = new() { [""] = [0, 0, 1080, 1600], ["Wide"] = [0, 90, 1080, 620], ["Square"] = [170, 105, 740, 740] },
            };
            yield return new Work($"{who.Key}.png", recipe, file => Framed(file, who, house, 320, 552, new SKRect(150, 80, 930, 1425), .3))
            {
                Parts = new() { [""] = [0, 0, 320, 552], ["Rectangle"] = [0, 0, 320, 552], ["Square"] = [8, 8, 304, 304] },
                Aliases = who.Short == "" ? ["Micro" + who.Key] : ["Micro" + who.Key, $"TN_CHAR{who.Short}Profile", $"TN_CHAR{who.Key}Profile"],
            };
            yield return new Work($"W{who.Key}.png", recipe,
                file => Framed(file, who, house, 640, 300, new SKRect(-480, 150, 1560, 1106), .5))
            { Aliases = ["BTN" + who.Key, "BattleDefeat" + who.Key] };
            yield return new Work($"Actor{who.Key}.png", recipe, file => LayerSheet.Save(file, new Portrait(who, house)));
            yield return new Work($"HSS{who.Key}.png", recipe,
                file => Picture.Save(file, Puppet.Width, Puppet.Height, canvas => SmallFigure.Of(who, house).Draw(new Ink(canvas))));
            yield return new Work($"Small{who.Key}.png", recipe, file => SmallFigure.Of(who, house).Save(file));
            yield return new Work($"Walker{who.Key}.png", recipe, file => SmallFigure.Studying(who, house).Save(file, .4f, who.Manner));
            if (who.Key == $"Char{who.Short}Academy")
                yield return new Work($"SmallChar{who.Short}Pajama.png", recipe, file => SmallFigure.InNightClothes(who, house).Save(file));
            if (who.Short != "") yield return new Work($"HSSFace_{who.Short}.png", recipe,
                file => Framed(file, who, house, 256, 256, new SKRect(240, 170, 840, 770), .5))
            { Aliases = [who.Short + "ChatIcon"] };
            if (who.Short != "") yield return new Work($"BTNSD{who.Short}House.png", recipe,
                file => Button(file, house, SmallFigure.Of(who, house)))
            { Aliases = [$"BTNSD{who.Short}Raid"] };
        }
    }

    /// <summary>Small figures on a wide button, 480 x 260.</summary>
    private static void Button(string file, House house, params Puppet[] puppets) => Picture.Save(file, 480, 260, canvas =>
    {
        Portrait.Backdrop(new Ink(canvas), house, 480, 260, .56, .3);
        canvas.Translate(240 - puppets.Length * 54 - 36, 14);
        canvas.Scale(.46f);
        foreach (var puppet in puppets)
        {
            puppet.Draw(new Ink(canvas));
            canvas.Translate(240, 0);
        }
    });

    private static void Framed(string file, Character who, House house, int width, int height, SKRect view, double cy) =>
        Picture.Save(file, width, height, canvas =>
        {
            var ink = new Ink(canvas);
            Portrait.Backdrop(ink, house, width, height, cy, Math.Min(.44, .44 * height / width * (height < width ? 1.1 : 1)));
            canvas.Scale(width / view.Width);
            canvas.Translate(-view.Left, -view.Top);
            new Portrait(who, house).Draw(ink, who.Age < 45 && who.Smirk >= 4 ? Look.All[1] : null);
        });
}
