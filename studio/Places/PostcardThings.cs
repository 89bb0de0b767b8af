/*
 * Draws the things of postcards by name, each on a square of 200 units. Draw looks in the table
 * here, then among the creatures, and at last asks PropMaker, which throws if it doesn't know the
 * name either. An entry is an action that paints from back to front, so the order of its calls
 * decides what covers what. No entry keeps state between calls, and PostcardThing.Draw sets the
 * matrix that puts the square on the card before it calls Draw.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>The things that the texts of postcards mention. Each stands on the lower edge of 200 x 200, as the things of stories do.</summary>
public static class PostcardThings
{
    /// <summary>
    /// Names must match exactly, case included. A name that is written twice here raises no error:
    /// the later entry replaces the earlier one.
    /// </summary>
    private static readonly Dictionary<string, Action<Ink>> all = new()
    {
        ["PaperCrown"] = static ink =>
            ink.Form([(22, 196, 1), (14, 96, 1), (54, 146, 1), (98, 74, 1), (146, 144, 1), (188, 92, 1), (180, 194, 1), (100, 204)],
                Brush.Down(Shade.Of("#ffe08a"), Shade.Of("#d8923c")), () =>
            {
                foreach (var (x, top) in ((double, double)[])[(54, 146), (98, 74), (146, 144)])
                    ink.Fill(Leaf([(x, top), (x + 5, 170), (x, 204)], 7), "#a8642c", .5);
                // This shade reuses the outline's points (98, 74), (146, 144) and (188, 92), and
                // the folds above start at points of the outline too. If the crown changes shape,
                // they must move with it.
                ink.Fill([(98, 74, 1), (146, 144, 1), (188, 92, 1), (180, 204, 1), (104, 204, 1)], "#b8702c", .3);
                ink.Box(0, 172, 200, 9, "#c8485c", .85);
                ink.Box(0, 185, 200, 5, "#c8485c", .6);
            }, Rim.Both(4, new(10, 70, 130, 190))),
        // The stamp of the library, on the face of a reader who fell asleep on a book.
        ["DueStamp"] = static ink =>
        {
            var red = Shade.Of("#b8304a");
            // An arc whose start and end are the same point draws nothing, so this one ends .1 to
            // the right and Z closes the gap. The result is an oval round (100, 118), from 60 down
            // to 176.
            ink.Line("M100 60A82 58 0 1 0 100.1 60Z", red, 8, .7);
            ink.Line("M100 74A66 45 0 1 0 100.1 74Z", red, 4, .6);
            ink.Digits("31", 66, 92, 30, red.Faded(.75));
            ink.Line("M52 168L74 150M150 80l-20 14", red, 4, .4);
        },
        ["Snail"] = static ink =>
        {
            ink.Form([(8, 190), (28, 168), (30, 136), (40, 120), (54, 132), (58, 168), (120, 174), (184, 196, 1), (20, 198)],
                Brush.Down(Shade.Of("#e8c8a0"), Shade.Of("#9a7058")));
            ink.Line("M36 124L22 92M48 122L52 88", Shade.Of("#d8b48c"), 6);
            // The eyes come after the stalks and cover their ends. The pupils sit 2 units left of
            // the middle, towards the front of the snail.
            foreach (var (x, y) in ((int, int)[])[(22, 90), (52, 86)])
            {
                ink.Disc(x, y, 9, "#fff6e4");
                ink.Disc(x - 2, y, 4, "#1a1428");
            }
            ink.Disc(116, 130, 54, Brush.Glow(Shade.Of("#f0b070"), Shade.Of("#8a4c48")));
            ink.Line("M116 130q14 -8 18 8q-2 20 -24 16q-26 -10 -16 -36q18 -28 48 -12q28 24 8 54", Shade.Of("#6a3440"), 7, .8);
        },
        ["Pots"] = static ink =>
        {
            foreach (var (x, leaf, tall) in ((int, string, int)[])[(34, "#6fa868", 60), (100, "#4f9a7c", 84), (166, "#8ab060", 50)])
            {
                // The outer leaves end lower than the middle one by 22 * .8 = 17.6. In the first
                // pot, 60 tall, the tips are at 86 and 103.6. All leaves start at 146, where the
                // rim, drawn last, hides their roots.
                foreach (var lean in (int[])[-22, 0, 22])
                    ink.Fill(Leaf([(x, 146), (x + lean * .5, 146 - tall * .6), (x + lean, 146 - tall + Math.Abs(lean) * .8)], 17, .6), leaf);
                ink.Fill([(x - 26, 150, 1), (x + 26, 150, 1), (x + 19, 198, 1), (x - 19, 198, 1)], Brush.Across(Shade.Of("#d8885c"), Shade.Of("#7a3c38")));
                ink.Box(x - 30, 140, 60, 15, Brush.Across(Shade.Of("#e89c70"), Shade.Of("#8a4840")), 1, 4);
            }
        },
        // A hot iron on a stack of sheets.
        ["IronedSheets"] = static ink =>
        {
            // Each sheet is 21 high but only 20 above the one before, so no gap shows between
            // them. Odd sheets are shifted right by 4. The top one starts at 114, just under the
            // iron's sole at 112.
            for (var i = 0; i < 4; i++) ink.Box(16 + i % 2 * 4, 174 - i * 20, 166, 21, Brush.Down(Shade.Of("#fbfaff"), Shade.Of("#b0b4d0")), 1, 9);
            ink.Form([(38, 112, 1), (48, 88), (86, 72), (150, 70), (168, 112, 1)], Brush.Down(Shade.Of("#b8c4d4"), Shade.Of("#4a5468")));
            ink.Line("M70 74Q74 38 116 40Q148 40 146 72", Shade.Of("#7a4c3c"), 12);
            foreach (var x in (int[])[24, 184]) ink.Fill(Leaf([(x, 104), (x - 9, 76), (x + 9, 50), (x, 24)], 8), "#f2f6ff", .5);
        },
        ["HalfPrice"] = static ink =>
        {
            ink.Line("M58 196L84 110M142 196L116 110", Shade.Of("#6a4438"), 9);
            // Only the board and its writing are turned. The legs are drawn before it and stay
            // outside the turn, and the board covers their upper ends.
            ink.Within(SKMatrix.CreateRotationDegrees(-5, 100, 90), () =>
            {
                ink.Box(22, 20, 156, 126, Brush.Down(Shade.Of("#b08460"), Shade.Of("#5c3e3c")), 1, 8);
                ink.Box(33, 31, 134, 104, Brush.Down(Shade.Of("#3a4a50"), Shade.Of("#1c2a30")));
                ink.Digits("1", 48, 44, 30, Shade.Of("#fbe6b4"));
                ink.Line("M132 42L72 122", Shade.Of("#fbe6b4"), 6);
                ink.Digits("2", 116, 80, 28, Shade.Of("#fbe6b4"));
            });
        },
        ["Roses"] = static ink =>
        {
            for (var i = 0; i < 26; i++)
            {
                // The remainders scatter the leaves without a random source, so the picture is the
                // same at each run. For i = 7, x is 8 + 259 % 186 = 81, y is 200 - 371 % 96 = 117
                // and lean is 0.
                double x = 8 + i * 37 % 186, y = 200 - i * 53 % 96, lean = i % 5 * 9 - 18;
                ink.Fill(Leaf([(x, y + 14), (x + lean * .5, y - 8), (x + lean, y - 30)], 25, .55), Shade.Mix(Shade.Of("#1e4a3c"), "#5a9a62", i % 7 / 7.0));
            }
            foreach (var (x, y, r) in ((double, double, double)[])[(34, 122, 20), (92, 96, 24), (154, 126, 21), (66, 168, 18), (126, 172, 20)])
            {
                // The radius also serves as the starting angle, so roses of different size are
                // turned differently. With r = 20 the petals' middles lie 10 out and their edges
                // reach 22.4. Each petal is a little darker than the one before, up to .28 for the
                // last.
                for (var petal = 0; petal < 5; petal++)
                {
                    var (sin, cos) = Math.SinCos(petal * Math.Tau / 5 + r);
                    ink.Disc(x + cos * r * .5, y + sin * r * .5, r * .62, Shade.Mix(Shade.Of("#e06078"), Shade.Night, .07 * petal));
                }
                ink.Disc(x, y, r * .42, "#a02c48");
                ink.Fill(Leaf([(x - r * .3, y), (x, y - r * .26), (x + r * .3, y)], r * .2), "#f4a0ac", .9);
            }
        },
        // It hangs over the edge of the ledge.
        ["Scarf"] = static ink =>
        {
            var wool = Shade.Of("#c86a58");
            ink.Form([(6, 62), (60, 46), (150, 50), (190, 66), (186, 100), (158, 104), (160, 186, 1), (104, 188, 1), (104, 104), (20, 100)],
                Brush.Down(Shade.Lit(wool, .25), Shade.Dark(wool, .25)), () =>
            {
                // The stripes run from 90 to 180, past both sides of the hanging end, so they
                // belong inside the form and not after it.
                foreach (var y in (int[])[122, 150]) ink.Box(90, y, 90, 13, "#f2dcb0", .9);
                foreach (var x in (int[])[34, 70]) ink.Fill([(x, 40, 1), (x + 14, 40, 1), (x + 20, 110, 1), (x + 6, 110, 1)], "#f2dcb0", .9);
                ink.Fill(Leaf([(10, 88), (90, 80), (186, 90)], 9), Shade.Dark(wool, .5), .5);
            }, Rim.Both(4, new(6, 60, 130, 190)));
            // Six threads, from 109 to 159, start at the lower edge of the hanging end, which lies
            // between 104 and 160.
            for (var x = 109; x < 160; x += 10) ink.Line(FormattableString.Invariant($"M{x} 186v13"), Shade.Lit(wool, .3), 4);
        },
        ["WetMap"] = static ink =>
        {
            ink.Form([(26, 128, 1), (176, 122, 1), (196, 188, 1), (4, 194, 1)], Brush.Down(Shade.Of("#fbeccc"), Shade.Of("#c8a884")), () =>
            {
                ink.Fill([(60, 140), (120, 132), (160, 150), (140, 176), (70, 180), (40, 162)], "#6fb4cc", .8);
                ink.Fill([(90, 152), (112, 148), (120, 160), (98, 166)], "#d8b888");
                ink.Line("M22 184Q60 170 92 158", Shade.Of("#b23a48"), 3);
            });
            ink.Oval(150, 186, 42, 9, "#a9dce8", .7);
            foreach (var (x, y) in ((int, int)[])[(30, 190), (186, 180)]) ink.Fill([(x, y - 12, 1), (x + 6, y), (x, y + 7), (x - 6, y)], "#a9e0ec");
            ink.Form([(48, 112), (84, 92), (122, 96), (146, 114), (168, 98, 1), (164, 116), (170, 136, 1), (144, 122), (112, 134), (74, 130)],
                Brush.Down(Shade.Of("#c4dce6"), Shade.Of("#5a7c94")), () => ink.Disc(68, 110, 5, Shade.Ink));
        },
        ["Lamp412"] = static ink =>
        {
            ink.Disc(100, 84, 100, Brush.Glow(Shade.Of("#ffb35c"), .75));
            ink.Line("M100 18Q100 2 126 4", Shade.Of("#141c2c"), 7);
            ink.Fill([(66, 50, 1), (88, 22, 1), (112, 22, 1), (134, 50, 1)], "#141c2c");
            ink.Fill([(70, 50, 1), (130, 50, 1), (120, 128, 1), (80, 128, 1)], Brush.Down(Shade.Of("#fff0c4"), Shade.Of("#ffae50")));
            // The bars follow the slanted sides of the glass, from 70 to 80 and from 130 to 120,
            // so they must change together with the shape above.
            foreach (var (top, foot) in ((int, int)[])[(70, 80), (100, 100), (130, 120)])
                ink.Line(FormattableString.Invariant($"M{top} 50L{foot} 128"), Shade.Of("#141c2c"), 5);
            ink.Box(76, 126, 48, 10, "#141c2c", 1, 3);
            ink.Box(62, 150, 76, 44, Brush.Down(Shade.Of("#f0cc88"), Shade.Of("#a8744c")), 1, 6);
            ink.Digits("412", 70, 158, 18, Shade.Of("#3a2430"));
        },
        ["GreatMoon"] = static ink => new Nightscape(ink, 1, "#3f6478").Moon(100, 100, 96, .6),
        ["Fog"] = static ink => ink.Blurred(6, () =>
        {
            // The ovals are half transparent, so the fog is denser where they overlap. They share
            // one blur, which softens the whole bank at once.
            foreach (var (x, y, wide, tall) in ((int, int, int, int)[])[(30, 172, 60, 15), (110, 158, 74, 13), (176, 178, 54, 16), (80, 190, 80, 14),
                (150, 140, 46, 8)])
            {
                ink.Oval(x, y, wide, tall, "#dfe9ee", .5);
            }
        }),
    };

    /// <summary>
    /// The creature branch shrinks to .42 and shifts by (12, -46), so that a creature's point (210,
    /// 580) lands near (100, 198), the point that PostcardThing sets on its place.
    /// </summary>
    public static void Draw(Ink ink, string name)
    {
        // The order is a rule of precedence: a name in this table hides a creature or a prop of
        // the same name.
        if (all.TryGetValue(name, out var draw))
            draw(ink);
        else if (Creatures.All.TryGetValue(name, out var creature))
            ink.Within(SKMatrix.CreateScaleTranslation(.42f, .42f, 12, -46), () => creature().Draw(ink));
        else
            PropMaker.Draw(ink, name);
    }
}
