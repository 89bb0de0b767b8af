using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>The tower: for every section one floor, which fits on top of itself, and the night round it.</summary>
public sealed class TowerMaker : IMaker
{
    /// <summary>The wall stands in the middle; the stairs reach beyond it.</summary>
    public const int Width = 760;
    public const int FloorHeight = 300;

    private const double Left = 110, Right = Width - Left;

    private static readonly Section[] sections =
    [
        new("OldCellars", "#7c6870", "#5a4450", "#4a3a50", n =>
        {
            n.Sky("#0c0a16", "#241c30", "#4a3440", 2340, 0);
            for (var i = 0; i < 9; i++) n.BareTree(n.Pick(0, Nightscape.Width), -20, n.Pick(150, 260), Math.PI / 2 + n.Pick(-.5, .5), 16, Shade.Of("#18121e"), 5);
            n.Light(200, 700, 500, 500, Shade.Of("#e8904c"), .22);
            n.Light(940, 1500, 460, 500, Shade.Of("#e8904c"), .18);
        }),
        new("LowerTown", "#7c98a4", "#465c6c", "#3c5c70", static n =>
        {
            n.Sky("#0a1420", "#1a3040", "#2c4656", 2340);
            n.Moon(860, 480, 190);
            n.Cloud(-60, 900, 700, 90, "#41606e", .3);
        }),
        new("Rooftops", "#8c94c0", "#4a5080", "#4a5c88", static n =>
        {
            n.Sky("#0a1030", "#222c5c", "#5a6490", 2340, 220);
            n.Moon(220, 420, 130);
            n.Cloud(500, 760, 760, 110, "#5c6c9c", .4);
            n.Cloud(-200, 1300, 700, 120, "#5c6c9c", .4);
        }),
        new("SealedWing", "#9c80b0", "#543c70", "#5c4078", static n =>
        {
            n.Sky("#140a28", "#341c50", "#6c3c70", 2340, 90);
            n.Moon(880, 360, 90, .6);
            n.Cloud(-100, 600, 900, 140, "#6c4880", .5);
            n.Cloud(400, 1150, 900, 140, "#6c4880", .5);
        }),
        new("AboveTheClouds", "#b8c8dc", "#6c80a8", "#88a4c8", static n =>
        {
            n.Sky("#081030", "#1c3870", "#7c9cc4", 2340, 380);
            n.Moon(760, 420, 230, 1.2);
            for (var i = 0; i < 7; i++) n.Cloud(n.Pick(-300, 700), 1250 + i * 160, n.Pick(600, 1000), 170, "#c4d8ec", .5);
        }),
    ];

    public IEnumerable<Work> Works(string content)
    {
        foreach (var section in sections)
        {
            yield return new Work($"Tower{section.Name}.png", section.Name, file => Picture.Save(file, Width, FloorHeight, canvas => DrawFloor(new Ink(canvas), section)));
            yield return new Work($"TowerSky{section.Name}.png", section.Name, file => Picture.Save(file, Nightscape.Width / 2, Nightscape.Height / 2, canvas =>
            {
                var ink = new Ink(canvas);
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
        SKColor light = Shade.Of(section.Lit), dark = Shade.Of(section.Shadow), joint = Shade.Dark(dark, .5);
        var chance = new Random(3);
        ink.Box(Left, 0, Right - Left, FloorHeight, Brush.Across(light, dark));
        const double Row = 25;
        for (var row = 0; row < FloorHeight / Row; row++)
        {
            // Stones are narrower where the wall turns away.
            for (var i = 0; i < 13; i++)
            {
                var (from, to) = (Turn(i - row % 2 * .5), Turn(i + 1 - row % 2 * .5));
                ink.Box(from, row * Row, to - from, Row, chance.NextDouble() < .5 ? light : joint, chance.NextDouble() * .16);
                ink.Box(to - 1.2, row * Row, 2.4, Row, joint, .5);
            }
            ink.Box(Left, row * Row, Right - Left, 2.4, joint, .5);
        }
        ink.Box(Left, 0, 60, FloorHeight, Brush.Across(Shade.Ink.Faded(.5), Shade.Ink.WithAlpha(0)));
        ink.Box(Right - 190, 0, 190, FloorHeight, Brush.Across(Shade.Ink.WithAlpha(0), Shade.Ink.Faded(.66)));

        Window(ink, Width / 2, 228, light, dark);
        Stairs(ink, light, dark);
    }

    private static double Turn(double stone) => Width / 2 - (Right - Left) / 2 * Math.Cos(Math.Clamp(stone / 12, 0, 1) * Math.PI);

    private static void Window(Ink ink, double x, double ground, SKColor light, SKColor dark)
    {
        ink.Fill([(x - 62, ground, 1), (x - 62, ground - 96), (x, ground - 162), (x + 62, ground - 96), (x + 62, ground, 1)], Brush.Across(Shade.Lit(light, .1), dark));
        ink.Fill([(x - 48, ground, 1), (x - 48, ground - 92), (x, ground - 144), (x + 48, ground - 92), (x + 48, ground, 1)], Brush.Down(Shade.Of("#0c1420"), Shade.Of("#18283a")));
        foreach (var bar in (double[])[-24, 0, 24]) ink.Box(x + bar - 2, ground - 134 + Math.Abs(bar), 4, 134 - Math.Abs(bar), dark, .8);
        foreach (var bar in (double[])[30, 64, 98]) ink.Box(x - 47, ground - bar, 94, 4, dark, .8);
    }

    /// <summary>Only the half in front of the wall is seen. It begins at the left with a landing, and rises to the right.</summary>
    private static void Stairs(Ink ink, SKColor light, SKColor dark)
    {
        const int Steps = 15;
        ink.Fill([(Left, 262, 1), (Right, 226, 1), (Right, 286, 1), (Left, FloorHeight, 1)], Shade.Ink, .3);
        for (var i = Steps - 1; i >= 0; i--)
        {
            var (from, to) = (Step(i), Step(i + 1));
            var y = 250 - i * 2.6;
            var colour = Shade.Mix(light, dark, (double)i / Steps);
            ink.Box(from, y, to - from + 1, 34, Brush.Down(Shade.Dark(colour, .25), Shade.Dark(colour, .6)));
            ink.Box(from, y, to - from + 1, 9, Shade.Lit(colour, .3));
            ink.Box(from, y, 2, 34, Shade.Ink, .4);
        }

        static double Step(int i) => i == 0 ? 4 : Width / 2 - (Width / 2 - 14) * Math.Cos((i + 2.6) / (Steps + 2.6) * Math.PI);
    }

    private sealed record Section(string Name, string Lit, string Shadow, string Air, Action<Nightscape> Sky);
}
