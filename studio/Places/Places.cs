/*
 * Paints the night scenes of the town and lists them by name, so that a caller looks up a name in
 * All and passes the drawing an Ink. A scene builds a Nightscape with a fixed seed and paints from
 * the sky towards the foreground, often with haze between the layers, so later calls cover earlier
 * ones. Given a wide Ink, five of the scenes hand over to PlacesAround.Draw, which paints the
 * surroundings and then calls the same scene again with an upright Ink. Harbour, Canal and Pond
 * keep what lies above the water in a local function, which they call and also pass to Water. The
 * painters for mud, boats, trunks, mushrooms and snowy houses also serve PlacesAround.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>The places of the academy town by night.</summary>
public static class Places
{
    /// <summary>
    /// The values are drawings and not finished pictures, so nothing is painted until a caller
    /// invokes one. Scenes with several states share a method and differ in their arguments:
    /// Academy gets the strength of its lights, Harbour the height of its shore. The number in a
    /// harbour name isn't that height; harbour31, for example, has its shore at 1490. The battle
    /// entries look up Battlefields.All inside the lambda, so that table is read when the scene is
    /// drawn and not while this one is being filled.
    /// </summary>
    public static readonly Dictionary<string, Action<Ink>> All = new()
    {
        ["academy"] = static ink => Academy(ink, 1),
        ["academylate"] = static ink => Academy(ink, .35),
        ["academydark"] = static ink => Academy(ink, 0),
        ["harbour"] = static ink => Harbour(ink, 1, QuayTop),
        ["harbour12"] = static ink => Harbour(ink, 1, 1764),
        ["harbour17"] = static ink => Harbour(ink, 1, 1660),
        ["harbour31"] = static ink => Harbour(ink, 1, 1490),
        ["harbour33"] = static ink => Harbour(ink, 1, 1440),
        ["harbour36"] = static ink => Harbour(ink, 1, 1395),
        ["harbourdry"] = static ink => Harbour(ink, 1, LakeEnd),
        ["harbourdark"] = static ink => Harbour(ink, 0, LakeEnd),
        ["forest"] = Forest,
        ["rooftops"] = Rooftops,
        ["library"] = Interiors.Library,
        ["commonroom"] = static ink => Interiors.CommonRoom(ink, isWarm: true),
        ["fireside"] = static ink => Interiors.CommonRoom(ink, isWarm: true, isFree: true),
        ["commonroomcold"] = static ink => Interiors.CommonRoom(ink, isWarm: false),
        ["classroom"] = static ink => Interiors.Classroom(ink),
        ["workroom"] = static ink => Interiors.Classroom(ink, isBare: true),
        ["greenhouse"] = Interiors.Greenhouse,
        ["observatory"] = static ink => Observatory(ink, isTipped: false),
        ["observatorytipped"] = static ink => Observatory(ink, isTipped: true),
        ["canal"] = static ink => Canal(ink, isLow: false),
        ["canallow"] = static ink => Canal(ink, isLow: true),
        ["pond"] = Pond,
        ["title"] = Arrival.Draw,
        ["battlestreet"] = static ink => Battlefields.All["battlestreet"].Draw(ink),
        ["battlelibrary"] = static ink => Battlefields.All["battlelibrary"].Draw(ink),
        ["battleforest"] = static ink => Battlefields.All["battleforest"].Draw(ink),
        ["battleroof"] = static ink => Battlefields.All["battleroof"].Draw(ink),
        ["battlecellar"] = static ink => Battlefields.All["battlecellar"].Draw(ink),
        ["battleharbour"] = static ink => Battlefields.All["battleharbour"].Draw(ink),
    };

    /// <summary>
    /// Awake scales the glow behind the houses and on the cobbles, and also goes to the Nightscape.
    /// The street lamps know only on and off: with .35 the ground glow falls to .35 * .35, about
    /// .12, while both lamps still get 1. Only 0 turns them off.
    /// </summary>
    private static void Academy(Ink ink, double awake)
    {
        if (ink.IsWide)
        {
            // The scene passes itself as the middle part. This doesn't recurse for ever, because
            // Draw gives the inner call a new Ink without the wide Left and Right, and that one
            // takes the path below.
            PlacesAround.Draw(ink, x => PlacesAround.Academy(x, awake), x => Academy(x, awake));
            return;
        }
        // PlacesAround.Academy uses the same seed, air colour, sky and moon. Keep the two in step,
        // or the middle will no longer match its surroundings where its sides fade out.
        var n = new Nightscape(ink, 11, "#3a6472") { Awake = awake };
        const double ground = 1640;
        n.Sky("#071520", "#173c4e", "#5c6a66", ground);
        n.Moon(318, 560, 150);
        n.Cloud(820, 560, 620, 90, "#3f6472", .5);
        n.Cloud(200, 790, 700, 110, "#4a6c76", .45);
        n.Cloud(760, 900, 560, 70, "#6a7f80", .35);
        n.Hills(1230, 70, "#1c3a48", .62);
        n.House(300, 1660, 130, 760, Nightscape.Roof.Spire, 230, "#27495a", .5, .3, 15);
        n.House(20, 1660, 240, 520, Nightscape.Roof.Gable, 130, "#27495a", .5, .35, 15);
        n.House(250, 1660, 420, 420, Nightscape.Roof.Hip, 90, "#27495a", .5, .4, 15);
        n.House(840, 1660, 300, 560, Nightscape.Roof.Gable, 150, "#27495a", .5, .3, 15);
        n.Haze(1180, 1660, .42);
        n.Light(540, 1520, 700, 260, Shade.Of("#d08a48"), .34 * awake);
        // The tower isn't in the middle, where a character's head would cover the face of its clock.
        n.House(730, 1660, 190, 960, Nightscape.Roof.Spire, 300, "#1f3f50", .24, .4, 24, clock: true);
        n.House(90, 1660, 390, 430, Nightscape.Roof.Gable, 170, "#1f3f50", .24, .5, 25);
        n.House(650, 1660, 360, 470, Nightscape.Roof.Gable, 180, "#1f3f50", .24, .5, 25);
        n.Tree(400, 1650, 260, "#2f5a52", .25);
        n.Tree(716, 1650, 230, "#2f5a52", .25);
        n.Haze(1420, 1680, .3, Shade.Of("#8a7a5c"));
        // These two houses reach over the left and the right edge of the upright picture.
        // PlacesAround.Academy repeats them with the same numbers, so that they continue unbroken
        // outside the middle.
        n.House(-130, 1700, 250, 760, Nightscape.Roof.Gable, 200, "#152c3a", .05, .42, 34);
        n.House(960, 1700, 260, 850, Nightscape.Roof.Gable, 210, "#152c3a", .05, .42, 34);
        n.Cobbles(1660, "#0b1721", "#3a4a4c", .9);
        n.Light(540, 1690, 620, 120, Shade.Of("#e0a05a"), .35 * awake);
        n.Tree(70, 1740, 470, "#214640", .02);
        n.Tree(1030, 1740, 430, "#214640", .02);
        // The lamps are far from the middle, because a character with a raised hand would seem to hold them.
        n.StreetLamp(50, 1800, 640, 1.1, awake > 0 ? 1 : 0);
        n.StreetLamp(902, 1780, 560, .98, awake > 0 ? 1 : 0);
        n.Fireflies(1300, 1900, 16);
        n.Vignette(.62);
    }

    /// <summary>The heights at which the lake meets the sky, and at which the quay begins.</summary>
    private const double LakeEnd = 1330, QuayTop = 1830;

    /// <param name="shore">The height at which the water ends. Between it and the quay there is mud, with the boats.</param>
    private static void Harbour(Ink ink, double awake, double shore)
    {
        // The shore decides which parts are painted. At QuayTop (1830) there is only water, at
        // LakeEnd (1330) only mud, and in between the water is painted first and the mud covers it
        // from the shore down. The quay follows last, because it hides the lower edge of the mud.
        var n = new Nightscape(ink, 21, "#3f6478");
        const double water = LakeEnd;
        if (ink.IsWide)
        {
            PlacesAround.Draw(ink, x => PlacesAround.Harbour(x, awake, shore), x => Harbour(x, awake, shore));
            return;
        }
        void Above()
        {
            // Every call makes its own Nightscape with seed 22, so the random picks start afresh
            // and a repeated call paints the same scene. With one shared Nightscape, a second pass
            // would go on with other picks and differ from the first.
            var s = new Nightscape(ink, 22, "#3f6478") { Awake = awake };
            s.Sky("#07121f", "#16374f", "#5f7076", water);
            s.Moon(700, 690, 128);
            s.Cloud(260, 640, 760, 90, "#3b5d70", .5);
            s.Cloud(860, 860, 600, 80, "#51707c", .4);
            s.Hills(1250, 90, "#1a3848", .6);
            if (!ink.IsAmid)
            {
                // The lighthouse is left out when the picture is the middle of a wide one, because
                // PlacesAround.Harbour has its own further to the left, and there would be two.
                s.House(80, water, 74, 330, Nightscape.Roof.Spire, 60, "#5a6f78", .35, 0, 12);
                s.Light(117, 1000, 420, 120, Shade.Of("#ffd790"), .55);
                s.Ink.Disc(117, 1000, 15, "#fff2c8");
            }
            foreach (var (x, w, h, r) in ((double, double, double, double)[])[(250, 120, 170, 70), (360, 100, 220, 80), (455, 140, 160, 70),
                (590, 100, 240, 90), (685, 150, 180, 80), (830, 110, 230, 90), (935, 160, 170, 70)])
            {
                s.House(x, water, w, h, Nightscape.Roof.Gable, r, "#24475a", .34, .62, 15);
            }
            s.Haze(1120, water, .34, Shade.Of("#7f8478"));
        }
        Above();
        // The test is strict, so a shore exactly at the water line leaves out the lake together
        // with the lamp reflections on it.
        if (shore > water)
        {
            n.Water(water, Above, "#081a28", 700);
            foreach (var x in (double[])[300, 410, 640, 760, 890]) n.Light(x, water + 70, 34, 200, Shade.Of("#f0a858"), .4);
        }
        if (shore < QuayTop)
            Mud(n, shore);
        // Each boat goes aground at its own height of the shore. This one floats at 1764 and 1660,
        // and from 1490 upwards it lies tipped by 15 degrees and 70 lower. The turn is about the
        // point where the boat is drawn, so it leans without sliding away.
        if (shore < 1560)
            ink.Within(SKMatrix.CreateRotationDegrees(15, 250, 1560), () => Boat(n, 250, 1560, 1));
        else
            Boat(n, 250, 1490, 1);
        // The smaller boat lies further out and floats longer: at 1490 and 1440 it is still
        // upright while the other is already aground, and at 1395 it is tipped too.
        if (shore < 1420)
            ink.Within(SKMatrix.CreateRotationDegrees(-19, 830, 1470), () => Boat(n, 830, 1470, .62));
        else
            Boat(n, 860, 1430, .62);
        Quay(n, QuayTop);
        n.StreetLamp(930, 1870, 600, 1.1);
        n.Vignette(.6);
    }

    /// <summary>
    /// Paints the mud from the given height down to the quay, over the full range of the
    /// Nightscape, so that the upright and the wide harbour can both use it. The caller must paint
    /// the quay afterwards: the mud ends at 1840, ten below QuayTop, so that no gap shows at the
    /// seam.
    /// </summary>
    public static void Mud(Nightscape n, double top)
    {
        // The depth over which the streaks are spread. A shore at 1660 leaves 150, the empty lake
        // 480.
        var depth = QuayTop - 20 - top;
        // When the water is low, the lake has a curved edge.
        var bend = top > LakeEnd ? 22 : 0;
        // The top edge waves around the shore, and the rest is a plain box. Invariant formatting
        // is needed because path data wants a point in decimals, and a culture with a decimal
        // comma would break the numbers. The bright water line further down repeats the same
        // curve, so change both together.
        using var shore = SKPath.ParseSvgPathData(FormattableString.Invariant(
            $"M{n.Left - 20} {top}H-20Q160 {top - bend} 340 {top + bend * .4}T700 {top}T1100 {top - bend * .3}H{n.Right + 20}V1840H{n.Left - 20}Z"));
        n.Ink.Clipped(shore, () => MudAndPuddles(n, top, depth, bend));
        if (bend > 0)
            n.Ink.Line(
                FormattableString.Invariant($"M{n.Left - 20} {top}H-20Q160 {top - bend} 340 {top + bend * .4}T700 {top}T1100 {top - bend * .3}H{n.Right + 20}"),
                Shade.Of("#cfe8ee"), 5, .5);
    }

    /// <summary>
    /// Runs inside the clip that Mud sets, so streaks and puddles may reach over the shore without
    /// painting on the water. The wash starts at top - bend because no point of the curved edge
    /// lies higher.
    /// </summary>
    private static void MudAndPuddles(Nightscape n, double top, double depth, double bend)
    {
        n.Wash(top - bend, 1840, (0, Shade.Of("#5a5c58")), (.35, Shade.Of("#3a3a3c")), (1, Shade.Of("#16181e")));
        for (var i = 0; i < 70 * n.Span; i++)
        {
            // The power 1.3 pulls the random heights towards the shore, where streaks look closer
            // together with distance. The value near is about 0 at the lake's end and 1 at 1810,
            // and makes streaks longer and thicker towards the viewer: the factor for the length
            // grows from .4 to 1.4. The picks come from one sequence, so a reordering changes all
            // the streaks that follow.
            double y = top + 8 + depth * Math.Pow(n.Pick(0, 1), 1.3), near = (y - LakeEnd) / 480,
                x = n.Pick(n.Left, n.Right), w = n.Pick(50, 150) * (.4 + near);
            n.Ink.Fill(Leaf([(x - w, y), (x, y - 10 * near), (x + w, y)], 5 + 12 * near), i % 2 == 0 ? "#0c0e14" : "#7d7f78", .3);
        }
        foreach (var (x, y, r) in ((double, double, double)[])[(560, 1400, 70), (150, 1440, 90), (620, 1600, 170), (960, 1680, 150)])
        {
            // A puddle appears only if it lies at least 50 below the shore. At 1490 the limit is
            // 1540, so the two at 1600 and 1680 are painted; at 1660 there are none, and on the
            // dry lake all four.
            if (y < top + 50) continue;
            n.Ink.Oval(x, y, r, r * .14, "#4a7484", .7);
            n.Ink.Oval(x - r * .2, y - r * .02, r * .5, r * .03, "#cfe8ee", .6);
        }
    }

    /// <summary>
    /// Every measure is an offset from (x, y) times s, so the boat scales about that point, which
    /// lies within the hull, just above its lower edge. The mast and the sails come before the
    /// hull, because the hull has to cover the foot of the mast. The lantern comes last, with its
    /// glow beneath it.
    /// </summary>
    internal static void Boat(Nightscape n, double x, double y, double s)
    {
        var ink = n.Ink;
        ink.Oval(x, y + 22 * s, 190 * s, 18 * s, "#040a12", .5);
        ink.Box(x - 4 * s, y - 330 * s, 8 * s, 320 * s, "#141c28");
        ink.Form([(x + 8 * s, y - 318 * s, 1), (x + 120 * s, y - 150 * s), (x + 132 * s, y - 56 * s, 1), (x + 8 * s, y - 48 * s, 1)],
            Brush.Down(Shade.Of("#7d93a0"), Shade.Of("#3c5262")),
            () => ink.Fill([(x + 60 * s, y - 330 * s, 1), (x + 70 * s, y - 40 * s, 1), (x + 200 * s, y - 40 * s, 1),
                (x + 200 * s, y - 330 * s, 1)], "#22364a", .4));
        ink.Form([(x - 8 * s, y - 290 * s, 1), (x - 70 * s, y - 140 * s), (x - 96 * s, y - 52 * s, 1), (x - 8 * s, y - 50 * s, 1)],
            Brush.Down(Shade.Of("#5f7684"), Shade.Of("#2f4454")));
        ink.Form([(x - 180 * s, y - 40 * s, 1), (x, y - 22 * s), (x + 190 * s, y - 52 * s, 1), (x + 130 * s, y + 24 * s), (x - 120 * s, y + 24 * s)],
            Brush.Down(Shade.Of("#4a3038"), Shade.Of("#1b1624")),
            () => ink.Fill([(x - 190 * s, y - 30 * s, 1), (x, y - 12 * s), (x + 200 * s, y - 42 * s, 1), (x + 200 * s, y - 30 * s, 1),
                (x, y, 0), (x - 190 * s, y - 18 * s, 1)], "#c98a58", .6));
        n.Light(x - 120 * s, y - 70 * s, 150 * s, 150 * s, Shade.Of("#f0a04a"), .6);
        ink.Box(x - 129 * s, y - 92 * s, 18 * s, 28 * s, "#ffe2a0", 1, 5 * s);
    }

    private static void Quay(Nightscape n, double y)
    {
        var ink = n.Ink;
        ink.Band(y, Nightscape.Height - y, Brush.Down(Shade.Of("#2a3a44"), Shade.Of("#08121a")));
        ink.Band(y, 12, "#6f8890", .5);
        // The joints between the stones fan out from 540, the middle of the picture. A joint
        // starting at 540 runs straight down, while one at 740 ends 200 * .42 = 84 further right.
        // The random step of 110 to 150 keeps the stones uneven.
        for (var x = -30.0; x < Nightscape.Width; x += n.Pick(110, 150))
            ink.Fill([(x + (x - 540) * .0, y + 12, 1), (x + 4, y + 12, 1), (x + (x - 540) * .42 + 8, Nightscape.Height, 1),
                (x + (x - 540) * .42, Nightscape.Height, 1)], "#050c14", .6);
        foreach (var x in (double[])[130, 560])
        {
            // A bollard with two turns of rope. The ropes are painted after it so that they lie
            // around its front.
            ink.Fill([(x - 34, y + 30, 1), (x - 26, y - 60), (x - 40, y - 84), (x, y - 100), (x + 40, y - 84), (x + 26, y - 60), (x + 34, y + 30, 1)],
                Brush.Across(Shade.Of("#3a4a52"), Shade.Of("#0c1620")));
            ink.Fill(Leaf([(x - 40, y - 20), (x, y - 6), (x + 40, y - 24)], 15), "#8a7254");
            ink.Fill(Leaf([(x - 40, y - 38), (x, y - 24), (x + 40, y - 42)], 13), "#a08864");
        }
    }

    private static void Forest(Ink ink)
    {
        if (ink.IsWide)
        {
            // PlacesAround.Forest shares the seed, the sky, the moon and the layers of haze with
            // the code below, so that the faded sides blend. Change such values in both places.
            PlacesAround.Draw(ink, PlacesAround.Forest, Forest);
            return;
        }
        var n = new Nightscape(ink, 33, "#3f6a66");
        n.Sky("#06141a", "#163c40", "#5f7a68", 1600, 90);
        n.Moon(560, 520, 132, 1.2);
        n.Firs(1330, 520, "#1c4444", .68);
        n.Haze(950, 1400, .55);
        n.Firs(1450, 700, "#183a3c", .45, spacing: .36);
        n.Haze(1150, 1540, .5);
        foreach (var (x, w) in ((double, double)[])[(150, 60), (900, 74), (740, 44), (310, 40)]) Trunk(n, x, 1620, w, "#12282e", .3);
        n.Haze(1300, 1680, .42);
        n.Wash(1600, Nightscape.Height, (0, Shade.Of("#2c4c44")), (.4, Shade.Of("#12292a")), (1, Shade.Of("#07141a")));
        ink.Form([(470, 1590, 1), (610, 1590, 1), (660, 1760), (600, 1930), (820, 2340, 1), (120, 2340, 1), (330, 1960), (520, 1770)],
            Brush.Down(Shade.Of("#8a8a68"), Shade.Of("#1c2a2a")), () => n.Light(540, 1640, 260, 150, Shade.Of("#e8c080"), .4));
        // The grass at the back is planted in two parts, and the gap from 470 to 640 keeps the
        // beginning of the path free.
        n.Grass(1650, 60, 160, Shade.Of("#1f443c"), 0, 470);
        n.Grass(1650, 60, 160, Shade.Of("#1f443c"), 640, 1080);
        // The two dark trunks at the edges frame the view. They stand before the next grass and
        // the mushrooms in the order of painting, so that these cover their feet.
        Trunk(n, -20, 1980, 190, "#0a1a20", 0);
        Trunk(n, 1060, 1960, 210, "#0a1a20", 0);
        n.Grass(1990, 150, 110, Shade.Of("#0f2826"), -20, 330);
        n.Grass(1990, 150, 110, Shade.Of("#0f2826"), 790, 1100);
        Mushrooms(n, 250, 2010);
        Mushrooms(n, 860, 1960);
        n.Fireflies(1100, 2000, 46);
        n.Vignette(.7);
    }

    /// <summary>
    /// The width w sets the shape: the foot spreads to nearly w on both sides, and higher up the
    /// trunk is about half of that on each side. It runs up to -40, beyond the top of the picture,
    /// so no end is visible. The distance goes to Far for the bark, the light stripe and the cracks
    /// alike, which keeps them in one tone.
    /// </summary>
    public static void Trunk(Nightscape n, double x, double ground, double w, string colour, double distance)
    {
        SKColor bark = n.Far(colour, distance), light = n.Far(Shade.Mix(Shade.Of(colour), Shade.Moon, .35), distance);
        n.Ink.Form([(x - w * .95, ground + w * .1, 1), (x - w * .55, ground - w * .5), (x - w * .42, ground - w * 3), (x - w * .5, -40, 1),
            (x + w * .5, -40, 1), (x + w * .4, ground - w * 3), (x + w * .6, ground - w * .5), (x + w, ground + w * .1, 1)], bark, () =>
        {
            n.Ink.Fill(Leaf([(x - w * .46, 0), (x - w * .4, ground * .5), (x - w * .5, ground)], w * .14), light, .6);
            for (var i = 0; i < 9; i++)
            {
                // A crack is 280 long and starts no lower than 300 above the ground, so it ends at
                // least 20 above it. A ground of 400 or less would turn the range of the pick
                // around.
                double px = x + n.Pick(-.3, .45) * w, y = n.Pick(100, ground - 300);
                n.Ink.Fill(Leaf([(px, y), (px + n.Pick(-.06, .06) * w, y + 140), (px, y + 280)], w * .07), n.Far(Shade.Ink, distance), .4);
            }
        });
        // Trunks in the foreground get no branches. The others get one on each side, which begins
        // in the trunk and rises outwards: with w = 60 it ends 132 from the middle and 54 above
        // the picked height.
        if (distance == 0) return;
        foreach (var side in (int[])[-1, 1])
        {
            var y = n.Pick(700, 1000);
            n.Ink.Fill(Leaf([(x, y + w), (x + side * w * 1.5, y), (x + side * w * 2.2, y - w * .9)], w * .3, .15), bark);
        }
    }

    /// <summary>
    /// Draws a group of three around (x, y), where y is about the height of their feet. The stems
    /// reach up to 1.5 r and the caps begin at 1.35 r, so each cap hides the end of its stem. The
    /// largest has r = 34 * 1.25 = 42.5.
    /// </summary>
    public static void Mushrooms(Nightscape n, double x, double y)
    {
        foreach (var (dx, dy, s) in ((double, double, double)[])[(-46, 0, .8), (0, 8, 1.25), (44, 2, .65)])
        {
            double px = x + dx, py = y + dy, r = 34 * s;
            n.Light(px, py - r * 1.7, r * 3.4, r * 3.4, Shade.Of("#6fe0c8"), .42);
            n.Ink.Fill([(px - r * .22, py, 1), (px - r * .16, py - r * 1.5, 1), (px + r * .16, py - r * 1.5, 1), (px + r * .24, py, 1)], "#b8e8d8");
            n.Ink.Form([(px - r, py - r * 1.35, 1), (px - r * .7, py - r * 2), (px, py - r * 2.3), (px + r * .7, py - r * 2), (px + r, py - r * 1.35, 1),
                (px, py - r * 1.2)], Brush.Down(Shade.Of("#c8fff0"), Shade.Of("#3c9c94")));
        }
    }

    private static void Rooftops(Ink ink)
    {
        if (ink.IsWide)
        {
            PlacesAround.Draw(ink, PlacesAround.Rooftops, Rooftops);
            return;
        }
        var n = new Nightscape(ink, 44, "#54748a");
        n.Sky("#0a1526", "#22405e", "#7f8f98", 1500, 170);
        n.Moon(760, 470, 170);
        n.Cloud(300, 560, 700, 90, "#4a6a84", .5);
        n.Hills(1180, 130, "#2a4a62", .6);
        // The tuples hold the height before the width, but SnowHouse takes the width first. Keep
        // this in mind when adding a house. The second row stands lower and has less distance, and
        // so covers the feet of the first.
        foreach (var (x, h, w) in ((double, double, double)[])[(40, 420, 130), (180, 620, 90), (290, 380, 170),
            (470, 500, 110), (600, 360, 180), (800, 640, 100), (910, 430, 180)])
        {
            SnowHouse(n, x, 1560, w, h, 130, .5, 14);
        }
        n.Haze(1150, 1560, .4);
        foreach (var (x, h, w) in ((double, double, double)[])[(-60, 470, 270), (230, 350, 230), (480, 560, 150), (650, 380, 260), (930, 500, 260)])
            SnowHouse(n, x, 1760, w, h, 170, .22, 24);
        n.Haze(1450, 1780, .3, Shade.Of("#8a7f78"));
        // The roof on which the viewer stands.
        ink.Form([(-60, 1800, 1), (300, 1730), (700, 1738), (1140, 1800, 1), (1140, 2400, 1), (-60, 2400, 1)],
            Brush.Down(Shade.Of("#dfeaf2"), Shade.Of("#5a7690")), () =>
        {
            for (var i = 0; i < 7; i++)
                ink.Fill(Leaf([(n.Pick(-60, 300), 1850 + i * 80), (n.Pick(400, 600), 1830 + i * 84), (n.Pick(800, 1100), 1860 + i * 80)], 26), "#8aa6c0", .3);
            n.Light(210, 1840, 520, 130, Shade.Of("#f3b060"), .5);
        });
        n.StreetLamp(170, 1850, 470, 1);
        n.Snow(260);
        n.Vignette(.5);
    }

    /// <summary>
    /// There is no separate wide version, so the same code serves both shapes of window. That is
    /// why the joints of the floor run from -20 to 20, far beyond the upright picture: at the far
    /// end of the floor they reach from -1460 to 2540.
    /// </summary>
    private static void Observatory(Ink ink, bool isTipped)
    {
        var n = new Nightscape(ink, 55, "#3c5a80");
        n.Sky("#050b1c", "#14284e", "#56648a", 1560, 420);
        // The galaxy.
        ink.Within(SKMatrix.CreateRotationDegrees(-34, 540, 620), () =>
        {
            n.Light(540, 620, 1100, 210, Shade.Of("#7d8fd8"), .34);
            n.Light(420, 600, 640, 110, Shade.Of("#d8b4e0"), .32);
            n.Light(700, 650, 460, 80, Shade.Of("#9fd8e8"), .3);
            for (var i = 0; i < 420; i++)
            {
                // The product of two picks lies mostly near 0, so the stars crowd along the middle
                // of the band and become rare towards its edges, 190 away.
                double spread = n.Pick(-1, 1) * n.Pick(0, 1);
                ink.Disc(n.Pick(-300, 1380), 620 + spread * 190, n.Pick(.7, 2), "#f0f2ff", n.Pick(.2, .85));
            }
        });
        ink.Fill(Leaf([(800, 210), (680, 300), (540, 420)], 7, .04), "#eaf4ff", .85);
        n.Moon(190, 420, 74, .8);
        n.Hills(1400, 120, "#1a2f50", .6);
        n.Hills(1490, 80, "#162844", .36);
        n.House(30, 1640, 120, 260, Nightscape.Roof.Spire, 120, "#243a5c", .3, .5, 16);
        n.House(880, 1640, 170, 210, Nightscape.Roof.Gable, 100, "#243a5c", .3, .5, 16);
        n.Haze(1380, 1660, .34);
        n.Wash(1660, Nightscape.Height, (0, Shade.Of("#3c4c66")), (.3, Shade.Of("#1c2a42")), (1, Shade.Of("#080f1e")));
        // The power makes the gaps grow towards the viewer: the first joints lie at 1666, 1685 and
        // about 1747, and the last at about 2224. They also become thicker, from 2 to 6.5.
        for (var i = 0; i < 6; i++) ink.Band(1666 + Math.Pow(i, 2.1) * 19, 2 + i * .9, "#0a1222", .6);
        for (var i = -20; i <= 20; i++)
            ink.Fill([(540 + i * 100 - 2, 1660, 1), (540 + i * 100 + 2, 1660, 1), (540 + i * 300 + 6, 2340, 1), (540 + i * 300 - 6, 2340, 1)], "#0a1222", .5);
        // The tipped telescope hangs outside and points down.
        if (isTipped)
        {
            // The clip cuts the tube off at 1690. The lower rail of the balustrade covers 1688 to
            // 1714 and is painted afterwards, so it hides the cut, and the tube seems to hang
            // behind the stone. The order of these calls matters.
            using var outside = SKPath.ParseSvgPathData("M0 0H1080V1690H0Z");
            ink.Clipped(outside, () => Tube(n, 800, 1760, 56));
        }
        Balustrade(n, 1700);
        Tripod(n, 815, 1850);
        if (!isTipped) Tube(n, 815, 1850, -38);
        n.Light(250, 1720, 330, 330, Shade.Of("#f0a04a"), .42);
        ink.Moved(230, 1560, () => Body.Lamp(ink, Shade.Of("#c9a060"), Shade.Of("#4a3038")));
        n.Vignette(.6);
    }

    /// <summary>
    /// The upper rail ends at y - 102 and the lower one begins at y - 12, which are exactly the
    /// ends of each baluster. Move one of these numbers and gaps or overlaps appear.
    /// </summary>
    private static void Balustrade(Nightscape n, double y)
    {
        var stone = Brush.Down(Shade.Of("#6f82a0"), Shade.Of("#2a3a58"));
        n.Ink.Band(y - 128, 26, stone);
        n.Ink.Band(y - 12, 26, stone);
        foreach (var x in n.Every(72, 24))
            n.Ink.Form([(x - 12, y - 102, 1), (x + 12, y - 102, 1), (x + 8, y - 84), (x + 22, y - 48), (x + 12, y - 12, 1), (x - 12, y - 12, 1),
                (x - 22, y - 48), (x - 8, y - 84)], stone, () => n.Ink.Box(x + 2, y - 110, 40, 110, "#14203a", .4));
    }

    /// <summary>
    /// The three legs start from the same place under the mount and differ only in where their feet
    /// stand. The mount is painted here as well as in Tube, so the tripod keeps it when the
    /// telescope has fallen.
    /// </summary>
    private static void Tripod(Nightscape n, double x, double y)
    {
        foreach (var dx in (double[])[-110, 10, 120])
            n.Ink.Fill([(x - 12, y - 250, 1), (x + 12, y - 250, 1), (x + dx + 9, y, 1), (x + dx - 9, y, 1)], "#1a1626");
        n.Ink.Disc(x, y - 258, 34, Brush.Down(Shade.Of("#e8c484"), Shade.Of("#5a3a38")));
    }

    /// <summary>
    /// The tube is drawn level and then turned about a point 260 above y, which is the mount of a
    /// Tripod with the same x and y. Its wide front points right, so a negative tilt raises it (-38
    /// looks at the sky) and a positive one lowers it. The disc comes after the turn and covers the
    /// pivot.
    /// </summary>
    private static void Tube(Nightscape n, double x, double y, float tilt)
    {
        var ink = n.Ink;
        var brass = Brush.Down(Shade.Of("#e8c484"), Shade.Of("#6e4a38"));
        ink.Within(SKMatrix.CreateRotationDegrees(tilt, (float)x, (float)y - 260), () =>
        {
            ink.Box(x - 190, y - 300, 250, 74, brass, 1, 8);
            ink.Box(x + 40, y - 312, 200, 98, brass, 1, 8);
            ink.Box(x + 226, y - 322, 40, 118, Brush.Down(Shade.Of("#f8dfa8"), Shade.Of("#8a5c40")), 1, 8);
            ink.Box(x - 236, y - 284, 56, 42, Brush.Down(Shade.Of("#8a6a58"), Shade.Of("#2c1c28")), 1, 6);
            ink.Box(x - 190, y - 292, 440, 8, "#fff2cc", .5, 4);
        });
        ink.Disc(x, y - 258, 34, Brush.Down(Shade.Of("#e8c484"), Shade.Of("#5a3a38")));
    }

    /// <summary>
    /// The surroundings for the canal with little water. It lets the normal ones paint everything
    /// and then lays mud over the picture from 1482 down, two below the water line. Its streaks
    /// have the same shape and colours as those on the banks in Canal.
    /// </summary>
    private static void AroundLowCanal(Ink ink)
    {
        PlacesAround.Canal(ink);
        ink.Band(1482, Nightscape.Height - 1482, Brush.Down(Shade.Of("#6a6470"), Shade.Of("#1a1824")));
        var n = new Nightscape(ink, 68, "#4a5f7c");
        for (var i = 0; i < 120; i++)
        {
            double x = n.Pick(ink.Left, ink.Right), y = n.Pick(1500, 2300), w = n.Pick(60, 180);
            ink.Fill(Leaf([(x - w, y), (x, y - 8), (x + w, y)], 16), i % 2 == 0 ? "#0c0e14" : "#9a96a0", .25);
        }
    }

    private static void Canal(Ink ink, bool isLow)
    {
        if (ink.IsWide)
        {
            // The state must go both to the choice of the surroundings and to the inner call, or
            // the middle and the sides would show different water.
            PlacesAround.Draw(ink, isLow ? AroundLowCanal : PlacesAround.Canal, x => Canal(x, isLow));
            return;
        }
        const double water = 1480;
        void Above()
        {
            var s = new Nightscape(ink, 66, "#4a5f7c");
            s.Sky("#0a1024", "#2a3358", "#8a7688", water, 130);
            s.Moon(540, 480, 140);
            s.Cloud(240, 600, 640, 90, "#4c5478", .5);
            s.Cloud(880, 740, 620, 80, "#6a6484", .42);
            s.House(470, water, 150, 560, Nightscape.Roof.Spire, 230, "#344a68", .5, .3, 14);
            s.Haze(1000, water, .42);
            s.House(-60, water, 260, 640, Nightscape.Roof.Gable, 170, "#2c3c5c", .2, .55, 26);
            s.House(186, water, 190, 500, Nightscape.Roof.Gable, 130, "#33405e", .3, .55, 22);
            s.House(880, water, 280, 680, Nightscape.Roof.Gable, 180, "#2c3c5c", .2, .55, 26);
            s.House(710, water, 180, 480, Nightscape.Roof.Hip, 100, "#33405e", .3, .55, 22);
            s.Haze(1250, water, .24, Shade.Of("#b08878"));
            // The bridge: one arch with lamps on it.
            ink.Form([(-40, 1400, 1), (240, 1330), (540, 1290), (840, 1330), (1120, 1400, 1), (1120, water, 1), (910, water, 1), (810, 1420), (540, 1366),
                (270, 1420), (170, water, 1), (-40, water, 1)], Brush.Down(Shade.Of("#5c6480"), Shade.Of("#222a44")), () =>
            {
                for (var x = -20; x < 1100; x += 46) ink.Box(x, 1280, 2.5, 240, "#171d34", .35);
                ink.Fill([(-40, 1412), (240, 1344), (540, 1304), (840, 1344), (1120, 1412), (840, 1356), (540, 1316), (240, 1356)], "#b8bcd0", .5);
            });
            // The lamps follow the curve of the bridge: the middle one stands at 1300, the outer
            // two 290 * .12, about 35, lower.
            foreach (var x in (double[])[250, 540, 830]) s.StreetLamp(x, 1300 + Math.Abs(x - 540) * .12, 190, .5);
        }
        Above();
        var n = new Nightscape(ink, 67, "#4a5f7c");
        // The water is painted in both states. When it is low, the banks cover its sides, and what
        // remains between them is the stream.
        n.Water(water, Above, "#0a1228", 540, "#f0d8c8");
        if (isLow)
        {
            // The remaining water runs down the middle.
            foreach (var bank in (Dot[][])[[(-60, 1482, 1), (330, 1490), (420, 1560), (360, 1720), (400, 1900), (250, 2420, 1), (-60, 2420, 1)],
                [(1140, 1482, 1), (740, 1488), (640, 1570), (700, 1740), (640, 1930), (800, 2420, 1), (1140, 2420, 1)]])
            {
                ink.Form(bank, Brush.Down(Shade.Of("#6a6470"), Shade.Of("#1a1824")), () =>
                {
                    for (var i = 0; i < 40; i++)
                    {
                        double x = n.Pick(0, Nightscape.Width), y = n.Pick(1500, 2300), w = n.Pick(60, 180);
                        ink.Fill(Leaf([(x - w, y), (x, y - 8), (x + w, y)], 16), i % 2 == 0 ? "#0c0e14" : "#9a96a0", .25);
                    }
                }, Rim.Both(6, new(0, 300, 700, 1080)));
            }
            ink.Within(SKMatrix.CreateRotationDegrees(-13, 830, 1760), () => Boat(n, 830, 1760, 1.05));
        }
        else
        {
            Boat(n, 790, 1760, 1.05);
            // The leaves grow with their nearness, with radii of 50, 64, 78, 92 and 106. Lily adds
            // a blossom from 80 on, so only the nearest two bloom.
            for (var i = 0; i < 5; i++) Lily(n, n.Pick(60, 420), 1900 + i * 76, 50 + i * 14);
        }
        n.Grass(2360, 330, 70, Shade.Of("#14283a"), -20, 230);
        n.Grass(2360, 280, 60, Shade.Of("#14283a"), 860, 1100);
        n.Vignette(.6);
    }

    /// <summary>The pond behind the academy, with a pier and a lantern.</summary>
    private static void Pond(Ink ink)
    {
        const double water = 620;
        void Above()
        {
            var s = new Nightscape(ink, 71, "#2f5a60");
            s.Sky("#08202a", "#1b4a52", "#5a9088", water, 120);
            s.Moon(760, 330, 112);
            s.Cloud(190, 330, 520, 70, "#3d6a70", .45);
            s.Hills(560, 60, "#2c5a60", .5);
            s.Firs(water, 230, "#1c4048", .35);
            s.House(40, water, 190, 270, Nightscape.Roof.Hip, 100, "#2c4a68", .25, 1, 34);
            s.Firs(water + 6, 300, "#12303a", .1, 620, 1120);
        }
        Above();
        var n = new Nightscape(ink, 72, "#2f5a60");
        n.Water(water, Above, "#06222c", 760, "#dff0e8");
        // The glow of the lantern lies beneath the pier and the lantern itself, so that it lights
        // the water without a veil over the wood. The deck then covers the tops of the posts.
        n.Light(80, 960, 340, 260, Shade.Of("#f0a04a"), .5);
        // The pier.
        foreach (var x in (double[])[60, 220, 390]) ink.Box(x, 990, 34, 260, Brush.Across(Shade.Of("#5a3a34"), Shade.Of("#241a20")), 1, 4);
        ink.Box(-20, 972, 470, 42, Brush.Down(Shade.Of("#b07a50"), Shade.Of("#5e3c34")), 1, 5);
        for (var x = 30; x < 440; x += 72) ink.Box(x, 972, 4, 42, "#2c1c20", .6);
        ink.Box(56, 880, 8, 30, "#6a5a48");
        ink.Box(34, 904, 52, 74, Brush.Down(Shade.Of("#fff0b8"), Shade.Of("#f0a04a")), 1, 8);
        ink.Box(28, 896, 64, 14, "#2c2a30", 1, 5);
        ink.Box(28, 964, 64, 12, "#2c2a30", 1, 4);
        foreach (var (x, y, r) in ((double, double, double)[])[(980, 760, 64), (900, 850, 96), (1020, 940, 90), (640, 1180, 92), (900, 1240, 100),
            (150, 1480, 80), (760, 1560, 70)])
        {
            Lily(n, x, y, r);
        }
        n.Grass(2360, 360, 80, Shade.Of("#0c2a32"), -20, 260);
        n.Grass(2360, 300, 60, Shade.Of("#0c2a32"), 840, 1100);
        n.Fireflies(420, 1500, 26);
        n.Vignette(.55);
    }

    /// <summary>
    /// Draws a flat leaf with a dark notch at its right side. The blossom has five petals that fan
    /// out from one point: the outer tips are 44 to the side and 16 lower than the middle one, and
    /// their colour is mixed .4 towards white.
    /// </summary>
    private static void Lily(Nightscape n, double x, double y, double r)
    {
        n.Ink.Oval(x, y, r, r * .3, Brush.Down(Shade.Of("#4a7a72"), Shade.Of("#1c3a44")));
        n.Ink.Fill([(x, y, 1), (x + r, y - r * .06, 1), (x + r * .94, y + r * .14, 1)], "#0e1a30");
        if (r < 80) return;
        for (var i = -2; i <= 2; i++)
            n.Ink.Fill(Leaf([(x - r * .2, y - 4), (x - r * .2 + i * 13, y - 26), (x - r * .2 + i * 22, y - 40 + Math.Abs(i) * 8)], 18, .5),
                Shade.Mix(Shade.Of("#f4c8d8"), "#ffffff", .2 * Math.Abs(i)));
    }

    /// <summary>
    /// Paints a gabled house and lays snow over its roof. Here top is the height of the eaves, m
    /// the middle under the ridge, and o the overhang, 7 percent of the width.
    /// </summary>
    public static void SnowHouse(Nightscape n, double x, double ground, double w, double h, double rise, double distance, double pane)
    {
        n.House(x, ground, w, h, Nightscape.Roof.Gable, rise, "#27435a", distance, .55, pane);
        double top = ground - h, m = x + w / 2, o = w * .07;
        // A slab of snow along both slopes, hanging over at the eaves.
        var slab = new List<Dot> { (x - o - 6, top + 12), (x - o - 8, top - 4, 1), (m, top - rise - 18, 1),
            (x + w + o + 8, top - 4, 1), (x + w + o + 6, top + 12) };
        // The slab is one outline, so the order of its points matters: over the ridge from left to
        // right, then back along the lower edge. Each point takes the height of the slope at its
        // place and drops by .10 or .17 of the rise in turn, which makes the edge wavy. With w =
        // 130, top = 1140 and rise = 130, the first point is about 69 right of the middle at
        // 1152.5.
        for (var i = 5; i >= 1; i--) slab.Add((m + (w / 2 + o) * i / 5.4, top - rise * (1 - i / 5.4) + rise * (i % 2 == 0 ? .10 : .17)));
        slab.Add((m, top - rise * .84));
        for (var i = 1; i <= 5; i++) slab.Add((m - (w / 2 + o) * i / 5.4, top - rise * (1 - i / 5.4) + rise * (i % 2 == 0 ? .17 : .10)));
        n.Ink.Form([.. slab], Brush.Down(n.Far("#f0f6fa", distance * .5), n.Far("#a9c0d4", distance * .6)), () =>
            n.Ink.Fill([(m + 3, top - rise - 30, 1), (m + 12, top + 20, 1), (x + w * 2, top + 20, 1), (x + w * 2, top - rise - 30, 1)],
                n.Far("#7f9cb8", distance * .5), .4));
    }
}
