/*
 * Draws the arena badges and saves the frames for portraits, story buttons and chat messages.
 * Arena paints on the ink it is given, around the origin, while the other methods open a picture
 * of a fixed size and write it to a file. Story and chat frames place a crest by scaling it first
 * and then moving it.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

public static class Badges
{
    /// <summary>
    /// One colour per tier, starting at 0, so Arena accepts 0 to 6 and fails for any other number.
    /// </summary>
    private static readonly string[] tiers = ["#8a7468", "#b8805c", "#b4c0cc", "#f0c060", "#6fd0c0", "#a68cf5", "#f77189"];

    /// <summary>A shield with one chevron for each tier, and wings for the highest.</summary>
    public static void Arena(Ink ink, int tier)
    {
        var c = Shade.Of(tiers[tier]);
        var span = new RimSpan(-112, -30, 30, 112);
        // Wings start at tier 3 with two feathers on each side and grow to four at tier 5. They
        // come first, so the shield covers their roots.
        if (tier >= 3)
            foreach (var side in (int[])[-1, 1])
                for (var i = 0; i < Math.Min(4, tier - 1); i++)
                    ink.Form(Side(side, Leaf([(44, -20 + i * 20), (86, -44 + i * 22), (116 - i * 6, -84 + i * 26)], 26, .5)),
                        Shade.Mix(Shade.Lit(c, .5), c, i * .28), null, Rim.Side(side, 3, span));
        Dot[] shape = [(-62, -84, 1), (0, -98), (62, -84, 1), (66, -6), (46, 56), (0, 98, 1), (-46, 56), (-66, -6)];
        ink.Form(shape, Brush.Down(Shade.Lit(c, .45), Shade.Dark(c, .35)), null, Rim.Both(5, span));
        ink.Form(Scaled(shape, 0, 0, .86), Brush.Down(Shade.Mix(c, "#142936", .45), Shade.Mix(c, "#0d1c27", .8)));
        // A chevron is added for each tier up to 3, each 24 above the last. Tier 0 has none.
        for (var i = 0; i < Math.Min(3, tier); i++)
            ink.Fill([(-34, 40 - i * 24, 1), (0, 18 - i * 24, 1), (34, 40 - i * 24, 1), (34, 54 - i * 24, 1),
                (0, 32 - i * 24, 1), (-34, 54 - i * 24, 1)], Shade.Lit(c, .4));
        ink.Fill([(0, -76, 1), (6, -50), (30, -44, 1), (6, -38), (0, -12, 1), (-6, -38), (-30, -44, 1), (-6, -50)], Shade.Lit(c, tier == 0 ? .1 : .7));
    }

    /// <summary>A frame in the shape of an arch for portraits: 320 x 552, open in the middle.</summary>
    public static void SaveFrame(string file, string edge, string light, int dots) => Picture.Save(file, 320, 552, canvas =>
    {
        var ink = new Ink(canvas);
        SKColor e = Shade.Of(edge), l = Shade.Of(light);
        const string outside = "M4 164A156 156 0 0 1 316 164V520Q316 548 288 548H32Q4 548 4 520Z",
            inside = "M16 164A144 144 0 0 1 304 164V514Q304 536 282 536H38Q16 536 16 514Z";
        using var ring = SKPath.ParseSvgPathData(outside + inside);
        // With this rule, the inner outline becomes a hole whichever way the two outlines run.
        ring.FillType = SKPathFillType.EvenOdd;
        ink.Fill(ring, Brush.Down(l, Shade.Dark(e, .2)));
        ink.Line(inside, Shade.Dark(e, .5), 2, .7);
        for (var i = 0; i < dots; i++)
        {
            // Centres the row at 160: two dots are at 147 and 173. The division needs 2.0, since
            // whole numbers would push an even row to the right.
            var x = 160 + (i - (dots - 1) / 2.0) * 26;
            ink.Fill([(x, 525, 1), (x + 11, 538, 1), (x, 551, 1), (x - 11, 538, 1)], l);
            ink.Fill([(x, 530, 1), (x + 6, 538, 1), (x, 546, 1), (x - 6, 538, 1)], Shade.Dark(e, .3));
        }
    });

    /// <summary>The frame of a story's button, in its house's colours: 864 x 168.</summary>
    public static void SaveStoryFrame(string file, House house) => Picture.Save(file, 864, 168, canvas =>
    {
        var ink = new Ink(canvas);
        SKColor c = Shade.Of(house.Colour), cloth = Shade.Of(house.Cloth);
        ink.Box(2, 2, 860, 164, Brush.Down(Shade.Lit(c, .25), Shade.Dark(c, .35)), 1, 30);
        // The smaller box leaves 4 of the one beneath visible as a border.
        ink.Box(6, 6, 852, 156, Brush.Across(Shade.Mix(cloth, "#142936", .2), Shade.Mix(cloth, "#0d1c27", .72)), 1, 27);
        ink.Oval(84, 84, 190, 120, Brush.Glow(c, .3));
        ink.Within(SKMatrix.CreateScale(.54f, .54f).PostConcat(SKMatrix.CreateTranslation(84, 84)),
            () => Crests.Draw(ink, house.Crest, c, Shade.Mix(cloth, "#142936", .2)));
    });

    private static readonly (string Colour, string Sign)[] frames = [("#ffd08a", "lamp"), ("#8ce8f2", "snowflake"), ("#e374c0", "rose"),
        ("#4db26b", "leaf"), ("#a68cf5", "ghost"), ("#f77189", "lily")];

    /// <summary>The frame of a chat message, 240 x 240. Its corners of 72 keep their size when it is stretched.</summary>
    public static void SaveChatFrame(string file, int number) => Picture.Save(file, 240, 240, canvas =>
    {
        var ink = new Ink(canvas);
        // Frames are counted from 1, so numbers outside 1 to 6 fail here.
        var (hex, sign) = frames[number - 1];
        var c = Shade.Of(hex);
        using var outer = SKPath.ParseSvgPathData("M48 16H192Q224 16 224 48V192Q224 224 192 224H48Q16 224 16 192V48Q16 16 48 16Z");
        ink.Fill(outer, "#14293a", .55);
        ink.Line(outer, Shade.Dark(c, .3), 7);
        ink.Line(outer, Shade.Lit(c, .3), 3);
        // The discs reach from 9 to 63 and from 177 to 231. Both stay inside the corners of 72, so
        // stretching doesn't distort the signs.
        foreach (var (x, y) in ((float, float)[])[(36, 36), (204, 204)])
        {
            ink.Disc(x, y, 27, "#14293a");
            ink.Within(SKMatrix.CreateScale(.23f, .23f).PostConcat(SKMatrix.CreateTranslation(x, y)), () => Crests.Draw(ink, sign, c, Shade.Of("#14293a")));
        }
    });
}
