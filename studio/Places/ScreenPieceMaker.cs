using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>
/// Makes pictures for parts of screens that are too complex for panels, such as the front of the friends' house,
/// its curtains and the lighthouse of the regatta.
/// </summary>
public sealed class ScreenPieceMaker : IMaker
{
    private static readonly SKColor wall = Shade.Of("#2c4856");

    public IEnumerable<Work> Works(string content)
    {
        foreach (var (name, draw) in RoomThings.All)
            yield return new Work($"Room{name}.png", name,
                file => Picture.Save(file, Nightscape.Width, RoomThings.Height, canvas => RoomThings.Draw(canvas, draw)));
        yield return new Work("FriendsHouse.png", "2", static file => Picture.Save(file, 1080, 640, static canvas => DrawHouse(new Ink(canvas))));
        yield return new Work("WindowCurtains.png", "1", static file => Picture.Save(file, 138, 166, static canvas => DrawCurtains(new Ink(canvas))));
        yield return new Work("Lighthouse.png", "1", static file => Picture.Save(file, 240, 420, static canvas => DrawLighthouse(new Ink(canvas))));
        yield return new Work("TankGarden.png", "1", static file => Picture.Save(file, 437, 245, static canvas => DrawTankGarden(new Ink(canvas))));
        yield return new Work("SnowyRoof.png", "1", static file => Picture.Save(file, 1080, 400, static canvas => DrawSnowyRoof(new Ink(canvas))));
        yield return new Work("Post.png", "1", static file => Picture.Save(file, 330, 220, static canvas => DrawPost(new Ink(canvas))));
    }

    /// <summary>The aquarium: weeds, a toy castle, and light from above.</summary>
    private static void DrawTankGarden(Ink ink)
    {
        foreach (var x in (int[])[40, 150, 300]) ink.Fill([(x, 0, 1), (x + 44, 0, 1), (x + 110, 245, 1), (x + 30, 245, 1)],
            Brush.Down(Shade.Of("#e8fbff").Faded(.2), Shade.Of("#e8fbff").WithAlpha(0)));
        ink.Box(0, 0, 437, 5, "#dff6f6", .6);
        foreach (var x in (int[])[252, 296]) ink.Box(x, 168, 20, 50, Brush.Across(Shade.Of("#7c98a8"), Shade.Of("#3c5a70")));
        ink.Box(268, 184, 32, 34, Brush.Across(Shade.Of("#6a8898"), Shade.Of("#3c5a70")));
        foreach (var x in (int[])[250, 259, 268, 294, 303, 312]) ink.Box(x, 162, 6, 9, "#7c98a8");
        ink.Box(277, 196, 14, 22, "#16303e", 1, 7);
        foreach (var (x, height, lean, colour) in ((int, int, int, string)[])[(22, 92, 12, "#3c9a78"), (40, 62, -8, "#57b488"), (58, 78, 10, "#2f7f6c"),
            (376, 66, -10, "#57b488"), (394, 104, 12, "#3c9a78"), (414, 74, -6, "#2f7f6c")])
        {
            ink.Fill(Outline.Leaf([(x, 222), (x + lean, 222 - height * .4), (x - lean * .6, 222 - height * .7), (x + lean * .4, 222 - height)], 13, .3),
                colour);
        }
        ink.Fill([(0, 214, 1), (90, 208), (210, 218), (330, 208), (437, 216, 1), (437, 245, 1), (0, 245, 1)],
            Brush.Down(Shade.Of("#e4cf9c"), Shade.Of("#a8885a")));
        foreach (var (x, y, r) in ((int, int, int)[])[(96, 60, 4), (104, 38, 3), (92, 84, 3), (350, 90, 4), (344, 66, 3)]) ink.Disc(x, y, r, "#e8fbff", .5);
        foreach (var (x, r) in ((int, int)[])[(120, 9), (138, 6), (206, 7), (352, 8)]) ink.Oval(x, 224, r * 1.5, r, "#7d8c94");
    }

    /// <summary>The highest roof of the city at night, on which raids are fought. Its middle is the highest point, and its lower edge is dark.</summary>
    private static void DrawSnowyRoof(Ink ink)
    {
        ink.Form([(-40, 90, 1), (160, 50), (540, 24), (920, 50), (1120, 90, 1), (1120, 420, 1), (-40, 420, 1)],
            Brush.Down(Shade.Of("#b4c4d6"), Shade.Of("#2c4256")), () =>
        {
            var chance = new Random(4);
            for (var i = 0; i < 26; i++) ink.Oval(chance.Next(0, 1080), 70 + chance.Next(0, 180), 30 + chance.Next(0, 70),
                5 + chance.Next(0, 6), i % 3 == 0 ? "#f4f9fc" : "#7f99b4", .22);
        });
        ink.Box(0, 150, 1080, 250, Brush.Down(Shade.Of("#0a1720").WithAlpha(0), Shade.Of("#0a1720")));
    }

    private static void DrawPost(Ink ink)
    {
        foreach (var (x, y, turn) in ((int, int, int)[])[(92, 134, -7), (234, 140, 8), (166, 88, 2)])
        {
            ink.Within(SKMatrix.CreateRotationDegrees(turn, x, y), () =>
            {
                ink.Blurred(5, () => ink.Box(x - 82, y - 46, 164, 110, "#040c12", 1, 8), .5);
                ink.Box(x - 84, y - 54, 168, 112, Brush.Down(Shade.Of("#f6ecdc"), Shade.Of("#cfc2b4")), 1, 7);
                foreach (var side in (int[])[-1, 1]) ink.Line($"M{x + side * 82} {y + 55}L{x + side * 16} {y + 4}", Shade.Of("#a89888"), 2.5, .7);
                ink.Fill([(x - 82, y - 52, 1), (x + 82, y - 52, 1), (x + 6, y + 14), (x - 6, y + 14)], Brush.Down(Shade.Of("#fff8ec"), Shade.Of("#e2d6c6")));
                ink.Line($"M{x - 82} {y - 52}L{x - 6} {y + 12}Q{x} {y + 16} {x + 6} {y + 12}L{x + 82} {y - 52}", Shade.Of("#a89888"), 2.5, .8);
                ink.Disc(x, y + 8, 15, Brush.Down(Shade.Of("#c04a4c"), Shade.Of("#8a2c34")));
                ink.Disc(x, y + 8, 9, "#a63c42");
                ink.Box(x - 1.5, y + 2, 3, 12, "#e0a09a", .8);
                ink.Box(x - 6, y + 6.5, 12, 3, "#e0a09a", .8);
            });
        }
    }

    /// <summary>
    /// The roof and two storeys without windows, between the neighbouring houses. The lower edge is dark, so that a screen can continue below it.
    /// </summary>
    private static void DrawHouse(Ink ink)
    {
        ink.Blurred(5, () =>
            ink.Fill(Outline.Leaf([(616, 64), (606, 46), (630, 30), (622, 8)], 17), Brush.Down(Shade.Of("#8fa8b4").WithAlpha(0), Shade.Of("#8fa8b4"))), .6);
        ink.Form([(44, 168, 1), (1036, 168, 1), (1036, 640, 1), (44, 640, 1)], Brush.Down(Shade.Lit(wall, .06), Shade.Dark(wall, .25)), () =>
        {
            var chance = new Random(7);
            for (var i = 0; i < 46; i++)
                ink.Box(chance.Next(40, 1000), 190 + 26 * chance.Next(0, 15), 40 + chance.Next(0, 44), 16, i % 2 == 0 ? "#4a6a78" : "#1a3040", .22, 4);
            // The lamps are on the left, so the right corner is in the shade.
            ink.Box(1012, 160, 30, 490, "#0c1c28", .5);
            foreach (var x in (int[])[44, 988])
                for (var row = 0; row < 16; row++) ink.Box(x == 44 ? x : x - row % 2 * 14, 194 + row * 28, 24 + row % 2 * 14, 24,
                    Brush.Across(Shade.Of("#7c95a0"), Shade.Of("#4f6874")), x == 44 ? .9 : .6, 4);
        });
        ink.Box(578, 62, 74, 110, Brush.Across(Shade.Of("#48606e"), Shade.Of("#2a3f4e")));
        ink.Box(566, 56, 98, 16, Brush.Across(Shade.Of("#7c95a0"), Shade.Of("#4f6874")), 1, 4);
        ink.Form([(96, 96, 1), (984, 96, 1), (1064, 178, 1), (16, 178, 1)], Brush.Down(Shade.Of("#5a4a86"), Shade.Of("#33295a")), () =>
        {
            foreach (var y in (int[])[114, 133, 155]) ink.Box(0, y, 1080, 2.5, "#241c48", .5);
        });
        foreach (var (x, y, width, height) in ((int, int, int, int)[])[(22, 176, 1036, 16), (36, 384, 1008, 8)])
        {
            ink.Box(x, y, width, height, Brush.Down(Shade.Of("#8fa8b4"), Shade.Of("#4f6874")), 1, 3);
            ink.Box(44, y + height, 992, 8, "#0c1c28", .35);
        }
        ink.Box(44, 440, 992, 200, Brush.Down(Shade.Of("#0e2029").WithAlpha(0), Shade.Of("#0e2029")));
    }

    private static void DrawCurtains(Ink ink)
    {
        ink.Box(0, 0, 138, 166, "#0e1c2a");
        foreach (var side in (int[])[-1, 1])
        {
            double At(double x) => 69 + side * x;
            ink.Fill([(At(70), 0, 1), (At(-1), 0, 1), (At(3), 60), (At(10), 130), (At(14), 166, 1), (At(70), 166, 1)],
                Brush.Down(Shade.Of("#34526a"), Shade.Of("#1e3448")));
            foreach (var x in (int[])[20, 36, 52])
                ink.Line(FormattableString.Invariant($"M{At(x - 6)} 0Q{At(x - 2)} 90 {At(x + 3)} 166"), Shade.Of("#16283a"), 3, .7);
        }
    }

    /// <summary>The middle of the lighthouse's lamp is 84 below the upper edge.</summary>
    private static void DrawLighthouse(Ink ink)
    {
        ink.Fill([(20, 420, 1), (44, 396), (90, 386), (160, 388), (204, 400), (226, 420, 1)], Brush.Down(Shade.Of("#3a5668"), Shade.Of("#1c3444")));
        ink.Form([(86, 122, 1), (154, 122, 1), (172, 396, 1), (68, 396, 1)], Brush.Across(Shade.Of("#f2f6f4"), Shade.Of("#8ea6b4")), () =>
        {
            foreach (var y in (int[])[150, 232, 314]) ink.Box(50, y, 140, 40, Brush.Across(Shade.Of("#4a6c80"), Shade.Of("#24404f")));
            ink.Box(108, 350, 24, 50, "#1a2f3c", 1, 12);
        });
        ink.Disc(120, 84, 70, Brush.Glow(Shade.Lamp, .75));
        ink.Box(92, 58, 56, 56, Brush.Down(Shade.Of("#fff2c8"), Shade.Of("#f3ac50")), 1, 4);
        foreach (var x in (int[])[104, 120, 136]) ink.Box(x - 1.5, 58, 3, 56, "#7a5030", .6);
        ink.Box(74, 110, 92, 14, Brush.Across(Shade.Of("#7c95a0"), Shade.Of("#3c5564")), 1, 3);
        ink.Fill([(80, 60, 1), (96, 36), (120, 22), (144, 36), (160, 60, 1)], Brush.Across(Shade.Of("#56707e"), Shade.Of("#2a414f")));
        ink.Disc(120, 19, 6, "#b7c9d1");
    }
}
