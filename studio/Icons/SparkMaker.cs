/*
 * Paints the white shapes into one picture, four to a row, and tells where each one lies. The
 * array of names and drawings is the only source: the recipe, the height of the picture, the cell
 * of a drawing and its entry in Parts all follow from its order. A drawing works about its own
 * middle, and Works moves that point to the centre of the cell. SparkThings.All adds further
 * shapes after the ones listed here.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>Makes the white shapes of which the effects of abilities consist, in one picture. The game colours them.</summary>
public sealed class SparkMaker : IMaker
{
    private const int Cell = 256;
    private const int Columns = 4;

    /// <summary>The shapes. Each is drawn about the middle of its cell and reaches 116 to every side.</summary>
    private static readonly (string Name, Action<Ink> Draw)[] all =
    [
        ("Slash", ink =>
        {
            ink.Blurred(7, () => ink.Fill(Crescent(0), "#ffffff"), .6);
            ink.Fill(Crescent(9), Brush.Across(Shade.Of("#ffffff"), Shade.Of("#ffffff").Faded(.7)));
        }),
        ("Star", ink =>
        {
            ink.Disc(0, 0, 70, Brush.Glow(SKColors.White, .5));
            // Four long rays and four short ones, turned by 45 degrees, make a star of eight
            // points.
            Rays(ink, 4, 112, 17, 0);
            Rays(ink, 4, 52, 12, 45);
        }),
        ("Ring", ink =>
        {
            ink.Blurred(5, () => Circle(ink, 92, 18), .7);
            Circle(ink, 94, 7);
        }),
        ("Burst", ink =>
        {
            ink.Disc(0, 0, 84, Brush.Glow(SKColors.White));
            // The remainders make the rays uneven but the same in each run. Angles gain 0, 6 or 12
            // degrees in turn, and the first tips lie at 56, 93 and 70; the farthest, at 112,
            // stays within the 116 allowed.
            for (var i = 0; i < 11; i++) ink.Within(SKMatrix.CreateRotationDegrees(i * 360f / 11 + i % 3 * 6),
                () => ink.Fill(Leaf([(0, 0), (0, -30), (0, -56 - i * 37 % 60)], 18, .4), "#ffffff", .9));
        }),
        ("Flake", ink =>
        {
            for (var i = 0; i < 6; i++)
                ink.Within(SKMatrix.CreateRotationDegrees(i * 60),
                    () => ink.Line("M0 0V-104M0 -40L-22 -62M0 -40L22 -62M0 -70L-17 -87M0 -70L17 -87", SKColors.White, 8));
        }),
        ("Splat", ink =>
        {
            var edge = new Dot[22];
            for (var i = 0; i < edge.Length; i++)
            {
                var (sin, cos) = Math.SinCos(i * Math.Tau / edge.Length);
                // Even points reach out 74 to 114 and odd ones only 48 to 59, which makes the
                // spikes. Point 2, for one, has 58 % 41 = 17 and lies at 91.
                var far = i % 2 == 0 ? 74 + i * 29 % 41 : 48 + i * 13 % 12;
                edge[i] = (cos * far, sin * far);
            }
            ink.Fill(edge, "#ffffff");
            foreach (var (x, y, r) in ((double, double, double)[])[(-96, -70, 12), (92, -82, 9), (104, 40, 11), (-84, 88, 10), (20, -108, 7)])
                ink.Disc(x, y, r, "#ffffff");
        }),
        ("Puff", ink =>
        {
            foreach (var (x, y, r) in ((double, double, double)[])[(-36, 14, 62), (34, 20, 60), (4, -30, 66), (0, 34, 60)])
                ink.Disc(x, y, r, Brush.Glow(SKColors.White, .75));
        }),
        ("Beam",
            ink => ink.Fill([(-34, -116, 1), (34, -116, 1), (52, 116, 1), (-52, 116, 1)], Brush.Down(SKColors.White.WithAlpha(0), SKColors.White.Faded(.9)))),
        ("Leaf", ink => ink.Fill(Leaf([(0, 100), (-8, 0), (0, -100)], 74, .45), "#ffffff")),
        ("Note", ink =>
        {
            ink.Oval(-38, 62, 34, 25, "#ffffff");
            ink.Box(-14, -88, 12, 150, "#ffffff");
            ink.Fill([(-14, -90, 1), (40, -58), (58, -6), (44, 24, 1), (34, -14), (-4, -40, 1)], "#ffffff");
        }),
        ("Heart", ink => ink.Fill([(0, 96, 1), (-84, 14), (-92, -44), (-46, -82), (0, -46, 1), (46, -82), (92, -44), (84, 14)], "#ffffff")),
        ("Bolt", ink =>
        {
            Dot[] bolt = [(20, -114, 1), (-46, 10, 1), (-6, 6, 1), (-28, 114, 1), (50, -22, 1), (8, -18, 1), (46, -114, 1)];
            ink.Blurred(8, () => ink.Fill(bolt, "#ffffff"), .8);
            ink.Fill(bolt, "#ffffff");
        }),
        .. SparkThings.All,
    ];

    public IEnumerable<Work> Works(string content)
    {
        // Adding Columns - 1 rounds the rows up, so 13 shapes get four rows and not three.
        yield return new Work("BattleSparks.png", string.Join(' ', all.Select(x => x.Name)),
            file => Picture.Save(file, Columns * Cell, (all.Length + Columns - 1) / Columns * Cell, canvas =>
        {
            var ink = new Ink(canvas);
            for (var i = 0; i < all.Length; i++)
            {
                var draw = all[i].Draw;
                // Whole-number division picks the row before the half is added: shape 5 is in
                // column 1 and row 1, with its centre at (384, 384).
                ink.Moved((i % Columns + .5) * Cell, (i / Columns + .5) * Cell, () => draw(ink));
            }
        }))
        {
            // Shape 5 gets [256, 256, 256, 256], the corner of the same cell. Names must differ,
            // because ToDictionary throws on a repeated key.
            Parts = all.Select((x, i) => (x.Name, i)).ToDictionary(x => x.Name, x => (int[])[x.i % Columns * Cell, x.i / Columns * Cell, Cell, Cell]),
        };
    }

    /// <summary>
    /// A larger value brings the upper and lower edge together while both tips stay. With 9, the
    /// edges near x 20 go from 42 apart to 24, which leaves the blurred full shape showing around
    /// the solid one.
    /// </summary>
    private static Dot[] Crescent(double thinner) => [(-112, 40, 1), (-70, -50), (20, -90 + thinner), (112, -52, 1), (24, -48 - thinner), (-44, -10 - thinner)];

    /// <summary>
    /// Rays start at y 12, past the centre, so that their roots overlap and leave no hole.
    /// </summary>
    private static void Rays(Ink ink, int count, double length, double width, float turn)
    {
        for (var i = 0; i < count; i++)
            ink.Within(SKMatrix.CreateRotationDegrees(turn + i * 360f / count),
                () => ink.Fill(Leaf([(0, 12), (0, -length * .16), (0, -length * .45), (0, -length)], width, .25), "#ffffff"));
    }

    /// <summary>
    /// The stroke lies half on each side of the radius, so 92 with a width of 18 covers 83 to 101.
    /// </summary>
    private static void Circle(Ink ink, double radius, double width)
    {
        using var circle = new SKPathBuilder();
        circle.AddCircle(0, 0, (float)radius, SKPathDirection.Clockwise);
        using var path = circle.Detach();
        ink.Line(path, SKColors.White, width);
    }
}
