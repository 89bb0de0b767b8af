using System.Text.Json;
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>
/// The island in the lake with the school: its ground, as large as the map, and the woods, which can't be entered.
/// The file in content/places contains the land, the roads and the trees. The characters who walk on the island use the same file.
/// </summary>
public sealed class Island
{
    /// <summary>The size of the map in its units. The origin is the middle.</summary>
    public const double Width = 33;
    public const double Height = 71.5;
    private const double Unit = 50;

    /// <summary>The width of the lake in units of the map, enough for the widest window. Its picture is small, because it has few details.</summary>
    private const double SeaWidth = 176;
    private const float SeaScale = 0.2f;
    private const double Cliff = 1.5;

    private readonly Plan plan;
    private readonly Random chance = new(11);
    private readonly Ink ink;
    private readonly Nightscape stage;

    private Island(Ink ink, Plan plan)
    {
        (this.ink, this.plan) = (ink, plan);
        stage = new(ink, 5, "#1d4052");
    }

    public static void Save(string file, string planFile)
    {
        var plan = JsonSerializer.Deserialize<Plan>(File.ReadAllText(planFile)) ?? throw new InvalidDataException($"{planFile} is empty.");
        Picture.Save(file, (int)(Width * Unit), (int)(Height * Unit), canvas => new Island(new Ink(canvas), plan).Draw());
    }

    /// <summary>The lake around the island. The picture of the island is shown on top of it.</summary>
    public static void SaveSea(string file)
    {
        var beside = (SeaWidth - Width) / 2 * Unit;
        Picture.Save(file, (int)(SeaWidth * Unit * SeaScale), (int)(Height * Unit * SeaScale), canvas =>
        {
            canvas.Scale(SeaScale);
            canvas.Translate((float)beside, 0);
            var sea = new Island(new Ink(canvas), new([], [], [], []));
            sea.Water(-beside, Width * Unit + beside);
            sea.Veil();
        });
    }

    private static double X(double x) => (x + Width / 2) * Unit;

    private static double Y(double y) => (Height / 2 - y) * Unit;

    private double Pick(double from, double to) => from + (to - from) * chance.NextDouble();

    private void Draw()
    {
        Lake();
        foreach (var land in plan.Land.OrderByDescending(static x => x.Average(static p => p[1]))) Ground(land);
        foreach (var road in plan.Roads.Where(static x => x.Bridge)) Bridge(road);
        foreach (var plot in plan.Plots) Clearing(plot);
        Roads();
        Meadow();
        foreach (var tree in plan.Woods.OrderByDescending(static x => x[1])) Tree(tree);
        Veil();
    }

    private void Lake()
    {
        Water(0, Width * Unit);
        Moon(X(9.6), Y(30.4), 105);
    }

    private void Water(double left, double right)
    {
        Wash(left, right, (0, "#0a1d2b"), (.1, "#17384b"), (.3, "#1a4156"), (.62, "#123246"), (.85, "#0b2130"), (1, "#081722"));
        stage.Light(X(9.6), Y(30), 560, 420, Shade.Of("#8fc0d0"), .5);
        for (var i = 0; i < 900 * (right - left) / (Width * Unit); i++)
        {
            double x = Pick(left, right), y = Pick(0, Height * Unit), w = Pick(24, 150);
            ink.Fill(Leaf([(x - w / 2, y), (x, y + Pick(-1.5, 1.5)), (x + w / 2, y)], Pick(2, 5)), chance.Next(3) == 0 ? "#b6dbe4" : "#06121d", Pick(.05, .17));
        }
    }

    /// <summary>The reflection of the moon in the water: the upper half is whole, the lower half consists of stripes.</summary>
    private void Moon(double x, double y, double r)
    {
        stage.Light(x, y, r * 2.4, r * 2.4, Shade.Of("#dcebe6"), .55);
        ink.Canvas.Save();
        ink.Canvas.ClipRect(new((float)(x - r), (float)(y - r), (float)(x + r), (float)y));
        ink.Disc(x, y, r, Brush.Down(Shade.Of("#f8f6e8"), Shade.Of("#c9dadb")), .95);
        ink.Canvas.Restore();
        for (var i = 0; i < 11; i++)
        {
            double t = (i + .6) / 11, half = r * Math.Sqrt(Math.Max(.02, 1 - t * t)) * Pick(.8, 1.15);
            ink.Box(x - half + Pick(-9, 9), y + t * r * 1.35, half * 2, 7.5 - 3.5 * t, "#e4efea", .9 - .62 * t, 3);
        }
    }

    private void Ground(double[][] land)
    {
        SKPath Shape(double drop, double grow = 0)
        {
            double cx = land.Average(static p => p[0]), cy = land.Average(static p => p[1]);
            return Curve([.. land.Select(p => new Dot(X(p[0] + Math.Sign(p[0] - cx) * grow), Y(p[1] + Math.Sign(p[1] - cy) * grow * .5 - drop)))]);
        }

        foreach (var (drop, grow, opacity) in ((double, double, double)[])[(Cliff + .55, .75, .1), (Cliff + .35, .45, .16), (Cliff + .18, .2, .28)])
        {
            using var foam = Shape(drop, grow);
            ink.Fill(foam, "#7fb4c4", opacity);
        }
        for (var layer = 0; layer < 12; layer++)
        {
            using var rock = Shape(Cliff * (1 - layer / 12.0));
            ink.Fill(rock, Shade.Mix(Shade.Of("#16283a"), layer % 4 == 3 ? "#5d7682" : "#3b5563", layer / 14.0));
        }
        using var top = Shape(0);
        ink.Form(top, Brush.Down(Shade.Of("#3d7a63"), Shade.Of("#265649")), () =>
        {
            for (var i = 0; i < 520; i++)
            {
                double x = X(Pick(-15, 15)), y = Y(Pick(-26, 31)), w = Pick(60, 210);
                ink.Oval(x, y, w, w * .36, Brush.Glow(Shade.Of(chance.Next(2) == 0 ? "#58997a" : "#1c463f"), .34));
            }
        });
        using var rim = Shape(.03);
        ink.Line(rim, Shade.Of("#8ec9a4"), 5, .38);
    }

    /// <summary>A place for a building.</summary>
    private void Clearing(double[] plot)
    {
        double x = X(plot[0]), y = Y(plot[1]), rx = plot[2] * Unit, ry = plot[3] * Unit;
        ink.Oval(x, y + 5, rx * 1.04, ry * 1.06, "#153a35", .45);
        ink.Oval(x, y, rx, ry, Brush.Down(Shade.Of("#5b9276"), Shade.Of("#3c7361")), .8);
        for (var i = 0; i < 16; i++)
        {
            var (sin, cos) = Math.SinCos(i * Math.Tau / 16);
            ink.Oval(x + cos * rx * .97, y + sin * ry * .95, 11, 7, Brush.Down(Shade.Of("#a9bdb6"), Shade.Of("#566f70")), .9);
        }
    }

    /// <summary>Draws the edges of all roads first, so that no edge crosses another road.</summary>
    private void Roads()
    {
        foreach (var (more, colour) in ((double, string)[])[(14, "#20493f"), (6, "#7d8a7c"), (0, "#5d726a")])
            foreach (var road in plan.Roads.Where(static x => !x.Bridge))
            {
                using var line = LineOf(road);
                ink.Line(line, Shade.Of(colour), road.Width * Unit * .9 + more);
            }
        foreach (var road in plan.Roads.Where(static x => !x.Bridge)) Paving(road);
    }

    private void Paving(RoadPlan road)
    {
        using var line = LineOf(road);
        using var measure = new SKPathMeasure(line);
        for (var at = 0f; at < measure.Length; at += 15)
        {
            if (!measure.GetPositionAndTangent(at, out var place, out var along)) continue;
            var lanes = 4;
            for (var lane = 0; lane < lanes; lane++)
            {
                var side = ((lane + .5 + Pick(-.12, .12)) / lanes - .5) * road.Width * Unit * .9;
                var tone = Shade.Mix(Shade.Mix(Shade.Of("#a3a89a"), "#dcc096", Pick(0, .55)), "#4a645f", Pick(0, .55));
                ink.Oval(place.X - along.Y * side + Pick(-2, 2), place.Y + along.X * side * .8, Pick(6.4, 8.2), Pick(4.2, 5.6),
                    Brush.Down(Shade.Lit(tone, .1), Shade.Dark(tone, .12)), .85);
            }
        }
    }

    private void Bridge(RoadPlan road)
    {
        using var line = LineOf(road);
        ink.Moved(0, 26, () => ink.Line(line, Shade.Of("#07141e"), road.Width * Unit + 8, .45));
        ink.Line(line, Shade.Of("#3c2a2c"), road.Width * Unit + 8);
        using var measure = new SKPathMeasure(line);
        for (var at = 0f; at < measure.Length; at += 17)
        {
            if (!measure.GetPositionAndTangent(at, out var place, out var along)) continue;
            double half = road.Width * Unit / 2;
            var wood = Shade.Mix(Shade.Of("#a0705a"), "#6c4a42", Pick(0, 1));
            ink.Fill(Limb(place.X - along.Y * half, place.Y + along.X * half, 6.4, place.X + along.Y * half, place.Y - along.X * half, 6.4), wood);
            if ((int)(at / 17) % 5 != 0) continue;
            foreach (var side in (int[])[-1, 1])
            {
                double px = place.X - along.Y * half * side, py = place.Y + along.X * half * side;
                ink.Box(px - 5, py - 30, 10, 38, Brush.Down(Shade.Of("#b98a6c"), Shade.Of("#5a3c3a")), 1, 3);
            }
        }
    }

    private void Meadow()
    {
        for (var i = 0; i < 1500; i++)
        {
            double x = Pick(-14.4, 14.4), y = Pick(-24.5, 29.6);
            if (!IsFree(x, y)) continue;
            double px = X(x), py = Y(y);
            if (i % 6 == 0)
            {
                var petal = (string[])["#f0d9a0", "#c9b6ef", "#a9d8ea", "#f2b3ac"];
                ink.Disc(px, py, Pick(2.4, 3.8), petal[chance.Next(4)], .8);
                continue;
            }
            for (var k = -1; k <= 1; k++) ink.Fill(Leaf([(px + k * 4, py), (px + k * 6, py - 8), (px + k * 9, py - Pick(12, 18))], 4, .2),
                Shade.Of(chance.Next(2) == 0 ? "#6fae88" : "#2c6152"), .7);
        }
    }

    private bool IsFree(double x, double y) =>
        plan.Land.Any(land => IsInside(land, x, y) && IsInside(land, x, y - .6))
            && !plan.Plots.Any(p => Math.Pow((x - p[0]) / p[2], 2) + Math.Pow((y - p[1]) / p[3], 2) < 1.1)
        && !plan.Roads.Any(r => r.Points.Zip(r.Points.Skip(1)).Any(s => Distance(x, y, s.First, s.Second) < r.Width / 2 + .12));

    private static bool IsInside(double[][] land, double x, double y)
    {
        var inside = false;
        for (int i = 0, j = land.Length - 1; i < land.Length; j = i++)
        {
            double[] a = land[i], b = land[j];
            if (a[1] > y != b[1] > y && x < (b[0] - a[0]) * (y - a[1]) / (b[1] - a[1]) + a[0]) inside = !inside;
        }
        return inside;
    }

    private static double Distance(double x, double y, double[] a, double[] b)
    {
        double dx = b[0] - a[0], dy = b[1] - a[1];
        var t = Math.Clamp(((x - a[0]) * dx + (y - a[1]) * dy) / Math.Max(1e-6, dx * dx + dy * dy), 0, 1);
        return Math.Sqrt(Math.Pow(x - a[0] - dx * t, 2) + Math.Pow(y - a[1] - dy * t, 2));
    }

    private void Tree(double[] tree)
    {
        double x = X(tree[0]), y = Y(tree[1]), size = tree[2] * Unit;
        ink.Oval(x + size * .12, y + 3, size * .72, size * .24, "#0c2725", .55);
        if (tree[3] == 0) Fir(stage, x, y, size * 2.3);
        else Leafy(ink, x, y, size * 1.9, chance);
    }

    public static void Fir(Nightscape stage, double x, double ground, double height)
    {
        stage.Ink.Box(x - height * .025, ground - height * .1, height * .05, height * .1, "#3a2a34");
        stage.Fir(x, ground - height * .05, height, "#2f6b5c", 0);
        stage.Ink.Fill(Leaf([(x - height * .02, ground - height * .98), (x - height * .09, ground - height * .5), (x - height * .15, ground - height * .12)],
            height * .05), "#7fbf9c", .28);
    }

    public static void Leafy(Ink ink, double x, double ground, double height, Random chance)
    {
        ink.Fill([(x - height * .05, ground + 2, 1), (x - height * .03, ground - height * .4), (x + height * .04, ground - height * .4),
            (x + height * .06, ground + 2, 1)], "#3d2c38");
        foreach (var (dx, dy, r) in ((double, double, double)[])[(-.2, .4, .2), (.2, .42, .2), (0, .44, .23), (-.13, .62, .2), (.14, .64, .19), (0, .8, .17)])
        {
            var tone = Shade.Mix(Shade.Of("#2c6255"), "#4c8f72", dy + chance.NextDouble() * .2 - .2);
            ink.Disc(x + dx * height, ground - dy * height, r * height, Brush.Down(Shade.Mix(tone, "#a5d8b4", .26 * dy), Shade.Dark(tone, .22)));
        }
        ink.Fill(Leaf([(x - height * .24, ground - height * .62), (x - height * .16, ground - height * .84), (x, ground - height * .94)], height * .05),
            "#b6e0bc", .3);
    }

    /// <summary>Darkens the upper and the lower edge of the map.</summary>
    private void Veil()
    {
        double w = Width * Unit, h = Height * Unit;
        foreach (var (x, y, rx, ry, strength) in ((double, double, double, double, double)[])[(w * .5, h, 1500, 560, .6), (w * .5, 0, 1500, 330, .5)])
            ink.Oval(x, y, rx, ry, Brush.Glow(Shade.Of("#07131d"), strength));
    }

    private void Wash(double left, double right, params (double At, string Colour)[] stops)
    {
        using var shader = SKShader.CreateLinearGradient(new(0, 0), new(0, (float)(Height * Unit)), Array.ConvertAll(stops, static s => Shade.Of(s.Colour)),
            Array.ConvertAll(stops, static s => (float)s.At), SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = shader, IsDither = true };
        ink.Canvas.DrawRect(new SKRect((float)left, 0, (float)right, (float)(Height * Unit)), paint);
    }

    private static SKPath LineOf(RoadPlan road)
    {
        using var path = new SKPathBuilder();
        path.MoveTo((float)X(road.Points[0][0]), (float)Y(road.Points[0][1]));
        foreach (var p in road.Points[1..]) path.LineTo((float)X(p[0]), (float)Y(p[1]));
        return path.Detach();
    }

    /// <param name="Woods">x, y, size, and 0 for a fir.</param>
    /// <param name="Plots">x, y and the two radii.</param>
    private sealed record Plan(double[][][] Land, RoadPlan[] Roads, double[][] Woods, double[][] Plots);

    private sealed record RoadPlan(double Width, bool Bridge, double[][] Points);
}
