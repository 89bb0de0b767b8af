/*
 * Offers the pictures for the phone chat as a list of works, each with a file name, a text that
 * stands for its content and an action that paints it. The photos are built in layers, from a
 * background through objects to a warm glow that lies over everything. Signatures are drawn from a
 * seeded sequence of strokes, and the icon is a separate small picture. Nothing is painted until a
 * work's action is run with a file.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>The photos that characters send by phone, taken in a hurry and from too near, and their signatures.</summary>
public sealed class PhonePictures : IMaker
{
    private const int Width = 960, Height = 690;

    /// <summary>
    /// This is an iterator: even the cast is loaded only when a caller begins to go through the
    /// works, and again for each new pass.
    /// </summary>
    public IEnumerable<Work> Works(string content)
    {
        var cast = Cast.Load(Path.Combine(content, "cast"));
        var rafael = cast.Find("CharRafAcademy");
        yield return new Work("ChatTeapot.png", "3", file => Picture.Save(file, Width, Height, canvas => Teapot(new Ink(canvas))));
        yield return new Work("ChatBowls.png", "3", file => Picture.Save(file, Width, Height, canvas => Bowls(new Ink(canvas))));
        // The recipe of the character is part of the text, so that a change to it also changes
        // this work's text.
        yield return new Work("ChatSurprised.png", "2" + Cast.RecipeOf(rafael.Who, rafael.House),
            file => Picture.Save(file, Width, Height, canvas => Surprised(new Ink(canvas), rafael.Who, rafael.House)));
        // Each pass of the loop has its own variables, so an action that runs later still uses its
        // own seed and opacity.
        foreach (var (name, seed, opacity) in ((string, int, double)[])[("Dre", 5, 1), ("Cas", 11, .22)])
            yield return new Work($"SIN{name}.png", $"{seed} {opacity}",
                file => Picture.Save(file, 420, 120, canvas => Signature(new Ink(canvas), seed, opacity)));
        yield return new Work("NobodyChatIcon.png", "2", file => Picture.Save(file, 256, 256, canvas => Nobody(new Ink(canvas))));
    }

    /// <summary>
    /// The place is scaled first and moved afterwards, so x and y are in photo units. With scale 1,
    /// -60 and -900, the photo's upper left corner shows the point (60, 900) of the place.
    /// </summary>
    private static void Room(Ink ink, string place, double scale, double x, double y) =>
        ink.Blurred(5, () => ink.Within(SKMatrix.CreateScaleTranslation((float)scale, (float)scale, (float)x, (float)y), () => Places.All[place](ink)));

    private static void Teapot(Ink ink)
    {
        Room(ink, "commonroom", 1, -60, -900);
        // The table top covers the lower part of the blurred room, and the shadow must follow
        // before the creature that stands on it.
        ink.Box(0, 560, Width, 140, Brush.Down(Shade.Of("#8a5a40"), Shade.Of("#3a2428")));
        ink.Oval(520, 590, 330, 26, "#120a14", .5);
        ink.Within(SKMatrix.CreateScaleTranslation(1.18f, 1.18f, 262, -92), () => Creatures.All["monTeapotDragon"]().Draw(ink));
        ink.Disc(860, 80, 360, Brush.Glow(Shade.Of("#f0a850"), .35));
    }

    /// <summary>Two bowls of soup, and a wet footprint at the edge.</summary>
    private static void Bowls(Ink ink)
    {
        ink.Box(0, 0, Width, Height, Brush.Across(Shade.Of("#8a5c44"), Shade.Of("#5a3a38")));
        // The joints lie at 110, 260, 410 and 560; the next would be at 710, below the photo.
        for (var y = 110; y < Height; y += 150) ink.Box(0, y, Width, 5, "#2a181c", .5);
        foreach (var (x, y, soup) in ((double, double, string)[])[(300, 330, "#e8a04c"), (640, 270, "#e8a04c")])
        {
            ink.Blurred(12, () => ink.Oval(x + 16, y + 26, 170, 160, "#140a10", .6));
            ink.Disc(x, y, 162, Brush.Down(Shade.Of("#d8e4e8"), Shade.Of("#7f9aa8")));
            ink.Disc(x, y, 138, "#46606e");
            // The soup lies 6 lower than the bowl, so 16 of the inner wall shows at the far side
            // and only 4 at the near side.
            ink.Disc(x, y + 6, 128, Brush.Down(Shade.Of(soup), Shade.Of("#b8603c")));
            foreach (var (dx, dy, r) in ((double, double, double)[])[(-50, -30, 20), (34, 22, 24), (10, -58, 13), (-20, 52, 16)])
                ink.Disc(x + dx, y + dy, r, "#f6cf7a", .8);
            ink.Fill(Leaf([(x - 70, y - 70), (x - 10, y - 96), (x + 56, y - 84)], 14), "#fff2d0", .5);
        }
        ink.Form(Limb(470, 520, 9, 520, 150, 7), Brush.Down(Shade.Of("#e8d0a0"), Shade.Of("#9a7450")));
        ink.Oval(524, 128, 36, 50, Brush.Down(Shade.Of("#e8d0a0"), Shade.Of("#9a7450")));
        // The print is written upright and then turned by 24 degrees around (850, 560), so its
        // parts keep their places to each other.
        ink.Within(SKMatrix.CreateRotationDegrees(24, 850, 560), () =>
        {
            ink.Fill([(806, 560), (800, 470), (836, 410), (884, 424), (902, 490), (886, 570), (846, 588)], "#20303c", .62);
            ink.Fill([(820, 612), (872, 606), (880, 660), (848, 690), (816, 664)], "#20303c", .62);
            ink.Fill(Leaf([(822, 540), (818, 480), (842, 432)], 9), "#bfe0ec", .7);
            ink.Disc(910, 640, 9, "#20303c", .6);
        });
        ink.Disc(80, 40, 520, Brush.Glow(Shade.Of("#f0a850"), .32));
    }

    private static void Surprised(Ink ink, Character who, House house)
    {
        ink.Box(0, 0, Width, Height, Brush.Across(Shade.Of("#3c4a5c"), Shade.Of("#1c2636")));
        // The closed door.
        ink.Box(560, -40, 380, 780, Brush.Across(Shade.Of("#7a4c38"), Shade.Of("#4c2c2c")), 1, 12);
        foreach (var (y, h) in ((double, double)[])[(40, 270), (360, 300)])
            ink.Box(610, y, 280, h, Brush.Down(Shade.Of("#5c3830"), Shade.Of("#8a5842")), 1, 10);
        ink.Disc(600, 350, 22, Brush.Down(Shade.Of("#f0d090"), Shade.Of("#8a6440")));
        // The photo ends at 690, so only the upper half of this strip remains, as light under the
        // door.
        ink.Box(560, 686, 380, 8, "#ffd890", .9);
        // The portrait's middle at 540 lands at 540 * .86 - 150, about 314, to the left of the
        // door.
        ink.Within(SKMatrix.CreateScaleTranslation(.86f, .86f, -150, -90), () => new Portrait(who, house).Draw(ink, Look.Of("Surprised")));
        ink.Disc(740, 720, 420, Brush.Glow(Shade.Of("#f0a850"), .3));
    }

    /// <summary>An illegible signature.</summary>
    private static void Signature(Ink ink, int seed, double opacity)
    {
        // The same seed gives the same strokes. One more call of Next in the loop would change the
        // letters after it.
        var chance = new Random(seed);
        using var path = new SKPathBuilder();
        path.MoveTo(24, 86);
        path.CubicTo(20, 10, 84, -6, 66, 92);
        for (var x = 70f; x < 330; x += 26)
        {
            // About one stroke in four is a tall one of 70; the others rise by 26 to 41.
            var rise = chance.Next(4) == 0 ? 70 : 26 + chance.Next(16);
            path.CubicTo(x + 4, 84 - rise, x + 20, 80 - rise, x + 26, 84);
        }
        // The ten strokes end at x 330. From there the line runs back to 40 and underlines the
        // name.
        path.CubicTo(390, 100, 300, 116, 40, 104);
        using var line = path.Detach();
        ink.Line(line, Shade.Of("#20304c"), 5, opacity);
    }

    /// <summary>The icon of the chat partner "Nobody": a light on still water.</summary>
    private static void Nobody(Ink ink)
    {
        ink.Box(0, 0, 256, 256, Brush.Down(Shade.Of("#14283a"), Shade.Of("#0a1622")));
        ink.Disc(128, 110, 120, Brush.Glow(Shade.Of("#7fb0c8"), .3));
        // A ring consists of two half ellipses, because an arc that ends where it starts draws
        // nothing. The height is a fraction, such as 29.24 for 86, and needs a decimal point in
        // any culture.
        foreach (var (r, opacity) in ((double, double)[])[(86, .25), (58, .4), (30, .6)])
            ink.Line(FormattableString.Invariant($"M{128 - r} 140A{r} {r * .34} 0 1 0 {128 + r} 140A{r} {r * .34} 0 1 0 {128 - r} 140"),
                Shade.Of("#bfe0ec"), 5, opacity);
        ink.Fill([(128, 52, 1), (142, 92), (128, 106), (114, 92)], Brush.Down(Shade.Of("#e8fbff"), Shade.Of("#6aa8c0")));
    }
}
