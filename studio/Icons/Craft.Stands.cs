using SkiaSharp;

namespace Nightlore.Studio;

public static partial class Craft
{
    /// <summary>
    /// The things on the pages of the specials. They are large there, and small on the buttons, whose pictures have the same names after "BTN".
    /// </summary>
    public static readonly Dictionary<string, Action<Ink>> Stands = new()
    {
        ["EggNest"] = ink => Brooder(ink, null, 0),
        ["EggR"] = ink => Brooder(ink, C("#cfe0d4"), 0),
        ["EggSR"] = ink => Brooder(ink, C("#dfe2ee"), 1),
        ["EggSSR"] = ink => Brooder(ink, C("#f4e0b0"), 2),
        ["StandLantern"] = Lantern,
        ["StandLanternGlass"] = static ink => Lantern(ink, hasBars: false),
        ["StandFountain"] = ink => Buildings["BrassFountain"](ink),
        ["StandBell"] = ink => Buildings["BellThatIsLate"](ink),
        ["StandFlowers"] = ink =>
        {
            foreach (var (x, y, scale, colour) in ((double, double, float, string)[])[(-52, -24, .5f, "#84bdeb"),
                (52, -28, .5f, "#f3ac50"), (0, -52, .62f, "#e88ad0")])
            {
                ink.Moved(x, y, () => ink.Within(SKMatrix.CreateScale(scale, scale), () => Flower(ink, C(colour))));
            }
            ink.Form([(-54, 22, 1), (54, 22, 1), (42, 108, 1), (-42, 108, 1)], Brush.Down(C("#5c9aa8"), C("#2c5468")),
                () => Round(ink, C("#5c9aa8"), 0, 56), edge);
            ink.Box(-60, 12, 120, 18, Brush.Down(C("#8cc4cc"), C("#4a7c90")), 1, 8);
        },
        ["StandMarket"] = ink =>
        {
            foreach (var x in (double[])[-86, 78]) ink.Box(x, -48, 8, 150, Brush.Down(C("#b07c5c"), C("#6c4440")));
            ink.Box(-98, 42, 196, 60, Brush.Down(C("#a46c54"), C("#5c3844")), 1, 6);
            ink.Box(-104, 34, 208, 14, Brush.Down(C("#d8a07c"), C("#94604c")), 1, 6);
            for (var i = 0; i < 4; i++) Stone(ink, -66 + i * 44, 20, 15, C(((string[])["#5fb4ff", "#f0c060", "#e88ad0", "#8fe0a8"])[i]), 6, 1.1);
            for (var i = 0; i < 6; i++)
            {
                var (top, x) = (-84 + i * 28, -108 + i * 36);
                ink.Form([(top, -98, 1), (top + 28, -98, 1), (x + 36, -46, 1), (x + 18, -34), (x, -46, 1)],
                    i % 2 == 0 ? Brush.Down(C("#f4806a"), C("#a43c4c")) : Brush.Down(C("#fff0d4"), C("#c8b49a")), null, edge);
            }
            foreach (var x in (double[])[-50, 50]) { ink.Disc(x, -14, 26, Brush.Glow(C("#ffd890"), .8)); ink.Disc(x, -14, 8, "#fff6d0"); }
        },
        ["StandRaid"] = ink =>
        {
            ink.Within(SKMatrix.CreateScale(.42f, .42f).PostConcat(SKMatrix.CreateTranslation(-105, -78)), () => SmallBed(ink, 1));
            foreach (var (x, y, r) in ((double, double, double)[])[(-84, -66, 18), (0, -88, 24), (84, -66, 18)])
            {
                ink.Disc(x, y, r * 1.5, Brush.Glow(C("#ffd890"), .7));
                Star(ink, x, y, r, Brush.Down(C("#fff4cc"), C("#f0b850")));
            }
        },
        ["StandWeek"] = ink =>
        {
            ink.Line("M-112 -66Q0 20 112 -66", C("#8c6c5c"), 4);
            for (var i = 0; i < 7; i++)
            {
                var along = .1 + i * .8 / 6;
                var (x, y) = (-112 + 224 * along, -46 + 172 * along * (1 - along));
                var isLit = i < 4;
                if (isLit)
                {
                    ink.Disc(x, y, 34, Brush.Glow(C("#ffc878"), .7));
                    Present(ink, x, y + 46 + i % 2 * 10, C(((string[])["#e0708a", "#5fa8c8", "#8fc88c", "#b48ae0"])[i]));
                }
                ink.Form([(x - 12, y - 14, 1), (x + 12, y - 14, 1), (x + 15, y + 14, 1), (x - 15, y + 14, 1)],
                    isLit ? Brush.Down(C("#fff2c0"), C("#f3ac50")) : Brush.Down(C("#4a6c80"), C("#1e3848")), null, edge);
                ink.Box(x - 14, y - 20, 28, 7, C("#6c4c48"), 1, 3);
            }
        },
        ["StandNotice"] = ink =>
        {
            ink.Form([(-106, -82, 1), (106, -82, 1), (106, 70, 1), (-106, 70, 1)], Brush.Down(C("#b8845c"), C("#6c4440")), null, edge);
            ink.Box(-92, -68, 184, 124, Brush.Down(C("#8a6450"), C("#5c403c")), 1, 4);
            foreach (var (x, y, w, h, tilt, paper) in ((double, double, double, double, float, string)[])[(-80, -54, 70, 88, -4, "#f2f6f3"),
                (4, -58, 76, 54, 3, "#ffe7bd"), (12, 6, 64, 40, -3, "#c3d0d1")])
            {
                ink.Within(SKMatrix.CreateRotationDegrees(tilt, (float)(x + w / 2), (float)(y + h / 2)), () =>
                {
                    ink.Box(x + 3, y + 5, w, h, Shade.Night, .4, 3);
                    ink.Box(x, y, w, h, Brush.Down(C(paper), Shade.Dark(C(paper), .15)), 1, 3);
                    for (var line = y + 18; line < y + h - 8; line += 12) ink.Box(x + 9, line, w - 18 - (line % 3) * 6, 4, C("#5c7480"), .6, 2);
                    ink.Disc(x + w / 2, y + 5, 5, C("#f4806a"));
                });
            }
            foreach (var x in (double[])[-70, 62]) ink.Box(x, 70, 10, 46, Brush.Down(C("#94604c"), C("#5c3844")));
        },
    };

    /// <summary>A present on a string, which is long enough for any lamp.</summary>
    private static void Present(Ink ink, double x, double y, SKColor paper)
    {
        ink.Line(FormattableString.Invariant($"M{x} {y - 50}V{y}"), C("#fff0d4"), 2);
        ink.Box(x - 12, y - 12, 24, 24, Brush.Down(Shade.Lit(paper, .25), Shade.Dark(paper, .25)), 1, 3);
        ink.Box(x - 2.5, y - 12, 5, 24, C("#fff0d4"));
        ink.Box(x - 12, y - 2.5, 24, 5, C("#fff0d4"));
        foreach (var side in (int[])[-1, 1])
            ink.Line(FormattableString.Invariant($"M{x} {y - 12}C{x + side * 3} {y - 20} {x + side * 11} {y - 19} {x} {y - 12}"), C("#fff0d4"), 2.4);
    }

    /// <summary>An egg in a scarf over a small flame. With each step it shines more and has more cracks.</summary>
    private static void Brooder(Ink ink, SKColor? egg, int step)
    {
        ink.Moved(0, -22, () => ink.Disc(0, 0, 104 + step * 8, Brush.Glow(C(step == 0 ? "#ffb070" : "#ffd890"), .3 + .22 * step)));
        ink.Oval(0, 118, 84, 8, Shade.Night, .5);
        ink.Form([(-44, 66, 1), (44, 66, 1), (60, 116, 1), (-60, 116, 1)], Brush.Down(C("#c88a54"), C("#7c4c34")), () => Round(ink, C("#c88a54"), 0, 60), edge);
        ink.Disc(0, 93, 17, C("#4a2c28"));
        ink.Fill([(-10, 103), (-8, 92), (0, 78, 1), (8, 92), (10, 103), (0, 107)], Brush.Down(C("#fff2c0"), C("#f3903c")));

        if (egg is { } shell)
            Shell(ink, shell, step);
        else
            ink.Oval(0, 42, 66, 16, Brush.Down(C("#1c3c48"), C("#2c6c7a")));

        ink.Form([(40, 52), (66, 58), (78, 104, 1), (56, 108, 1), (44, 80)], Brush.Down(C("#3f8c98"), C("#24545f")), null, edge);
        ink.Form([(-78, 36), (-40, 44), (0, 47), (40, 44), (78, 34), (76, 58), (40, 72), (0, 76), (-40, 72), (-76, 58)],
            Brush.Down(C("#57aab4"), C("#2c6c7a")), () =>
        {
            for (var x = -72; x <= 72; x += 12) ink.Line(FormattableString.Invariant($"M{x} 34Q{x + 5} 56 {x - 2} 78"), C("#24545f"), 2.4, .6);
        }, edge);
        if (step == 2)
            foreach (var (x, y, r) in ((double, double, double)[])[(-84, -70, 16), (82, -92, 12), (92, -20, 9), (-96, 0, 8)]) Star(ink, x, y, r, "#fff6d0");
    }

    private static void Shell(Ink ink, SKColor shell, int step)
    {
        ink.Form([(0, -116), (46, -72), (64, -8), (52, 46), (0, 66), (-52, 46), (-64, -8), (-46, -72)],
            Brush.Down(Shade.Lit(shell, .35), Shade.Mix(Shade.Dark(shell, .12), "#ffb870", .2 + .12 * step)), () =>
        {
            foreach (var (x, y, r) in ((double, double, double)[])[(-30, -62, 9), (16, -84, 7), (34, -40, 10), (-44, -14, 8),
                (-14, -30, 6), (40, 8, 9), (8, 20, 8), (-26, 22, 10)])
            {
                ink.Oval(x, y, r, r * .82, C("#6c9c94"), .55);
            }
            Round(ink, shell, 0, 66);
            ink.Oval(0, 52, 70, 34, Brush.Glow(C("#ffc070"), .55));
        }, edge);
        string[] cracks = ["M-30 -28L-16 -40L-6 -26L8 -40", "M8 -40L20 -30L32 -42M-6 -26L-2 -10L8 -6",
            "M-30 -28L-44 -34M32 -42L44 -34M8 -6L4 8L16 16M-16 -40L-20 -56"];
        for (var i = 0; i <= step && step > 0; i++)
        {
            ink.Line(cracks[i], C("#ffd070"), 5, .6);
            ink.Line(cracks[i], C("#7c4c34"), 2.2);
        }
    }

    private static void Lantern(Ink ink) => Lantern(ink, hasBars: true);

    /// <param name="hasBars">Whether the bars are drawn. Where the lantern turns, the page moves them itself.</param>
    private static void Lantern(Ink ink, bool hasBars)
    {
        ink.Disc(0, 6, 118, Brush.Glow(C("#ffb45e"), .75));
        ink.Line("M-22 -84Q-22 -112 0 -112Q22 -112 22 -84", C("#7c2c40"), 6);
        ink.Form([(-18, -92, 1), (18, -92, 1), (62, -52, 1), (-62, -52, 1)], Brush.Down(C("#f4806a"), C("#b0485a")), null, edge);
        ink.Form([(-54, -52, 1), (54, -52, 1), (44, 76, 1), (-44, 76, 1)], Brush.Down(C("#fff4cc"), C("#ff9d45")), () =>
        {
            ink.Disc(0, 24, 52, Brush.Glow(C("#fffbe8"), .95));
            ink.Fill([(0, -30, 1), (16, 20), (12, 44), (0, 52), (-12, 44), (-16, 20)], "#fffdf0");
            foreach (var x in hasBars ? (double[])[-23, 23] : []) ink.Box(x - 3, -60, 6, 150, C("#7c2c40"));
        }, edge);
        ink.Form([(-58, 74, 1), (58, 74, 1), (46, 98, 1), (-46, 98, 1)], Brush.Down(C("#e06a5c"), C("#8c3448")), null, edge);
        ink.Disc(0, 108, 7, C("#e2b868"));
        Star(ink, 88, -62, 17, "#fff6d0");
        Star(ink, -90, 40, 12, "#fff6d0");
    }
}
