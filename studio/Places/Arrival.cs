/*
 * Paints the title picture from the far distance to the foreground. Draw first calls Above for
 * everything over the waterline, then hands the same method to the water, and adds boats, the
 * landing stage, the traveller and the grass. The traveller is assembled from separate methods for
 * legs, coat, case, lantern, scarf and hair, which share one coordinate system with the feet at
 * zero. A wide picture gets additional clouds, shores and boats at the sides. Since later shapes
 * cover earlier ones, the order of the calls decides what stands in front.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>The title picture: a traveller who has just left the boat looks at the academy.</summary>
public static class Arrival
{
    /// <summary>
    /// The sky, the island, the shores, the haze and the water all meet at this height. Points
    /// given as plain numbers, such as those of the houses and steps, do not follow if it changes.
    /// </summary>
    private const double Water = 1490;

    /// <summary>
    /// The height of the traveller's feet. In a low window, 210 are cut off at the top and at the bottom, and the name and the bar must still fit.
    /// </summary>
    private const double Feet = 1956;

    public static void Draw(Ink ink)
    {
        Above(ink);
        var n = new Nightscape(ink, 78, "#4a7488");
        // The water receives the scene as a callback, so Above must be able to run more than once
        // and do nothing but paint.
        n.Water(Water, () => Above(ink), "#061624", 560, "#f2ead2");
        // These lights begin 70 below the waterline, around the middle of the island, where its
        // lit windows are.
        foreach (var x in (double[])[402, 470, 560, 640, 706]) n.Light(x, Water + 70, 22, 150, Shade.Of("#f0a858"), .34);
        Places.Boat(n, 938, 1706, .46);
        if (ink.IsWide)
        {
            Places.Boat(n, -560, 1640, .4);
            Places.Boat(n, 1730, 1600, .3);
        }
        // The stage covers the water and comes before the two lights, so that they fall on its
        // planks. The traveller follows and stands in front of both.
        Stage(n);
        n.Light(430, 1800, 420, 330, Shade.Of("#f0a850"), .4);
        n.Light(520, Feet + 6, 400, 80, Shade.Of("#f0a850"), .5);
        Traveller(ink, 540, Feet, .43);
        // The two tufts stand in front of the stage at the left and right and leave the middle
        // free for the traveller.
        n.Grass(2360, 400, 70, Shade.Of("#0d2430"), -40, 190);
        n.Grass(2360, 380, 64, Shade.Of("#0d2430"), 900, 1120);
        // The vignette must be last, because it is meant for the finished picture, with the grass.
        n.Vignette(.56);
    }

    private static void Above(Ink ink)
    {
        // Each call makes its own Nightscape with the same arguments, so the passes do not share
        // one with each other or with Draw.
        var n = new Nightscape(ink, 77, "#4a7488");
        n.Sky("#050f1c", "#143a54", "#8a8a84", Water, 260);
        // The light has the same centre as the moon and is painted before it, so it surrounds the
        // disc instead of veiling it.
        n.Light(556, 730, 1500, 1250, Shade.Of("#7fb0c4"), .34);
        n.Moon(556, 730, 306, .8);
        n.Cloud(180, 850, 760, 100, "#3f6a80", .55);
        n.Cloud(930, 960, 760, 110, "#5a8090", .5);
        n.Cloud(520, 1080, 900, 90, "#86a0a4", .32);
        if (ink.IsWide)
        {
            foreach (var (x, y, width) in ((double, double, double)[])[(-620, 700, 820), (-300, 1010, 700), (1560, 640, 760), (1980, 930, 860)])
                n.Cloud(x, y, width, 96, "#4a7488", .4);
        }
        n.Hills(1350, 90, "#28505f", .6);
        if (ink.IsWide)
            Shores(n);
        // The island above the water.
        ink.Form([(96, Water, 1), (140, 1462), (196, 1448), (226, 1398), (284, 1374), (306, 1290), (392, 1262), (430, 1202), (700, 1194), (760, 1270),
            (846, 1290), (872, 1376), (934, 1398), (962, 1448), (1016, 1464), (1050, Water, 1)], Brush.Down(Shade.Of("#2a5264"), Shade.Of("#14303f")), () =>
        {
            for (var i = 0; i < 22; i++)
            {
                // The first point is picked before the leaf is built, because the other two are
                // offsets from it. They lie to the right and lower, so the marks slope like rock.
                double x = n.Pick(150, 990), y = n.Pick(1290, 1480);
                ink.Fill(Leaf([(x, y), (x + n.Pick(20, 60), y + 12), (x + n.Pick(70, 150), y + n.Pick(14, 34))], n.Pick(8, 16)),
                    i % 3 == 0 ? "#4a7282" : "#0c2230", .4);
            }
        }, Rim.Both(4, new(96, 300, 860, 1050), .35));
        n.House(330, 1330, 96, 330, Nightscape.Roof.Spire, 170, "#204456", .2, .5, 13);
        n.House(745, 1330, 92, 300, Nightscape.Roof.Spire, 160, "#204456", .2, .5, 13);
        n.House(400, 1290, 150, 260, Nightscape.Roof.Gable, 110, "#234a5c", .2, .6, 14);
        n.House(600, 1290, 160, 280, Nightscape.Roof.Gable, 120, "#234a5c", .2, .6, 14);
        // The clock tower follows the side towers and gables, so it stands in front of them. The
        // low, broad building comes after it and covers its foot.
        n.House(508, 1290, 120, 520, Nightscape.Roof.Spire, 240, "#1b3c4e", .08, .5, 16, clock: true);
        n.House(440, 1330, 260, 90, Nightscape.Roof.Hip, 40, "#1b3c4e", .08, .8, 15);
        // Steps lead from the gate to the water, with a lamp at every turn.
        ink.Fill([(552, 1328, 1), (588, 1328, 1), (604, 1362), (560, 1392), (520, 1420), (548, 1452), (600, Water, 1), (520, Water, 1), (470, 1450),
            (462, 1414), (512, 1382), (550, 1358)], Brush.Down(Shade.Of("#7c8c8c"), Shade.Of("#47606c")), .75);
        // The two groups of firs leave x 430 to 690 free, because the steps run there, between 462
        // and 604.
        n.Firs(1430, 124, "#163844", .12, 150, 430, .34);
        n.Firs(1430, 124, "#163844", .12, 690, 990, .34);
        foreach (var (x, y) in ((double, double)[])[(534, 1336), (614, 1372), (456, 1418), (620, 1476), (506, 1478)])
        {
            // A lamp is given by its foot. The post reaches from 22 above it to 2 below, the glow
            // sits at 24 above, and the small bright disc goes on last so that the glow does not
            // dim it.
            ink.Box(x - 1.5, y - 22, 3, 24, "#0c1a26");
            n.Light(x, y - 24, 46, 40, Shade.Of("#f0a448"), .8);
            ink.Disc(x, y - 24, 4.5, "#fff0c4");
        }
        // The haze lies over the lowest part of the island, with its firs and lamps, and therefore
        // comes after them.
        n.Haze(1400, Water, .2, Shade.Of("#a89a84"));
    }

    /// <summary>The shores of the lake, with a few lit windows.</summary>
    private static void Shores(Nightscape n)
    {
        foreach (var (from, to) in ((double, double)[])[(-1260, -330), (1400, 2330)])
        {
            // For the left shore this gives a middle of -795 and a half width of 465. The land is
            // highest in the middle, 62 above the water, and falls to the waterline at both ends.
            double middle = (from + to) / 2, half = (to - from) / 2;
            n.Ink.Fill([(from, Water, 1), (middle - half * .7, Water - 34), (middle, Water - 62), (middle + half * .6, Water - 30), (to, Water, 1)],
                Brush.Down(Shade.Of("#27505f"), Shade.Of("#1a3c4c")));
            // The step is picked anew after every house, so their number is not fixed. On the left
            // shore they begin between about -1083 and -563, which keeps them off the thin ends.
            for (var x = middle - half * .62; x < middle + half * .5; x += n.Pick(70, 130))
                n.House(x, Water - 26, n.Pick(46, 70), n.Pick(40, 74), Nightscape.Roof.Gable, n.Pick(34, 50), "#234a5c", .3, .35, 11);
            // The firs come after the houses, stand partly in front of them and stop 60 before
            // each end of the shore.
            n.Firs(Water - 14, 110, "#163844", .22, from + 60, to - 60, .9);
        }
    }

    /// <summary>The landing stage: planks that lead towards the viewer, and posts with a rope.</summary>
    private static void Stage(Nightscape n)
    {
        const double far = 1884;
        var ink = n.Ink;
        // Half the width of the stage, where t is 0 at the far edge and 1 at the bottom of the
        // picture. It grows from 168 to 418, which makes the planks lead towards the viewer.
        static double Half(double t) => 168 + 250 * t;
        ink.Fill([(540 - Half(0), far, 1), (540 + Half(0), far, 1), (540 + Half(1), Nightscape.Height, 1), (540 - Half(1), Nightscape.Height, 1)],
            Brush.Down(Shade.Of("#56605c"), Shade.Of("#121e26")));
        for (var i = 0; i < 12; i++)
        {
            // The power pushes the joints towards the far edge: the first plank takes about 3
            // percent of the length, the last about 11. With i = 11, next is exactly 1, so the
            // planks end at the bottom of the picture.
            double t = Math.Pow(i / 12.0, 1.4), next = Math.Pow((i + 1) / 12.0, 1.4), y = far + (Nightscape.Height - far) * t;
            // Planks 1, 4, 7 and 10 are darker. Their shape uses Half at both joints, so it stays
            // within the slanting sides.
            if (i % 3 == 1) ink.Fill([(540 - Half(t), y, 1), (540 + Half(t), y, 1), (540 + Half(next), far + (Nightscape.Height - far) * next, 1),
                (540 - Half(next), far + (Nightscape.Height - far) * next, 1)], "#0a1620", .28);
            ink.Box(540 - Half(t), y, 2 * Half(t), 2.5 + 4 * t, "#050c14", .75);
            // The light edge begins where the dark joint ends, so its offset repeats the joint's
            // height of 2.5 + 4 * t. Change both together.
            ink.Box(540 - Half(t), y + 2.5 + 4 * t, 2 * Half(t), 1.5 + t, "#b8c4b8", .16);
        }
        foreach (var side in (int[])[-1, 1])
        {
            // The far posts stand at 358 and 722, which is 14 outside the stage's far corners, and
            // the near ones at 210 and 870.
            double x = 540 + side * 182, near = 540 + side * 330;
            // The rope is painted before the posts, which hide its ends. It starts at 1838, 14
            // below the top of the far post, and arrives at 2012, about 16 below the top of the
            // near one.
            ink.Line(FormattableString.Invariant($"M{x} {far - 46}Q{(x + near) / 2 - side * 20} {far + 96} {near} {far + 128}"), Shade.Of("#8a7658"), 6);
            // The third value enlarges a post around its foot point: the near one is 1.6 times as
            // big, which matches the widening stage.
            foreach (var (px, py, k) in ((double, double, double)[])[(x, far + 14, 1), (near, far + 230, 1.6)])
            {
                ink.Form([(px - 13 * k, py - 74 * k, 1), (px + 13 * k, py - 74 * k, 1), (px + 14 * k, py + 10 * k, 1), (px - 14 * k, py + 10 * k, 1)],
                    Brush.Across(Shade.Of("#5c5a50"), Shade.Of("#1a242c")), null, Rim.Side(side, 3, new(px - 14 * k, px, px, px + 14 * k)));
                ink.Oval(px, py - 74 * k, 13 * k, 4.5 * k, "#8a8878");
                ink.Box(px - 15 * k, py - 58 * k, 30 * k, 9 * k, "#a08a64", 1, 4 * k);
            }
        }
    }

    /// <summary>The traveller from behind, with a long coat, a scarf in the wind, a raised lantern and luggage.</summary>
    private static void Traveller(Ink ink, double x, double y, double scale) =>
        ink.Within(SKMatrix.CreateScale((float)scale, (float)scale).PostConcat(SKMatrix.CreateTranslation((float)x, (float)y)), () =>
        {
            // Heights are negative here, because the feet are at zero. The top of the hair at
            // -1016 lands at 1956 - 1016 * .43, about 1519. The glow and the ground shadow come
            // first, to lie behind the body. Scarf and hair come last, since the scarf covers the
            // collar and the hair covers the scarf's upper edge.
            ink.Oval(-238, -480, 420, 420, Brush.Glow(Shade.Of("#ffb45e"), .5));
            ink.Oval(20, 2, 190, 20, "#02060c", .6);
            Legs(ink);
            Coat(ink);
            CaseInHand(ink);
            LanternInHand(ink);
            Scarf(ink);
            Hair(ink);
        });

    private static void Legs(Ink ink)
    {
        foreach (var (x, side) in ((double, int)[])[(-40, -1), (42, 1)])
        {
            // The side moves ankle and toe outwards, so the feet turn apart: on the left, x -40
            // becomes -44 at the ankle and -48 at the toe.
            double ankle = x + side * 4, toe = x + side * 8;
            // The leg begins at -300, well above the coat's hem at about -200, so that no gap
            // shows once the coat is painted over it.
            ink.Fill(Limb(x, -300, 40, x + side * 3, -90, 25), "#16233a");
            ink.Form([(ankle - 27, -118, 1), (ankle + 27, -118, 1), (ankle + 25, -60), (toe + 30, -22), (toe + 30, 0, 1), (toe - 30, 0, 1), (toe - 30, -22),
                (ankle - 25, -60)], Brush.Down(Shade.Of("#6e4a38"), Shade.Of("#38242a")), () =>
            {
                // The shade starts to the right of the middle on both legs and is not mirrored,
                // because the lantern shines from the left.
                ink.Box(x + 6, -140, 60, 150, "#140c14", .4);
                ink.Box(x - 50, -14, 100, 20, "#140e16");
            }, Rim.Both(7, new(x - 36, x + 4, x + 10, x + 44)));
            // The cuff covers -126 to -111 and so hides the straight upper edge of the boot at
            // -118.
            ink.Box(ankle - 30, -126, 60, 15, "#8a6248", 1, 6);
        }
    }

    private static void Coat(Ink ink)
    {
        // The three points around (6, -290) cut a slit into the hem, through which the legs can be
        // seen.
        ink.Form([(-70, -716), (0, -728), (70, -716), (112, -680), (118, -560), (112, -470), (150, -330), (176, -214, 1), (96, -196), (18, -200, 1),
            (6, -290, 1), (-8, -198, 1), (-90, -192), (-160, -214, 1), (-140, -330), (-112, -470), (-118, -560), (-112, -680)],
            Brush.Down(Shade.Of("#3a6580"), Shade.Of("#16304a")), () =>
            {
                ink.Fill([(20, -760, 1), (200, -760, 1), (240, -160, 1), (60, -160, 1), (26, -420)], "#0d2034", .42);
                foreach (var (fold, width, colour, strength) in ((Dot[], double, string, double)[])
                    [([(-62, -440), (-84, -330), (-104, -200)], 26, "#10263a", .6), ([(62, -440), (88, -330), (118, -200)], 26, "#0a1a2c", .7),
                        ([(0, -436), (4, -330), (6, -190)], 20, "#081624", .9),
                        ([(-104, -660), (-84, -600), (-92, -520)], 20, "#10263a", .5), ([(0, -700), (3, -600), (0, -480)], 7, "#10263a", .6)])
                {
                    ink.Fill(Leaf(fold, width, .65), colour, strength);
                }
            }, Rim.Both(14, new(-170, -50, 50, 180)));
        // The belt comes after the folds, because it hides the upper ends of the lower ones at
        // -440 and -436.
        ink.Fill([(-72, -476, 1), (0, -468), (72, -476, 1), (74, -440, 1), (0, -432), (-74, -440, 1)], Brush.Across(Shade.Of("#3d6688"), Shade.Of("#1c3a56")));
        foreach (var x in (double[])[-48, 48])
        {
            // The darker, larger disc lies 1 to the right and 2 lower, so that it remains visible
            // as a shaded edge of the button.
            ink.Disc(x, -456, 9, "#8a6238");
            ink.Disc(x - 1, -458, 7.5, "#f0c070");
        }
    }

    private static void CaseInHand(Ink ink)
    {
        // The handle is painted before the case, whose upper edge at -338 hides the ends at -332.
        ink.Line("M126 -332C126 -392 192 -392 192 -332", Shade.Of("#3a2420"), 11);
        ink.Form([(44, -326, 1), (56, -338, 1), (262, -338, 1), (274, -326, 1), (274, -178, 1), (262, -166, 1), (56, -166, 1), (44, -178, 1)],
            Brush.Down(Shade.Of("#a87048"), Shade.Of("#4e2c26")), () =>
        {
            // The straps run from -340 to -160, a little past the case's edges at -338 and -166,
            // so they reach across its whole height.
            foreach (var (x, colour) in ((double, string)[])[(74, "#e0ac6a"), (220, "#b8844c")]) ink.Box(x, -340, 24, 180, colour);
            ink.Box(40, -246, 240, 5, "#2c1a18", .5);
            ink.Fill([(176, -340, 1), (290, -340, 1), (290, -150, 1), (204, -150, 1)], "#1a0e16", .35);
            // Stickers of earlier journeys.
            ink.Within(SKMatrix.CreateRotationDegrees(-9, 138, -290), () =>
            {
                ink.Box(112, -312, 52, 38, "#f2e6cc", 1, 3);
                ink.Box(118, -304, 38, 5, "#4a8a9a");
                ink.Box(118, -293, 26, 5, "#c0504c");
            });
            ink.Disc(188, -204, 18, "#4a8a9a");
            ink.Disc(188, -204, 11, "#f2e6cc");
        }, Rim.Both(7, new(44, 110, 200, 276)));
        // The corner pieces are 20 wide and placed flush with the case: 254 + 20 is its right
        // edge, -186 + 20 its lower one.
        foreach (var (x, y) in ((double, double)[])[(44, -338), (254, -338), (44, -186), (254, -186)]) ink.Box(x, y, 20, 20, "#e8bc7a", .95, 5);

        // The sleeve comes after the coat and the case, and the cuff and the hand come after the
        // sleeve, so that each covers the open end of the part before it.
        ink.Form([(66, -690), (112, -684), (140, -630), (162, -520), (178, -420, 1), (126, -408, 1), (112, -500), (84, -600)],
            Brush.Down(Shade.Of("#2f5470"), Shade.Of("#1a3650")), () =>
        {
            ink.Fill(Leaf([(100, -620), (124, -540), (134, -440)], 18), "#0c1e32", .6);
            ink.Fill(Leaf([(128, -560), (146, -530), (170, -526)], 9, .4), "#0c1e32", .6);
        }, Rim.Side(1, 12, new(0, 0, 100, 176)));
        ink.Fill([(122, -424, 1), (182, -434, 1), (186, -406, 1), (126, -394, 1)], "#4a7a94");
        ink.Fill([(130, -402), (178, -408), (186, -384), (180, -366), (138, -362), (128, -380)], "#e8b898");
        // Four fingers, 12 apart, reach from -384 to -364. The handle's highest point is at about
        // (159, -377), so they close around it.
        for (var i = 0; i < 4; i++) ink.Fill(Limb(139 + i * 12, -384, 7, 140 + i * 12, -364, 6.5), Brush.Down(Shade.Of("#f4ccaa"), Shade.Of("#c88e78")));
    }

    private static void LanternInHand(Ink ink)
    {
        // The lamp is made smaller first and then moved to the hand. It is painted before the arm,
        // so the fingers, which begin at -628 near its origin at -622, lie over it.
        ink.Within(SKMatrix.CreateScale(.95f, .95f).PostConcat(SKMatrix.CreateTranslation(-250, -622)),
            () => Body.Lamp(ink, Shade.Of("#d8a860"), Shade.Of("#5a3c30")));
        ink.Form([(-66, -690), (-110, -686), (-150, -630), (-184, -560), (-176, -528), (-146, -526), (-112, -566), (-88, -610)],
            Brush.Down(Shade.Of("#3f6c86"), Shade.Of("#34607c")),
            () => ink.Fill(Leaf([(-100, -650), (-120, -600), (-150, -560)], 16), "#173248", .6), Rim.Side(-1, 12, new(-200, -90, 0, 0)));
        // The lower arm is a separate shape, because the arm bends at the elbow, near (-160,
        // -525), and rises again to the hand.
        ink.Form([(-146, -520), (-176, -524), (-206, -552), (-236, -584, 1), (-204, -622, 1), (-176, -590), (-150, -572), (-136, -546)],
            Brush.Across(Shade.Of("#8a9484"), Shade.Of("#3a6480")),
            () => ink.Fill(Leaf([(-140, -560), (-164, -552), (-176, -530)], 9), "#173248", .6));
        ink.Fill([(-244, -592, 1), (-204, -634, 1), (-190, -618, 1), (-230, -576, 1)], "#8ab0b0");
        ink.Fill([(-214, -628), (-234, -592), (-252, -590), (-268, -606), (-262, -628), (-236, -640)], "#f6d0ac");
        for (var i = 0; i < 4; i++)
            ink.Fill(Limb(-262 + i * 11, -628 + i, 7.5, -266 + i * 11, -604 + i * 2, 7), Brush.Down(Shade.Of("#ffe0bc"), Shade.Of("#d89a78")));
    }

    private static void Scarf(Ink ink)
    {
        // One colour for the folds of the upper end and of the part around the neck, so that they
        // look like the same cloth.
        var fold = Shade.Of("#a8532f");
        // The lower loose end comes first and the upper one over it. Both begin at x 30 to 40,
        // inside the outline of the neck part, which is painted last and hides where they start.
        ink.Form([(30, -740, 1), (96, -728), (150, -690), (214, -690), (262, -664, 1), (244, -620, 1), (196, -640), (134, -640), (82, -682), (30, -700, 1)],
            Brush.Across(Shade.Of("#d98448"), Shade.Of("#a04e38")), () =>
        {
            foreach (var x in (double[])[0, 25])
                ink.Fill([(206 + x, -704 + x * .4, 1), (221 + x, -700 + x * .4, 1), (205 + x, -626 + x * .5, 1), (190 + x, -632 + x * .5, 1)], "#fff0cc", .85);
        });
        // The five threads follow the slanting end of the cloth, from (260, -660) to (244, -624).
        for (var i = 0; i < 5; i++) ink.Line(FormattableString.Invariant($"M{260 - i * 4} {-660 + i * 9}l14 {5 + i}"), Shade.Of("#c0703f"), 4.5);
        ink.Form([(40, -752, 1), (110, -790), (190, -770), (262, -800), (336, -786, 1), (330, -734, 1), (258, -742), (186, -712), (108, -734), (40, -706, 1)],
            Brush.Across(Shade.Of("#f0a862"), Shade.Of("#c0653e")), () =>
        {
            foreach (var x in (double[])[0, 30]) ink.Fill([(272 + x, -812, 1), (289 + x, -812, 1), (285 + x, -726, 1), (268 + x, -728, 1)], "#fff0cc", .85);
            ink.Fill(Leaf([(50, -726), (120, -762), (190, -742), (262, -772)], 12, .4), fold, .5);
        });
        // Here x has fractions, such as 333.2, so the path needs the invariant decimal point. The
        // last term runs from -3 to 2 and spreads the threads.
        for (var i = 0; i < 6; i++) ink.Line(FormattableString.Invariant($"M{334 - i * .8} {-782 + i * 9.5}l16 {-3 + i}"), Shade.Of("#e09a5c"), 4.5);
        // The scarf is wound twice, from the left shoulder upwards.
        ink.Form([(-84, -770), (-60, -800), (0, -806), (60, -800), (86, -770), (92, -726), (66, -694), (0, -684), (-66, -694), (-90, -726)],
            Brush.Down(Shade.Of("#f8bd78"), Shade.Of("#d4824a")), () =>
        {
            ink.Fill([(20, -820, 1), (120, -820, 1), (120, -670, 1), (30, -670, 1), (44, -740)], fold, .3);
            // The creases rise from the lower left to the upper right and so show the direction of
            // the winding.
            foreach (var line in (Dot[][])[[(-92, -700), (-20, -722), (40, -762), (70, -806)], [(-96, -742), (-40, -758), (0, -786), (16, -812)],
                [(-30, -680), (34, -704), (96, -752)]])
            {
                ink.Fill(Leaf(line, 14), fold, .7);
            }
        }, Rim.Both(9, new(-92, -30, 40, 92)));
    }

    /// <summary>
    /// The outline alternates between the tips of the locks and the hollows between them. The
    /// lowest tips, at about -742, hang over the scarf, whose upper edge is at -806.
    /// </summary>
    private static void Hair(Ink ink) =>
        ink.Form([(-74, -764), (-98, -782, 1), (-92, -816), (-108, -846), (-110, -890), (-92, -940), (-52, -980), (-6, -992), (14, -1016, 1), (30, -994),
            (70, -984), (104, -1000, 1), (100, -966), (116, -934), (152, -928, 1), (126, -900), (122, -866), (152, -846, 1), (116, -828), (102, -800),
            (122, -768, 1), (80, -770), (58, -746, 1), (36, -768), (14, -742, 1), (-8, -766), (-32, -746, 1), (-48, -770)],
                Brush.Down(Shade.Of("#8fb0ca"), Shade.Of("#3e5e7a")), () =>
        {
            // The shade lies on the right half only, away from the lantern, as on the coat.
            ink.Fill([(40, -1020, 1), (170, -1020, 1), (170, -740, 1), (10, -740, 1), (66, -830), (80, -920)], "#1c3048", .42);
            foreach (var (strand, width) in ((Dot[], double)[])
                [([(-30, -962), (-74, -900), (-82, -830), (-92, -778)], 13), ([(-2, -940), (-38, -880), (-46, -810), (-34, -744)], 20),
                    ([(30, -950), (14, -880), (20, -810), (56, -746)], 24),
                    ([(44, -960), (70, -900), (84, -836), (124, -766)], 20), ([(50, -966), (92, -936), (108, -880), (150, -846)], 16)])
            {
                ink.Fill(Leaf(strand, width, .7), "#22394f", .55);
            }
            // The shine follows the dark strands, because it would lose its brightness under them.
            // Its three leaves lie towards the top of the head and end above -820, clear of the
            // scarf.
            foreach (var (shine, width) in ((Dot[], double)[])[([(0, -970), (-50, -946), (-84, -880)], 20), ([(8, -930), (-20, -880), (-24, -820)], 13),
                ([(40, -930), (46, -880), (62, -826)], 10)])
            {
                ink.Fill(Leaf(shine, width), "#cfe2f0", .5);
            }
        }, Rim.Both(10, new(-116, -30, 30, 150)));
}
