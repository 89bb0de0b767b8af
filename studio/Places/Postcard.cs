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
            ink.Within(SKMatrix.CreateScaleTranslation((float)scale, (float)scale, (float)(x - 540 * scale), (float)(foot - 1600 * scale)),
                () => new Portrait(who, house).Draw(ink, look));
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
