/*
 * Draws cats, fish, gems and spirits about the middle of the canvas, with y growing downwards.
 * Each kind has a table of names, colours and a word for its shape or dress, and a method that
 * takes an index into that table and branches on the word. IconMaker walks the tables by index and
 * builds file names from the names in them. Parts are painted from back to front, so the order of
 * the calls decides what covers what. An index outside the table throws.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>Cats that visit the guild house, the fish they hope for, gems and spirits.</summary>
public static partial class Craft
{
    /// <summary>
    /// The last word selects the extras in Cat and must match its tests to the letter, since a word
    /// without a branch just adds nothing. The order matters as well: HiddenCat picks its cat by
    /// position.
    /// </summary>
    public static readonly (string Name, string Fur, string Second, string Eyes, string Wears)[] Cats =
    [
        ("Smudge", "#4a4458", "#e8e0e4", "#f0cf6a", "patch"), ("Button", "#e8dccc", "#c88a58", "#7ab0d8", "spots"), ("Admiral", "#d8d8e4", "#3c5a8c", "#f0b04c", "hat"),
        ("Pudding", "#d89a5c", "#f6e2c0", "#7ac08a", "fat"), ("Midnight", "#2c2a44", "#4a4870", "#a0e8f0", "moon"), ("Professor", "#9a94a0", "#dcd8e0", "#c8a04c", "glasses"),
        ("Biscuit", "#c8844c", "#f0d0a0", "#8ab858", "stripes"), ("Twig", "#8a7a68", "#c8b8a0", "#a8d080", "leaf"), ("Duchess", "#f2eaf0", "#e8b8c8", "#9a8ae0", "crown"),
        ("Fog", "#b0bccc", "#dce4ec", "#6a9ac0", ""), ("Marmalade", "#e8843c", "#ffd09a", "#f0e07a", "stripes"), ("Nobody", "#6a6a7c", "#6a6a7c", "#ffffff", "ghost"),
    ];

    public static void Cat(Ink ink, int which)
    {
        var (_, furHex, secondHex, eyesHex, wears) = Cats[which];
        SKColor fur = C(furHex), second = C(secondHex);
        // Only x is multiplied, so the fat cat is wider but no taller: the body's right side goes
        // from 60 to 73.2 and the shadow's radius from 80 to 97.6. Head and paws keep their size.
        double fat = wears == "fat" ? 1.22 : 1;
        ink.Oval(4, 104, 80 * fat, 9, Shade.Ink, .5);
        // The tail comes before the body, which then covers its root at (40, 92).
        ink.Form(Leaf([(40, 92), (104, 78), (96, 12), (72, -10)], 30, .35), Brush.Down(fur, Shade.Dark(fur, .25)), null, edge);
        ink.Form([(-40 * fat, 102, 1), (-58 * fat, 60), (-38 * fat, 0), (0, -16), (38 * fat, 0), (60 * fat, 60), (42 * fat, 102, 1)], Brush.Down(Shade.Lit(fur, .1), Shade.Dark(fur, .22)), () =>
        {
            ink.Fill([(-22, 8), (0, 0), (22, 8), (26, 60), (0, 84), (-26, 60)], second, .8);
            // Four rows on two sides make eight stripes, with side mirroring x. The third row on
            // the left runs from (-64, 60) through (-44, 66) to (-30, 60).
            if (wears is "stripes") for (var i = 0; i < 4; i++) foreach (var side in (int[])[-1, 1]) ink.Fill(Leaf([(side * 64, 20 + i * 20), (side * 44, 26 + i * 20), (side * 30, 20 + i * 20)], 9, .2), Shade.Dark(fur, .42), .7);
            if (wears is "spots") foreach (var (x, y, r) in ((double, double, double)[])[(-42, 40, 13), (44, 24, 15), (38, 74, 12)]) ink.Disc(x, y, r, second);
        }, edge);
        // The paws come after the body so that they lie in front of it. Each is 28 wide, which
        // leaves a gap of 6 between x -3 and 3.
        foreach (var x in (double[])[-17, 17]) ink.Form([(x - 14, 102, 1), (x - 13, 84), (x, 78), (x + 13, 84), (x + 14, 102, 1)], Shade.Lit(second, .1));
        // The head is painted over the top of the body. The ears belong to its outline, with tips
        // at (-62, -108) and (62, -108), so the inner ears in the callback must move with them.
        ink.Form([(-62, -22), (-66, -62), (-62, -108, 1), (-24, -84), (24, -84), (62, -108, 1), (66, -62), (62, -22), (30, 8), (-30, 8)], Brush.Down(Shade.Lit(fur, .18), fur), () =>
        {
            foreach (var side in (int[])[-1, 1]) ink.Fill([(side * 54, -92, 1), (side * 54, -64), (side * 34, -76, 1)], "#e8a0a4", .75);
            if (wears == "patch") ink.Fill([(4, -100), (70, -100), (70, -30), (26, -26), (8, -50)], second, .85);
            // The stripes draw together towards the nose because x shrinks at each point: the
            // right one goes from 16 to 12.8 to 11.2, and the middle one stays at 0.
            if (wears == "stripes") foreach (var x in (double[])[-16, 0, 16]) ink.Fill(Leaf([(x, -88), (x * .8, -70), (x * .7, -58)], 7, .2), Shade.Dark(fur, .42), .7);
            ink.Fill([(-26, -14), (0, -26), (26, -14), (20, 10), (-20, 10)], second, .85);
        }, edge);
        foreach (var x in (double[])[-28, 28])
        {
            ink.Oval(x, -40, 15, 16, C(eyesHex));
            ink.Oval(x + 1, -40, 5.5, 13, Shade.Ink);
            // The glint sits 5 to the left in both eyes instead of being mirrored, so the light
            // seems to come from one side.
            ink.Disc(x - 5, -46, 4, "#ffffff");
        }
        ink.Fill([(-6, -24, 1), (6, -24, 1), (0, -16, 1)], "#d87880");
        ink.Line("M0 -16C-2 -8 -12 -8 -14 -13M0 -16C2 -8 12 -8 14 -13", Shade.Dark(fur, .6), 2.6);
        // The whiskers fan out: they start 8 apart, at y -20 and -12, and end 19.2 apart, at y
        // -29.6 and -10.4. The invariant format is needed because a culture with decimal commas
        // would write -29,6, and a path reads that as two numbers.
        foreach (var side in (int[])[-1, 1]) foreach (var y in (double[])[-20, -12]) ink.Line(FormattableString.Invariant($"M{side * 26} {y}L{side * 70} {y - 4 + (y + 16) * 1.4}"), C("#ffffff"), 1.8, .6);
        // These things are put on last, so they lie over the finished head. Coat marks and the fat
        // body were dealt with above and match no case here.
        switch (wears)
        {
            case "hat": ink.Form([(-50, -84, 1), (-40, -116), (0, -110), (40, -116), (50, -84, 1), (0, -96)], second, () => ink.Box(-60, -94, 120, 7, Brass)); break;
            // Each lens is made of two half circles, because an SVG arc that ends where it starts
            // draws nothing. The right lens spans x 7 to 49, so the bridge from -8 to 8 meets both
            // inner edges.
            case "glasses": foreach (var x in (double[])[-28, 28]) ink.Line(FormattableString.Invariant($"M{x - 21} -40A21 21 0 1 0 {x + 21} -40A21 21 0 1 0 {x - 21} -40Z"), Brass, 3.6); ink.Line("M-8 -42H8", Brass, 3.6); break;
            case "crown": ink.Fill([(-22, -84, 1), (-26, -112, 1), (-10, -98, 1), (0, -118, 1), (10, -98, 1), (26, -112, 1), (22, -84, 1)], Brass); break;
            case "leaf": ink.Fill(Leaf([(0, -86), (18, -104), (44, -108)], 20, .5), "#7ac06a"); break;
            // PostConcat applies the move after the scaling, so the moon shifts by the full 70
            // units. In the other order the shift would shrink to 18.2.
            case "moon": ink.Within(SKMatrix.CreateScale(.26f, .26f).PostConcat(SKMatrix.CreateTranslation(0, -70)), () => ink.FillPath("M6-40A40 40 0 1 0 38 18A32 32 0 1 1 6-40Z", "#f0e8b8")); break;
        }
    }

    /// <summary>
    /// EmptySlot takes a drawing with the arguments of a piece of equipment, so the lambda drops
    /// the last three. Index 9 is Fog, whose last word is empty and who therefore wears nothing
    /// that would show which cat is hidden; a cat inserted before it would change the choice.
    /// </summary>
    public static void HiddenCat(Ink ink) => EmptySlot(ink, (i, _, _, _) => Cat(i, 9));

    /// <summary>
    /// The last word changes the body's height, adds a detail or, for the boot, replaces the fish
    /// altogether. The Carp has an empty word and shows the plain form.
    /// </summary>
    public static readonly (string Name, string Body, string Belly, string Shape)[] Fish =
    [
        ("Lantern", "#3c5a7c", "#7ac8d8", "lamp"), ("Sock", "#c86a6a", "#f0e0d0", "sock"), ("Carp", "#e0843c", "#fff0dc", ""), ("Moon", "#c8d0e8", "#ffffff", "round"),
        ("Needle", "#6ab0a8", "#dff4ec", "thin"), ("Bubble", "#8ab8f0", "#e8f4ff", "round"), ("King", "#e0b04c", "#fff4c8", "crown"), ("Sleepy", "#9a8ac8", "#e4dcf4", "sleep"),
        ("Boot", "#7a5440", "#a87c5c", "boot"), ("Star", "#e87ab0", "#ffe0f0", "star"), ("Eel", "#4a6a5c", "#a8c8a0", "thin"), ("Grumpy", "#5c6a8c", "#b8c4dc", "angry"),
    ];

    public static void Swimmer(Ink ink, int which)
    {
        var (_, bodyHex, bellyHex, shape) = Fish[which];
        SKColor body = C(bodyHex), belly = C(bellyHex);
        foreach (var (x, y, r) in ((double, double, double)[])[(-98, -50, 7), (-88, -74, 4), (-104, -88, 5)]) ink.Disc(x, y, r, "#dff4ff", .45);
        // The boot has its own outline and eye and returns early, so it shares only the bubbles
        // above with the other fish. Whatever all of them should have must be drawn before this
        // branch.
        if (shape == "boot")
        {
            ink.Form([(-40, -96, 1), (28, -96, 1), (30, 14), (80, 34), (98, 66), (92, 84, 1), (-46, 84, 1), (-34, 20)], Brush.Down(belly, body), () => { ink.Box(-60, -96, 110, 18, Shade.Lit(belly, .3)); Round(ink, body, 10, 60); }, edge);
            ink.Box(-48, 82, 144, 13, Shade.Dark(body, .5), 1, 5);
            ink.Disc(0, -40, 14, "#ffffff");
            ink.Disc(3, -38, 7, Shade.Ink);
            return;
        }
        // This factor stretches y alone: the body's half height of 52 becomes 78 for a round fish
        // and 26 for a thin one. Points of the back fin, belly and scales use it too, so that they
        // stay on the body.
        double high = shape switch { "round" => 1.5, "thin" => .5, _ => 1 };
        // Tail and back fin come before the body, which covers their roots.
        ink.Form([(58, 0, 1), (104, -50, 1), (96, 0), (108, 46, 1)], Brush.Down(Shade.Lit(body, .2), Shade.Dark(body, .2)), null, edge);
        ink.Form([(-20, -40 * high, 1), (10, -74 * high), (50, -64 * high, 1), (44, -26 * high, 1)], Shade.Dark(body, .12));
        ink.Form([(-96, 4), (-60, -40 * high), (0, -52 * high), (50, -24 * high), (72, 0), (50, 26 * high), (0, 52 * high), (-60, 42 * high)], Brush.Down(Shade.Lit(body, .22), Shade.Dark(body, .08)), () =>
        {
            ink.Fill([(-110, 14), (-40, 22 * high), (30, 16 * high), (80, 4), (40, 70 * high), (-60, 70 * high)], belly, .85);
            // Five columns of three scales step by 16 both ways, and y is scaled afterwards. At
            // normal height the last scale runs from (46, 6) through (54, 14) to (46, 22).
            for (var i = 0; i < 5; i++) for (var k = 0; k < 3; k++) ink.Fill(Leaf([(-18 + i * 16, (-26 + k * 16) * high), (-10 + i * 16, (-18 + k * 16) * high), (-18 + i * 16, (-10 + k * 16) * high)], 4), Shade.Dark(body, .3), .4);
        }, edge);
        ink.Form([(-10, 8, 1), (26, 12), (34, 34, 1), (6, 30)], Shade.Dark(body, .1));
        // A sleeping fish gets a curved lid in place of all three discs of the open eye.
        if (shape == "sleep") ink.Line("M-72 -8C-66 0 -56 0 -50 -8", Shade.Ink, 4);
        else
        {
            // A thin fish needs the smaller eye: its outline has a point at (-60, -20), and a
            // radius of 15 about y -8 would reach up to -23, while 10 stops at -18.
            ink.Disc(-60, -8, shape == "thin" ? 10 : 15, "#ffffff");
            ink.Disc(-62, -7, shape == "thin" ? 5 : 8, Shade.Ink);
            ink.Disc(-65, -11, 3, "#ffffff");
        }
        if (shape == "angry") ink.Fill(Leaf([(-80, -34), (-62, -28), (-42, -16)], 9), Shade.Dark(body, .6));
        if (shape == "crown") ink.Fill([(-42, -54, 1), (-46, -86, 1), (-28, -70, 1), (-16, -92, 1), (-6, -70, 1), (12, -82, 1), (6, -52, 1)], "#fff0b0");
        if (shape == "star") Star(ink, 14, -4, 24, belly);
        if (shape == "sock") foreach (var x in (double[])[-20, 10, 40]) ink.Box(x, -48, 12, 96, belly, .7);
        // Only the lamp fish goes past this line, so a detail meant for other shapes has to stand
        // above it.
        if (shape != "lamp") return;
        ink.Line("M-40 -46C-50 -110 -100 -100 -96 -66", Shade.Dark(body, .2), 5);
        // The stalk ends at (-96, -66), just where the core disc begins, as its centre is at y -54
        // and its radius is 11. The glow goes under the core.
        ink.Disc(-96, -54, 40, Brush.Glow(C("#ffe08a"), .9));
        ink.Disc(-96, -54, 11, "#fff6d0");
    }

    public static readonly (string Name, string Colour, int Sides, double Tall)[] Gems =
    [
        ("GemEmber", "#e8405c", 8, 1), ("GemTide", "#3c7cf0", 10, 1), ("GemMoss", "#2fb878", 4, 1.2),
        ("GemSlate", "#5c5c88", 6, .9), ("GemMist", "#dcc4ec", 12, .95), ("GemSpark", "#f0a83c", 3, 1.1),
    ];

    public static void Gem(Ink ink, int which)
    {
        var (_, hex, sides, tall) = Gems[which];
        var c = C(hex);
        Halo(ink, c, 118, .45);
        // A gem with three sides is placed 14 lower and gets 104 instead of 90; in the table this
        // holds for GemSpark alone.
        Stone(ink, 0, sides == 3 ? 14 : 0, sides == 3 ? 104 : 90, c, sides, tall);
    }

    /// <summary>
    /// Curl has no case of its own in Spirit and is drawn by the default one, so a misspelt word
    /// gives the curl outline and no error.
    /// </summary>
    public static readonly (string Name, string Colour, string Second, string Shape)[] Spirits =
    [
        ("SpiritEmber", "#f0743c", "#ffe08a", "flame"), ("SpiritMoss", "#6ab06a", "#d0f0a0", "leaf"), ("SpiritHush", "#8a74d8", "#dcd0ff", "hood"),
        ("SpiritSpark", "#f0c84c", "#fffbe0", "bolt"), ("SpiritDew", "#5ab0e8", "#dcf4ff", "drop"), ("SpiritGale", "#8ce0c8", "#f0fffa", "curl"),
    ];

    public static void Spirit(Ink ink, int which)
    {
        var (_, hex, secondHex, shape) = Spirits[which];
        SKColor c = C(hex), second = C(secondHex);
        Halo(ink, c, 124, .6);
        // The outlines differ, but the face below has fixed places. A new body must therefore
        // cover about x -56 to 56 and y -6 to 42, or the eyes and cheeks will hang outside it.
        Dot[] body = shape switch
        {
            "flame" => [(0, 92), (-62, 64), (-68, 0), (-44, -44, 1), (-28, -20), (-14, -80), (16, -110, 1), (24, -56), (48, -36), (54, -58, 1), (74, 10), (60, 66)],
            "leaf" => [(0, 92), (-60, 70), (-74, 8), (-50, -48), (-8, -76), (14, -108, 1), (24, -74), (56, -44), (76, 10), (60, 70)],
            "hood" => [(-66, 84, 1), (-76, 10), (-56, -60), (0, -102, 1), (56, -60), (76, 10), (66, 84, 1), (40, 66), (20, 90, 1), (0, 70), (-20, 90, 1), (-42, 66)],
            "bolt" => [(0, 90, 1), (-40, 60), (-84, 50, 1), (-60, 10), (-90, -32, 1), (-46, -40), (-36, -90, 1), (0, -60), (36, -90, 1), (46, -40), (90, -32, 1), (60, 10), (84, 50, 1), (40, 60)],
            "drop" => [(0, 94), (-64, 68), (-72, 10), (-34, -52), (0, -110, 1), (34, -52), (72, 10), (64, 68)],
            _ => [(-10, 90), (-70, 62), (-76, -4), (-40, -58), (20, -72), (54, -104), (92, -92, 1), (70, -70), (70, -30), (78, 20), (56, 70)],
        };
        // The body's callback adds a glow in the middle and a dark side at the lower right, and
        // the face comes after it so that neither dims the eyes.
        ink.Form(body, Brush.Down(second, c), () =>
        {
            ink.Oval(0, 34, 52, 50, Brush.Glow(second, .9));
            ink.Fill([(20, 100), (60, 60), (70, 0), (110, 0, 1), (110, 110, 1)], Shade.Dark(c, .4), .4);
        }, edge);
        foreach (var x in (double[])[-24, 24])
        {
            ink.Oval(x, 10, 12, 16, Shade.Dark(c, .82));
            ink.Disc(x - 4, 3, 5, "#ffffff");
        }
        ink.Line("M-9 34C-4 42 4 42 9 34", Shade.Dark(c, .8), 4.5);
        foreach (var x in (double[])[-44, 44]) ink.Oval(x, 30, 12, 7, "#ff8a8a", .5);
    }
}
