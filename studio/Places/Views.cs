/*
 * Paints single pictures on the Ink that the caller hands in, chosen by name from All. Each
 * painter makes its own Nightscape with a fixed seed, works from back to front, and ends with a
 * vignette over the whole. Later shapes cover earlier ones, so the order of the calls is part of
 * the picture. Cock is shared: Pigeons uses its coordinates as they are, while Weathercock
 * enlarges, moves and sometimes mirrors it.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>Pictures that a story shows during a single sentence, because the characters look at them.</summary>
public static class Views
{
    private const int Height = Nightscape.Height;

    /// <summary>
    /// The keys must match exactly, capitals included. Three of them lead to Weathercock and differ
    /// only in its flags.
    /// </summary>
    public static readonly Dictionary<string, Action<Ink>> All = new()
    {
        ["regattamap"] = RegattaMap,
        ["pigeons"] = Pigeons,
        ["weathercock"] = static ink => Weathercock(ink, isHeld: false, isTurned: false),
        ["weathercockheld"] = static ink => Weathercock(ink, isHeld: true, isTurned: false),
        ["weathercockturned"] = static ink => Weathercock(ink, isHeld: true, isTurned: true),
        ["stillmoon"] = StillMoon,
    };

    /// <summary>A map for the regatta, with six boats on the lake.</summary>
    private static void RegattaMap(Ink ink)
    {
        var n = new Nightscape(ink, 271, "#4a5a5c");
        Closeups.Table(n, "#5c4a44");
        // Everything inside is turned by 3 degrees about (540, 1000), so its coordinates are those
        // of a straight sheet. The table and the light stay outside and are not turned.
        ink.Within(SKMatrix.CreateRotationDegrees(3, 540, 1000), () =>
        {
            // The sheet's shadow, 20 to the right and 30 down, has to come before the sheet.
            ink.Blurred(24, () => ink.Box(110, 420, 900, 1180, "#0a060c", .5));
            ink.Box(90, 390, 900, 1180, Brush.Down(Shade.Of("#f6e8c8"), Shade.Of("#ccb088")), 1, 6);
            ink.Form([(170, 720), (360, 500), (660, 480), (900, 640), (920, 1020), (760, 1330), (470, 1400), (230, 1230)],
                Brush.Down(Shade.Of("#b4d8da"), Shade.Of("#78a8b8")), () =>
            {
                for (var i = 0; i < 34; i++)
                {
                    double x = n.Pick(180, 860), y = n.Pick(520, 1360);
                    // Invariant writes a decimal point in every culture. A decimal comma would
                    // split one number of the path into two. The t mirrors the curve before it, so
                    // a trough follows the crest.
                    ink.Line(FormattableString.Invariant($"M{x} {y}q12 -9 24 0t24 0"), Shade.Of("#4a7a90"), 3, .45);
                }
            });
            // The harbour.
            foreach (var (x, h) in ((double, double)[])[(180, 70), (240, 100), (300, 80), (362, 120), (430, 76)])
                ink.Fill([(x, 1500, 1), (x, 1500 - h, 1), (x + 26, 1470 - h, 1), (x + 52, 1500 - h, 1), (x + 52, 1500, 1)], "#8a5048");
            ink.Line("M420 1420Q520 1250 500 1120T620 940", Shade.Of("#b23a48"), 6, .7);
            foreach (var (x, y) in ((double, double)[])[(330, 760), (530, 640), (740, 700), (420, 930), (650, 900), (800, 1020)])
            {
                // The point (x, y) is the middle of the deck: the mast rises 92 above it, the sail
                // lies to its right, and the hull reaches 32 below.
                ink.Line(FormattableString.Invariant($"M{x} {y}v-92"), Shade.Of("#4a3030"), 6);
                ink.Fill([(x + 6, y - 88, 1), (x + 50, y - 14, 1), (x + 6, y - 14, 1)], "#fffaf0");
                ink.Fill([(x - 60, y, 1), (x + 60, y, 1), (x + 38, y + 32), (x - 38, y + 32)], "#7a3a3c");
            }
            // The folds come last, so that they cross the lake and the boats too. They divide the
            // sheet, 1180 high from 390 on, into about three equal parts.
            foreach (var y in (double[])[780, 1180]) ink.Box(90, y, 900, 4, "#8a7050", .35);
        });
        n.Light(160, 500, 800, 800, Shade.Of("#f0a04a"), .3);
        n.Vignette(.6);
    }

    /// <summary>
    /// The cock looks to the left, and its lowest point is (830, 960). Both callers place their
    /// pole by that point, so moving the shape means changing them too.
    /// </summary>
    private static void Cock(Ink ink)
    {
        ink.Form([(740, 850), (770, 800), (790, 850), (840, 880), (880, 820), (950, 770, 1), (940, 850), (900, 930), (830, 960), (770, 930)],
            Brush.Down(Shade.Of("#e8c484"), Shade.Of("#8a5c40")));
        ink.Fill([(744, 812, 1), (716, 830, 1), (746, 838, 1)], "#f0a850");
        ink.Fill([(750, 806), (752, 776, 1), (768, 790), (778, 770, 1), (786, 806)], "#b23a48");
        ink.Disc(762, 820, 5, "#1a1420");
    }

    /// <summary>The weathercock on Laurent's roof, which rises out of the lake.</summary>
    private static void Weathercock(Ink ink, bool isHeld, bool isTurned)
    {
        const double water = 1150;
        var n = new Nightscape(ink, 274, "#5a7684");
        n.Sky("#0f2236", "#2f4e60", "#7a8e92", water, 160);
        n.Moon(210, 560, 96);
        // The houses stand on the water line and must come before the water, which is painted over
        // everything below 1150.
        foreach (var x in n.Every(150)) n.House(x, water, n.Pick(100, 140), n.Pick(150, 280), Nightscape.Roof.Gable, n.Pick(60, 100), "#24475a", .5, .5, 14);
        ink.Band(water, Height - water, Brush.Down(Shade.Of("#34566a"), Shade.Of("#12283a")));
        for (var i = 0; i < 150; i++)
        {
            double x = n.Pick(ink.Left, ink.Right), y = n.Pick(water + 10, Height), w = n.Pick(60, 260);
            ink.Fill(Leaf([(x - w / 2, y), (x, y), (x + w / 2, y)], 6), "#cfe3e4", n.Pick(.05, .3));
        }
        // Lies round the foot of the roof, also at 1700, and comes first so that the roof covers
        // its far half.
        ink.Oval(540, 1700, 460, 26, "#a9c8d4", .4);
        ink.Form([(130, 1700, 1), (540, 1290, 1), (950, 1700, 1)], Brush.Down(Shade.Of("#7a90a0"), Shade.Of("#2c4254")), () =>
        {
            for (var y = 1340; y < 1700; y += 46) ink.Box(100, y, 880, 5, "#1c2e40", .5);
            ink.Fill(Leaf([(420, 1420), (400, 1540), (430, 1680)], 26), "#3f7a68", .8);
        }, Rim.Both(8, new(130, 480, 600, 950)));
        // Ends at 1310, 20 below the tip of the roof, so that no gap shows between them.
        ink.Box(528, 940, 24, 370, Brush.Across(Shade.Of("#6a7684"), Shade.Of("#20262e")));
        // The scale is applied first and the move after it, which brings the cock's lowest point
        // (830, 960) to (540, 980) on the pole. When turned, x is mirrored to -1.9 * 830 = -1577,
        // and so the move has to add 1577 instead of taking it away.
        ink.Within(SKMatrix.CreateScale(isTurned ? -1.9f : 1.9f, 1.9f)
            .PostConcat(SKMatrix.CreateTranslation(isTurned ? 540 + 830 * 1.9f : 540 - 830 * 1.9f, 980 - 960 * 1.9f)), () => Cock(ink));
        if (isHeld)
        {
            var glove = Brush.Down(Shade.Of("#5fc0c0"), Shade.Of("#2a6a78"));
            ink.Form(Limb(960, 2460, 150, 764, 1130, 50), Brush.Across(Shade.Of("#f2f0f4"), Shade.Of("#8a9ab4")));
            // The fingers share one starting point, and the palm comes after them to cover it. The
            // hand stays where it is when the cock turns, so it has to suit both directions.
            foreach (var (x, y) in ((double, double)[])[(604, 948), (594, 984), (600, 1022), (624, 1054)]) ink.Fill(Limb(716, 1056, 26, x, y, 16), glove);
            ink.Form(Limb(752, 1112, 58, 700, 1040, 46), glove);
        }
        n.Vignette(.5);
    }

    /// <summary>Eleven pigeons and a weathercock.</summary>
    private static void Pigeons(Ink ink)
    {
        var n = new Nightscape(ink, 272, "#54748a");
        n.Sky("#0a1526", "#22405e", "#7f8f98", 1900, 220);
        n.Moon(270, 520, 110);
        n.Cloud(760, 470, 620, 110, "#4a6a84", .7);
        n.Cloud(240, 860, 700, 120, "#5a7a92", .6);
        // The roof climbs slightly to the right, from 1500 at x = 0 to 1450 at x = 1000. Snow and
        // pigeons both use this, so the birds stay on the roof.
        static double Ridge(double x) => 1500 - x * .05;
        ink.Form([(n.Left - 60, Ridge(n.Left - 60), 1), (n.Right + 60, Ridge(n.Right + 60), 1), (n.Right + 60, Height + 60, 1), (n.Left - 60, Height + 60, 1)],
            Brush.Down(Shade.Of("#dfeaf2"), Shade.Of("#5a7690")));
        // The pole is centred on 830 to meet the cock, which is drawn later over its top. It ends
        // at 1470, just below the ridge, which is at 1458.5 there.
        ink.Box(824, 900, 12, 570, Brush.Across(Shade.Of("#6a7684"), Shade.Of("#20262e")));
        ink.Box(730, 1120, 200, 10, "#3a444e");
        ink.Fill([(720, 1125, 1), (756, 1102, 1), (756, 1148, 1)], "#3a444e");
        Cock(ink);
        for (var i = 0; i < 11; i++)
        {
            // Pigeons 0 to 8 sit from 70 to 614. The extra 190 moves the last two to 872 and 940,
            // beyond the pole. Side mirrors all offsets: 1 looks left, and -1, for pigeons 1, 4, 7
            // and 10, looks right.
            double x = 70 + i * 68 + (i > 8 ? 190 : 0), y = Ridge(x) + 4, side = i % 3 == 1 ? -1 : 1;
            ink.Form([(x - side * 20, y - 30), (x - side * 10, y - 58), (x + side * 8, y - 54), (x + side * 24, y - 24), (x + side * 42, y - 6, 1),
                (x + side * 8, y), (x - side * 16, y - 8)], Brush.Down(Shade.Of(i % 2 == 0 ? "#8a9ab4" : "#a8aab8"), Shade.Of("#3c4a64")));
            ink.Disc(x - side * 14, y - 62, 14, i % 2 == 0 ? "#5a7a80" : "#7a6a90");
            ink.Fill([(x - side * 26, y - 66, 1), (x - side * 40, y - 60, 1), (x - side * 26, y - 56, 1)], "#f0a850");
            ink.Disc(x - side * 17, y - 65, 4, "#fff6e0");
            ink.Disc(x - side * 18, y - 65, 2, "#1a1420");
        }
        n.Snow(90);
        n.Vignette(.5);
    }

    /// <summary>The rest of the lake below the observatory, with a still reflection of the moon.</summary>
    private static void StillMoon(Ink ink)
    {
        var n = new Nightscape(ink, 273, "#3a4a54");
        n.Wash(0, Height, (0, Shade.Of("#141e28")), (.5, Shade.Of("#36444c")), (1, Shade.Of("#12191f")));
        for (var i = 0; i < 110; i++)
        {
            double x = n.Pick(-100, n.Right), y = n.Pick(0, Height), w = n.Pick(80, 260);
            ink.Fill(Leaf([(x - w / 2, y), (x, y - 10), (x + w / 2, y)], 14), i % 2 == 0 ? "#0a1016" : "#6a7a80", .25);
        }
        Dot[] shore = [(40, 1130), (120, 960), (330, 930), (450, 800), (700, 770), (860, 880), (1010, 930),
            (1030, 1110), (890, 1240), (640, 1250), (480, 1370), (230, 1330)];
        // The same outline, made slightly larger and blurred, leaves a dark rim once the water
        // covers its middle.
        ink.Blurred(26, () => ink.Fill(Scaled(shore, 540, 1070, 1.06), "#070d12", .7));
        ink.Form(shore, Brush.Down(Shade.Of("#12283e"), Shade.Of("#2c5068")), () =>
        {
            // The stars come before the moon, which hides those that fall within 150 of its
            // centre.
            for (var i = 0; i < 60; i++) ink.Disc(n.Pick(60, 1020), n.Pick(780, 1370), n.Pick(1, 3), "#f0f2ff", n.Pick(.2, .8));
            n.Light(640, 1030, 330, 330, Shade.Of("#cfe3f4"), .5);
            ink.Disc(640, 1030, 150, Brush.Down(Shade.Of("#fbf8e8"), Shade.Of("#d0dcdc")));
            foreach (var (x, y, r) in ((double, double, double)[])[(590, 980, 30), (690, 1074, 40), (620, 1100, 18), (710, 970, 16)])
                ink.Disc(x, y, r, "#c3d2cd", .8);
        });
        foreach (var (x, y, r) in ((double, double, double)[])[(160, 1560, 130), (860, 1500, 90), (930, 620, 110), (240, 640, 80)])
            ink.Oval(x, y, r, r * .3, "#2c5068", .8);
        // Even stones lie above the lake and odd ones below it. The shore's points run from 770 to
        // 1370, so the ranges stop 30 short of it, more than a stone's greatest half height of 18.
        for (var i = 0; i < 26; i++) ink.Oval(n.Pick(20, 1060), i % 2 == 0 ? n.Pick(300, 740) : n.Pick(1400, 1800), n.Pick(12, 34), n.Pick(8, 18),
            Brush.Down(Shade.Of("#7a8890"), Shade.Of("#26323a")));
        n.Vignette(.66);
    }
}
