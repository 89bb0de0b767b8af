/*
 * Draws the things that a small figure holds and wraps the chosen one as a PuppetPart on an arm.
 * Two tables map the name of a thing to an action that paints it, with some colours taken from the
 * figure's Cloth. Of searches the upright table first and merely moves such a thing to the hand; a
 * rigid thing is also scaled and shifted by Grip and given a quarter turn. The lookup paints
 * nothing: the part keeps a closure that paints when it is run. The tables hold no state of a
 * figure, so figures can share them.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>
/// The things that a small figure always holds. The hand is the origin. The arm points to the left, so long things continue to the left.
/// Things that could be spilled stay upright however the arm turns.
/// </summary>
public static class Held
{
    /// <summary>
    /// Fill takes this as text, but Line gets it through Shade.Of. Several things share it for a
    /// handle, shaft or frame, from the hammer to the bell, so a change shows in all of them.
    /// </summary>
    private const string Wood = "#9a6c48";
    private const string Steel = "#c4d4de";

    /// <summary>
    /// Names must match exactly, including case and spaces. Entries are set through the indexer, so
    /// repeating a name in this table would silently replace the earlier drawing instead of
    /// throwing. Coordinates are those before Of applies its matrix: negative x runs towards the
    /// far end, positive x is the short piece behind the hand. Later calls paint over earlier ones,
    /// so the order within an entry matters.
    /// </summary>
    private static readonly Dictionary<string, Action<Ink, Cloth>> rigid = new()
    {
        ["pillow"] = (ink, c) =>
        {
            ink.Form([(-10, -34), (-70, -26), (-150, -44), (-142, 0), (-152, 46), (-70, 32), (-8, 38), (-16, 0)],
                Brush.Down(Shade.Of("#fffdf8"), Shade.Of("#b8c4d4")), () =>
            {
                ink.Fill(Leaf([(-140, -36), (-110, -20), (-80, -18)], 8), "#9aa8bc", .6);
                ink.Fill(Leaf([(-142, 40), (-110, 22), (-84, 20)], 8), "#9aa8bc", .6);
                ink.Box(-34, -60, 8, 120, c.Accent, .8);
            });
        },
        ["foil"] = (ink, c) =>
        {
            ink.Fill(Leaf([(-14, 0), (-110, -3), (-214, 2)], 8, .1), "#eef4f6");
            // Lies one to three units lower than the first leaf and is painted over it, which
            // darkens one edge of the blade.
            ink.Fill(Leaf([(-14, 2), (-110, 0), (-210, 3)], 4, .1), "#8ca4b4");
            ink.Form([(-30, -17), (-16, -20), (-8, 0), (-16, 20), (-30, 17), (-24, 0)], c.Metal);
            ink.Fill(Limb(-12, 0, 5, 16, 2, 6), c.Dark);
        },
        ["sabre"] = (ink, c) =>
        {
            ink.Form([(-18, -7, 1), (-90, -14), (-160, -38), (-206, -70, 1), (-170, -22), (-96, 8), (-18, 8, 1)],
                Brush.Down(Shade.Of("#f4f8fa"), Shade.Of("#8aa2b2")));
            ink.Line("M-22 -16C-34 20 0 34 18 16", c.Metal, 7);
            ink.Fill(Limb(-14, 0, 6, 16, 2, 6), c.Dark);
        },
        ["hammer"] = (ink, c) =>
        {
            ink.Fill(Limb(34, 2, 7, -128, -2, 7), Wood);
            // The light band inside runs from x -170 to -100, past the head's own sides at -164
            // and -110, so small changes to the head still leave it reaching both edges. The bands
            // on the oar, teapot, bell and cup overshoot in the same way.
            ink.Form([(-164, -46, 1), (-110, -46, 1), (-112, 44, 1), (-162, 44, 1)], Brush.Across(Shade.Of("#9cb0bc"), Shade.Of("#50606e")),
                () => ink.Box(-170, -30, 70, 8, "#e8f0f4", .5));
            ink.Box(-126, -12, 12, 24, c.Metal);
        },
        ["shovel"] = (ink, _) =>
        {
            ink.Fill(Limb(84, 3, 6, -130, -3, 6), Wood);
            ink.Line("M84 -14V20", Shade.Of(Wood), 9);
            ink.Form([(-122, -24, 1), (-190, -28), (-226, -2, 1), (-190, 26), (-122, 20, 1)], Brush.Down(Shade.Of("#c2d0d8"), Shade.Of("#5c6e7c")),
                () => ink.Fill(Leaf([(-130, -2), (-170, -2), (-214, -2)], 8), "#43525e", .7));
        },
        ["umbrella"] = (ink, c) =>
        {
            ink.Line("M38 2C58 2 58 28 40 28", Shade.Of(Wood), 8);
            ink.Fill(Limb(38, 2, 4, -206, -2, 3), "#3a3448");
            // Painted over the shaft, which runs on to x -206, so ten units of it stay visible
            // beyond the end of the cloth at -196.
            ink.Form([(-18, -6, 1), (-70, -26), (-130, -18), (-196, -2, 1), (-130, 16), (-70, 24), (-18, 8, 1)], Brush.Down(c.Accent, c.AccentDark),
                () => ink.Fill(Leaf([(-20, 2), (-90, 10), (-190, 0)], 7), c.Dark, .6));
        },
        ["broom"] = (ink, c) =>
        {
            ink.Fill(Limb(90, 3, 6, -120, -3, 6), Wood);
            ink.Form([(-112, -15, 1), (-150, -32), (-214, -50, 1), (-222, 0), (-212, 46, 1), (-150, 28), (-112, 12, 1)],
                    Brush.Across(Shade.Of("#e2bf7c"), Shade.Of("#a5793f")), () =>
                    {
                        // Seven strands fan out from the binding. The factors 3, 8 and 13 widen
                        // the spread with distance: for i = 3 the strand passes y 9, 24 and 39,
                        // while for i = 0 it stays on the axis. The tip of the outline spans -50
                        // to 46, so the factors must grow or shrink with it.
                        for (var i = -3; i <= 3; i++)
                            ink.Fill(Leaf([(-120, i * 3), (-170, i * 8), (-220, i * 13)], 5), "#7c5530", .6);
                    });
            ink.Box(-132, -20, 14, 38, c.Accent);
        },
        ["oar"] = (ink, c) =>
        {
            ink.Fill(Limb(100, 3, 7, -130, -3, 7), Wood);
            ink.Form([(-118, -10, 1), (-160, -28), (-246, -24), (-256, 0), (-246, 22), (-160, 24), (-118, 8, 1)],
                Brush.Down(Shade.Of("#f0e4cc"), Shade.Of("#b09878")), () => ink.Box(-226, -40, 22, 80, c.Accent));
        },
        ["hook"] = (ink, _) =>
        {
            ink.Fill(Limb(80, 3, 6, -150, -3, 6), Wood);
            ink.Line("M-146 -2H-196M-176 0C-196 2 -204 30 -178 36", Shade.Of(Steel), 10);
        },
        ["trident"] = (ink, c) =>
        {
            ink.Fill(Limb(90, 3, 6, -140, -3, 6), c.MetalDark);
            ink.Line("M-138 -2H-216M-196 -30H-152V28H-196", c.Metal, 9);
            // The three values repeat the heights of the prongs in the path above, so change both
            // together or the points come off their prongs.
            foreach (var y in (double[])[-30, -2, 28]) ink.Fill([(-232, y, 1), (-204, y - 11, 1), (-204, y + 11, 1)], c.Metal);
        },
        ["staff"] = (ink, _) =>
        {
            ink.Fill(Leaf([(96, 6), (0, -2), (-120, 6), (-196, -8)], 17, .3), "#7a6048");
            ink.Fill(Leaf([(-130, 4), (-168, -26), (-206, -34)], 11, .2), "#7a6048");
            // Each entry is a starting point on the wood and the offset to the tip of the leaf.
            // The first two start where the trunk and the branch end, so they must follow if those
            // are moved.
            foreach (var (x, y, dx, dy) in ((double, double, double, double)[])[(-196, -8, -34, 10),
                (-206, -34, -30, -20), (-168, -26, -4, -34), (-140, 6, -10, 34)])
            {
                // Taking half of dx but .7 of dy for the middle point bends the leaf. The first
                // entry goes from (-196, -8) through (-213, -1) to (-230, 2); a straight leaf
                // would pass y -3 in the middle.
                ink.Fill(Leaf([(x, y), (x + dx * .5, y + dy * .7), (x + dx, y + dy)], 17), "#8fd08a");
            }
        },
        ["ladle"] = (ink, c) =>
        {
            ink.Fill(Limb(30, 2, 6, -120, -2, 5), c.Metal);
            ink.Form([(-170, -34, 1), (-110, -30, 1), (-112, 8), (-142, 22), (-168, 6)], Brush.Down(Shade.Lit(c.Metal, .4), c.MetalDark));
        },
        ["spoon"] = (ink, _) =>
        {
            ink.Fill(Limb(36, 2, 7, -110, -2, 6), "#f0b84c");
            ink.Form([(-104, -8), (-140, -30), (-186, -26), (-204, 0), (-186, 26), (-140, 28), (-104, 8)], Brush.Down(Shade.Of("#ffe9a8"), Shade.Of("#d08a30")),
                () => ink.Oval(-152, -6, 26, 12, "#fff8e0", .7));
        },
        ["rolling pin"] = (ink, _) =>
        {
            ink.Fill(Limb(22, 1, 8, -152, -1, 8), "#7c5236");
            ink.Form(Limb(-30, 0, 19, -118, 0, 19), Brush.Down(Shade.Of("#ecc898"), Shade.Of("#a8784c")));
        },
        ["cane"] = (ink, c) =>
        {
            ink.Fill(Limb(4, 1, 5, -176, -1, 4), "#2e2438");
            ink.Box(-180, -6, 18, 11, c.Metal);
            // Comes last so that the knob covers the near end of the shaft. It spans x -3 to 23
            // and thus also covers the hand's origin.
            ink.Disc(10, 1, 13, Brush.Down(Shade.Lit(c.Metal, .4), c.MetalDark));
        },
        ["telescope"] = (ink, c) =>
        {
            ink.Form([(14, -9, 1), (-46, -10, 1), (-46, 9, 1), (14, 9, 1)], c.MetalDark);
            // Each tube starts six units before the previous one ends, here at x -40 against -46,
            // so no gap opens at the joints. The wider tube is painted later and hides the end of
            // the narrower one.
            ink.Form([(-40, -14, 1), (-94, -15, 1), (-94, 14, 1), (-40, 13, 1)], Brush.Down(c.Metal, c.MetalDark));
            ink.Form([(-88, -20, 1), (-152, -22, 1), (-152, 20, 1), (-88, 19, 1)], Brush.Down(c.Accent, c.AccentDark));
            ink.Oval(-152, -1, 7, 21, "#bfe6f4");
        },
        ["quill"] = (ink, c) =>
        {
            ink.Fill(Leaf([(40, 12), (0, 0), (-60, -10)], 6), "#e9dccb");
            ink.Form([(-16, -4, 1), (-50, -34), (-110, -56), (-170, -52, 1), (-140, -18), (-90, 0), (-40, 4)],
                Brush.Down(Shade.Of("#fff8ee"), Shade.Mix(c.Accent, "#f6ecda", .3)),
                () => ink.Fill(Leaf([(-14, -2), (-80, -26), (-160, -50)], 5), c.AccentDark, .8));
        },
        ["brush"] = (ink, c) =>
        {
            ink.Fill(Limb(44, 2, 4, -84, -2, 6), Wood);
            // Spans x -104 to -80 and so covers the end of the handle at -84. The bristles start
            // at -100 and are painted over it.
            ink.Box(-104, -9, 24, 16, c.Metal);
            ink.Form([(-100, -10, 1), (-128, -16), (-166, 2, 1), (-128, 12), (-100, 8, 1)], Brush.Across(Shade.Of("#fff0b8"), c.Accent));
        },
        ["key"] = (ink, c) =>
        {
            ink.Line("M-14 0H-132M-126 2V34M-100 2V26", c.Metal, 11);
            ink.Disc(14, 0, 26, c.Metal);
            // The eye of the key is a dark disc on top of the metal one, not a real hole, so the
            // background doesn't show through.
            ink.Disc(14, 0, 13, c.Dark);
        },
        ["rose"] = (ink, _) =>
        {
            ink.Fill(Leaf([(40, 8), (-40, -2), (-110, -6)], 7), "#5d9a66");
            ink.Fill(Leaf([(-40, -2), (-56, 18), (-82, 24)], 14), "#6fb077");
            ink.Disc(-124, -6, 25, Brush.Glow(Shade.Of("#ff9aa6"), Shade.Of("#c23850")));
            ink.Line("M-138 -12C-128 -26 -108 -16 -114 -4C-120 6 -134 0 -130 -8", Shade.Of("#8a1c34"), 4);
        },
        ["fiddle"] = (ink, _) =>
        {
            // Just two lines, a brown stick and a thinner pale one beside it: this is the bow,
            // without the body of a fiddle.
            ink.Line("M40 6L-190 -4", Shade.Of("#6a4430"), 6);
            ink.Line("M32 16L-178 8", Shade.Of("#f4ecdc"), 3);
        },
        ["book"] = (ink, c) =>
        {
            // Both covers derive from this one mix, the front one slightly lighter, so they stay
            // matched for any accent colour.
            var cover = Shade.Mix(c.Accent, "#2a1838", .4);
            ink.Form([(-74, -52, 1), (12, -46, 1), (14, 48, 1), (-72, 54, 1)], cover);
            ink.Fill([(-68, -44, 1), (6, -39, 1), (8, 41, 1), (-66, 46, 1)], "#f3e6cf");
            // The back cover, the pages and this front cover are stacked in that order. Each is
            // offset a little from the last, which leaves narrow edges of the lower layers
            // visible.
            ink.Form([(-66, -50, 1), (18, -44, 1), (20, 40, 1), (-64, 46, 1)], Shade.Lit(cover, .1),
                () => ink.Fill([(-22, -24, 1), (-12, -4), (-22, 20, 1), (-34, -2)], c.Metal));
        },
        ["map"] = (ink, c) =>
        {
            ink.Form(Limb(30, 0, 13, -116, 0, 13), Brush.Down(Shade.Of("#f6e8cc"), Shade.Of("#b89a70")));
            ink.Oval(-122, 0, 6, 13, "#8a6c4c");
            ink.Box(-52, -14, 11, 28, c.Accent);
        },
        ["letter"] = (ink, c) => ink.Form([(-92, -34, 1), (10, -34, 1), (10, 34, 1), (-92, 34, 1)], "#f3e6cf", () =>
        {
            // The flap's point and the seal share x -41, the middle between the sides at -92 and
            // 10. Move them along if the width changes.
            ink.Fill([(-92, -34, 1), (10, -34, 1), (-41, 12, 1)], "#dcc7b4");
            ink.Disc(-41, 6, 11, c.Accent);
        }),
        ["cards"] = (ink, c) =>
        {
            for (var i = 0; i < 4; i++)
            {
                // A lambda captures the variable of a for loop itself, not its current value. The
                // copy gives each card its own number, whenever the lambda runs.
                var fan = i;
                // Turns each card around the hand, by -34, -11, 12 and 35 degrees, so the fan
                // opens from the place where it is held. Later cards lie over earlier ones.
                ink.Within(SKMatrix.CreateRotationDegrees(-34 + fan * 23), () =>
                {
                    ink.Box(-98, -22, 72, 46, c.Dark, .5, 6);
                    ink.Box(-98, -25, 72, 46, fan % 2 == 0 ? "#f6ecda" : Shade.Mix(c.Accent, "#f6ecda", .35), 1, 6);
                    ink.Fill([(-72, -2, 1), (-62, -12, 1), (-52, -2, 1), (-62, 8, 1)], c.AccentDark);
                });
            }
        },
        ["mask"] = (ink, _) =>
        {
            ink.Fill(Limb(26, 2, 4, -40, 0, 4), "#e8c060");
            ink.Form([(-34, -44), (-84, -52), (-132, -34), (-138, 20), (-96, 50), (-44, 34)], Brush.Down(Shade.Of("#fff6ea"), Shade.Of("#cfb8c0")));
            foreach (var y in (double[])[-22, 18]) ink.Fill(Leaf([(-76, y - 10), (-86, y), (-76, y + 10)], 13), "#3a2040");
            ink.Line("M-112 -20C-122 -4 -120 12 -110 24", Shade.Of("#c23850"), 6);
        },
        ["needles"] = (ink, c) =>
        {
            ink.Line("M30 -10L-170 -34M30 14L-170 30", Shade.Of("#e8d8b8"), 7);
            // The ball must follow the needles, because it hides the middle of both and makes them
            // look stuck through it.
            ink.Disc(-60, -2, 36, Brush.Glow(Shade.Lit(c.Accent, .3), c.AccentDark));
            ink.Line("M-90 -14C-70 -30 -46 -28 -30 -14M-92 4C-70 -10 -46 -8 -28 6M-84 20C-66 10 -50 12 -38 20", Shade.Lit(c.Accent, .5), 4);
        },
        ["slingshot"] = (ink, _) =>
        {
            ink.Line("M20 0H-34C-60 0 -62 -30 -92 -30M-34 0C-60 0 -62 30 -92 30", Shade.Of(Wood), 12);
            ink.Line("M-92 -30L-40 -4M-92 30L-40 6", Shade.Of("#d8545c"), 5);
            // Covers the ends of both bands, which stop at x -40 a little above and below the
            // centre of the stone.
            ink.Disc(-36, 1, 9, "#5c6e7c");
        },
    };

    /// <summary>
    /// These also have the hand at the origin, but get neither Grip nor the quarter turn, so
    /// positive y hangs below the hand and negative y stands above it. A drawing of another size
    /// has to scale itself, as the lantern does with .46.
    /// </summary>
    private static readonly Dictionary<string, Action<Ink, Cloth>> upright = new()
    {
        ["lantern"] = (ink, c) => ink.Within(SKMatrix.CreateScale(.46f, .46f), () => Body.Lamp(ink, c.Metal, c.MetalDark)),
        ["candle"] = (ink, c) =>
        {
            // The glow comes first so that the candle and flame stay crisp on top of it. Its
            // centre at y -70 lies about halfway up the flame, which spans -94 to -48.
            ink.Disc(-6, -70, 92, Brush.Glow(Shade.Of("#ffb45e"), .5));
            ink.Fill([(-16, -46, 1), (4, -46, 1), (6, -4, 1), (-18, -4, 1)], Brush.Down(Shade.Of("#fff0d0"), Shade.Of("#d9b48e")));
            ink.Fill([(-6, -48), (-17, -62), (-6, -94, 1), (5, -62)], Brush.Down(Shade.Of("#ffe08a"), Shade.Of("#ff9a45")));
            // Starts at y -8 and is painted last, so the dish hides the foot of the candle at -4.
            ink.Form([(-40, -8, 1), (28, -8, 1), (18, 8), (-30, 8)], c.Metal);
        },
        ["teapot"] = (ink, c) =>
        {
            ink.Line("M34 -14C58 -14 54 22 26 22", c.AccentDark, 9);
            ink.Form([(-46, -6, 1), (-80, -26), (-92, -38, 1), (-72, -40), (-44, -20, 1)], c.Accent);
            // The body follows the handle and spout because it covers the ends where they join it.
            ink.Form([(-44, -24, 1), (28, -24, 1), (38, 6), (18, 34), (-34, 34), (-54, 6)], Brush.Down(Shade.Lit(c.Accent, .25), c.AccentDark),
                () => ink.Box(-60, 2, 110, 9, "#fff4e0", .8));
            ink.Fill([(-34, -26), (-8, -40), (18, -26)], Shade.Lit(c.Accent, .1));
            ink.Disc(-8, -40, 7, c.Metal);
        },
        ["teapot dragon"] = (ink, _) =>
        {
            ink.Line("M30 -4C54 -4 50 28 22 28", Shade.Of("#5f86a4"), 9);
            ink.Form([(-42, -8, 1), (26, -8, 1), (36, 16), (18, 40), (-32, 40), (-50, 16)], Brush.Down(Shade.Of("#bcdcec"), Shade.Of("#4c7094")));
            ink.Form([(-22, -6, 1), (-22, -38), (-48, -44), (-44, -64), (-14, -76), (10, -62), (10, -6, 1)],
                Brush.Down(Shade.Of("#f6aa60"), Shade.Of("#cc6040")));
            ink.Disc(-16, -56, 7, "#fbf4ea");
            // The pupil sits two units left of the eye's centre, so the dragon looks left. With
            // radius 3.5 it still lies wholly within the white of radius 7.
            ink.Disc(-18, -56, 3.5, Shade.Ink);
            ink.Fill([(-8, -72, 1), (0, -94, 1), (8, -68, 1)], "#f6e2b8");
        },
        ["bell"] = (ink, _) =>
        {
            ink.Fill(Limb(0, -6, 6, 0, 22, 6), Wood);
            ink.Disc(0, 92, 9, "#8a5a24");
            // Painted after the clapper, whose disc spans y 83 to 101. The rim at 88 hides the top
            // of it and lets the rest hang out below.
            ink.Form([(-14, 18, 1), (14, 18, 1), (26, 50), (42, 88, 1), (-42, 88, 1), (-26, 50)], Brush.Across(Shade.Of("#ffe09a"), Shade.Of("#b87428")),
                () => ink.Box(-50, 72, 100, 7, "#fff2c8", .7));
        },
        ["cup"] = (ink, c) =>
        {
            foreach (var x in (double[])[-24, 2]) ink.Fill(Leaf([(x, -30), (x - 8, -48), (x + 5, -66), (x - 2, -84)], 8, .4), "#fff2dc", .4);
            ink.Line("M20 -16C42 -16 38 10 14 10", Shade.Of("#d8ccc4"), 7);
            ink.Form([(-46, -26, 1), (22, -26, 1), (16, 12), (-4, 22), (-22, 22), (-40, 12)], Brush.Down(Shade.Of("#fbf5ee"), Shade.Of("#b8acc4")),
                () => ink.Box(-60, -12, 100, 8, c.Accent));
            // The drink is centred at x -12, midway between the rim's ends at -46 and 22. Its half
            // width of 32 leaves two units of rim on either side.
            ink.Oval(-12, -26, 32, 6, "#7a4630");
        },
        ["cat"] = (ink, _) =>
        {
            var fur = Shade.Of("#c07a46");
            ink.Line("M34 30C64 30 66 -10 50 -22", fur, 13);
            // The tail, body and head are painted from back to front, so each hides the root of
            // the one before.
            ink.Form([(-44, 46), (-54, 6), (-30, -16), (18, -12), (42, 16), (40, 46)], Brush.Down(Shade.Lit(fur, .14), fur));
            ink.Form([(-58, -22), (-62, -66, 1), (-42, -52), (-20, -52), (0, -66, 1), (-2, -20), (-30, -4)], Shade.Lit(fur, .12));
            foreach (var x in (double[])[-44, -18]) ink.Oval(x, -30, 5, 7, Shade.Ink);
            ink.Disc(-32, -19, 4, "#e58f9a");
        },
        ["bird"] = (ink, c) =>
        {
            ink.Form([(-30, -24), (-20, -54), (8, -56), (24, -34), (64, -12, 1), (20, -6), (-18, -6)], Brush.Down(Shade.Lit(c.Accent, .2), c.AccentDark),
                () => ink.Fill(Leaf([(0, -34), (30, -24), (58, -12)], 16), c.Dark, .5));
            ink.Fill([(-28, -40, 1), (-52, -32, 1), (-27, -28, 1)], "#f0a848");
            ink.Disc(-12, -41, 4.5, Shade.Ink);
        },
        ["pillow"] = (ink, c) => ink.Form([(-54, 2), (-58, 30), (-52, 92), (0, 84), (50, 92), (54, 30), (50, 0), (0, 10)],
            Brush.Down(Shade.Of("#f6f0f4"), Shade.Of("#a89cc0")), () => ink.Line("M-50 48C-20 58 20 38 50 50", c.Accent, 9)),
        ["trunk"] = (ink, c) =>
        {
            ink.Line("M-16 8C-16 -8 16 -8 16 8", c.MetalDark, 7);
            ink.Form([(-56, 8, 1), (56, 8, 1), (56, 86, 1), (-56, 86, 1)], Brush.Down(Shade.Of("#a86c44"), Shade.Of("#5c3430")),
                () => { foreach (var x in (double[])[-40, 28]) ink.Box(x, 0, 12, 100, c.Metal); });
        },
        ["camera"] = (ink, c) =>
        {
            ink.Box(-46, -28, 84, 56, Brush.Down(Shade.Of("#5a4a58"), Shade.Of("#2a2034")), 1, 8);
            ink.Box(-16, -42, 30, 18, c.Metal, 1, 4);
            ink.Disc(-6, 0, 23, c.Metal);
            ink.Disc(-6, 0, 16, Brush.Glow(Shade.Of("#a8e0f4"), Shade.Of("#1c3450")));
        },
        ["can"] = (ink, c) =>
        {
            ink.Line("M-26 20C-30 -10 26 -10 24 20", c.MetalDark, 8);
            ink.Form([(-34, 34, 1), (-76, 16), (-96, 2, 1), (-100, 14, 1), (-34, 70, 1)], c.MetalDark);
            // Goes over the handle and the wide end of the spout, hiding both joints.
            ink.Form([(-36, 16, 1), (34, 16, 1), (40, 82, 1), (-42, 82, 1)], Brush.Down(Shade.Of("#a8d4b4"), Shade.Of("#3c7868")));
        },
        ["cheese"] = (ink, _) =>
        {
            ink.Form([(-62, -20, 1), (26, -44, 1), (42, -16, 1), (42, 16, 1), (-62, 16, 1)], Brush.Down(Shade.Of("#ffe08a"), Shade.Of("#d8963c")));
            foreach (var (x, y, r) in ((double, double, double)[])[(-30, 0, 9), (8, -8, 11), (26, 6, 6)]) ink.Disc(x, y, r, "#b87428", .7);
        },
        ["toast"] = (ink, _) =>
        {
            ink.Form([(-46, -30), (-10, -42), (26, -30), (20, 8), (18, 34, 1), (-40, 34, 1), (-40, 8)], "#a8683c");
            // The crumb is the crust's outline drawn in by seven or eight units, so both lists of
            // points have to change together.
            ink.Form([(-38, -26), (-10, -34), (18, -26), (13, 8), (11, 27, 1), (-33, 27, 1), (-33, 8)], Brush.Down(Shade.Of("#ffe0a0"), Shade.Of("#e0a860")));
        },
    };

    /// <summary>
    /// The size of a thing, and how far it is shifted in the hand. Long things are held further down, so that they don't reach into the ground.
    /// </summary>
    private static (float Size, float Shift) Grip(string thing) => thing switch
    {
        "shovel" or "broom" or "oar" or "hook" or "trident" or "staff" => (.8f, 56),
        "foil" or "sabre" or "umbrella" or "spoon" or "cane" => (.74f, 4),
        _ => (1, 0),
    };

    /// <summary>Returns the part for the thing, or null if the hands are empty.</summary>
    public static PuppetPart? Of(string? thing, Cloth cloth, double x, double y, string arm)
    {
        // No thing means no part at all, so the caller must expect null.
        if (thing is null) return null;
        // This table is asked first, so it wins for a name that both tables hold. The drawing is
        // only moved: nothing here undoes a turn of the arm.
        if (upright.TryGetValue(thing, out var still)) return new("Upright", arm, x, y, ink => ink.Moved(x, y, () => still(ink, cloth)));
        // An unknown name throws at once, before any painting, and the message lists the names
        // from both tables to help correct it.
        if (!rigid.TryGetValue(thing, out var draw))
            throw new InvalidOperationException($"Small figures can't hold \"{thing}\" yet; they know {string.Join(", ", rigid.Keys.Concat(upright.Keys))}.");
        var (size, shift) = Grip(thing);
        // PostConcat adds each step after the previous ones: scale, shift along the thing, turn it
        // to point down, then move it to the hand. The turn maps (x, y) to (y, -x), so a positive
        // shift raises the thing. The oar's end at x -256 becomes -204.8 by the scale of .8 and
        // -148.8 by the shift of 56, and so ends 148.8 below the hand. Turning before shifting
        // would push it sideways instead.
        var place = SKMatrix.CreateScale(size, size).PostConcat(SKMatrix.CreateTranslation(shift, 0)).PostConcat(SKMatrix.CreateRotationDegrees(-90))
            .PostConcat(SKMatrix.CreateTranslation((float)x, (float)y));
        // The matrix is worked out once, here, and reused whenever the part is painted.
        return new("Held", arm, x, y, ink => ink.Within(place, () => draw(ink, cloth)));
    }
}
