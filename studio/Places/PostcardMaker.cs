using System.Text.Json;
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>A picture that players collect: a few people at a place, and the things that its text mentions.</summary>
public sealed record Postcard(string Name, string Place, string[] People, string[] Looks, string About)
{
    public const int Width = 1080;
    public const int Height = 1600;
    private const int LedgeTop = 1392;

    /// <summary>Things in front of the people, on a ledge of this colour.</summary>
    public PostcardThing[] Things { get; init; } = [];
    public string Ledge { get; init; } = "#7a5240";

    /// <summary>Things behind the people.</summary>
    public PostcardThing[] Behind { get; init; } = [];

    /// <summary>The opacity of the people.</summary>
    public double Presence { get; init; } = 1;

    private double Scale => People.Length switch { 1 => .98, 2 => .8, 3 => .7, _ => .62 };

    /// <summary>The height of the eyes, round which smaller parts of the picture are cut.</summary>
    public int Eyes => (int)(Height + 30 - 1120 * Scale);

    public void Draw(SKCanvas canvas, Cast cast)
    {
        var ink = new Ink(canvas);
        var place = PlaceMaker.All.FirstOrDefault(x => x.Key == Place).Value ?? throw new InvalidDataException($"{Name}: no place is called \"{Place}\".");
        // The place is blurred and darkened, so that the people stand out.
        ink.Blurred(3, () => ink.Within(SKMatrix.CreateScaleTranslation(1.04f, 1.04f, -22, -440), () => place(ink)));
        ink.Box(0, 0, Width, Height, Brush.Down(Shade.Of("#0a1420").Faded(.12), Shade.Of("#0a1020").Faded(.55)));

        foreach (var thing in Behind) thing.Draw(ink, LedgeTop);

        var count = People.Length;
        using var presence = new SKPaint { Color = SKColors.Black.Faded(Presence) };
        canvas.SaveLayer(presence);
        foreach (var i in Enumerable.Range(0, count).OrderByDescending(i => Math.Abs(i - (count - 1) / 2.0)))
        {
            var (who, house) = cast.Find(People[i]);
            var beside = i - (count - 1) / 2.0;
            double scale = Scale - Math.Abs(beside) * .03;
            double x = Width / 2 + beside * (count == 2 ? 440 : count == 3 ? 330 : 262), foot = Height + 30 + Math.Abs(beside) * 14 - (who.Age < 16 ? -60 : 0);
            ink.Disc(x, foot - 1080 * scale, 420 * scale, Brush.Glow(house.Backdrop, .34));
            var look = Look.Of(Looks[i % Looks.Length]);
            ink.Within(SKMatrix.CreateScaleTranslation((float)scale, (float)scale, (float)(x - 540 * scale), (float)(foot - 1600 * scale)), () => new Portrait(who, house).Draw(ink, look));
        }
        canvas.Restore();
        if (Things.Any(static x => x.Y is null)) DrawLedge(ink);
        foreach (var thing in Things) thing.Draw(ink, LedgeTop);
        ink.Oval(0, Height, 760, 560, Brush.Glow(Shade.Of("#f0a050"), .22));
        ink.Box(0, Height - 260, Width, 260, Brush.Down(Shade.Of("#0a1020").WithAlpha(0), Shade.Of("#0a1020").Faded(.6)));
    }

    private void DrawLedge(Ink ink)
    {
        var colour = Shade.Of(Ledge);
        ink.Box(0, LedgeTop - 34, Width, 60, Brush.Down(Shade.Of("#0a1020").WithAlpha(0), Shade.Of("#0a1020").Faded(.5)));
        ink.Box(0, LedgeTop - 16, Width, 44, Brush.Down(Shade.Lit(colour, .34), colour));
        ink.Box(0, LedgeTop + 28, Width, Height - LedgeTop, Brush.Down(Shade.Dark(colour, .34), Shade.Dark(colour, .6)));
        ink.Box(0, LedgeTop + 28, Width, 9, Shade.Ink, .4);
    }
}

/// <param name="X">The position of the middle.</param>
/// <param name="Y">The position of the lower edge. Without it, the thing stands on the ledge.</param>
public sealed record PostcardThing(string Name, double X, double? Y = null, double Scale = 1.8, double Turn = 0)
{
    public void Draw(Ink ink, double ledge) =>
        ink.Within(SKMatrix.CreateTranslation(-100, -198).PostConcat(SKMatrix.CreateScale((float)Scale, (float)Scale)).PostConcat(SKMatrix.CreateRotationDegrees((float)Turn)).PostConcat(SKMatrix.CreateTranslation((float)X, (float)(Y ?? ledge))),
            () => PostcardThings.Draw(ink, Name));
}

public sealed class PostcardMaker : IMaker
{
    public IEnumerable<Work> Works(string content)
    {
        var cast = Cast.Load(Path.Combine(content, "cast"));
        var cards = Description.Read<Postcard[]>(Path.Combine(content, "postcards.json"));
        foreach (var card in cards)
        {
            var recipe = JsonSerializer.Serialize(card) + string.Concat(card.People.Select(cast.RecipeOf));
            yield return new Work($"FS{card.Name}.png", recipe, file => Save(file, card, cast, Postcard.Width, Postcard.Height, 0))
            { Parts = new() { [""] = [0, 0, 1080, 1600], ["Wide"] = [0, card.Eyes - 300, 1080, 620] } };
            yield return new Work($"{card.Name}.png", recipe, file => Save(file, card, cast, 320, 474, 0))
            {
                Parts = new() { [""] = [0, 0, 320, 474], ["Rectangle"] = [0, 0, 320, 474], ["Square"] = [0, Math.Clamp((card.Eyes - 460) * 320 / Postcard.Width, 0, 154), 320, 320] },
                Aliases = ["Micro" + card.Name],
            };
            yield return new Work($"W{card.Name}.png", recipe, file => Save(file, card, cast, 640, 300, card.Eyes - 240)) { Aliases = ["BTN" + card.Name, "BattleDefeat" + card.Name] };
        }
    }

    private static void Save(string file, Postcard card, Cast cast, int width, int height, float top) => Picture.Save(file, width, height, canvas =>
    {
        canvas.Scale(width / (float)Postcard.Width);
        canvas.Translate(0, -top);
        card.Draw(canvas, cast);
    });
}
