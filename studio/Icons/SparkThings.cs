/*
 * Paints small pictures of objects around the origin, roughly within 116 units to each side. A
 * caller takes a name from the table and runs its action with an Ink, and that action alone makes
 * the whole picture. Every picture is painted from back to front: later shapes hide the ends and
 * edges of earlier ones, so the order of the calls is part of the drawing. The actions share
 * nothing but the colour of the cloth.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>The things that abilities throw, pour, close and leave behind. Unlike other sparks, they have colours of their own.</summary>
internal static class SparkThings
{
    /// <summary>
    /// The gradient, the dark folds and the light folds of "Cloth" are derived from this colour, so
    /// one change recolours the cloth except for its golden band.
    /// </summary>
    private static readonly SKColor wine = Shade.Of("#7c2a44");

    public static readonly (string Name, Action<Ink> Draw)[] All =
    [
        ("Bun", ink => ink.Form([(-108, 34), (-92, -26), (-36, -68), (36, -68), (92, -26), (108, 34), (74, 66), (-74, 66)],
            Brush.Down(Shade.Of("#f2c07c"), Shade.Of("#a05f38")), () =>
        {
            ink.Fill(Leaf([(-74, -16), (-20, -46), (52, -38)], 24), "#ffe9bc", .75);
            foreach (var (x, y) in ((double, double)[])[(-36, -10), (4, -22), (36, 0), (-8, 12), (58, -16)]) ink.Oval(x, y, 9, 5, "#fff6dc");
        })),
        ("Ladle", ink =>
        {
            // The handle comes first because its lower end at y 18 must vanish under the rim,
            // which covers y 2 to 38 there.
            ink.Line("M34 -104Q-2 -70 0 18", Shade.Of("#9fb2bf"), 15);
            ink.Form([(-78, 20, 1), (78, 20, 1), (62, 78), (0, 106), (-62, 78)], Brush.Down(Shade.Of("#dfe9ee"), Shade.Of("#70828e")));
            // The half width of 78 equals that of the bowl's upper corners, so the ellipse closes
            // the bowl. The soup is 10 narrower and leaves a brown ring.
            ink.Oval(0, 20, 78, 18, "#8b4d2a");
            ink.Oval(0, 20, 68, 13, "#f0a04c");
            ink.Oval(-18, 17, 12, 4, "#8fc46a");
        }),
        ("Cup", ink =>
        {
            ink.Oval(0, 78, 96, 17, "#8ba3b4");
            ink.Oval(0, 73, 92, 14, "#e8f0f2");
            // Both ends, (56, -22) and (46, 32), lie inside the body's outline, so the body must
            // be painted afterwards to hide them.
            ink.Line("M56 -22c52 -10 48 56 -10 54", Shade.Of("#cddbe0"), 14);
            ink.Form([(-68, -42, 1), (68, -42, 1), (56, 44), (26, 72), (-26, 72), (-56, 44)], Brush.Across(Shade.Of("#f7fafa"), Shade.Of("#9fb5c2")));
            ink.Oval(0, -42, 68, 17, "#b8cad2");
            ink.Oval(0, -41, 59, 12, "#fff4dc");
        }),
        ("Cloth", ink => ink.Form([(-74, -114, 1), (74, -114, 1), (60, -30), (70, 50), (84, 114, 1), (-84, 114, 1), (-66, 40), (-58, -40)],
            Brush.Down(Shade.Dark(wine, .2), Shade.Lit(wine, .2)), () =>
        {
            // The factors let the folds spread downwards: the one at -44 reaches -48.4 in the
            // middle and -59.4 at the hem.
            foreach (var x in (int[])[-44, -4, 38]) ink.Fill(Leaf([(x, -116), (x * 1.1, 0), (x * 1.35, 118)], 26, .7), Shade.Dark(wine, .55), .7);
            foreach (var x in (int[])[-22, 18, 58]) ink.Fill(Leaf([(x, -110), (x * 1.1, 10), (x * 1.3, 112)], 12, .7), Shade.Lit(wine, .45), .7);
            ink.Box(-90, 98, 180, 12, "#e0b25c");
        })),
        ("Eyes", ink =>
        {
            foreach (var side in (int[])[-1, 1])
            {
                // Only the 42 is mirrored. The pupils move 7 to the right in both eyes, to -35 and
                // 49, so that they look the same way.
                ink.Oval(side * 42, 0, 27, 34, "#f6fbff");
                ink.Oval(side * 42 + 7, 4, 13, 18, "#16202c");
                ink.Disc(side * 42 + 12, -5, 5, "#ffffff");
            }
        }),
        ("Parcel", ink =>
        {
            ink.Form([(-86, -44, 1), (86, -44, 1), (80, 84, 1), (-80, 84, 1)], Brush.Down(Shade.Of("#d7a468"), Shade.Of("#8a5a36")), () =>
            {
                ink.Box(-10, -50, 20, 140, "#f6ead0");
                ink.Box(-90, 12, 180, 17, "#f6ead0");
                ink.Box(34, -32, 34, 26, "#5a8ca0");
            });
            foreach (var side in (int[])[-1, 1])
                ink.Line(FormattableString.Invariant($"M0 -46C{side * 18} -92 {side * 66} -88 0 -46"), Shade.Of("#f6ead0"), 10);
        }),
        ("Envelope", ink => ink.Form([(-108, -66, 1), (108, -66, 1), (108, 68, 1), (-108, 68, 1)], Brush.Down(Shade.Of("#fdf7e8"), Shade.Of("#cdbf9e")), () =>
        {
            // The lower seams end at x -30 and 30, y -4, which is where the flap's edges pass, so
            // they seem to go under the flap.
            ink.Line("M-108 -66L0 20L108 -66M-108 68L-30 -4M108 68L30 -4", Shade.Of("#a3906a"), 6, .8);
            ink.Disc(0, 16, 22, Brush.Glow(Shade.Of("#e0506a"), Shade.Of("#8a1f3c")));
        })),
        ("Lid", ink =>
        {
            ink.Disc(0, -58, 17, "#e7b45c");
            ink.Form([(-92, 34, 1), (-74, -14), (0, -46), (74, -14), (92, 34, 1)], Brush.Down(Shade.Of("#8fc3d8"), Shade.Of("#3f6f8c")),
                () => ink.Fill(Leaf([(-58, 4), (-20, -24), (24, -28)], 14), "#e4f6fb", .8));
            ink.Box(-100, 28, 200, 16, "#2f566e", 1, 8);
        }),
        ("Hourglass", ink =>
        {
            ink.Fill([(-62, -90, 1), (62, -90, 1), (10, 0), (62, 90, 1), (-62, 90, 1), (-10, 0)], "#e6f4fa", .85);
            ink.Fill([(-40, 88, 1), (0, 34), (40, 88, 1)], "#f2a94e");
            ink.Fill([(-34, -48, 1), (34, -48, 1), (0, 0, 1)], "#f2a94e");
            ink.Box(-2, 0, 4, 60, "#f2a94e");
            // The bars are painted last and cover y -108 to -88 and 88 to 108, which hides the
            // ends of the glass at -90 and 90.
            foreach (var y in (int[])[-108, 88]) ink.Box(-78, y, 156, 20, "#8a5a3c", 1, 8);
        }),
        ("Hat", ink =>
        {
            ink.Form([(-62, 36, 1), (-52, -44), (-20, -84), (34, -96), (58, -74), (50, -30), (62, 36, 1)],
                Brush.Down(Shade.Of("#6b4fa6"), Shade.Of("#34285e")));
            ink.Oval(0, 42, 112, 24, "#2c2150");
            ink.Oval(0, 36, 108, 19, "#4b3a86");
            ink.Fill([(-62, 12, 1), (62, 12, 1), (64, 32), (0, 42), (-64, 32)], "#e7b45c");
        }),
        ("Carriage", ink =>
        {
            ink.Box(-116, -58, 232, 104, Brush.Down(Shade.Of("#31506a"), Shade.Of("#14222f")), 1, 14);
            ink.Box(-116, 16, 232, 8, "#e0b25c");
            for (var i = 0; i < 4; i++)
            {
                // A window is 40 wide and the step is 53, which leaves gaps of 13. The last window
                // ends at 99, inside the body's edge at 116.
                ink.Box(-100 + i * 53, -40, 40, 44, "#ffe4a0", 1, 6);
                ink.Oval(-80 + i * 53, -8, 12, 14, "#5a4638");
            }
            foreach (var x in (int[])[-76, -36, 36, 76]) ink.Disc(x, 52, 17, "#0d151d");
        }),
    ];
}
