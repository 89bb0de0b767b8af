using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

public static class Battlefields
{
    private const double Ground = Battlefield.Ground;

    public static readonly Dictionary<string, Battlefield> All = new()
    {
        ["battlestreet"] = new(5, "#3c5c70", "#e0984c", Street, n =>
        {
            n.StreetLamp(70, Ground + 110, 470, .86);
            n.StreetLamp(1010, Ground + 110, 470, .86);
        }),
        ["battlelibrary"] = new(121, "#2f4c5e", "#7fb0c8", Library, static n => HangingLamps(n, 300)),
        ["battleforest"] = new(131, "#3f6a66", "#b8d890", Forest, static n =>
        {
            Places.Trunk(n, -10, 1180, 120, "#0c1e24", 0);
            Places.Trunk(n, 1094, 1160, 130, "#0c1e24", 0);
            n.Grass(1190, 90, 70, Shade.Of("#143430"), -20, 130);
            n.Grass(1190, 90, 70, Shade.Of("#143430"), 960, 1100);
            Places.Mushrooms(n, 104, 1210);
        }),
        ["battleroof"] = new(141, "#54748a", "#bcd8ec", Roof, static n =>
        {
            n.StreetLamp(70, 1000, 430, .8);
            n.StreetLamp(1010, 1000, 430, .8);
        }),
        ["battlecellar"] = new(151, "#4a4250", "#e8a060", Cellar, static n => HangingLamps(n, 240)),
        ["battleharbour"] = new(161, "#3f6478", "#f0a858", Harbour, n =>
        {
            n.StreetLamp(70, Ground + 110, 470, .86);
            n.StreetLamp(1010, Ground + 110, 470, .86);
        }),
    };

    /// <summary>The places for repeated things on both sides of the upright picture. Without a wide window, there are none.</summary>
    private static IEnumerable<(double X, int Number)> Around(Nightscape n, double step)
    {
        for (var i = 1; Nightscape.Width + (i - 1) * step < n.Right; i++)
            yield return (Nightscape.Width + (i - 1) * step + 60, i);
        for (var i = 1; -i * step > n.Left - step; i++)
            yield return (-i * step - 60, i + 1);
    }

    private static void HangingLamps(Nightscape n, double height)
    {
        foreach (var (x, y) in ((double, double)[])[(64, height), (1016, height + 70)])
        {
            n.Ink.Box(x - 2, 0, 4, y, "#0c1420");
            n.Light(x, y + 90, 300, 300, Shade.Of("#ef9c40"), .4);
            n.Ink.Moved(x, y, () => n.Ink.Within(SKMatrix.CreateScale(.72f, .72f), () => Body.Lamp(n.Ink, Shade.Of("#c9a060"), Shade.Of("#3a2630"))));
        }
    }

    private static void Street(Nightscape n)
    {
        n.Sky("#0a1420", "#1d3a4e", "#6e6a62", Ground, 60);
        n.Moon(620, 300, 96);
        n.Cloud(300, 420, 700, 80, "#41606e", .5);
        n.House(440, Ground, 120, 420, Nightscape.Roof.Spire, 170, "#2a4a5a", .5, .3, 13, clock: true);
        n.House(560, Ground, 190, 260, Nightscape.Roof.Gable, 90, "#2a4a5a", .5, .4, 13);
        n.House(330, Ground, 130, 240, Nightscape.Roof.Gable, 80, "#2a4a5a", .5, .4, 13);
        n.Haze(560, Ground, .5);
        n.House(180, Ground + 14, 210, 430, Nightscape.Roof.Gable, 130, "#24414f", .26, .5, 20);
        n.House(716, Ground + 14, 200, 400, Nightscape.Roof.Gable, 130, "#24414f", .26, .5, 20);
        n.Light(545, 830, 340, 160, Shade.Of("#e8a052"), .5);
        // The street continues on both sides. Its houses become lower with the distance.
        foreach (var (x, i) in Around(n, 270))
        {
            n.House(x - 30, Ground + 14, 230, 330 + i * 61 % 130, i % 3 == 0 ? Nightscape.Roof.Hip : Nightscape.Roof.Gable, 100, "#24414f", .26, .4, 20);
            if (i % 2 == 1) n.House(x + 40, Ground + 50, 290, 430 + i * 47 % 150, Nightscape.Roof.Gable, 170, "#182f3d", .08, .4, 32);
        }
        n.House(-90, Ground + 50, 300, 640, Nightscape.Roof.Gable, 200, "#182f3d", .08, .5, 32);
        n.House(880, Ground + 50, 310, 610, Nightscape.Roof.Gable, 200, "#182f3d", .08, .5, 32);
        n.Cobbles(Ground, "#0c1822", "#44504e", 1);
        foreach (var (x, i) in Around(n, 520)) n.StreetLamp(x + 80, Ground + 60 + i % 2 * 40, 440, .8);
        // The fighters stand on these stones, which are dark so that the fighters are clearly visible.
        n.Ink.Band(860, 1480, Brush.Down(Shade.Of("#0c1822").WithAlpha(0), Shade.Of("#0a141e").Faded(.62)));
    }

    private static void Library(Nightscape n)
    {
        var ink = n.Ink;
        n.Wash(0, Ground, (0, Shade.Of("#0a1824")), (.6, Shade.Of("#1e3846")), (1, Shade.Of("#43484a")));
        var (first, last) = n.Ink.IsWide ? (-7, 11) : (0, 4);
        for (var i = first; i < last; i++)
        {
            double x = 24 + i * 264;
            if (i is 1 or -3 or 6) Interiors.MoonWindow(n, x + 20, 210, 200, 540, Ground, 122, withMoon: i == 1);
            else Interiors.Shelf(n, x, 180, 240, Ground, .5);
        }
        for (var i = first; i <= last; i++)
        {
            double x = 12 + i * 264;
            ink.Box(x - 11, 120, 22, Ground - 120, Brush.Across(Shade.Of("#5f7480"), Shade.Of("#1c2c38")));
            ink.Box(x - 19, Ground - 24, 38, 28, Brush.Down(Shade.Of("#6d828c"), Shade.Of("#28383f")));
        }
        Interiors.Floor(n, Ground, "#54423c", "#120e18", .3);
        ink.Oval(540, 1560, 560, 560, Brush.Glow(Shade.Of("#4a2a48").Faded(.5), Shade.Of("#2a1830").WithAlpha(0)));
    }

    private static void Forest(Nightscape n)
    {
        var ink = n.Ink;
        n.Sky("#06141a", "#163c40", "#6a8470", Ground, 60);
        n.Moon(760, 250, 84, 1.1);
        n.Firs(760, 360, "#1c4444", .62);
        n.Haze(460, 800, .5);
        n.Firs(870, 480, "#16363a", .34, spacing: .4);
        n.Haze(620, 880, .46);
        n.Wash(Ground, Nightscape.Height, (0, Shade.Of("#3a5c4c")), (.3, Shade.Of("#1a3632")), (1, Shade.Of("#081618")));
        for (var i = 0; i < 26 * n.Span; i++)
        {
            double t = Math.Pow(n.Pick(0, 1), 1.4), y = Ground + 20 + 1400 * t;
            ink.Oval(n.Pick(n.Left, n.Right), y, 90 + 220 * t, 14 + 40 * t, "#6a9c78", .07);
        }
        n.Grass(900, 50, 260, Shade.Of("#2a5446"));
        n.Fireflies(500, 1300, 34);
    }

    private static void Roof(Nightscape n)
    {
        var ink = n.Ink;
        n.Sky("#0a1526", "#24446a", "#8494a0", Ground, 120);
        n.Moon(300, 270, 110);
        foreach (var (x, h, w) in ((double, double, double)[])[(20, 260, 110), (150, 400, 80), (250, 230, 150), (420, 330, 90),
            (530, 220, 160), (710, 420, 84), (810, 250, 130), (950, 330, 130)])
        {
            Places.SnowHouse(n, x, Ground + 30, w, h, 90, .42, 13);
        }
        foreach (var (x, i) in Around(n, 130)) Places.SnowHouse(n, x, Ground + 30, 80 + i * 37 % 70, 220 + i * 73 % 190, 90, .42, 13);
        n.Haze(560, Ground + 30, .4);
        ink.Form([(n.Left - 60, 900, 1), (280, 850), (760, 852), (n.Right + 60, 900, 1), (n.Right + 60, 2400, 1), (n.Left - 60, 2400, 1)],
            Brush.Down(Shade.Of("#c4d6e4"), Shade.Of("#22384e")), () =>
        {
            for (var i = 0; i < 12; i++)
            {
                var y = 930 + i * i * 10.0;
                ink.Fill(Leaf([(n.Left + n.Pick(-100, 200), y + 10), (540, y - 12), (n.Right - n.Pick(-100, 200), y + 14)], 16 + i * 3), "#7c9ab8", .22);
            }
        });
        ink.Band(900, 1440, Brush.Down(Shade.Of("#12243a").WithAlpha(0), Shade.Of("#0c1828").Faded(.75)));
        n.Snow(200);
    }

    private static void Cellar(Nightscape n)
    {
        var ink = n.Ink;
        n.Wash(0, Ground, (0, Shade.Of("#14101c")), (.6, Shade.Of("#33283a")), (1, Shade.Of("#5a4644")));
        var (first, last) = ink.IsWide ? (-14, 22) : (-1, 9);
        for (var row = 0; row < 15; row++)
            for (var c = first; c < last; c++)
            {
                double w = 132, x = c * w + row % 2 * 66 + n.Pick(-4, 4), y = row * 58;
                ink.Box(x + 2, y + 2, w - 5, 53, (row + c) % 3 == 0 ? "#8a7484" : "#0e0a14", n.Pick(.05, .16), 9);
            }
        // Vaults with barrels in them.
        var vaults = ink.IsWide ? Enumerable.Range(-5, 13).Select(static x => 40 + x * 350.0).ToArray() : [40, 390, 740];
        foreach (var x in vaults)
        {
            using var vault = SKPath.ParseSvgPathData(FormattableString.Invariant($"M{x} {Ground}V430A150 170 0 0 1 {x + 300} 430V{Ground}Z"));
            ink.Line(vault, Shade.Of("#8a7480"), 26, .5);
            ink.Fill(vault, Brush.Down(Shade.Of("#0c0812"), Shade.Of("#241a24")));
            ink.Clipped(vault, () =>
            {
                n.Light(x + 150, 800, 190, 190, Shade.Of("#e88a44"), .5);
                foreach (var (dx, dy, r) in ((double, double, double)[])[(78, -62, 60), (214, -62, 60), (146, -166, 56)])
                {
                    ink.Disc(x + dx, Ground + dy, r, Brush.Down(Shade.Of("#a8704c"), Shade.Of("#4c2c34")));
                    ink.Disc(x + dx, Ground + dy, r * .8, Brush.Down(Shade.Of("#8a5840"), Shade.Of("#5e3a3a")));
                    for (var i = -2; i <= 2; i++) ink.Box(x + dx + i * r * .3 - 1, Ground + dy - r * .74, 2, r * 1.48, "#2c1824", .5);
                    ink.Disc(x + dx, Ground + dy + r * .4, 7, "#d8a868");
                }
            });
        }
        foreach (var x in vaults[1..])
            ink.Moved(x - 25, 360, () => ink.Within(SKMatrix.CreateScale(.62f, .62f), () => Body.Lamp(ink, Shade.Of("#c9a060"), Shade.Of("#3a2630"))));
        n.Cobbles(Ground, "#100c16", "#4a3c40", .7);
        ink.Band(Ground, Nightscape.Height - Ground, Brush.Down(Shade.Of("#100c16").WithAlpha(0), Shade.Of("#100c16").Faded(.55)));
    }

    private static void Harbour(Nightscape n)
    {
        const double water = 650;
        Above();
        n.Water(water, Above, "#081a28", 700);
        foreach (var (x, i) in Around(n, 700)) Places.Boat(n, x + 120, 740 + i % 2 * 36, .5 + i % 2 * .2);
        Places.Boat(n, 250, 780, .72);
        Places.Boat(n, 800, 742, .5);
        n.Cobbles(Ground, "#0c1822", "#44504e", 1);
        n.Ink.Band(Ground - 14, 22, Brush.Down(Shade.Of("#6d7a78"), Shade.Of("#1c2a30")));
        foreach (var (x, i) in Around(n, 560)) n.StreetLamp(x + 60, Ground + 60 + i % 2 * 40, 440, .8);
        n.Ink.Band(Ground, Nightscape.Height - Ground, Brush.Down(Shade.Of("#0c1822").WithAlpha(0), Shade.Of("#0a141e").Faded(.62)));

        void Above()
        {
            var s = new Nightscape(n.Ink, 162, "#3f6478");
            s.Sky("#07121f", "#16374f", "#5f7076", water);
            s.Moon(700, 250, 96);
            s.Cloud(260, 330, 700, 80, "#3b5d70", .5);
            s.Hills(590, 70, "#1a3848", .6);
            s.House(90, water, 64, 250, Nightscape.Roof.Spire, 50, "#5a6f78", .35, 0, 12);
            s.Light(122, 400, 300, 100, Shade.Of("#ffd790"), .55);
            s.Ink.Disc(122, 400, 13, "#fff2c8");
            foreach (var (x, w, h, roof) in ((double, double, double, double)[])[(250, 120, 130, 60), (360, 100, 170, 70), (455, 140, 120, 60),
                (590, 100, 180, 70), (685, 150, 130, 70), (830, 110, 170, 80), (935, 160, 130, 60)])
            {
                s.House(x, water, w, h, Nightscape.Roof.Gable, roof, "#24475a", .34, .62, 15);
            }
            foreach (var (x, i) in Around(n, 150))
                s.House(x, water, 100 + i * 29 % 50, 120 + i * 43 % 70, Nightscape.Roof.Gable, 70, "#24475a", .34, .55, 15);
            s.Haze(520, water, .34, Shade.Of("#7f8478"));
        }
    }
}
