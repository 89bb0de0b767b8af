using System.Text.Json;
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>A picture that players collect: a few people at a place, on a good night.</summary>
public sealed record Postcard(string Name, string Place, string[] People, string[] Looks, string About)
{
    public const int Width = 1080;
    public const int Height = 1600;

    private double Scale => People.Length switch { 1 => .98, 2 => .8, 3 => .7, _ => .62 };

    /// <summary>The height at which the eyes are: small cuts of the picture lie round it.</summary>
    public int Eyes => (int)(Height + 30 - 1120 * Scale);

    public void Draw(SKCanvas canvas, Cast cast)
    {
        var ink = new Ink(canvas);
        if (!Places.All.TryGetValue(Place, out var place)) throw new InvalidDataException($"{Name}: no place is called \"{Place}\".");
        // The place a little out of focus and darker, so that the people stand before it.
        ink.Blurred(3, () => ink.Within(SKMatrix.CreateScaleTranslation(1.04f, 1.04f, -22, -440), () => place(ink)));
        ink.Box(0, 0, Width, Height, Brush.Down(Shade.Of("#0a1420").Faded(.12), Shade.Of("#0a1020").Faded(.55)));

        var count = People.Length;
        foreach (var i in Enumerable.Range(0, count).OrderByDescending(i => Math.Abs(i - (count - 1) / 2.0)))
        {
            var (who, house) = cast.Find(People[i]);
            var beside = i - (count - 1) / 2.0;
            double scale = Scale - Math.Abs(beside) * .03;
            double x = Width / 2 + beside * (count == 2 ? 440 : count == 3 ? 330 : 262), foot = Height + 30 + Math.Abs(beside) * 14 - (who.Age < 16 ? -60 : 0);
            ink.Disc(x, foot - 1080 * scale, 420 * scale, Brush.Glow(house.Backdrop, .34));
            var look = Look.All.First(l => l.Name == Looks[i % Looks.Length]);
            ink.Within(SKMatrix.CreateScaleTranslation((float)scale, (float)scale, (float)(x - 540 * scale), (float)(foot - 1600 * scale)), () => new Portrait(who, house).Draw(ink, look));
        }
        ink.Oval(0, Height, 760, 560, Brush.Glow(Shade.Of("#f0a050"), .22));
        ink.Box(0, Height - 260, Width, 260, Brush.Down(Shade.Of("#0a1020").WithAlpha(0), Shade.Of("#0a1020").Faded(.6)));
    }
}

public sealed class PostcardMaker : IMaker
{
    public IEnumerable<Work> Works(string content)
    {
        var cast = Cast.Load(Path.Combine(content, "cast"));
        var cards = Description.Read<Postcard[]>(Path.Combine(content, "postcards.json"));
        var houses = cast.Houses.Select(h => h.Name).ToHashSet();
        foreach (var card in cards)
        {
            var recipe = JsonSerializer.Serialize(card) + string.Concat(card.People.Select(p => JsonSerializer.Serialize(cast.Find(p).Who)));
            yield return new Work($"FS{card.Name}.png", recipe, file => Save(file, card, cast, Postcard.Width, Postcard.Height, 0))
            {
                Parts = new() { [""] = [0, 0, 1080, 1600], ["Wide"] = [0, card.Eyes - 300, 1080, 620] },
                Aliases = houses.Contains(card.Name[2..]) ? ["TutoChara_" + card.Name[2..]] : [],
            };
            yield return new Work($"{card.Name}.png", recipe, file => Save(file, card, cast, 320, 474, 0))
            {
                Parts = new() { [""] = [0, 0, 320, 474], ["Rectangle"] = [0, 0, 320, 474], ["Square"] = [0, Math.Clamp((card.Eyes - 460) * 320 / Postcard.Width, 0, 154), 320, 320] },
                Aliases = ["Micro" + card.Name],
            };
            yield return new Work($"W{card.Name}.png", recipe, file => Save(file, card, cast, 640, 300, card.Eyes - 240)) { Aliases = ["BTN" + card.Name] };
        }
    }

    private static void Save(string file, Postcard card, Cast cast, int width, int height, float top) => Picture.Save(file, width, height, canvas =>
    {
        canvas.Scale(width / (float)Postcard.Width);
        canvas.Translate(0, -top);
        card.Draw(canvas, cast);
    });
}
