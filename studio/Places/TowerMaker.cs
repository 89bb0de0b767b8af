/*
 * Draws each section of a tower twice: as a floor that can be stacked, and as a night sky at half
 * of Nightscape's size. Works hands out the jobs one by one, and nothing is painted until a job's
 * callback runs. DrawFloor goes from back to front: the stairs behind the wall, the wall, its
 * window, then the stairs before it. Wall, Turn, Bend and Stairs share one radius and tilt, which
 * keeps steps and stones joined. Whatever crosses the upper or lower edge must continue at the
 * opposite one, or a seam shows between floors.
 */
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Makes the pictures of the tower: one floor for each section, which can be repeated upwards, and the night round it.</summary>
public sealed class TowerMaker : IMaker
{
    /// <summary>The size of a floor's picture. The wall is in its middle, and the stairs reach beyond it.</summary>
    public const int Width = 760;
    /// <summary>
    /// Must be an even number of Wall's rows, now 300 / 25 = 12. With an odd number, the half-stone
    /// shift would not match where two floors meet.
    /// </summary>
    public const int FloorHeight = 300;

    /// <summary>
    /// The wall spans 110 to 650, so the radius is 270.
    /// </summary>
    private const double Left = 110, Right = Width - Left, Radius = (Right - Left) / 2;

    /// <summary>How far the stairs reach from the middle, the height at which a floor begins, and how far the view is tilted downwards.</summary>
    private const double Reach = Width / 2 - 10, Landing = 250, Tilt = .2;

    private static readonly Section[] sections =
    [
        new("OldCellars", "#7c6870", "#5a4450", "#4a3a50", n =>
        {
            n.Sky("#0c0a16", "#241c30", "#4a3440", 2340, 0);
            for (var i = 0; i < 9; i++)
                n.BareTree(n.Pick(0, Nightscape.Width), -20, n.Pick(150, 260), Math.PI / 2 + n.Pick(-.5, .5), 16, Shade.Of("#18121e"), 5);
            n.Light(200, 700, 500, 500, Shade.Of("#e8904c"), .22);
            n.Light(940, 1500, 460, 500, Shade.Of("#e8904c"), .18);
        }),
        new("LowerTown", "#7c98a4", "#465c6c", "#3c5c70", static n =>
        {
            n.Sky("#0a1420", "#1a3040", "#2c4656", 2340);
            n.Moon(960, 480, 190);
            n.Cloud(-60, 900, 700, 90, "#41606e", .3);
        }),
        new("Rooftops", "#8c94c0", "#4a5080", "#4a5c88", static n =>
        {
            n.Sky("#0a1030", "#222c5c", "#5a6490", 2340, 220);
            n.Moon(985, 450, 170);
            n.Cloud(500, 760, 760, 110, "#5c6c9c", .4);
            n.Cloud(-200, 1300, 700, 120, "#5c6c9c", .4);
        }),
        new("SealedWing", "#9c80b0", "#543c70", "#5c4078", static n =>
        {
            n.Sky("#140a28", "#341c50", "#6c3c70", 2340, 90);
            n.Moon(985, 380, 90, .6);
            n.Cloud(-100, 600, 900, 140, "#6c4880", .5);
            n.Cloud(400, 1150, 900, 140, "#6c4880", .5);
        }),
        new("AboveTheClouds", "#b8c8dc", "#6c80a8", "#88a4c8", static n =>
        {
            n.Sky("#081030", "#1c3870", "#7c9cc4", 2340, 380);
            n.Moon(940, 430, 230, 1.2);
            for (var i = 0; i < 7; i++) n.Cloud(n.Pick(-300, 700), 1250 + i * 160, n.Pick(600, 1000), 170, "#c4d8ec", .5);
        }),
    ];

    public IEnumerable<Work> Works(string content)
    {
        foreach (var section in sections)
        {
            // The loop variable is new for each section, so a callback keeps its own section even
            // if it runs after the loop has moved on.
            yield return new Work($"Tower{section.Name}.png", section.Name,
                file => Picture.Save(file, Width, FloorHeight, canvas => DrawFloor(new Ink(canvas), section)));
            yield return new Work($"TowerSky{section.Name}.png", section.Name, file => Picture.Save(file, Nightscape.Width / 2, Nightscape.Height / 2, canvas =>
            {
                var ink = new Ink(canvas);
                // The skies are laid out in full Nightscape coordinates, so the scale here must
                // match the division of the picture's size above.
                ink.Within(SKMatrix.CreateScale(.5f, .5f), () =>
                {
                    var night = new Nightscape(ink, 7, section.Air);
                    section.Sky(night);
                    night.Vignette();
                });
            }));
        }
    }

    private static void DrawFloor(Ink ink, Section section)
    {
        SKColor light = Shade.Of(section.Lit), dark = Shade.Of(section.Shadow);
        // Parts of the stairs of the floors above and below are visible on this floor too.
        foreach (var floor in (int[])[1, 0, -1])
            Stairs(ink, light, dark, floor, isBehind: true);
        Wall(ink, light, dark);
        // The window's foot, 214, is where the stairs meet the middle of the wall: step 8 has its
        // tread at 250 - 90 + 54 = 214.
        Window(ink, Width / 2, 214, light, dark);
        // Of floor 1, only the shadow reaches into the picture here: it begins at -50 on the left
        // and is up to 82 deep, so it ends at 32.
        foreach (var floor in (int[])[1, 0, -1])
            Stairs(ink, light, dark, floor, isBehind: false);
    }

    private static void Wall(Ink ink, SKColor light, SKColor dark)
    {
        var joint = Shade.Dark(dark, .5);
        var chance = new Random(3);
        ink.Box(Left, 0, Right - Left, FloorHeight, Brush.Across(light, dark));
        const double Row = 25;
        const int Rows = (int)(FloorHeight / Row);
        // The chances are drawn once and kept, because some rows are painted twice and need the
        // same stones both times. The fixed seed repeats them for each section.
        var stones = Enumerable.Range(0, Rows * 13).Select(_ => (IsLight: chance.NextDouble() < .5, Depth: chance.NextDouble() * .16)).ToArray();
        // Bend lowers the middle of a row by up to 270 * .2 = 54, so three more rows are needed to
        // cover the top. They repeat rows 9 to 11, which the lower edge cuts off, and so continue
        // the floor above.
        for (var row = -3; row < Rows; row++)
        {
            // The stones are narrower at the sides, where the wall turns away. The rows are curved, because the view is from slightly above.
            for (var i = 0; i < 13; i++)
            {
                // Odd rows are shifted by half a stone and need a thirteenth, from 11.5 to 12.5,
                // which Turn cuts off at 12. In even rows it has no width. Abs is needed because
                // -3 % 2 is -1.
                var (from, to) = (Turn(i - Math.Abs(row % 2) * .5), Turn(i + 1 - Math.Abs(row % 2) * .5));
                var (above, left, right) = (row * Row, Bend(from), Bend(to));
                // The row is wrapped before it is multiplied: row -3 takes the stones from 9 * 13
                // on.
                var (isLight, depth) = stones[(row + Rows) % Rows * 13 + i];
                ink.Fill([(from, above + left, 1), (to, above + right, 1), (to, above + Row + right, 1), (from, above + Row + left, 1)],
                    isLight ? light : joint, depth);
                ink.Box(to - 1.2, above + right, 2.4, Row, joint, .5);
                ink.Fill([(from, above + left, 1), (to, above + right, 1), (to, above + right + 2.4, 1), (from, above + left + 2.4, 1)], joint, .5);
            }
        }
        ink.Box(Left, 0, 60, FloorHeight, Brush.Across(Shade.Ink.Faded(.5), Shade.Ink.WithAlpha(0)));
        ink.Box(Right - 190, 0, 190, FloorHeight, Brush.Across(Shade.Ink.WithAlpha(0), Shade.Ink.Faded(.66)));
    }

    /// <summary>
    /// Stones cover equal angles of 15 degrees. Stone 0 begins at 110, 6 at 380, and 12 is the end
    /// at 650, so the first is about 9 wide and the seventh about 70.
    /// </summary>
    private static double Turn(double stone) => Width / 2 - Radius * Math.Cos(Math.Clamp(stone / 12, 0, 1) * Math.PI);

    /// <summary>
    /// Gives 54 in the middle and 0 at the sides. Max keeps a rounding error there from leading to
    /// the root of a negative number, which is NaN.
    /// </summary>
    private static double Bend(double x) => Radius * Tilt * Math.Sqrt(Math.Max(0, 1 - Math.Pow((x - Width / 2) / Radius, 2)));

    private static void Window(Ink ink, double x, double ground, SKColor light, SKColor dark)
    {
        ink.Fill([(x - 62, ground, 1), (x - 62, ground - 96), (x, ground - 162), (x + 62, ground - 96), (x + 62, ground, 1)],
            Brush.Across(Shade.Lit(light, .1), dark));
        ink.Fill([(x - 48, ground, 1), (x - 48, ground - 92), (x, ground - 144), (x + 48, ground - 92), (x + 48, ground, 1)],
            Brush.Down(Shade.Of("#0c1420"), Shade.Of("#18283a")));
        foreach (var bar in (double[])[-24, 0, 24]) ink.Box(x + bar - 2, ground - 134 + Math.Abs(bar), 4, 134 - Math.Abs(bar), dark, .8);
        foreach (var bar in (double[])[30, 64, 98]) ink.Box(x - 47, ground - bar, 94, 4, dark, .8);
    }

    /// <summary>The stairs begin at the left, pass in front of the wall, and lead behind it to the next floor.</summary>
    private static void Stairs(Ink ink, SKColor light, SKColor dark, int floor, bool isBehind)
    {
        // One turn climbs exactly one floor, 10 for each step. Step 29 of floor 0 lies at about
        // -65, above the picture, and floor -1 draws it at 235.
        const int Steps = 30;
        const double Thickness = 30, Rise = (double)FloorHeight / Steps;
        // The sine is greatest nearest to the viewer, so distant steps are painted first: step 22
        // begins the half behind, and step 7 ends the one in front.
        var steps = Enumerable.Range(0, Steps).Where(i => i >= Steps / 2 == isBehind).OrderBy(static i => Math.Sin((i + .5) / Steps * Math.Tau));
        if (!isBehind)
        {
            for (var i = 0; i < Steps / 2; i++)
            {
                var (from, to) = (At(i, Radius), At(i + 1, Radius));
                // The bands overlap: the upper 50 get all three and the lowest 16 only one, so the
                // shadow fades downwards.
                foreach (var depth in (int[])[50, 66, 82])
                    ink.Fill([(from.X, from.Y, 1), (to.X, to.Y, 1), (to.X, to.Y + depth, 1), (from.X, from.Y + depth, 1)], Shade.Ink, .13);
            }
        }
        foreach (var i in steps)
        {
            // Both ends of a step get the same height, which keeps the tread level.
            var height = (i + 1) * Rise;
            var (near, far) = (At(i, Reach, height), At(i + 1, Reach, height));
            var (nearWall, farWall) = (At(i, Radius, height), At(i + 1, Radius, height));
            // The stairs reach 100 beyond the wall, where the share would be -.19 or 1.19 without
            // the clamp.
            var colour = Shade.Mix(light, dark, Math.Clamp((near.X - Left) / (Right - Left), 0, 1));
            if (isBehind)
                colour = Shade.Dark(colour, .3);
            // The front of the step.
            ink.Fill([(nearWall.X, nearWall.Y, 1), (near.X, near.Y, 1), (near.X, near.Y + Thickness, 1), (nearWall.X, nearWall.Y + Thickness, 1)],
                Shade.Dark(colour, .5));
            if (!isBehind)
            {
                ink.Fill([(near.X, near.Y, 1), (far.X, far.Y, 1), (far.X, far.Y + Thickness, 1), (near.X, near.Y + Thickness, 1)],
                    Brush.Down(Shade.Dark(colour, .2), Shade.Dark(colour, .55)));
                ink.Box(Math.Min(near.X, far.X), near.Y, 2, Thickness, Shade.Ink, .4);
            }
            ink.Fill([(nearWall.X, nearWall.Y, 1), (near.X, near.Y, 1), (far.X, far.Y, 1), (farWall.X, farWall.Y, 1)],
                Shade.Mix(colour, Shade.Moon, isBehind ? .05 : .26));
        }

        (double X, double Y) At(int step, double radius, double? height = null)
        {
            // Step 0 is at the left, 7.5 in front, 15 at the right and 22.5 behind. Without a
            // height, the point follows an even slope, as the shadow needs.
            var (sin, cos) = Math.SinCos((double)step / Steps * Math.Tau);
            return (Width / 2 - radius * cos, Landing - floor * FloorHeight - (height ?? step * Rise) + radius * Tilt * sin);
        }
    }

    /// <summary>
    /// Name is part of both file names, so changing it renames the pictures.
    /// </summary>
    private sealed record Section(string Name, string Lit, string Shadow, string Air, Action<Nightscape> Sky);
}
