/*
 * Paints one background for each entry of fields and names its file after the key. Draw makes the
 * sky, moon and cloud, calls the field's Behind, lays the ground from 1180 down, and then calls
 * Before. What Behind paints below that line is therefore covered, while Before can reach down
 * onto the grass. Lake, Reeds and Tufts are shared by the entries and measure their heights from
 * Ground.
 */
namespace Nightlore.Studio;

/// <summary>
/// Makes the pictures behind the fights over castles: one for each map of the wars, in the colours of its land. The game puts the castle in the middle.
/// </summary>
public sealed class WarFieldMaker : IMaker
{
    private const int Height = 1640;

    /// <summary>The far edge of the ground on which castle and fighters stand.</summary>
    private const double Ground = 1180;

    /// <summary>
    /// The key becomes the file's name, so a changed key means a renamed picture.
    /// </summary>
    private static readonly Dictionary<string, Field> fields = new()
    {
        ["WarField0"] = new(301, ["#0a1a28", "#1c4658", "#78988e"], "#3a6468", "#2c5a50", 300, static n =>
        {
            n.Firs(Ground - 96, 210, "#1d4a4c", .42);
            // The last number repeats this field's Moon, so that the gleams lie below it; the two
            // must change together, here and in the other fields with a lake. The water begins at
            // 1080 and covers the foot of the firs at 1084.
            Lake(n, 100, "#1d4c66", 300);
        }, static n =>
        {
            // The two groups stop at 190 and begin again at 900, which leaves the middle free for
            // the castle.
            n.Firs(Ground + 14, 300, "#123a38", .1, n.Left - 60, 190);
            n.Firs(Ground + 14, 300, "#123a38", .1, 900);
        }),
        ["WarField1"] = new(311, ["#0e1a1e", "#2b423c", "#848c70"], "#4c6250", "#3c5240", 760, static n =>
        {
            n.Firs(Ground + 6, 420, "#2c4236", .5);
            n.Haze(Ground - 330, Ground, .5);
        }, static n =>
        {
            foreach (var (x, size) in new[] { (70.0, 110.0), (240, 62), (880, 74), (1020, 128) })
            {
                n.Ink.Oval(x, Ground + 18, size, size * .8, Brush.Down(Shade.Of("#6e8a5c"), Shade.Of("#22332c")));
                // A paler patch up and to the left of the middle: for the first bush, of size 110,
                // it is at (48, 1143).
                n.Ink.Oval(x - size * .2, Ground - size * .34, size * .6, size * .2, "#a8bc7c", .35);
            }
            Places.Mushrooms(n, 360, Ground + 74);
        }),
        ["WarField2"] = new(321, ["#0c1838", "#2a4a84", "#8ea2cc"], "#4a64a0", "#2e4668", 330, static n =>
        {
            // The farther hills come first, so that the nearer and lower ones overlap them.
            n.Hills(Ground - 120, 130, "#2c4674", .5);
            n.Hills(Ground - 40, 70, "#263c62", .25);
        }, static n =>
        {
            foreach (var x in new[] { 30.0, 190, 900, 1050 })
                n.Tree(x, Ground + 20, 320, "#2c4c74", .16);
        }),
        ["WarField3"] = new(331, ["#181430", "#43386a", "#a0829c"], "#6a5480", "#4a3c5c", 260,
            static n => n.Hills(Ground - 70, 120, "#4c3e6a", .45), static n =>
        {
            n.BareTree(950, Ground + 20, 120, -.1, 26, n.Far("#2a2038", .12));
            Tufts(n, "#b884c8");
        }),
        ["ClusterField0"] = new(341, ["#0a1830", "#20506c", "#8cb0ac"], "#3c6c7c", "#2c5a50", 800, static n => Lake(n, 210, "#1d4c66", 800), static n =>
        {
            // Here y counts upwards from Ground. It has to stay below 210, the height of this
            // field's lake, or an island would float above the water.
            foreach (var (x, y, size) in new[] { (110.0, 150.0, 100.0), (390, 176, 62), (730, 172, 66), (990, 140, 106) })
            {
                n.Ink.Oval(x, Ground - y, size, size * .2, "#24564c");
                n.Firs(Ground - y + 4, size * 1.3, "#1d4a4a", .3, x - size * .7, x + size * .6, .3);
                n.Light(x, Ground - y - 10, 60, 40, Shade.Of("#ffc870"), .7);
            }
        }),
        ["ClusterField1"] = new(351, ["#1a1620", "#5a4440", "#d09a68"], "#8a6450", "#4c4438", 280,
            static n => n.Hills(Ground - 60, 60, "#5c4a40", .5), static n =>
        {
            foreach (var (x, y, width) in new[] { (170.0, 34.0, 190.0), (860, 20, 230), (520, 74, 120) })
                n.Ink.Oval(x, Ground + y, width, width * .13, Brush.Down(Shade.Of("#d8a878"), Shade.Of("#3c4c58")), .8);
            Reeds(n, 200, "#a86a3c");
        }),
        ["ClusterField2"] = new(361, ["#08182c", "#1c3f72", "#7c9cc0"], "#3c5c8c", "#2a4460", 730, static n =>
        {
            n.Hills(Ground - 250, 80, "#26406c", .5);
            Lake(n, 250, "#1c3f72", 730);
        }, static n => Reeds(n, 130, "#2c5468")),
        ["ClusterField3"] = new(371, ["#0e0c1e", "#2c2850", "#6c6490"], "#443e6c", "#383252", 760,
            static n => n.Hills(Ground - 50, 90, "#322c50", .4), static n =>
        {
            // The foot lies 24 below Ground, which only works in Before. The top slants, with its
            // right corner 16 higher: 958 against 974 for the first stone.
            foreach (var (x, height) in new[] { (60.0, 230.0), (190, 170), (880, 190), (1010, 250) })
                n.Ink.Form([(x - 44, Ground + 24, 1), (x - 34, Ground + 24 - height, 1), (x + 26, Ground + 8 - height, 1), (x + 46, Ground + 24, 1)],
                    Brush.Down(Shade.Of("#8a86a8"), Shade.Of("#302c48")));
            Tufts(n, "#8476b0");
            n.Fireflies(Ground - 200, Ground + 200, 18, "#b8c8ff");
        }),
    };

    public IEnumerable<Work> Works(string content) =>
        fields.Select(static x => new Work($"{x.Key}.png", "1",
            file => Picture.Save(file, Nightscape.Width, Height, canvas => Draw(new Ink(canvas), x.Value))));

    private static void Draw(Ink ink, Field field)
    {
        var n = new Nightscape(ink, field.Seed, field.Air);
        n.Sky(field.Sky[0], field.Sky[1], field.Sky[2], Ground, 120);
        n.Moon(field.Moon, 740, 78);
        // Mirrors the moon's place, so the cloud keeps to the other side: a moon at 300 gives 780,
        // and one at 800 gives 280.
        n.Cloud(1080 - field.Moon, 880, 520, 60, field.Air, .5);
        field.Behind(n);
        var grass = Shade.Of(field.Grass);
        // The stops are shares of the way from 1180 to 1640, so .4 lies at 1364.
        n.Wash(Ground, Height, (0, Shade.Lit(grass, .12)), (.4, Shade.Mix(grass, "#0c1c2a", .4)), (1, Shade.Mix(grass, "#08121c", .8)));
        for (var i = 0; i < 22; i++)
        {
            // The 22.0 avoids whole-number division, which would make each depth 0. Squaring the
            // depth crowds the patches at the far edge: halfway, at i = 11, y is 1180 + 14 + 105 =
            // 1299, and the patch is 150 by 16.
            var depth = i / 22.0;
            ink.Oval(n.Pick(0, Nightscape.Width), Ground + 14 + 420 * depth * depth, 70 + 160 * depth, 7 + 18 * depth, Shade.Lit(grass, .3), .14);
        }
        field.Before(n);
    }

    /// <summary>Water behind the ground, with the moon's light on it.</summary>
    private static void Lake(Nightscape n, double height, string colour, double moon)
    {
        var top = Ground - height;
        // The extra 8 reach below Ground, so that no gap can show where the grass begins.
        n.Ink.Band(top, height + 8, Brush.Down(Shade.Mix(Shade.Of(colour), "#a8d0dc", .45), Shade.Of(colour)));
        for (var i = 0; i < 60; i++)
        {
            // Even gleams are bright and stay within 90 of the moon's place; odd ones are faint
            // and spread over the whole width.
            var (y, isLit) = (n.Pick(top + 4, top + height), i % 2 == 0);
            var width = n.Pick(20, 110);
            n.Ink.Box((isLit ? moon + n.Pick(-90, 90) : n.Pick(n.Left, n.Right)) - width / 2, y, width, 3, "#dcecf0", isLit ? .5 : .18, 1.5);
        }
    }

    private static void Reeds(Nightscape n, double height, string colour)
    {
        // Like the firs, the reeds leave the middle free, here from 240 to 840.
        n.Grass(Ground + 30, height, 60, Shade.Of(colour), n.Left - 20, 240);
        n.Grass(Ground + 30, height, 60, Shade.Of(colour), 840, 1110);
    }

    private static void Tufts(Nightscape n, string colour)
    {
        for (var i = 0; i < 150; i++)
        {
            // The tufts lie from 14 above Ground to 60 below it and so break up its straight edge.
            // Called from Behind, most of them would be covered by the grass.
            var (x, y) = (n.Pick(n.Left, n.Right), Ground + n.Pick(-14, 60));
            n.Ink.Disc(x, y, n.Pick(5, 15), colour, n.Pick(.25, .6));
        }
    }

    /// <param name="Moon">The moon's place from left to right.</param>
    /// <param name="Behind">Draws what is behind the ground.</param>
    /// <param name="Before">Draws what stands on its far edge.</param>
    private sealed record Field(int Seed, string[] Sky, string Air, string Grass, double Moon, Action<Nightscape> Behind, Action<Nightscape> Before);
}
