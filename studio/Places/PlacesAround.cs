/*
 * Makes pictures of the places for wide windows and holds the surroundings that some places need
 * at their sides. Save draws a place with a wide Ink, looks whether the left edge is filled, and
 * if not draws it again over a blurred copy of itself. Draw joins surroundings and an upright
 * place, and is called by Save as well as by the scenes in Places. The surroundings repeat seeds,
 * colours and heights from the scenes in Places and borrow painters from there, so a change in one
 * often needs the same change in the other.
 */
using SkiaSharp;
using static Nightlore.Studio.Nightscape;

namespace Nightlore.Studio;

/// <summary>
/// Pictures of places for wide windows. Many places are painted over the whole width. Some have separate surroundings,
/// and the others a blurred copy at the sides.
/// </summary>
public static class PlacesAround
{
    /// <summary>
    /// The range lies evenly around 540, the middle of the upright picture, with 1730 on each side.
    /// At the scale of 0.75 its width of 3460 becomes 2595 pixels.
    /// </summary>
    private const double Left = -1190;
    private const double Right = 2270;

    /// <summary>The scale of the pictures. It is sufficient for cameras that zoom in.</summary>
    private const float Scale = 0.75f;

    /// <summary>
    /// The place is always drawn once as a trial. If that is good enough, it is saved as it is;
    /// otherwise the drawing runs twice more, once for the blurred sides and once for the sharp
    /// middle. A drawing must therefore give the same result each time it is called.
    /// </summary>
    public static void Save(string file, Action<Ink> draw)
    {
        using var picture = DrawWide(draw);
        // The test reads nine points in the second column of pixels, from a tenth to nine tenths
        // of the height. One point that is less than about half opaque is enough to count the edge
        // as empty, so a wide place must fill its left edge from top to bottom.
        using var pixels = picture.PeekPixels();
        // If the left edge is empty, the place is painted for the upright screen only.
        if (Enumerable.Range(1, 9).Any(x => pixels.GetPixelColor(1, picture.Height * x / 10).Alpha < byte.MaxValue / 2))
        {
            using var soft = DrawWide(ink => Draw(ink, x => Blur(x, draw), draw));
            Picture.Save(file, soft.Width, soft.Height, canvas => canvas.DrawImage(soft, 0, 0, SKSamplingOptions.Default));
        }
        else
            Picture.Save(file, picture.Width, picture.Height, canvas => canvas.DrawImage(picture, 0, 0, SKSamplingOptions.Default));
    }

    /// <summary>Draws an upright place in the middle of its surroundings. Its sides fade out.</summary>
    public static void Draw(Ink ink, Action<Ink> around, Action<Ink> place)
    {
        // The share of the width over which each side fades.
        const float soft = 0.12f;
        around(ink);
        var canvas = ink.Canvas;
        var screen = new SKRect(0, 0, Width, Height);
        canvas.Save();
        canvas.ClipRect(screen);
        // The place needs a layer of its own, because DstIn below multiplies what is already there
        // by the gradient's opacity. Without the layer, it would also wipe out the surroundings at
        // the sides. The first Restore puts the layer onto the picture, and the second removes the
        // clip.
        canvas.SaveLayer();
        // This Ink gets no Left and Right, so a scene that asks for IsWide draws its upright form
        // and doesn't come back here. IsAmid lets it leave out what the surroundings already show.
        place(new Ink(canvas) { IsAmid = true });
        using var sides = SKShader.CreateLinearGradient(new(0, 0), new(Width, 0), [SKColors.Transparent, SKColors.Black, SKColors.Black, SKColors.Transparent],
            [0, soft, 1 - soft, 1], SKShaderTileMode.Clamp);
        using var paint = new SKPaint { Shader = sides, BlendMode = SKBlendMode.DstIn };
        canvas.DrawRect(screen, paint);
        canvas.Restore();
        canvas.Restore();
        new Nightscape(ink, 0, "#000000").Vignette();
    }

    /// <summary>
    /// Sets up a canvas on which places keep their usual coordinates. The translation acts first
    /// and the scale after it, so x = -1190 lands on pixel 0 and x = 540 on 1297.5.
    /// </summary>
    private static SKImage DrawWide(Action<Ink> draw) => Picture.Draw((int)((Right - Left) * Scale), (int)(Height * Scale), canvas =>
    {
        canvas.Scale(Scale);
        canvas.Translate((float)-Left, 0);
        draw(new Ink(canvas) { Left = Left, Right = Right });
    });

    /// <summary>Draws the colours and the light of a place, stretched over the whole width and blurred.</summary>
    private static void Blur(Ink ink, Action<Ink> draw)
    {
        // The matrix stretches first and moves afterwards, so 0 goes to Left and the full upright
        // width to Right. The place gets a new upright Ink, because it has to draw its narrow form
        // to be stretched. The dark band then takes light from the copy, so that the sharp middle
        // stands out.
        ink.Blurred(90, () => ink.Within(SKMatrix.CreateScale((float)((Right - Left) / Width), 1).PostConcat(SKMatrix.CreateTranslation((float)Left, 0)),
            () => draw(new Ink(ink.Canvas) { IsAmid = true })));
        ink.Band(0, Height, "#060c16", .45);
    }

    /// <summary>
    /// Makes a Nightscape whose painters know the whole wide range. Without Left and Right, parts
    /// such as the mud would stop at the upright edges.
    /// </summary>
    private static Nightscape Wide(Ink ink, int seed, string air) => new(ink, seed, air) { Left = Left, Right = Right };

    /// <summary>
    /// The sky, the moon, the hills and the nearest two houses have the same numbers as in
    /// Places.Academy. The middle is laid over this with soft sides, so whatever stands near 0 or
    /// 1080 shows through and has to agree.
    /// </summary>
    public static void Academy(Ink ink, double awake)
    {
        var n = new Nightscape(ink, 11, "#3a6472") { Left = Left, Right = Right, Awake = awake };
        n.Sky("#071520", "#173c4e", "#5c6a66", 1640);
        n.Moon(318, 560, 150);
        foreach (var (x, y, width, height, opacity) in ((double, double, double, double, double)[])
            [(820, 560, 620, 90, .5), (200, 790, 700, 110, .45), (-560, 640, 900, 100, .4), (-900, 960, 800, 90, .35),
                (1750, 700, 900, 110, .42), (2000, 980, 700, 80, .35)])
        {
            n.Cloud(x, y, width, height, "#4a6c76", opacity);
        }
        n.Hills(1230, 70, "#1c3a48", .62);

        // The houses become lower with their distance from the academy.
        foreach (var (x, width, height, roof, rise) in ((double, double, double, Roof, double)[])
            [(-1160, 200, 240, Roof.Gable, 90), (-900, 110, 430, Roof.Spire, 170), (-760, 260, 270, Roof.Hip, 70),
                (-470, 210, 340, Roof.Gable, 110), (-240, 250, 430, Roof.Gable, 130),
                (20, 240, 520, Roof.Gable, 130), (840, 300, 560, Roof.Gable, 150),
                (1130, 210, 400, Roof.Hip, 80), (1350, 110, 560, Roof.Spire, 210), (1480, 270, 320, Roof.Gable, 120),
                (1770, 230, 260, Roof.Hip, 70), (2020, 250, 220, Roof.Gable, 100)])
        {
            n.House(x, 1660, width, height, roof, rise, "#27495a", .55, .3, 15);
        }
        n.Haze(1180, 1660, .42);
        foreach (var (x, strength) in ((double, double)[])[(-600, .2), (540, .34), (1700, .2)]) n.Light(x, 1550, 800, 240, Shade.Of("#d08a48"), strength);

        foreach (var (x, width, height, roof, rise) in ((double, double, double, Roof, double)[])
            [(-1120, 330, 250, Roof.Gable, 130), (-640, 300, 330, Roof.Gable, 150), (-330, 170, 470, Roof.Hip, 90),
            (1270, 280, 380, Roof.Gable, 150), (1590, 160, 300, Roof.Hip, 80), (1890, 340, 270, Roof.Gable, 140)])
            n.House(x, 1670, width, height, roof, rise, "#1f3f50", .26, .3, 24);
        foreach (var (x, height) in ((double, double)[])[(-740, 300), (-860, 240), (-250, 260), (1210, 250), (1780, 310), (1850, 230), (2220, 300)])
            n.Tree(x, 1655, height, "#2f5a52", .25);
        n.Haze(1420, 1680, .3, Shade.Of("#8a7a5c"));

        n.House(-130, 1700, 250, 760, Roof.Gable, 200, "#152c3a", .05, .42, 34);
        n.House(960, 1700, 260, 850, Roof.Gable, 210, "#152c3a", .05, .42, 34);
        n.Cobbles(1660, "#0b1721", "#3a4a4c", .9);
        foreach (var (x, ground, height) in ((double, double, double)[])[(-1080, 1790, 620), (-890, 1760, 400), (2180, 1800, 660)])
            n.Tree(x, ground, height, "#1b3c3a", .03);
        n.StreetLamp(-500, 1790, 600, 1.05);
        n.StreetLamp(1620, 1780, 570);
        n.Fireflies(1300, 1900, 12);
    }

    public static void Harbour(Ink ink, double awake, double shore)
    {
        // These must stay equal to LakeEnd and QuayTop in Places, which are private there. Mud
        // calculates with those, and the upright harbour in the middle has its horizon and quay at
        // the same heights.
        const double water = 1330, quay = 1830;
        void Above()
        {
            var n = new Nightscape(ink, 22, "#3f6478") { Left = Left, Right = Right, Awake = awake };
            n.Sky("#07121f", "#16374f", "#5f7076", water);
            n.Moon(590, 690, 138);
            foreach (var (x, y, width, opacity) in ((double, double, double, double)[])[(260, 640, 760, .5), (-700, 560, 900, .45),
                (1900, 820, 900, .4), (-300, 900, 700, .35), (1000, 930, 700, .35)])
            {
                n.Cloud(x, y, width, 90, "#3b5d70", opacity);
            }
            n.Hills(1250, 90, "#1a3848", .6);
            // The light at -718 is the middle of this tower, -760 + 84 / 2. Move the three calls
            // together.
            n.House(-760, water, 84, 400, Roof.Spire, 70, "#5a6f78", .35, 0, 12);
            n.Light(-718, 930, 620, 130, Shade.Of("#ffd790"), .6);
            ink.Disc(-718, 930, 16, "#fff2c8");
            foreach (var (x, width, height) in ((double, double, double)[])
                [(-560, 110, 120), (-440, 140, 150), (-290, 100, 200), (-180, 150, 150), (-20, 120, 220), (110, 130, 160), (920, 110, 230), (1040, 160, 170),
                (1560, 130, 150), (1700, 110, 210), (1820, 150, 160), (1980, 120, 230), (2110, 160, 170)])
                n.House(x, water, width, height, Roof.Gable, width * .6, "#24475a", .34, .55, 15);
            n.Haze(1120, water, .34, Shade.Of("#7f8478"));
        }
        Above();
        var near = Wide(ink, 21, "#3f6478");
        if (shore > water)
        {
            near.Water(water, Above, "#081a28", 590);
            foreach (var x in (double[])[-380, -120, 60, 1080, 1620, 1760, 2030]) near.Light(x, water + 70, 34, 200, Shade.Of("#f0a858"), .4 * awake);
        }
        // Mud takes its range from near, so it spreads over the full width here. It has to come
        // before the quay below, which covers its lower edge.
        if (shore < quay)
            Places.Mud(near, shore);
        Places.Boat(near, -700, 1560, 1.15);
        Places.Boat(near, 1830, 1500, .95);

        ink.Box(Left, quay, Right - Left, Height - quay, Brush.Down(Shade.Of("#2a3a44"), Shade.Of("#08121a")));
        ink.Box(Left, quay, Right - Left, 12, "#6f8890", .5);
        for (var x = Left; x < Right; x += near.Pick(110, 150))
        {
            // The same lean as in the upright quay, measured from the middle of the place and not
            // of the range, so that the joints run towards the same point on both sides of the
            // seam.
            var lean = (x - Width / 2) * .42;
            ink.Fill([(x, quay + 12, 1), (x + 4, quay + 12, 1), (x + lean + 8, Height, 1), (x + lean, Height, 1)], "#050c14", .6);
        }
        near.StreetLamp(-960, 1880, 700, 1.2);
        near.StreetLamp(2090, 1880, 700, 1.2);
    }

    public static void Forest(Ink ink)
    {
        var n = Wide(ink, 33, "#3f6a66");
        n.Sky("#06141a", "#163c40", "#5f7a68", 1600, 90);
        n.Moon(560, 520, 132, 1.2);
        n.Firs(1330, 520, "#1c4444", .68, Left, Right);
        n.Haze(950, 1400, .55);
        n.Firs(1450, 700, "#183a3c", .45, Left, Right, .4);
        n.Haze(1150, 1540, .5);
        // The trunks at 150 and 900 and the dark one at -20 also stand in the upright forest. The
        // others fill the sides.
        foreach (var (x, width) in ((double, double)[])[(150, 60), (900, 74), (-300, 60), (-620, 48), (-860, 70), (1300, 60), (1620, 44), (1950, 66)])
            Places.Trunk(n, x, 1620, width, "#12282e", .3);
        n.Haze(1300, 1680, .42);
        n.Wash(1600, Height, (0, Shade.Of("#2c4c44")), (.4, Shade.Of("#12292a")), (1, Shade.Of("#07141a")));
        n.Grass(1650, 60, 900, Shade.Of("#1f443c"), Left, Right);
        foreach (var (x, width) in ((double, double)[])[(-1000, 260), (-20, 190), (1100, 210), (2080, 230)]) Places.Trunk(n, x, 1980, width, "#0a1a20", 0);
        n.Grass(1990, 150, 300, Shade.Of("#0f2826"), Left, Right);
        Places.Mushrooms(n, -560, 1960);
        Places.Mushrooms(n, 1560, 1980);
        n.Fireflies(1100, 2000, 30);
    }

    public static void Library(Ink ink)
    {
        // The hall consists of three equal bays, 1120 apart, which begin at -1120, 0 and 1120.
        // Together they fill nearly the whole range with one set of numbers.
        const double floor = 1600, bay = 1120;
        var n = Wide(ink, 81, "#2f4c5e");
        n.Wash(0, floor, (0, Shade.Of("#0a1824")), (.5, Shade.Of("#1c3442")), (1, Shade.Of("#3c4044")));
        for (var side = -1; side <= 1; side++)
        {
            var x = side * bay;
            for (var i = 0; i < 5; i++) ink.Line(FormattableString.Invariant($"M{x - 20 + i * 20} 620Q{x + 540} {-260 + i * 70} {x + 1100 - i * 20} 620"),
                Shade.Of("#3d5666"), 20 - i * 3, .34);
            // Each window gets its own seed, 71, 82 or 93, so that they don't look alike. Only the
            // middle one shows the moon, since there can't be three.
            Interiors.MoonWindow(n, x + 380, 330, 320, 980, floor, 82 + side * 11, withMoon: side == 0);
            Interiors.Shelf(n, x + 30, 560, 300, floor, .4);
            Interiors.Shelf(n, x + 750, 560, 300, floor, .4);
        }
        // The pillars need a second pass after all the bays. The one at 1100, for instance,
        // belongs to the right bay but stands where the arches of the middle bay end, and must
        // cover them.
        for (var side = -1; side <= 1; side++)
        {
            foreach (var pillar in (double[])[-20, 336, 712])
            {
                var x = side * bay + pillar;
                ink.Box(x - 24, 380, 48, floor - 380, Brush.Across(Shade.Of("#5f7480"), Shade.Of("#1c2c38")));
                ink.Box(x - 36, 372, 72, 26, Brush.Down(Shade.Of("#7d929c"), Shade.Of("#33454f")));
                ink.Box(x - 38, floor - 40, 76, 46, Brush.Down(Shade.Of("#6d828c"), Shade.Of("#28383f")));
            }
        }
        Interiors.Floor(n, floor, "#5a4238", "#150f18", .4);
        foreach (var x in (double[])[-560, 1640]) Desk(n, x);
    }

    /// <summary>A desk with a green lamp that is lit.</summary>
    private static void Desk(Nightscape n, double x)
    {
        var ink = n.Ink;
        n.Light(x, 1480, 520, 520, Shade.Of("#f0a04a"), .55);
        ink.Box(x - 210, 1640, 420, 30, Brush.Down(Shade.Of("#a87850"), Shade.Of("#5a3a34")), 1, 6);
        ink.Box(x - 190, 1670, 380, 190, Brush.Down(Shade.Of("#4c3030"), Shade.Of("#1e141e")));
        ink.Box(x - 6, 1560, 12, 80, "#c9a060");
        ink.Fill([(x - 60, 1566, 1), (x - 38, 1500, 1), (x + 38, 1500, 1), (x + 60, 1566, 1)], Brush.Down(Shade.Of("#4fae8c"), Shade.Of("#c8f0c0")));
        ink.Box(x - 30, 1630, 60, 12, "#c9a060", 1, 5);
    }

    public static void Rooftops(Ink ink)
    {
        var n = Wide(ink, 44, "#54748a");
        n.Sky("#0a1526", "#22405e", "#7f8f98", 1500);
        n.Moon(760, 470, 170);
        foreach (var (x, y) in ((double, double)[])[(-600, 700), (300, 560), (1800, 640)]) n.Cloud(x, y, 900, 90, "#4a6a84", .5);
        n.Hills(1180, 130, "#2a4a62", .6);
        // The houses are scattered by chance but stay the same in every picture, because the seed
        // is fixed. The width is picked before the height, and the step to the next house after
        // both, so another order gives another town. The second row, nearer and larger, hides the
        // feet of this one.
        for (var x = Left; x < Right; x += n.Pick(120, 190)) Places.SnowHouse(n, x, 1560, n.Pick(90, 180), n.Pick(330, 600), 130, .5, 14);
        n.Haze(1150, 1560, .4);
        for (var x = Left; x < Right; x += n.Pick(250, 330)) Places.SnowHouse(n, x, 1760, n.Pick(190, 270), n.Pick(330, 540), 170, .22, 24);
        n.Haze(1450, 1780, .3, Shade.Of("#8a7f78"));
        ink.Form([(Left - 60, 1860, 1), (-300, 1770), (300, 1740), (700, 1748), (1500, 1790),
            (Right + 60, 1880, 1), (Right + 60, 2400, 1), (Left - 60, 2400, 1)],
            Brush.Down(Shade.Of("#dfeaf2"), Shade.Of("#5a7690")), () => n.Light(540, 1840, 1200, 130, Shade.Of("#f3b060"), .4));
        n.StreetLamp(-620, 1850, 520);
        n.StreetLamp(1640, 1850, 500);
        n.Snow(90);
    }

    public static void Canal(Ink ink)
    {
        // The water line must be the same as in Places.Canal, and AroundLowCanal also relies on it
        // when it lays its mud from 1482 down.
        const double water = 1480;
        void Above()
        {
            // A new Nightscape with a fixed seed in each call lets Water repeat the same scene.
            // The bridge is absent here, because it belongs to the upright middle and fades out
            // with its sides.
            var n = Wide(ink, 66, "#4a5f7c");
            n.Sky("#0a1024", "#2a3358", "#8a7688", water, 130);
            n.Moon(540, 480, 140);
            foreach (var (x, y, width) in ((double, double, double)[])[(240, 600, 640), (880, 740, 620), (-700, 640, 900), (1800, 620, 900)])
                n.Cloud(x, y, width, 90, "#4c5478", .48);
            foreach (var (x, height) in ((double, double)[])[(-700, 620), (470, 560), (1700, 600)])
                n.House(x, water, 140, height, Roof.Spire, 225, "#344a68", .5, .3, 14);
            n.Haze(1000, water, .42);
            foreach (var (x, width, height) in ((double, double, double)[])[(-1180, 270, 560), (-620, 250, 520), (-140, 300, 640),
                (880, 280, 680), (1420, 260, 560), (2060, 260, 540)])
            {
                n.House(x, water, width, height, Roof.Gable, 160, "#2c3c5c", .2, .5, 24);
            }
            foreach (var (x, width, height, roof) in ((double, double, double, Roof)[])[(-900, 200, 430, Roof.Hip), (-360, 200, 420, Roof.Gable),
                (1190, 200, 440, Roof.Gable), (1830, 210, 430, Roof.Hip)])
            {
                n.House(x, water, width, height, roof, roof == Roof.Hip ? 100 : 160, "#33405e", .3, .5, 24);
            }
            n.Haze(1250, water, .24, Shade.Of("#b08878"));
        }
        Above();
        var near = Wide(ink, 67, "#4a5f7c");
        near.Water(water, Above, "#0a1228", 540, "#f0d8c8");
        Places.Boat(near, -560, 1760, 1.05);
        Places.Boat(near, 1720, 1700, .9);
    }
}
