using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>Rings, necklaces, earrings, perfumes and brooches. Each set has its own metal and stone. Evolved pieces shine and have wings.</summary>
public static partial class Craft
{
    public static readonly (string Set, string Metal, string Stone)[] Sets =
    [
        ("Dragon", "#c8483c", "#ffb04c"), ("Rune", "#6a5ca8", "#8fe8f0"), ("Divine", "#f4dc90", "#ffffff"), ("Adamantite", "#4a8a86", "#b0ffe0"),
        ("Mithril", "#a8c4e8", "#6a9cff"), ("Crystal", "#d8ecf4", "#f0a0e0"), ("Platinum", "#dcdce4", "#9c8ae8"), ("Gold", "#ecc05c", "#f06478"),
        ("Silver", "#c4ced8", "#5fc0a0"), ("Steel", "#8a94a4", "#d8885c"),
    ];

    public static readonly (string Type, Action<Ink, SKColor, SKColor, bool> Draw)[] Pieces =
        [("Ring", RingOf), ("Neck", NecklaceOf), ("Ear", EarringsOf), ("Perf", PerfumeOf), ("Broc", BroochOf)];

    private static void Wings(Ink ink, SKColor metal, double y)
    {
        foreach (var side in (int[])[-1, 1])
            for (var i = 0; i < 3; i++)
                ink.Form(Side(side, Leaf([(26, y + i * 13), (66 - i * 8, y - 12 + i * 15), (108 - i * 16, y - 44 + i * 24)], 24, .6)),
                    Shade.Mix(Shade.Lit(metal, .5), metal, i * .3), null, Rim.Side(side, 3, span));
    }

    private static void Band(Ink ink, double y, double rx, double ry, double width, SKColor metal)
    {
        using var path = new SKPathBuilder { FillType = SKPathFillType.EvenOdd };
        path.AddOval(new SKRect((float)-rx, (float)(y - ry), (float)rx, (float)(y + ry)), SKPathDirection.Clockwise);
        path.AddOval(new SKRect((float)(-rx + width), (float)(y - ry + width), (float)(rx - width), (float)(y + ry - width)), SKPathDirection.Clockwise);
        using var ring = path.Detach();
        ink.Form(ring, Brush.Down(Shade.Lit(metal, .35), Shade.Dark(metal, .35)), () =>
        {
            ink.Fill([(10, -130, 1), (40, 0), (0, 130, 1), (130, 130, 1), (130, -130, 1)], Shade.Dark(metal, .55), .35);
            ink.Fill(Leaf([(-rx + width * .4, y - ry * .3), (-rx + width * .35, y + ry * .3), (-rx * .6, y + ry * .8)], width * .4), "#ffffff", .65);
        }, edge);
    }

    private static void RingOf(Ink ink, SKColor metal, SKColor stone, bool evolved)
    {
        if (evolved) Halo(ink, stone, 120, .5);
        if (evolved) Wings(ink, metal, -26);
        Band(ink, 34, 68, 68, 17, metal);
        ink.Fill([(-38, -18, 1), (38, -18, 1), (22, -44, 1), (-22, -44, 1)], Shade.Dark(metal, .2));
        Stone(ink, 0, -56, evolved ? 48 : 42, stone, 6);
        foreach (var x in (double[])[-34, 34]) ink.Fill(Limb(x, -24, 6, x * .92, -52, 4), Shade.Lit(metal, .4));
    }

    private static void NecklaceOf(Ink ink, SKColor metal, SKColor stone, bool evolved)
    {
        if (evolved) Halo(ink, stone, 120, .5);
        for (var i = 0; i <= 20; i++)
        {
            var t = i / 10.0 - 1;
            ink.Disc(t * 92, -92 + 104 * (1 - Math.Pow(Math.Abs(t), 2.2)), i % 2 == 0 ? 8 : 5.5, Brush.Down(Shade.Lit(metal, .5), Shade.Dark(metal, .3)));
        }
        if (evolved) Wings(ink, metal, 42);
        ink.Disc(0, 48, 48, Brush.Down(Shade.Lit(metal, .4), Shade.Dark(metal, .35)));
        Stone(ink, 0, 48, 39, stone, 8);
        ink.Form([(0, 92, 1), (11, 104), (0, 120, 1), (-11, 104)], stone);
    }

    private static void EarringsOf(Ink ink, SKColor metal, SKColor stone, bool evolved)
    {
        if (evolved) Halo(ink, stone, 120, .5);
        foreach (var (x, y) in ((double, double)[])[(-46, -10), (46, 8)])
        {
            ink.Line(FormattableString.Invariant($"M{x} {y - 42}C{x - 4} {y - 92} {x + 30} {y - 96} {x + 22} {y - 62}"), Shade.Lit(metal, .3), 6);
            ink.Disc(x, y - 36, 12, Brush.Down(Shade.Lit(metal, .5), Shade.Dark(metal, .3)));
            ink.Form([(x, y - 26, 1), (x + 34, y + 34), (x, y + 84), (x - 34, y + 34)], Brush.Down(Shade.Lit(metal, .3), Shade.Dark(metal, .3)), null, edge);
            Stone(ink, x, y + 34, 23, stone, 6, 1.25);
            if (evolved) foreach (var dx in (double[])[-15, 15])
                ink.Fill(Leaf([(x + dx * .6, y + 74), (x + dx, y + 92), (x + dx * 1.5, y + 108)], 10), Shade.Lit(metal, .5));
        }
    }

    private static void PerfumeOf(Ink ink, SKColor metal, SKColor stone, bool evolved)
    {
        if (evolved) Halo(ink, stone, 120, .55);
        ink.Form([(-30, -30, 1), (30, -30, 1), (76, 22), (62, 88, 1), (-62, 88, 1), (-76, 22)],
            Brush.Down(Shade.Mix(stone, "#ffffff", .5), Shade.Dark(stone, .12)), () =>
        {
            ink.Fill([(0, -40, 1), (20, 30, 1), (0, 100, 1), (100, 100, 1), (100, -40, 1)], Shade.Dark(stone, .5), .3);
            ink.Fill([(-60, 16, 1), (-26, -22, 1), (-14, -22, 1), (-44, 30, 1), (-46, 80, 1), (-56, 80, 1)], "#ffffff", .6);
        }, edge);
        ink.Box(-22, -50, 44, 24, Brush.Across(Shade.Lit(metal, .5), Shade.Dark(metal, .3)), 1, 5);
        if (evolved) Wings(ink, metal, -44);
        Stone(ink, 0, -74, evolved ? 32 : 25, metal, 6);
        ink.Line("M30 -42C66 -52 84 -34 92 -10", Shade.Dark(metal, .2), 5);
        ink.Form([(82, -12), (104, -4), (108, 22), (92, 34), (78, 18)], Shade.Mix(metal, stone, .4), null, edge);
        ink.Box(-40, 48, 80, 20, Shade.Lit(metal, .3), .9, 4);
    }

    private static void BroochOf(Ink ink, SKColor metal, SKColor stone, bool evolved)
    {
        if (evolved) Halo(ink, stone, 120, .5);
        for (var i = 0; i < 8; i++)
            ink.Within(SKMatrix.CreateRotationDegrees(i * 45), () =>
            {
                var far = evolved && i % 2 == 0 ? 112 : 94;
                ink.Form([(-20, -40, 1), (-24, -70), (0, -far, 1), (24, -70), (20, -40, 1)], Brush.Down(Shade.Lit(metal, .55), Shade.Dark(metal, .2)),
                    () => ink.Fill([(0, -130, 1), (0, 0, 1), (40, 0, 1), (40, -130, 1)], Shade.Dark(metal, .5), .4));
                ink.Disc(0, -64, 6, stone);
            });
        ink.Disc(0, 0, 52, Brush.Down(Shade.Lit(metal, .45), Shade.Dark(metal, .35)));
        Stone(ink, 0, 0, 43, stone, 8);
    }

    /// <summary>An empty place for a piece of jewellery: the outline of the piece.</summary>
    public static void EmptySlot(Ink ink, Action<Ink, SKColor, SKColor, bool> draw)
    {
        using var filter = SKColorFilter.CreateColorMatrix([0, 0, 0, 0, .29f, 0, 0, 0, 0, .42f, 0, 0, 0, 0, .50f, 0, 0, 0, .42f, 0]);
        using var paint = new SKPaint { ColorFilter = filter };
        ink.Canvas.SaveLayer(paint);
        draw(ink, Silver, Silver, false);
        ink.Canvas.Restore();
    }
}
