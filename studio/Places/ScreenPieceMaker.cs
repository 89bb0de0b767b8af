using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Pieces of which screens are built, and which panels can't draw: the front of the house where friends live, its curtains, the lighthouse of the regatta.</summary>
public sealed class ScreenPieceMaker : IMaker
{
    private static readonly SKColor wall = Shade.Of("#2c4856");

    public IEnumerable<Work> Works(string content)
    {
        yield return new Work("FriendsHouse.png", "1", static file => Picture.Save(file, 1080, 640, static canvas => DrawHouse(new Ink(canvas))));
        yield return new Work("WindowCurtains.png", "1", static file => Picture.Save(file, 138, 166, static canvas => DrawCurtains(new Ink(canvas))));
        yield return new Work("Lighthouse.png", "1", static file => Picture.Save(file, 240, 420, static canvas => DrawLighthouse(new Ink(canvas))));
    }

    /// <summary>Roof and two storeys without windows. It ends in the dark, so that a screen can go on below it.</summary>
    private static void DrawHouse(Ink ink)
    {
        ink.Blurred(7, () => ink.Line("M620 60C600 34 664 20 640 -20", Shade.Of("#8fa8b4"), 26), .45);
        ink.Box(0, 168, 1080, 472, Brush.Down(Shade.Lit(wall, .06), Shade.Dark(wall, .25)));
        var chance = new Random(7);
        for (var i = 0; i < 46; i++)
            ink.Box(chance.Next(0, 1040), 190 + 26 * chance.Next(0, 15), 40 + chance.Next(0, 44), 16, i % 2 == 0 ? "#4a6a78" : "#1a3040", .22, 4);
        ink.Box(578, 62, 74, 110, Brush.Across(Shade.Of("#48606e"), Shade.Of("#2a3f4e")));
        ink.Box(566, 56, 98, 16, Brush.Across(Shade.Of("#7c95a0"), Shade.Of("#4f6874")), 1, 4);
        ink.Form([(66, 108, 1), (1014, 108, 1), (1110, 178, 1), (-30, 178, 1)], Brush.Down(Shade.Of("#5a4a86"), Shade.Of("#33295a")), () =>
        {
            foreach (var y in (int[])[124, 140, 158]) ink.Box(0, y, 1080, 2.5, "#241c48", .5);
        });
        foreach (var (y, height) in ((int, int)[])[(176, 16), (384, 8)])
        {
            ink.Box(0, y, 1080, height, Brush.Down(Shade.Of("#8fa8b4"), Shade.Of("#4f6874")));
            ink.Box(0, y + height, 1080, 8, "#0c1c28", .35);
        }
        ink.Box(0, 440, 1080, 200, Brush.Down(Shade.Of("#0e2029").WithAlpha(0), Shade.Of("#0e2029")));
    }

    private static void DrawCurtains(Ink ink)
    {
        ink.Box(0, 0, 138, 166, "#0e1c2a");
        foreach (var side in (int[])[-1, 1])
        {
            double At(double x) => 69 + side * x;
            ink.Fill([(At(70), 0, 1), (At(-1), 0, 1), (At(3), 60), (At(10), 130), (At(14), 166, 1), (At(70), 166, 1)], Brush.Down(Shade.Of("#34526a"), Shade.Of("#1e3448")));
            foreach (var x in (int[])[20, 36, 52])
                ink.Line(FormattableString.Invariant($"M{At(x - 6)} 0Q{At(x - 2)} 90 {At(x + 3)} 166"), Shade.Of("#16283a"), 3, .7);
        }
    }

    /// <summary>The lamp's middle lies 84 below the upper edge.</summary>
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
