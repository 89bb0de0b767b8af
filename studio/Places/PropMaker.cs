/*
 * Draws props by name and offers each as a picture to be saved. One table holds small things on a
 * square of 200 units, the other holds large ones on 1080 x 1600, and StoryThings adds more of
 * both kinds. Works turns the tables into pieces of work whose drawing runs only when a picture is
 * saved, while Draw paints a small thing straight onto the caller's Ink, as PostcardThings does.
 * Entries that differ in one detail share a method: Cup, Chair or Bird. Within an entry later
 * calls cover earlier ones, so the order of the calls is part of the picture.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>Makes small things that stories place on a shelf. Each stands on the lower edge of its picture.</summary>
public sealed class PropMaker : IMaker
{
    /// <summary>
    /// The coordinates below are written for this size, and Works puts no scale on the canvas. A
    /// larger value would add empty space at the right and below, not enlarge the things.
    /// </summary>
    private const int Size = 200;

    /// <summary>
    /// Each key is the name that Draw looks up and also becomes part of a file name, Prop and the
    /// key, in Works. Renaming an entry therefore changes both. The actions are static and capture
    /// nothing, so one entry can be drawn any number of times.
    /// </summary>
    private static readonly Dictionary<string, Action<Ink>> all = new()
    {
        ["Letter"] = static ink =>
        {
            ink.Form([(52, 60, 1), (152, 66, 1), (146, 198, 1), (46, 194, 1)], Brush.Down(Shade.Of("#fbf4e4"), Shade.Of("#a9bcc0")));
            foreach (var y in (int[])[92, 112, 132]) ink.Box(66, y, 66 - y % 20, 5, "#3a4a68", .7);
            ink.Fill([(130, 176, 1), (138, 190), (130, 198), (122, 190)], "#6aa8c0");
        },
        ["Light"] = static ink =>
        {
            // Two faint discs make the glow. Where they overlap, their opacities combine to 1 -
            // .88 * .8 = .296, so it is brighter near the flame. They come first, to stay behind
            // the candle.
            ink.Disc(100, 166, 34, "#ffb347", .12);
            ink.Disc(100, 166, 24, "#ffb347", .2);
            ink.Box(92, 152, 16, 34, Brush.Down(Shade.Of("#fff2c0"), Shade.Of("#f09a3c")), 1, 4);
            ink.Fill([(88, 152, 1), (100, 140, 1), (112, 152, 1)], "#6a4a38");
            ink.Box(89, 186, 22, 5, "#6a4a38");
        },
        ["Print"] = static ink =>
        {
            ink.Form([(78, 196), (70, 160), (82, 130), (78, 100), (92, 82), (116, 88), (122, 118), (112, 150), (112, 184), (96, 200)],
                Brush.Down(Shade.Of("#cdeef4").Faded(.75), Shade.Of("#6fb4c8").Faded(.55)));
            ink.Fill(Leaf([(90, 96), (86, 120), (92, 150)], 6), "#ffffff", .5);
        },
        ["Breath"] = static ink => ink.Blurred(7, () =>
        {
            // Where two discs overlap, the opacity rises from .34 to 1 - .66 * .66 = .56, which
            // makes the middle of the cloud thicker. The last two discs are small and trail off to
            // the left. The blur covers the group, so that no single disc keeps a hard edge.
            foreach (var (x, y, r) in ((double, double, double)[])[(60, 120, 34), (96, 92, 44), (138, 104, 38), (120, 134, 40), (78, 138, 32),
                (40, 140, 16), (22, 152, 9)])
            {
                ink.Disc(x, y, r, "#e6f2f8", .34);
            }
        }),
        ["Bucket"] = static ink =>
        {
            // The curve passes only halfway to its control point: the handle's top is at 80, not
            // at 40. The body, drawn next, covers both ends of the handle.
            ink.Line("M56 120Q100 40 144 120", Shade.Of("#8a98a4"), 6);
            ink.Form([(52, 116, 1), (148, 116, 1), (132, 198, 1), (68, 198, 1)], Brush.Across(Shade.Of("#c08a60"), Shade.Of("#5a3838")), () =>
            {
                foreach (var x in (int[])[74, 98, 122]) ink.Box(x, 110, 3, 90, "#3a2428", .6);
                foreach (var y in (int[])[134, 178]) ink.Box(40, y, 120, 8, "#8a98a4");
            });
            // The water spans 100 - 48 to 100 + 48, which is exactly the width of the rim, 52 to
            // 148. It is drawn last, to cover the upper edge of the body and the staves.
            ink.Oval(100, 116, 48, 11, Brush.Down(Shade.Of("#a9dce8"), Shade.Of("#3f7a98")));
        },
        ["Fork"] = static ink =>
        {
            ink.Box(95, 96, 11, 102, Brush.Across(Shade.Of("#f2f6fa"), Shade.Of("#7a8a9c")), 1, 5);
            ink.Form([(76, 70), (100, 108), (125, 70), (122, 96), (100, 122), (79, 96)], Brush.Across(Shade.Of("#f2f6fa"), Shade.Of("#7a8a9c")));
            // The prongs come last and reach down to 84, past the top of the head at 70, so that
            // they join it without a gap.
            foreach (var x in (int[])[76, 91, 106, 121]) ink.Box(x, 24, 6, 60, Brush.Down(Shade.Of("#f2f6fa"), Shade.Of("#9aaabb")), 1, 3);
        },
        ["Spoon"] = static ink =>
        {
            ink.Fill(Limb(100, 92, 5, 100, 196, 7), Brush.Across(Shade.Of("#f2f6fa"), Shade.Of("#7a8a9c")));
            ink.Oval(100, 62, 30, 42, Brush.Down(Shade.Of("#ffffff"), Shade.Of("#8a9aac")));
            // The inner oval runs from dark to light, against the outer one, and this makes the
            // spoon look hollow. With both gradients the same way it would look flat.
            ink.Oval(100, 66, 21, 32, Brush.Down(Shade.Of("#9fb0c0"), Shade.Of("#e6eef4")));
        },
        ["SmallBell"] = static ink =>
        {
            // The clapper is drawn before the bell, so that the bell hides its upper part. It
            // reaches down to 196, and 14 units of it show below the edge at 182.
            ink.Disc(100, 184, 12, "#5a3430");
            ink.Form([(92, 108), (108, 108), (132, 138), (140, 168), (156, 182, 1), (44, 182, 1), (60, 168), (68, 138)],
                Brush.Across(Shade.Of("#fbe0a0"), Shade.Of("#a06c40")));
            // The ring is an arc that ends .1 beside its start, because an arc back to the very
            // same point would draw nothing. With these flags it rises from the bell's top, round
            // (100, 96).
            ink.Line("M100 108a12 12 0 1 1 .1 0", Shade.Of("#d8b070"), 6);
        },
        ["Purse"] = static ink =>
        {
            ink.Form([(80, 96), (120, 96), (152, 140), (146, 186), (100, 198), (54, 186), (48, 140)], Brush.Down(Shade.Of("#a8643c"), Shade.Of("#4a2a2c")));
            ink.Fill([(74, 88), (60, 62, 1), (92, 76), (100, 56, 1), (110, 76), (142, 62, 1), (126, 88)], "#b8744a");
            ink.Box(74, 86, 52, 12, "#e8c484", 1, 6);
            ink.Box(74, 136, 52, 26, "#f2e6cc", 1, 3);
            ink.Line("M80 152q6 -14 10 0t10 0t10 0t10 -2", Shade.Of("#4a3040"), 3);
        },
        ["Cake"] = static ink =>
        {
            ink.Oval(100, 182, 92, 16, Brush.Down(Shade.Of("#f6f4ec"), Shade.Of("#8a9ca4")));
            // The filling runs from 30 to 170, wider than the slice, so it is drawn inside the
            // form.
            ink.Form([(36, 170, 1), (36, 126, 1), (160, 106, 1), (164, 170, 1)], Brush.Down(Shade.Of("#f6e0b0"), Shade.Of("#c89058")),
                () => ink.Box(30, 138, 140, 12, "#b0505c"));
            ink.Fill([(34, 128, 1), (96, 84), (162, 108, 1)], Brush.Down(Shade.Of("#fffaf0"), Shade.Of("#e8cfd0")));
            ink.Disc(100, 92, 12, "#c8404c");
        },
        ["Chalk"] = static ink =>
        {
            ink.Box(46, 90, 108, 108, Brush.Down(Shade.Of("#b08460"), Shade.Of("#5c3e3c")), 1, 5);
            ink.Box(56, 100, 88, 88, Brush.Down(Shade.Of("#33464c"), Shade.Of("#1c2a30")));
            // Each t mirrors the control point before it, so the line swings up and down in turn
            // without further points. The first row covers 14 * 4 units, from 66 to 122.
            ink.Line("M66 132q8 -14 14 0t14 0t14 0t14 -2M66 160q10 -12 18 0t18 0", Shade.Of("#eef4f0"), 5);
        },
        ["Ribbon"] = static ink =>
        {
            ink.Box(50, 150, 104, 48, Brush.Down(Shade.Of("#7a3a3c"), Shade.Of("#4a2230")), 1, 4);
            ink.Box(54, 156, 98, 36, "#f2e4c8");
            ink.Box(50, 148, 104, 9, "#8a4448", 1, 3);
            // The lower end has a notch: its middle is at 162 and its two corners are at 176.
            ink.Fill([(86, 104, 1), (108, 104, 1), (108, 176, 1), (97, 162, 1), (86, 176, 1)], Brush.Down(Shade.Of("#d8b070"), Shade.Of("#a8703c")));
        },
        ["Match"] = static ink =>
        {
            ink.Form([(44, 158, 1), (156, 158, 1), (156, 198, 1), (44, 198, 1)], Brush.Down(Shade.Of("#c86a48"), Shade.Of("#6a3434")),
                () => ink.Box(40, 172, 120, 12, "#f2dcb0"));
            ink.Fill(Limb(70, 154, 4, 128, 104, 4), "#e8c898");
            // The burnt head starts at 118, before the stick ends at 128, and covers that end. It
            // must come after the stick.
            ink.Fill(Limb(118, 112, 6, 138, 92, 7), "#241c24");
        },
        ["Candle"] = static ink =>
        {
            ink.Oval(100, 190, 60, 10, "#8a98a4");
            // The bands go up from the foot in steps of 18 but are 20 high, so each covers the
            // upper 2 units of the one below. The flame starts at 116, just above the last band's
            // top at 118.
            foreach (var (y, colour) in ((int, string)[])[(172, "#f2e2c4"), (154, "#e8a0a8"), (136, "#a9d0d8"), (118, "#e8c070")])
                ink.Box(74, y, 52, 20, Brush.Across(Shade.Of(colour), Shade.Dark(Shade.Of(colour), .3)), 1, 6);
            ink.Fill([(92, 116), (100, 84, 1), (109, 116)], "#ffd070");
            ink.Disc(100, 102, 30, Brush.Glow(Shade.Of("#ffb347"), .4));
        },
        ["Pencil"] = static ink => ink.Within(SKMatrix.CreateRotationDegrees(32, 100, 110), () =>
        {
            // The pencil is drawn upright here, and the turn of 32 degrees about (100, 110) tilts
            // it clockwise. The tip at (100, 194) ends up near (55, 181). Check any change of
            // length against the turned position, not these numbers.
            ink.Box(88, 30, 24, 130, Brush.Across(Shade.Of("#f0c45c"), Shade.Of("#a8702c")));
            ink.Box(88, 14, 24, 20, Brush.Across(Shade.Of("#e89aa0"), Shade.Of("#9a4a58")), 1, 5);
            ink.Fill([(88, 160, 1), (112, 160, 1), (100, 194, 1)], "#f2dcb0");
            // The lead must stay within the wood's point, which is about 8.5 wide at this height.
            // The lead is 8 wide there.
            ink.Fill([(96, 182, 1), (104, 182, 1), (100, 194, 1)], "#2a2430");
        }),
        ["Flame"] = static ink =>
        {
            ink.Disc(108, 62, 60, Brush.Glow(Shade.Of("#ffb347"), .6));
            ink.Fill(Limb(80, 196, 6, 106, 92, 5), Brush.Down(Shade.Of("#5a3a30"), Shade.Of("#e8c898")));
            ink.Fill([(92, 92), (90, 66), (110, 20, 1), (126, 66), (120, 92), (106, 100)], Brush.Down(Shade.Of("#ffd070"), Shade.Of("#f08434")));
            ink.Fill([(100, 90), (100, 72), (109, 50, 1), (117, 74), (112, 90)], "#fff6d8");
        },
        ["Phone"] = static ink =>
        {
            ink.Oval(100, 194, 74, 9, "#a9e0e4", .5);
            ink.Form([(40, 150, 1), (160, 150, 1), (178, 194, 1), (22, 194, 1)], Brush.Down(Shade.Of("#2c3c4c"), Shade.Of("#0c141e")));
            ink.Fill([(50, 156, 1), (150, 156, 1), (164, 187, 1), (36, 187, 1)], Brush.Down(Shade.Of("#9fe0dc"), Shade.Of("#3f7a90")));
        },
        ["Strokes"] = static ink =>
        {
            for (var i = 0; i < 36; i++)
            {
                // The whole-number division gives the row and the remainder the column: three rows
                // of twelve. For i = 35 that is column 11 and row 2, so x is 188 and y is 132.
                // Dividing as doubles would make the strokes slide downwards instead of forming
                // rows.
                double x = 12 + i % 12 * 16, y = 20 + i / 12 * 56;
                // The last stroke is blue, thicker and fully opaque. It ends at (187, 172), and
                // the drop below hangs from there, so both must move together. The invariant
                // format keeps the path readable under every culture.
                ink.Line(FormattableString.Invariant($"M{x} {y}q2 18 -1 40"), Shade.Of(i == 35 ? "#8fd8f0" : "#dfeee8"), i == 35 ? 6 : 4, i == 35 ? 1 : .8);
            }
            ink.Fill([(186, 178, 1), (192, 190), (186, 197), (180, 190)], "#8fd8f0");
        },
        ["Sandwich"] = static ink =>
        {
            ink.Fill([(30, 196, 1), (170, 196, 1), (150, 108, 1)], Brush.Down(Shade.Of("#e8b878"), Shade.Of("#a8703c")));
            ink.Fill([(34, 186, 1), (166, 186, 1), (146, 116, 1)], "#f8e8c8");
            ink.Fill([(58, 166, 1), (160, 160, 1), (156, 146, 1), (84, 150, 1)], "#7aa858");
            ink.Fill([(70, 158, 1), (158, 152, 1), (155, 140, 1), (96, 144, 1)], "#e8c050");
        },
        ["Receipt"] = static ink =>
        {
            ink.Box(62, 92, 84, 106, Brush.Down(Shade.Of("#f6e8cc"), Shade.Of("#c9b08c")), 1, 3);
            foreach (var y in (int[])[108, 124, 140]) ink.Box(72, y, 62, 4, "#5a4a58", .7);
            ink.Disc(126, 172, 15, "#b23a48", .85);
        },
        ["Dumpling"] = static ink =>
        {
            ink.Oval(100, 186, 66, 12, Brush.Down(Shade.Of("#f2f0e8"), Shade.Of("#8a9ca4")));
            ink.Form([(54, 180), (64, 142), (84, 122), (100, 112, 1), (116, 122), (136, 142), (146, 180), (100, 190)],
                Brush.Down(Shade.Of("#fff2dc"), Shade.Of("#d0b090")), () =>
            {
                // The folds share their start at the pinched top, (100, 112), and spread to four
                // places lower down.
                foreach (var x in (int[])[76, 92, 108, 124]) ink.Fill(Leaf([(100, 112), (x, 140), (x, 168)], 7), "#b89878", .6);
            });
        },
        ["Rivet"] = static ink =>
        {
            ink.Box(88, 150, 24, 48, Brush.Across(Shade.Of("#e0a070"), Shade.Of("#6a3a34")), 1, 4);
            ink.Oval(100, 150, 34, 18, Brush.Down(Shade.Of("#f8c89a"), Shade.Of("#a05c44")));
        },
        ["Feather"] = static ink =>
        {
            ink.Fill(Leaf([(70, 198), (96, 120), (140, 30)], 44, .62), Brush.Down(Shade.Of("#fbe0a0"), Shade.Of("#a06c40")));
            // The shaft follows the vane through the same point, (96, 120), but is only 6 wide and
            // starts a little lower, so that a bare quill shows.
            ink.Fill(Leaf([(66, 200), (96, 120), (138, 36)], 6), "#7a4c34");
        },
        ["Crab"] = static ink =>
        {
            // Multiplying by side mirrors each part about x = 100: an offset of 46 gives 54 on the
            // left and 146 on the right. A new part needs its offset written in the same way, or
            // both copies fall on the same side.
            foreach (var side in (int[])[-1, 1])
            {
                // Each further leg starts 4 lower, reaches 5 further out and ends 3 higher, which
                // fans them out. On the right the first goes from (134, 170) to (166, 194).
                for (var i = 0; i < 3; i++) ink.Line(FormattableString.Invariant(
                        $"M{100 + side * 34} {170 + i * 4}Q{100 + side * (62 + i * 6)} {158 + i * 8} {100 + side * (66 + i * 5)} {194 - i * 3}"),
                    Shade.Of("#9a4038"), 7);
                ink.Line(FormattableString.Invariant($"M{100 + side * 34} 160Q{100 + side * 62} 150 {100 + side * 60} 128"), Shade.Of("#b24c40"), 9);
                ink.Fill([(100 + side * 46, 132), (100 + side * 50, 106), (100 + side * 66, 98, 1), (100 + side * 64, 116, 1),
                    (100 + side * 80, 110, 1), (100 + side * 76, 134)], "#d8604c");
                // A box is placed by its left edge, so half the stalk's width, 3, is taken off to
                // centre it under the eye.
                ink.Box(100 + side * 14 - 3, 134, 6, 18, "#b24c40");
                ink.Disc(100 + side * 14, 132, 7, "#fff6e0");
                ink.Disc(100 + side * 14, 132, 3, "#1a1020");
            }
            // The body comes after both sides, so that it covers the roots of the legs and the
            // feet of the eye stalks.
            ink.Form([(50, 168), (66, 146), (100, 140), (134, 146), (150, 168), (128, 190), (72, 190)], Brush.Down(Shade.Of("#f0806a"), Shade.Of("#a03c3c")));
        },
        ["Pen"] = static ink =>
        {
            ink.Fill(Leaf([(96, 150), (120, 90), (160, 20)], 26, .6), Brush.Down(Shade.Of("#f2e2c0"), Shade.Of("#a8744c")));
            ink.Form([(58, 198, 1), (60, 160), (76, 146), (112, 146), (128, 160), (130, 198, 1)], Brush.Across(Shade.Of("#4a6a8a"), Shade.Of("#14283f")));
            // The mouth of the inkwell is drawn last, over the foot of the quill at (96, 150), so
            // that the quill seems to stand in the ink.
            ink.Oval(94, 146, 20, 7, "#0c1626");
        },
        ["Rubbing"] = static ink =>
        {
            ink.Box(50, 70, 100, 128, Brush.Down(Shade.Of("#e8e4dc"), Shade.Of("#b0b0b4")), 1, 2);
            ink.Form([(62, 188, 1), (62, 116), (78, 90), (100, 82), (122, 90), (138, 116), (138, 188, 1)], "#5a6070", () =>
            {
                foreach (var y in (int[])[112, 130, 148, 166]) ink.Box(76, y, 48, 5, "#eceae4", .9);
            });
        },
        ["Chip"] = static ink => ink.Form([(66, 196, 1), (78, 150, 1), (104, 140, 1), (134, 164, 1), (128, 196, 1)],
            Brush.Down(Shade.Of("#5fb08c"), Shade.Of("#1e5c4c")), () => ink.Box(60, 186, 80, 14, "#c9a484")),
        ["Bowl"] = static ink =>
        {
            ink.Form([(42, 140, 1), (158, 140, 1), (138, 186), (120, 198, 1), (80, 198, 1), (62, 186)], Brush.Across(Shade.Of("#f2f0e8"), Shade.Of("#7a94a4")));
            ink.Oval(100, 140, 58, 12, Brush.Down(Shade.Of("#c0d4da"), Shade.Of("#f6fbfa")));
            ink.Fill([(130, 158, 1), (137, 172), (130, 180), (123, 172)], "#a9dce8");
        },
        ["Cup"] = static ink => Cup(ink, "412"),
        ["OtherCup"] = static ink => Cup(ink, "308"),
        ["Umbrella"] = static ink =>
        {
            ink.Line("M76 40Q74 8 98 10Q112 14 106 60", Shade.Of("#b07850"), 9);
            ink.Form([(97, 58), (109, 58), (122, 112), (116, 160), (103, 198, 1), (90, 160), (84, 112)],
                Brush.Across(Shade.Of("#5a78a8"), Shade.Of("#1e2c4c")), () =>
            {
                // The folds leave the top at (103, 60) and meet again in the tip at (103, 198).
                // Only their middle differs, which gives the closed cloth its bulge.
                foreach (var x in (int[])[92, 103, 114]) ink.Fill(Leaf([(103, 60), (x, 124), (103, 198)], 5), "#141e38", .6);
            });
            ink.Box(85, 112, 36, 7, "#e8c484", 1, 3);
        },
        ["Loaf"] = static ink =>
        {
            ink.Form([(18, 172), (30, 138), (70, 118), (130, 118), (170, 138), (182, 172), (160, 196), (40, 196)],
                Brush.Down(Shade.Of("#e0a868"), Shade.Of("#8a5034")), () =>
            {
                foreach (var x in (int[])[56, 90, 124]) ink.Fill(Leaf([(x, 126), (x + 14, 142), (x + 22, 162)], 12), "#fbe8c0", .9);
            });
        },
        ["Shoe"] = static ink =>
            ink.Form([(44, 92, 1), (98, 88, 1), (106, 132), (150, 150), (168, 176), (168, 198, 1), (44, 198, 1)],
                Brush.Down(Shade.Of("#b07a5a"), Shade.Of("#4a2c34")), () =>
            {
                ink.Box(40, 186, 140, 14, "#241820");
                foreach (var y in (int[])[112, 128, 144]) ink.Line(FormattableString.Invariant($"M88 {y}l22 8"), Shade.Of("#f2dcb0"), 4);
            }),
        ["Key"] = static ink =>
        {
            // This arc has the opposite direction flag from the bell's ring, so the loop lies
            // below its start, round (44, 172). Its right side reaches 64, and the shaft starts at
            // 62 to join it.
            ink.Line("M44 152a20 20 0 1 0 .1 0", Shade.Of("#d8a860"), 10);
            ink.Box(62, 166, 112, 11, Brush.Down(Shade.Of("#fbe0a0"), Shade.Of("#9a6a3c")), 1, 5);
            foreach (var x in (int[])[138, 158]) ink.Box(x, 172, 10, 24, "#b8844c", 1, 2);
        },
        ["Chair"] = static ink => Chair(ink, "#a87c58", isWet: false),
        ["WetChair"] = static ink => Chair(ink, "#5a8088", isWet: true),
        ["Book"] = static ink =>
        {
            ink.Form([(10, 176, 1), (100, 186, 1), (190, 176, 1), (190, 190, 1), (100, 198, 1), (10, 190, 1)], "#7a3a3c");
            // The pages are one shape mirrored about the spine at x = 100. The outer edge lies at
            // 16 on the left and at 184 on the right.
            foreach (var side in (int[])[-1, 1])
            {
                ink.Form([(100, 184, 1), (100, 150), (100 + side * 40, 138), (100 + side * 84, 146, 1), (100 + side * 88, 178, 1), (100 + side * 44, 172)],
                    Brush.Down(Shade.Of("#fbf0d8"), Shade.Of("#c9b08c")));
                // The written lines run outwards from the spine, so side is needed in their
                // relative steps too: on the left they go from 84 to 28, on the right from 116 to
                // 172.
                foreach (var y in (int[])[152, 160])
                    ink.Line(FormattableString.Invariant($"M{100 + side * 16} {y}q{side * 28} -8 {side * 56} -2"), Shade.Of("#5a4a58"), 3, .7);
            }
        },
        ["Brush"] = static ink => ink.Within(SKMatrix.CreateRotationDegrees(24, 100, 120), () =>
        {
            // As with the pencil, the shapes are upright before the turn. The foot of the handle
            // at (100, 198) moves to about (68, 191).
            ink.Box(95, 78, 10, 120, Brush.Across(Shade.Of("#e8b070"), Shade.Of("#8a5034")), 1, 5);
            ink.Box(92, 58, 16, 26, "#c0ccd4", 1, 3);
            ink.Fill([(92, 60), (88, 34), (102, 6, 1), (112, 36), (108, 60)], Brush.Down(Shade.Of("#f2f0dc"), Shade.Of("#5a78a8")));
        }),
        ["Coat"] = static ink => SeasonPlaces.Coat(new Nightscape(ink, 1, "#3a4a60"), 100, 0, .52, "#2c5a68", isWet: true),
        ["Towel"] = static ink =>
            ink.Form([(54, 34, 1), (140, 26, 1), (152, 120), (146, 192, 1), (96, 198), (50, 190, 1), (58, 120)],
                Brush.Down(Shade.Of("#fbf8f0"), Shade.Of("#a9b8c4")), () =>
            {
                foreach (var y in (int[])[146, 160]) ink.Box(30, y, 140, 7, "#b0505c", .8);
                ink.Fill(Leaf([(84, 40), (92, 110), (86, 190)], 9), "#8fa0b0", .5);
            }),
        ["Bird"] = static ink => Bird(ink, isAwake: false, hasPost: false),
        ["BirdWithPost"] = static ink => Bird(ink, isAwake: false, hasPost: true),
        ["Wednesday"] = static ink => Bird(ink, isAwake: true, hasPost: true),
        ["Label"] = static ink =>
        {
            // The string comes first, and the label covers its lower end, which lies at 96, below
            // the label's peak at 86.
            ink.Line("M100 96Q70 60 104 30", Shade.Of("#c9a070"), 5);
            ink.Form([(64, 114, 1), (100, 86, 1), (136, 114, 1), (136, 198, 1), (64, 198, 1)], Brush.Down(Shade.Of("#f0d8a8"), Shade.Of("#c09a68")));
            ink.Disc(100, 108, 6, "#4a3030");
            ink.Digits("412", 74, 140, 16, Shade.Of("#5a3a30"));
        },
    };

    private static void Cup(Ink ink, string number)
    {
        // The handle goes first, so that the cup's side hides the places where it joins. The
        // number is the only thing that differs between the cups.
        ink.Line("M138 140Q170 140 164 164Q156 182 132 180", Shade.Of("#8fb0c0"), 9);
        ink.Form([(62, 128, 1), (142, 128, 1), (136, 184), (120, 198, 1), (84, 198, 1), (68, 184)], Brush.Across(Shade.Of("#c8e4ee"), Shade.Of("#4f7a92")));
        ink.Oval(102, 128, 40, 9, "#6a4030");
        ink.Digits(number, 74, 150, 15, Shade.Of("#2c4a60"));
    }

    private static void Chair(Ink ink, string wood, bool isWet)
    {
        // Both tones are derived from the one colour, so a new chair needs only its wood.
        SKColor lit = Shade.Lit(Shade.Of(wood), .2), dark = Shade.Dark(Shade.Of(wood), .5);
        ink.Oval(100, 192, 96, 8, "#0a060c", .5);
        foreach (var y in (int[])[16, 44, 72]) ink.Box(56, y, 88, 15, Brush.Down(lit, dark), 1, 5);
        foreach (var x in (int[])[50, 138]) ink.Box(x, 4, 12, 194, Brush.Across(lit, dark), 1, 5);
        ink.Fill([(54, 112, 1), (146, 112, 1), (162, 132, 1), (38, 132, 1)], Brush.Down(lit, Shade.Of(wood)));
        ink.Box(38, 132, 124, 10, dark);
        foreach (var x in (int[])[38, 150]) ink.Box(x, 138, 12, 62, Brush.Across(lit, dark), 1, 4);
        // Only what belongs to the water may follow this return. A part added below it would be
        // missing from the dry chair.
        if (!isWet) return;
        ink.Oval(100, 122, 44, 7, "#cdf0f4", .8);
        foreach (var (x, y) in ((double, double)[])[(72, 160), (104, 176), (128, 158)])
            ink.Fill([(x, y - 12, 1), (x + 6, y), (x, y + 7), (x - 6, y)], "#a9e0ec");
    }

    /// <summary>
    /// One drawing serves three entries. The bird looks to the left, and its parts go from back to
    /// front: legs, tail, body, letter, wing, beak and eye.
    /// </summary>
    private static void Bird(Ink ink, bool isAwake, bool hasPost)
    {
        foreach (var x in (int[])[84, 110]) ink.Box(x, 184, 6, 14, "#e0a050");
        ink.Fill([(150, 150), (192, 176, 1), (184, 188, 1), (140, 178)], "#3a4a6c");
        ink.Form([(44, 120), (56, 74), (92, 58), (124, 74), (140, 112), (156, 152), (132, 184), (84, 190), (52, 168)],
            Brush.Down(Shade.Of("#8fa4cc"), Shade.Of("#3c4c74")), () => ink.Oval(70, 156, 34, 40, "#e8e4d8", .8));
        // The letter comes between body and wing, so that the wing drawn after it overlaps it and
        // seems to hold it. Moved below the wing, the letter would lie on top of the bird.
        if (hasPost)
            ink.Within(SKMatrix.CreateRotationDegrees(-12, 126, 150), () =>
            {
                ink.Box(96, 128, 66, 44, "#fbf6ea", 1, 2);
                ink.Line("M96 128L129 154L162 128", Shade.Of("#9aa8b0"), 3);
                ink.Disc(129, 154, 6, "#b23a48");
            });
        ink.Form([(88, 118), (126, 116), (150, 152), (126, 164), (96, 146)], Brush.Down(Shade.Of("#6a7eac"), Shade.Of("#2c3a5c")));
        ink.Fill([(48, 104, 1), (22, 114, 1), (48, 122, 1)], "#f0a850");
        // Awake, the bird has an open eye whose pupil is shifted 3 units towards the beak. Asleep,
        // a single curve that sags in the middle stands for the closed lid.
        if (isAwake)
        {
            ink.Disc(74, 98, 12, "#fff6e0");
            ink.Disc(71, 98, 6, "#141020");
        }
        else
            ink.Line("M62 98q11 10 22 0", Shade.Of("#1a1830"), 5);
    }

    /// <summary>Things as large as a person's picture. Stories let them enter and move as actors do.</summary>
    private static readonly Dictionary<string, Action<Ink>> swimmers = new()
    {
        ["Blanket"] = static ink =>
        {
            // Both ends hang higher, because characters hold them.
            ink.Form([(150, 1000), (330, 1046), (540, 1060), (750, 1046), (930, 1000), (950, 1240), (900, 1330), (720, 1300), (540, 1360), (360, 1300),
                (180, 1330), (130, 1240)], Brush.Down(Shade.Of("#b8604c"), Shade.Of("#5a2c3c")), () =>
            {
                // Seven stripes, from 150 to 930, run from 980 to 1380, beyond the blanket above
                // and below. The wavy outline therefore shapes their ends, which is why they are
                // drawn inside the form.
                for (var x = 150; x < 960; x += 130) ink.Box(x, 980, 34, 400, "#e8c484", .5);
                foreach (var y in (int[])[1090, 1210]) ink.Fill(Leaf([(120, y - 20), (540, y + 30), (960, y - 20)], 40), "#2c5a68", .5);
                foreach (var x in (int[])[240, 420, 640, 820]) ink.Fill(Leaf([(x, 1030), (x + 14, 1180), (x - 6, 1340)], 16), "#3a1c2c", .4);
            }, Rim.Both(7, new(140, 300, 780, 940)));
        },
        ["Duck"] = static ink =>
        {
            ink.Oval(540, 1004, 250, 22, "#dff0f4", .3);
            ink.Form([(330, 900), (370, 960), (460, 1004), (640, 1004), (740, 940), (730, 860), (640, 850), (560, 870), (440, 850), (350, 820, 1)],
                Brush.Down(Shade.Of("#fff2cc"), Shade.Of("#c08c54")), () =>
            {
                ink.Fill([(430, 890), (560, 880), (620, 930), (540, 970), (440, 950)], "#e0b474");
                // The translucent band over the lowest part, from 984 down, makes the duck look
                // partly under water.
                ink.Box(300, 984, 480, 40, "#5a6a80", .35);
            });
            // The head and neck follow the body and overlap its upper right part, so that no seam
            // shows where they meet.
            ink.Form([(650, 880), (640, 800), (660, 730), (720, 700), (780, 730), (790, 790), (750, 850), (730, 900)],
                Brush.Down(Shade.Of("#4f8f78"), Shade.Of("#235248")));
            ink.Fill([(784, 752, 1), (860, 772), (856, 794), (784, 800, 1)], "#f0a04a");
            ink.Disc(746, 760, 11, "#101820");
            ink.Disc(749, 756, 4, "#ffffff");
        },
        ["Rowboat"] = static ink =>
        {
            ink.Oval(540, 1000, 300, 24, "#dff0f4", .25);
            ink.Line("M540 860V640", Shade.Of("#4a3030"), 12);
            // The faint disc lies behind the lantern as its glow. The hull is drawn after both, in
            // front of them.
            ink.Disc(540, 650, 90, "#ffb347", .16);
            ink.Box(516, 620, 48, 66, Brush.Down(Shade.Of("#fff2c0"), Shade.Of("#f09a3c")), 1, 10);
            ink.Fill([(508, 622, 1), (540, 596, 1), (572, 622, 1)], "#6a4a38");
            ink.Form([(250, 850, 1), (330, 872), (540, 884), (750, 872), (830, 850, 1), (770, 960), (700, 1000), (380, 1000), (310, 960)],
                Brush.Down(Shade.Of("#c07a4a"), Shade.Of("#4a2630")), () =>
            {
                ink.Box(240, 916, 600, 8, "#f0c090", .4);
                ink.Box(240, 956, 600, 8, "#2a1620", .5);
            });
            // The oars come last, to lie over the hull. They mirror each other about x = 540: the
            // inner ends are 110 away from it and the outer ends 290.
            ink.Line("M430 880L250 1010M650 880L830 1010", Shade.Of("#d8a878"), 12);
        },
    };

    /// <summary>
    /// A small thing of this class is preferred to one of the same name in StoryThings. The large
    /// tables are not searched, so a name that occurs only there throws, as an unknown one does.
    /// Whatever is found is run at once on the given Ink, in the caller's own coordinates.
    /// </summary>
    public static void Draw(Ink ink, string name) =>
        (all.GetValueOrDefault(name) ?? StoryThings.Small.GetValueOrDefault(name) ?? throw new InvalidDataException($"Nobody can draw \"{name}\" yet."))(ink);

    /// <summary>
    /// The recipe is the name alone, since no content file shapes these pictures and the content
    /// path isn't read. Concat drops no duplicates: a name in both small tables would give two
    /// pieces of work for one file, though Draw would use only the first. Large things share the
    /// prefix FS with the full pictures of postcards, so their names must differ from those of the
    /// cards.
    /// </summary>
    public IEnumerable<Work> Works(string content) =>
    [
        .. all.Concat(StoryThings.Small)
            .Select(static x => new Work($"Prop{x.Key}.png", x.Key, file => Picture.Save(file, Size, Size, canvas => x.Value(new Ink(canvas))))),
        .. swimmers.Concat(StoryThings.Large)
            .Select(static x => new Work($"FS{x.Key}.png", x.Key, file => Picture.Save(file, 1080, 1600, canvas => x.Value(new Ink(canvas))))),
    ];
}
