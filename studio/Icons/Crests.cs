using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>The signs of the houses, as silhouettes within 100 units round the origin, and the shields on which they are shown.</summary>
public static class Crests
{
    private static readonly Dictionary<string, Action<Ink, SKColor>> signs = new()
    {
        ["snowflake"] = (ink, c) => Turned(ink, 6, () =>
        {
            ink.Box(-5, -92, 10, 92, c, 1, 4);
            foreach (var (y, w) in ((double, double)[])[(-74, 24), (-50, 30)])
                foreach (var side in (int[])[-1, 1]) ink.Fill(Limb(0, y + w * .6, 5, side * w, y - 4, 3), c);
        }),
        ["anchor"] = (ink, c) =>
        {
            Hoop(ink, 0, -70, 19, 10, c);
            ink.Box(-7, -52, 14, 130, c);
            ink.Box(-40, -34, 80, 13, c, 1, 6);
            ink.Form([(-84, 18, 1), (-52, 26, 1), (-56, 42), (-30, 70), (0, 78, 1), (30, 70), (56, 42), (52, 26, 1), (84, 18, 1), (88, 54, 1), (76, 50),
                (44, 88), (0, 100, 1), (-44, 88), (-76, 50), (-88, 54, 1)], c);
        },
        ["leaf"] = (ink, c) =>
        {
            ink.Fill([(0, 96, 1), (-8, 60), (-62, 34), (-70, -26), (-30, -70), (6, -98, 1), (40, -64), (70, -14), (52, 40), (8, 60)], c);
            ink.Fill(Leaf([(2, 90), (-2, 10), (4, -80)], 9, .2), Cut);
            foreach (var (y, k) in ((double, double)[])[(30, 44), (0, 42), (-30, 30)])
                foreach (var side in (int[])[-1, 1]) ink.Fill(Leaf([(0, y + 16), (side * k * .5, y), (side * k, y - 12)], 7, .3), Cut);
        },
        ["coin"] = (ink, c) => { ink.Disc(0, 0, 88, c); Hoop(ink, 0, 0, 68, 6, Cut); ink.FillPath("M10-48A48 48 0 1 0 46 22A38 38 0 1 1 10-48Z", Cut); },
        ["flame"] = (ink, c) =>
        {
            ink.Fill([(0, 98), (-62, 62), (-56, 0), (-40, -26, 1), (-26, 4), (-18, -56), (14, -100, 1),
                (22, -50), (44, -30), (46, -52, 1), (70, 10), (58, 68)], c);
            ink.Fill([(0, 92), (-30, 64), (-16, 26), (4, -8, 1), (14, 24), (32, 60)], Cut);
        },
        ["lily"] = (ink, c) =>
        {
            foreach (var side in (int[])[-1, 1])
            {
                ink.Fill(Side(side, [(4, 30, 1), (22, -26), (58, -66), (96, -60, 1), (80, -40), (76, 6), (40, 40)]), c);
                ink.Fill(Leaf([(side * 4, 96), (side * 34, 74), (side * 66, 66)], 15, .5), c);
            }
            ink.Fill([(0, 48, 1), (-34, 10), (-30, -46), (0, -100, 1), (30, -46), (34, 10)], Cut);
            ink.Fill([(0, 40, 1), (-25, 6), (-22, -42), (0, -90, 1), (22, -42), (25, 6)], c);
            ink.Fill(Leaf([(0, 32), (0, -10), (0, -50)], 7, .2), Cut);
            ink.Box(-5, 36, 10, 62, c);
        },
        ["ghost"] = (ink, c) =>
        {
            ink.Fill([(0, -94), (56, -70), (70, -6), (76, 92, 1), (46, 70), (24, 94, 1), (0, 70),
                (-24, 94, 1), (-46, 70), (-76, 92, 1), (-70, -6), (-56, -70)], c);
            foreach (var x in (double[])[-24, 24]) ink.Oval(x, -26, 10, 16, Cut);
            ink.Oval(0, 14, 12, 15, Cut);
        },
        ["moon"] = (ink, c) =>
        {
            ink.FillPath("M22-92A92 92 0 1 0 88 44A74 74 0 1 1 22-92Z", c);
            foreach (var (x, y, r) in ((double, double, double)[])[(44, -34, 22), (78, -72, 13), (14, -8, 9)]) Spark(ink, x, y, r, c);
        },
        ["gate"] = (ink, c) =>
        {
            ink.FillPath("M-76 92V-20A76 76 0 0 1 76 -20V92H56V-20A56 56 0 0 0 -56 -20V92Z", c);
            foreach (var x in (double[])[-34, 0, 34]) ink.Fill([(x - 5, 92, 1), (x - 5, -38, 1), (x, -62, 1), (x + 5, -38, 1), (x + 5, 92, 1)], c);
            ink.Box(-58, -2, 116, 9, c);
            ink.Box(-58, 50, 116, 9, c);
        },
        ["umbrella"] = (ink, c) =>
        {
            ink.Fill([(0, -84), (62, -54), (94, 14, 1), (62, -4), (32, 14, 1), (0, -4), (-32, 14, 1), (-62, -4), (-94, 14, 1), (-62, -54)], c);
            ink.Box(-4, -98, 8, 20, c);
            ink.FillPath("M-5 0H5V66C5 76 24 76 24 62H34C34 92 -5 92 -5 66Z", c);
        },
        ["rose"] = (ink, c) =>
        {
            Turned(ink, 5, () => ink.Fill([(0, -10, 1), (-42, -44), (-30, -90), (0, -82), (30, -90), (42, -44)], c));
            Turned(ink, 5, () => ink.Fill(Leaf([(0, -12), (3, -50), (0, -80)], 6), Cut));
            ink.Disc(0, 0, 36, Cut);
            ink.Disc(0, 0, 28, c);
            Turned(ink, 5, () => ink.Fill(Leaf([(0, 0), (8, -12), (0, -24)], 5), Cut));
        },
        ["grapes"] = (ink, c) =>
        {
            foreach (var (x, y) in ((double, double)[])[(-45, -18), (0, -22), (45, -18), (-23, 18), (23, 18), (0, 54), (-46, 20), (46, 20), (0, 90)])
                if (Math.Abs(x) < 46 || y < 0) ink.Disc(x, y, 21, c);
            ink.Fill([(4, -46, 1), (-38, -52), (-54, -84, 1), (-20, -82), (0, -98, 1), (22, -80), (58, -82, 1), (42, -52)], c);
        },
        ["dragon"] = (ink, c) =>
        {
            ink.Fill([(-92, -2, 1), (-66, -34), (-38, -40, 1), (-54, -84, 1), (-10, -54), (8, -88, 1), (28, -46), (66, -58, 1), (56, -20), (92, 0, 1), (62, 14),
                (74, 52, 1), (38, 40), (20, 92, 1), (-2, 52), (-20, 34), (-54, 34, 1), (-34, 16), (-72, 16)], c);
            ink.Fill([(-30, -18, 1), (-4, -26), (8, -14, 1), (-10, -6)], Cut);
            ink.Disc(-78, 0, 4, Cut);
        },
        ["thistle"] = (ink, c) =>
        {
            for (var i = -3; i <= 3; i++) ink.Fill(Leaf([(0, -10), (i * 12, -54), (i * 24, -92 + Math.Abs(i) * 8)], 17, .6), c);
            ink.Fill([(-40, -18), (0, -30), (40, -18), (36, 22), (0, 40), (-36, 22)], c);
            for (var i = -1; i <= 1; i++) ink.Fill(Leaf([(i * 22 - 12, -8), (i * 20, 8), (i * 18 + 14, 22)], 6), Cut);
            ink.Box(-5, 34, 10, 64, c);
            foreach (var side in (int[])[-1, 1]) ink.Fill(Side(side, [(2, 88, 1), (30, 62), (40, 30, 1), (52, 54), (80, 44, 1), (60, 78), (30, 92)]), c);
        },
        ["heron"] = (ink, c) =>
        {
            ink.Fill([(-96, -58, 1), (-44, -78), (-14, -84), (6, -70), (8, -44), (-8, -18), (4, 2), (50, 4), (94, 30, 1), (50, 46), (6, 48),
                (-30, 26), (-32, -6), (-18, -36), (-24, -58), (-42, -62)], c);
            ink.Fill(Leaf([(0, -78), (34, -92), (62, -84)], 8, .3), c);
            ink.Disc(-20, -70, 4, Cut);
            ink.Fill(Leaf([(4, 20), (40, 22), (74, 30)], 7), Cut);
            ink.Box(4, 44, 7, 54, c);
            ink.Fill([(24, 44, 1), (31, 44, 1), (46, 70, 1), (28, 72, 1)], c);
        },
        ["candle"] = (ink, c) =>
        {
            ink.Fill([(0, -98, 1), (26, -56), (0, -30), (-26, -56)], c);
            ink.Box(-26, -22, 52, 92, c, 1, 5);
            ink.Fill([(8, -22, 1), (26, -22, 1), (26, 30), (17, 46), (10, 26)], Cut);
            ink.Fill([(-70, 64, 1), (70, 64, 1), (50, 94, 1), (-50, 94, 1)], c);
            Hoop(ink, 78, 68, 17, 8, c);
        },
        ["tree"] = (ink, c) =>
        {
            foreach (var (x, y, r) in ((double, double, double)[])[(0, -54, 42), (-46, -22, 38), (46, -22, 38),
                (0, -6, 40), (-70, 6, 20), (70, 6, 20)])
            {
                ink.Disc(x, y, r, c);
            }
            ink.Fill([(-12, 10, 1), (12, 10, 1), (14, 60), (52, 96, 1), (16, 86), (0, 98, 1), (-16, 86), (-52, 96, 1), (-14, 60)], c);
            ink.Fill(Leaf([(0, 40), (-22, 6), (-40, -14)], 7, .3), Cut);
            ink.Fill(Leaf([(0, 30), (22, -4), (36, -28)], 7, .3), Cut);
        },
        ["rook"] = (ink, c) =>
        {
            ink.Fill([(-62, -92, 1), (-34, -92, 1), (-34, -70, 1), (-14, -70, 1), (-14, -92, 1), (14, -92, 1), (14, -70, 1), (34, -70, 1),
                (34, -92, 1), (62, -92, 1), (56, -36, 1), (36, -22, 1), (42, 44, 1), (66, 62, 1), (72, 94, 1), (-72, 94, 1),
                (-66, 62, 1), (-42, 44, 1), (-36, -22, 1), (-56, -36, 1)], c);
            ink.FillPath("M-13 40V4A13 13 0 0 1 13 4V40Z", Cut);
        },
        ["fern"] = (ink, c) =>
        {
            ink.Line("M-20 96C-30 20 -30 -70 20 -76C60 -80 66 -24 30 -24C8 -24 8 -54 28 -54", c, 13);
            for (var i = 0; i < 6; i++) ink.Fill(Leaf([(-26, 74 - i * 25), (-52 + i * 2, 62 - i * 25), (-84 + i * 9, 40 - i * 24)], 17, .4), c);
            for (var i = 0; i < 4; i++) ink.Fill(Leaf([(-22, 70 - i * 25), (10, 60 - i * 24), (40 - i * 5, 40 - i * 20)], 16, .4), c);
        },
        ["lamp"] = (ink, c) =>
        {
            Hoop(ink, 0, -78, 17, 7, c);
            ink.Fill([(-14, -62, 1), (14, -62, 1), (54, -30, 1), (-54, -30, 1)], c);
            ink.FillPath("M-46-24H46L36 72H-36ZM0 -4C-30 26 -20 56 0 56C20 56 30 26 0 -4Z", c);
            ink.Fill([(0, -4, 1), (22, 34), (0, 58), (-22, 34)], Cut);
            ink.Box(-50, 76, 100, 15, c, 1, 5);
        },
        ["star"] = (ink, c) => Spark(ink, 0, 0, 96, c),
        ["owl"] = (ink, c) =>
        {
            ink.Fill([(-70, -92, 1), (-30, -70), (30, -70), (70, -92, 1), (72, 20), (34, 84), (0, 96), (-34, 84), (-72, 20)], c);
            foreach (var x in (double[])[-28, 28]) { ink.Disc(x, -24, 25, Cut); ink.Disc(x, -24, 11, c); }
            ink.Fill([(-9, -2, 1), (9, -2, 1), (0, 20, 1)], Cut);
            for (var i = 0; i < 3; i++) ink.Fill(Leaf([(-26 + i * 26 - 10, 40), (-26 + i * 26, 50), (-26 + i * 26 + 10, 40)], 7), Cut);
        },
        ["key"] = (ink, c) => { Hoop(ink, 0, -52, 42, 16, c); ink.Box(-8, -14, 16, 108, c); ink.Box(6, 50, 34, 14, c); ink.Box(6, 78, 26, 14, c); },
    };

    public static IEnumerable<string> Names => signs.Keys;

    /// <summary>The colour of lines through which the ground is visible. Within a layer, they erase the sign.</summary>
    private static readonly Brush Cut = new SKColor(1, 2, 3);

    private static void Turned(Ink ink, int times, Action draw)
    {
        for (var i = 0; i < times; i++) ink.Within(SKMatrix.CreateRotationDegrees(i * 360f / times), draw);
    }

    private static void Hoop(Ink ink, double x, double y, double r, double width, Brush brush)
    {
        using var path = new SKPathBuilder { FillType = SKPathFillType.EvenOdd };
        path.AddCircle((float)x, (float)y, (float)r, SKPathDirection.Clockwise);
        path.AddCircle((float)x, (float)y, (float)(r - width), SKPathDirection.Clockwise);
        using var ring = path.Detach();
        ink.Fill(ring, brush);
    }

    private static void Spark(Ink ink, double x, double y, double r, Brush c) =>
        ink.Fill([(x, y - r, 1), (x + r * .2, y - r * .2), (x + r, y, 1), (x + r * .2, y + r * .2), (x, y + r, 1),
            (x - r * .2, y + r * .2), (x - r, y, 1), (x - r * .2, y - r * .2)], c);

    public static void Draw(Ink ink, string sign, SKColor colour, SKColor? ground = null)
    {
        if (!signs.TryGetValue(sign, out var draw)) throw new ArgumentException($"No crest is called \"{sign}\". There is: {string.Join(", ", signs.Keys)}.");
        // The sign is drawn as a mask: its cut parts have no colour of their own.
        using var filter = SKColorFilter.CreateTable(same, Ramp(colour.Red, ground?.Red), Ramp(colour.Green, ground?.Green), Ramp(colour.Blue, ground?.Blue));
        using var paint = new SKPaint { ColorFilter = filter };
        ink.Canvas.SaveLayer(paint);
        draw(ink, SKColors.White);
        ink.Canvas.Restore();
    }

    private static readonly byte[] same = [.. Enumerable.Range(0, 256).Select(i => (byte)i)];

    private static byte[] Ramp(byte sign, byte? ground)
    {
        var table = new byte[256];
        var from = ground ?? (byte)(sign * .28);
        for (var i = 0; i < 256; i++) table[i] = (byte)(from + (sign - from) * i / 255);
        return table;
    }

    private static readonly Dot[] shield = [(-88, -96, 1), (0, -106), (88, -96, 1), (92, -10), (66, 60), (0, 110, 1), (-66, 60), (-92, -10)];

    public static void Shield(Ink ink, House house)
    {
        SKColor cloth = Shade.Of(house.Cloth), metal = Shade.Of(house.Metal), colour = Shade.Of(house.Colour);
        ink.Form(shield, Brush.Down(Shade.Lit(metal, .3), Shade.Dark(metal, .35)), null, Rim.Both(5, new(-112, -30, 30, 112)));
        ink.Form(Scaled(shield, 0, 0, .91), Brush.Down(Shade.Lit(cloth, .14), Shade.Dark(cloth, .25)), () =>
        {
            ink.Fill([(-110, -70, 1), (110, -120, 1), (110, -150, 1), (-110, -150, 1)], colour, .25);
            ink.Fill([(6, -130, 1), (10, 130, 1), (130, 130, 1), (130, -130, 1)], Shade.Dark(cloth, .5), .35);
        });
        ink.Within(SKMatrix.CreateScale(.6f, .6f).PostConcat(SKMatrix.CreateTranslation(0, -6)), () => Draw(ink, house.Crest, colour, Shade.Dark(cloth, .1)));
    }

    /// <summary>A round seal with a sign: the icon of a house in lists and chats.</summary>
    public static void Seal(Ink ink, string sign, SKColor c)
    {
        ink.Disc(0, 0, 112, Brush.Down(Shade.Lit(c, .3), Shade.Dark(c, .4)));
        ink.Disc(0, 0, 102, Brush.Glow(Shade.Mix(c, "#142936", .62), Shade.Mix(c, "#0d1c27", .86)));
        ink.Within(SKMatrix.CreateScale(.68f, .68f), () => Draw(ink, sign, c, Shade.Mix(c, "#142936", .8)));
    }

    /// <summary>A banner that hangs from a pole: 320 x 640.</summary>
    public static void Banner(Ink ink, House house)
    {
        SKColor cloth = Shade.Of(house.Cloth), metal = Shade.Of(house.Metal), colour = Shade.Of(house.Colour);
        ink.Form([(30, 40, 1), (290, 40, 1), (286, 300), (290, 530, 1), (160, 610, 1), (30, 530, 1), (34, 300)],
            Brush.Down(Shade.Lit(cloth, .16), Shade.Dark(cloth, .3)), () =>
        {
            ink.Fill([(30, 500, 1), (160, 580, 1), (290, 500, 1), (290, 524, 1), (160, 604, 1), (30, 524, 1)], colour);
            foreach (var x in (double[])[42, 270]) ink.Box(x, 40, 8, 500, colour, .8);
            ink.Fill(Leaf([(100, 40), (90, 300), (104, 600)], 34, .6), Shade.Dark(cloth, .5), .35);
            ink.Fill(Leaf([(230, 40), (240, 300), (226, 600)], 40, .6), Shade.Dark(cloth, .5), .45);
        }, Rim.Both(6, new(20, 110, 210, 300)));
        ink.Box(10, 26, 300, 16, Brush.Down(Shade.Lit(metal, .4), Shade.Dark(metal, .4)), 1, 8);
        foreach (var x in (double[])[12, 308]) ink.Disc(x, 34, 14, Brush.Down(Shade.Lit(metal, .4), Shade.Dark(metal, .3)));
        ink.Within(SKMatrix.CreateTranslation(160, 264), () => Draw(ink, house.Crest, colour, Shade.Dark(cloth, .06)));
    }
}
