/*
 * Dresses the body in one of eight outfits, chosen by the name in outfit. Coat paints the torso
 * and the inside of the collar, and Front adds what lies over them by calling the one method for
 * the outfit. Robe and Apron begin with Vest, so a change to Vest shows in three outfits. The
 * widths come from shoulder, square and build, which the methods share. Layers are painted from
 * back to front and often hide the raw ends of earlier ones, so statements can't be reordered
 * freely. The left side is kept lighter than the right, as the lamp stands there.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

public sealed partial class Body
{
    private Brush Wool => Brush.Down(Shade.Lit(cloth.Main, .06), Shade.Dark(cloth.Main, .2));

    /// <summary>
    /// Gems set with this colour match the eyes, so a new eye colour changes the clothes as well.
    /// </summary>
    private SKColor Stone => Shade.Of(who.Eyes);

    public void Coat(Ink ink)
    {
        // These outfits leave the shirt visible, so the torso is painted as shirt and trousers.
        // The others start from wool with folds.
        var below = outfit is "vest" or "apron";
        ink.Form(Torso(), below ? cloth.Shirt : Wool, () =>
        {
            if (below) Shirt(ink);
            else Folds(ink);
            if (outfit == "sweater") Stripes(ink);
            // A shadow for the cape that Front adds later. It reaches down to about y 450 while
            // the cape ends between 364 and 400, so a dark band stays visible below the hem.
            if (outfit == "capelet") ink.Fill([(-260, 250), (0, 420), (260, 250), (200, 440), (0, 450), (-200, 440)], cloth.Dark, .5);
        }, Rim.Both(8, span));
        if (outfit == "capelet") Skirt(ink);
        // The inside of the collar, behind the neck.
        ink.Fill([(-50 - 9 * square, -84, 1), (0, -66), (50 + 9 * square, -84, 1), (70, 10), (0, 60), (-70, 10)],
            outfit is "highcoat" or "sweater" or "robe" ? cloth.Dark : cloth.ShirtDark);
    }

    private void Folds(Ink ink)
    {
        // Darkens everything right of a wavy line near the middle. The shape runs out to x 400,
        // past the body, so it counts on Form to keep it within the torso.
        ink.Fill([(30, -80, 1), (60, 60), (104, 240), (48, 500), (118, 700), (84, 960, 1), (400, 960, 1), (400, -80, 1)], cloth.Dark, .62);
        ink.Fill([(-shoulder + 10, 150), (-150, 300), (-110, 430), (-150, 330)], cloth.Dark, .4);
        foreach (var fold in (Dot[][])[[(-130, 500), (-70, 530), (-10, 528)], [(-150, 560), (-96, 566), (-50, 552)],
            [(140, 490), (80, 524), (30, 530)], [(160, 560), (110, 566), (70, 550)]])
        {
            // Leaf gives both ends no width, so with three points only the middle one has any. A
            // peak of .3 just makes it slimmer: the sine of .5/.7 of a quarter turn is .90, so
            // 11.7 of the 13 remain.
            ink.Fill(Leaf(fold, 13, .3), cloth.Dark, .45);
        }
    }

    private void Stripes(Ink ink)
    {
        // Both stripes sag by 26 in the middle, which makes them follow the chest. The first is 34
        // high, the second 12.
        foreach (var (y, high) in ((double, double)[])[(250, 34), (300, 12)])
        {
            ink.Fill([(-400, y, 1), (0, y + 26, 1), (400, y, 1), (400, y + high, 1), (0, y + 26 + high, 1), (-400, y + high, 1)], cloth.Accent);
            // The shaded part must lie on the same slope as the stripe. At x 80 the edge has
            // 320/400 of the sag left, 20.8, hence the 21.
            ink.Fill([(80, y + 21, 1), (400, y, 1), (400, y + high, 1), (80, y + 21 + high, 1)], cloth.AccentDark, .6);
        }
    }

    private void Shirt(Ink ink)
    {
        ink.Fill([(60, -80, 1), (90, 200), (60, 500), (400, 900, 1), (400, -80, 1)], cloth.ShirtDark, .6);
        // The trousers start at y 560, well above the lower edge of the vest, so no shirt shows
        // beneath it.
        ink.Fill([(-400, 560, 1), (400, 560, 1), (400, 990, 1), (-400, 990, 1)], Shade.Mix(cloth.Dark, "#1a1430", .45));
        ink.Fill([(10, 640, 1), (400, 560, 1), (400, 990, 1), (30, 990, 1)], "#140e28", .45);
    }

    private void Skirt(Ink ink)
    {
        var m = square;
        ink.Form([(-124 - 34 * m, 500, 1), (0, 520), (124 + 34 * m, 500, 1), (128 + 34 * m, 552, 1), (0, 574), (-128 - 34 * m, 552, 1)], cloth.Accent,
            () => ink.Fill([(20, 480, 1), (200, 480, 1), (200, 600, 1), (20, 600, 1)], cloth.AccentDark, .7));
        // Multiplying x spreads the folds from the middle: the one at 100 passes 130 and ends at
        // 170, while the one at -20 ends at -34. They start right under the belt.
        foreach (var x in (double[])[-80, -20, 50, 100]) ink.Fill(Leaf([(x, 575), (x * 1.3, 740), (x * 1.7, 940)], 18, .6), cloth.Dark, .5);
    }

    /// <summary>Draws the clothes on the chest that cover the upper arms: lapels, collars, ties, capes.</summary>
    public void Front(Ink ink)
    {
        // Coat doesn't check the name and paints plain wool for an unknown one, so a wrong outfit
        // is first noticed here. A new outfit needs a case here, and a look at the conditions in
        // Coat.
        switch (outfit)
        {
            case "blazer": Blazer(ink); break;
            case "highcoat": HighCoat(ink); break;
            case "vest": Vest(ink); break;
            case "capelet": Capelet(ink); break;
            case "sweater": Sweater(ink); break;
            case "overcoat": Overcoat(ink); break;
            case "robe": Robe(ink); break;
            case "apron": Apron(ink); break;
            default: throw new InvalidOperationException($"{who.Name}: no outfit is called \"{outfit}\".");
        }
    }

    /// <summary>
    /// foot is the height at which the shirt ends in a point, and the tie is sized by it. At 372
    /// the tie is widest at y 290 with 32.6 to the right; at 150 it is widest at y 117 with 21.5.
    /// Its tip hangs 8 below foot, so callers paint lapels or a neckband afterwards to frame it.
    /// </summary>
    private void ShirtAndTie(Ink ink, double foot = 372)
    {
        ink.Form([(-64, -62, 1), (-76, 0), (0, foot, 1), (76, 0), (64, -62, 1), (0, 40, 1)], cloth.Shirt, () =>
        {
            ink.Fill([(20, -80, 1), (120, -80, 1), (60, 380, 1), (0, 380, 1), (16, 100)], cloth.ShirtDark, .8);
            ink.Fill([(-90, -40), (0, 60), (90, -40), (60, 80), (0, 110), (-50, 70)], cloth.ShirtDark, .5);
        });
        ink.Form([(-15, 40, 1), (15, 40, 1), (20, 66), (14 + foot * .05, foot * .78), (0, foot + 8, 1),
            (-12 - foot * .05, foot * .78), (-18, 66)], cloth.Accent, () =>
        {
            ink.Fill([(4, 30, 1), (60, 30, 1), (60, 400, 1), (4, 400, 1)], cloth.AccentDark, .6);
            ink.Fill([(-40, 70, 1), (40, 70, 1), (40, 84, 1), (0, 92), (-40, 84, 1)], cloth.AccentDark, .8);
        });
        // The knot comes after the tie because it covers its upper end.
        ink.Form([(-20, 34, 1), (20, 34, 1), (13, 74, 1), (-13, 74, 1)], Shade.Lit(cloth.Accent, .1),
            () => ink.Fill([(5, 20, 1), (40, 20, 1), (40, 90, 1), (3, 90, 1)], cloth.AccentDark, .6));
    }

    private void Collar(Ink ink, int side) =>
        ink.Fill(Side(side, [(50, -92, 1), (70, -60), (74, -14), (54, 76, 1), (0, 40, 1), (34, -10)]),
            side < 0 ? cloth.Shirt : Shade.Mix(cloth.Shirt, cloth.ShirtDark, .6));

    private void Blazer(Ink ink)
    {
        ShirtAndTie(ink);
        foreach (var side in (int[])[-1, 1])
        {
            // The collar goes under the lapel here. In Overcoat it is drawn after the lapel and
            // lies on top.
            Collar(ink, side);
            var lapel = Side(side, [(66, -74, 1), (96, -30), (134, 56, 1), (104, 84, 1), (142, 112, 1), (96, 260), (6, 392, 1), (44, 200), (74, 20)]);
            // The shadow is moved outwards on both sides, onto the coat, and not over the shirt
            // between the lapels.
            ink.Moved(side < 0 ? -6 : 5, 10, () => ink.Fill(lapel, cloth.Dark, .55));
            // The default Rim has both lights off. Its strength is zero too, as the .9 applies
            // only when the constructor is called.
            ink.Form(lapel, side < 0 ? Shade.Lit(cloth.Main, .13) : Shade.Mix(cloth.Main, cloth.Dark, .12), null, side < 0 ? Rim.Side(side, 4, span) : default);
        }
        ink.Fill(Leaf([(2, 386), (8, 600), (34, 940)], 7), cloth.Dark, .8);
        Button(ink, -16, 430, 10);
        Button(ink, -12, 520, 10);
        ink.Fill([(-128, 196, 1), (-92, 196, 1), (-92, 222), (-110, 242, 1), (-128, 222)], cloth.Metal);
        ink.Fill([(-122, 202, 1), (-110, 202, 1), (-110, 234, 1), (-122, 220)], cloth.Accent);
    }

    private void HighCoat(Ink ink)
    {
        ink.Form([(-112, 36, 1), (0, 52), (112, 36, 1), (104, 240), (70, 520, 1), (0, 530), (-70, 520, 1), (-104, 240)], Shade.Lit(cloth.Main, .11),
            () => ink.Fill([(24, 30, 1), (140, 30, 1), (100, 560, 1), (14, 560, 1)], cloth.Dark, .45));
        foreach (var side in (int[])[-1, 1])
            ink.Fill([(side * 112, 36, 1), (side * 104, 240), (side * 70, 520, 1), (side * 76, 520, 1), (side * 111, 240), (side * 120, 34, 1)],
                cloth.Metal, side < 0 ? .9 : .6);
        for (var i = 0; i < 4; i++)
        {
            // The two rows draw closer by 7 a side at each step, from 76 to 55 off the middle,
            // because the panel narrows towards the belt.
            Button(ink, -76 + i * 7, 96 + i * 112, 10);
            Button(ink, 76 - i * 7, 96 + i * 112, 10);
        }
        Belt(ink, Shade.Dark(cloth.Accent, .15));
        ink.Fill(Leaf([(0, 580), (-8, 740), (-30, 940)], 9), cloth.Dark, .8);
        foreach (var side in (int[])[1, -1])
        {
            // Unlike other outlines this one is written for the left side, with negative x, hence
            // the -side: Side leaves it alone for the left half and mirrors it for the right one.
            ink.Form(Side(-side, [(-70 - 9 * square, -116, 1), (-92, -50), (-104, 20, 1), (-40, 62), (0, 74, 1), (-8, 20), (-34, -50)]),
                side < 0 ? Shade.Lit(cloth.Main, .08) : cloth.Darker,
                () => ink.Fill(Side(-side,
                    [(-8, 84, 1), (-14, 14), (-40, -54), (-70 - 9 * square, -120, 1), (-82, -110, 1), (-50, -44), (-26, 26), (-22, 84, 1)]), cloth.Metal, .95),
                Rim.Side(side, 5, span));
        }
        // Hides the place where the two halves of the collar meet.
        Gem(ink, 0, 66, 13, cloth.Metal, cloth.Accent);
    }

    private void Belt(Ink ink, SKColor colour)
    {
        // Half the width of the waist. A square of 1 and a build of 10 give 170. Sweater uses the
        // same formula, and both should follow the torso.
        var w = 126 + 34 * square + build;
        ink.Form([(-w, 512, 1), (0, 526), (w, 512, 1), (w + 6, 560, 1), (0, 576), (-w - 6, 560, 1)], colour,
            () => ink.Fill([(20, 500, 1), (300, 500, 1), (300, 600, 1), (20, 600, 1)], cloth.AccentDark, .7));
        var (x, y) = ink.Place(0, 549);
        // The boxes are centred on the point by taking off half their size: 26 of 52 and 33 of 66,
        // then 15 of 30 and 20 of 40.
        ink.Box(x - 26, y - 33, 52, 66, cloth.Metal, 1, 7);
        ink.Box(x - 15, y - 20, 30, 40, cloth.AccentDark, 1, 4);
    }

    private void Vest(Ink ink)
    {
        var m = square;
        foreach (var side in (int[])[-1, 1])
        {
            // The halves meet at x 0 from y 330 down to 740. The dark line and the buttons drawn
            // after the loop lie along that edge.
            ink.Form(Side(side, [(70, -40, 1), (shoulder - 74, 4, 1), (shoulder - 78, 130), (shoulder - 34, 250, 1), (160 + 30 * m + build, 300),
                (124 + 36 * m + build, 520), (150 + 14 * m + build, 640), (90, 690), (0, 740, 1), (0, 330, 1), (60, 160)]),
                Brush.Down(Shade.Lit(cloth.Main, .07), Shade.Dark(cloth.Main, .14)), () =>
                {
                    // These shades differ between the sides, so they are written in final
                    // coordinates and not passed through Side.
                    if (side > 0) ink.Fill([(80, -80, 1), (90, 200), (70, 500), (110, 800, 1), (400, 800, 1), (400, -80, 1)], cloth.Dark, .5);
                    else ink.Fill([(-40, 180), (-66, 400), (-30, 720), (0, 740), (0, 300)], cloth.Dark, .25);
                    ink.Fill(Side(side, Leaf([(134, 500), (80, 528), (20, 526)], 13, .3)), cloth.Dark, .5);
                    ink.Fill(Side(side, [(62, -50, 1), (46, 160), (-6, 340, 1), (10, 350, 1), (66, 170), (88, -50, 1)]), cloth.Light, .9);
                }, Rim.Side(side, 6, span));
        }
        ink.Fill(Leaf([(0, 332), (3, 540), (0, 740)], 6), cloth.Dark, .8);
        for (var i = 0; i < 4; i++) Button(ink, -16, 372 + i * 84, 9);
        // The watch chain runs from beside the buttons to the pocket slit drawn next.
        ink.Fill(Leaf([(-12, 560), (20, 612), (66, 606), (98, 540)], 6), cloth.Metal);
        ink.Fill([(84, 530, 1), (120, 524, 1), (122, 534, 1), (86, 541, 1)], cloth.Dark);
        // The cravat fills the opening of the vest and lies over its edges, so it comes last.
        Cravat(ink);
    }

    /// <summary>
    /// The cloth comes first, then the band around it and the gem. The tips of the collar are
    /// painted last and lie over the cravat. They are drawn here and not by Collar, because their
    /// upper points move with square.
    /// </summary>
    private void Cravat(Ink ink)
    {
        ink.Form([(-62, -66, 1), (-40, -10), (-46, 70), (-34, 170), (0, 250, 1), (36, 170), (48, 70), (42, -10), (62, -66, 1), (0, -20)], cloth.Accent, () =>
        {
            ink.Fill([(8, -40, 1), (100, -60, 1), (60, 260, 1), (0, 260, 1), (20, 120)], cloth.AccentDark, .55);
            ink.Fill(Leaf([(-24, 60), (-18, 120), (-4, 200)], 9, .3), cloth.AccentDark, .6);
            ink.Fill(Leaf([(20, 60), (22, 120), (6, 190)], 8, .3), cloth.AccentDark, .6);
        }, Rim.LampOnly(4, span));
        ink.Fill([(-36, 20), (0, 10), (36, 20), (30, 52), (0, 60), (-30, 52)], Shade.Lit(cloth.Accent, .12));
        Gem(ink, 0, 36, 11, cloth.Metal, Stone);
        foreach (var side in (int[])[-1, 1])
            ink.Fill(Side(side, [(46 + 10 * square, -112, 1), (66 + 8 * square, -66), (94, -10, 1), (52, 46, 1), (24, 2), (38 + 6 * square, -60)]),
                side < 0 ? cloth.Shirt : Shade.Mix(cloth.Shirt, cloth.ShirtDark, .6));
    }

    private void Capelet(Ink ink)
    {
        Dot[] half = [(0, 60, 1), (44, -36, 1), (120, -14), (shoulder - 20, 26), (shoulder + 40, 130), (shoulder + 62, 300),
            (shoulder + 58, 368, 1), (150, 356), (70, 400, 1), (0, 364)];
        // The half begins and ends on the middle line, so its mirror image repeats both of those
        // points. The slice drops them, which makes 18 points out of 10 and 8. Left in, the
        // doubled point at the bottom would turn the smooth edge into a kink.
        Dot[] cape = [.. half, .. Mirror(half)[1..^1]];
        ink.Moved(4, 18, () => ink.Fill(cape, cloth.Dark, .5));
        ink.Form(cape, Brush.Down(Shade.Lit(cloth.Main, .1), Shade.Dark(cloth.Main, .08)), () =>
        {
            ink.Fill([(20, -60, 1), (60, 100), (90, 260), (70, 420, 1), (400, 420, 1), (400, -60, 1)], cloth.Dark, .42);
            foreach (var fold in (Dot[][])[[(-150, 60), (-200, 220), (-214, 380)], [(-60, 120), (-96, 220), (-104, 390)], [(120, 40), (176, 190), (200, 380)]])
                ink.Fill(Leaf(fold, 17, .7), cloth.Dark, .45);
            Dot[] hem = [(shoulder + 90, 300, 1), (shoulder + 70, 318), (shoulder + 58, 340), (150, 326), (70, 370), (0, 334)];
            // Only the first mirrored point is dropped, as the halves share just the one in the
            // middle: 6 and 5 make 11.
            Dot[] edge = [.. hem, .. Mirror(hem)[1..]];
            var below = Moved(edge, 0, 13);
            // The band goes along the edge and back 13 lower, so the lower line has to run the
            // other way. Without this the outline would cross itself. Moved returned a new array,
            // so edge keeps its order.
            Array.Reverse(below);
            ink.Fill([.. edge, .. below], cloth.Metal, .85);
        }, Rim.Both(9, span));
        foreach (var side in (int[])[-1, 1])
        {
            var collar = Side(side, [(48 + 8 * square, -104, 1), (84, -60), (128, 10), (104, 92), (44, 96), (4, 44, 1), (30, -30)]);
            ink.Moved(3, 12, () => ink.Fill(collar, cloth.Dark, .6));
            ink.Form(collar, side < 0 ? cloth.Shirt : Shade.Mix(cloth.Shirt, cloth.ShirtDark, .55), null, side < 0 ? Rim.LampOnly(4, span) : default);
        }
        Bow(ink);
    }

    /// <summary>
    /// The tails are painted before the loops, which cover their upper ends. The gem then hides the
    /// point where all the parts meet.
    /// </summary>
    private void Bow(Ink ink)
    {
        foreach (var side in (int[])[-1, 1])
        {
            ink.Form(Side(side, [(0, 52, 1), (30, 110), (58, 230, 1), (34, 214), (22, 236, 1), (0, 120)]),
                side < 0 ? cloth.Accent : Shade.Mix(cloth.Accent, cloth.AccentDark, .5));
            ink.Form(Side(side, [(0, 48, 1), (46, 14), (80, 22), (84, 64), (50, 84), (0, 64, 1)]),
                side < 0 ? Shade.Lit(cloth.Accent, .1) : Shade.Mix(cloth.Accent, cloth.AccentDark, .35),
                () => ink.Fill(Side(side, Leaf([(6, 56), (34, 48), (62, 50)], 9, .3)), cloth.AccentDark, .6));
        }
        Gem(ink, 0, 57, 17, cloth.Metal, Stone);
    }

    private void Sweater(Ink ink)
    {
        var w = 126 + 34 * square + build;
        ink.Form([(-w - 20, 640, 1), (0, 664), (w + 20, 640, 1), (w + 30, 720, 1), (0, 744), (-w - 30, 720, 1)], cloth.Darker, () =>
        {
            // The ribs stand 22 apart over the whole band and lean outwards, by 5 per cent at the
            // bottom. With a w of 160 there are 17, from -180 to 172.
            for (var x = -w - 20; x < w + 30; x += 22) ink.Fill(Leaf([(x, 640), (x * 1.02, 690), (x * 1.05, 744)], 8), cloth.Dark, .7);
        });
        // Starts 2 to 4 above the lower edge of the band, so no wool shows between them.
        ink.Fill([(-w - 40, 716, 1), (0, 742), (w + 40, 716, 1), (w + 90, 960, 1), (-w - 90, 960, 1)], Shade.Mix(cloth.Dark, "#1a1430", .5));
        for (var i = 0; i < 3; i++) ink.Fill(Leaf([(-70 + i * 66, 380), (-60 + i * 62, 500), (-64 + i * 66, 640)], 9), cloth.Dark, .35);
        // The tie ends at y 158. The neckband drawn next covers 138 to 178 in the middle and hides
        // the tip, so the tie seems to go into the sweater.
        ShirtAndTie(ink, 150);
        ink.Form([(-96, -58, 1), (-86, 10), (0, 178, 1), (86, 10), (96, -58, 1), (76, -56, 1), (66, 8), (0, 138, 1), (-66, 8), (-76, -56, 1)],
            Shade.Lit(cloth.Main, .16),
            () => ink.Fill([(0, 100, 1), (0, 200, 1), (130, 0, 1), (100, -70, 1), (60, 0)], cloth.Dark, .4));
        foreach (var side in (int[])[-1, 1]) Collar(ink, side);
    }

    private void Overcoat(Ink ink)
    {
        ShirtAndTie(ink, 300);
        ink.Fill(Leaf([(70, 330), (74, 600), (96, 940)], 8), cloth.Dark, .8);
        for (var i = 0; i < 3; i++)
        {
            Button(ink, -78, 380 + i * 112, 14);
            Button(ink, 34, 384 + i * 112, 14);
        }
        // Each lapel reaches 26 past the middle, so they cross. The left one is drawn second and
        // lies on top.
        foreach (var side in (int[])[1, -1])
        {
            var lapel = Side(side, [(64, -110, 1), (122, -62), (186, 50, 1), (150, 96, 1), (196, 140, 1), (128, 262), (-26, 346, 1), (36, 190), (78, 30)]);
            ink.Moved(side * 5, 12, () => ink.Fill(lapel, cloth.Dark, .55));
            ink.Form(lapel, side < 0 ? Shade.Lit(cloth.Main, .15) : Shade.Mix(cloth.Main, cloth.Dark, .1),
                () => ink.Fill(Side(side, Leaf([(150, 96), (110, 84), (60, 96)], 7, .3)), cloth.Dark, .6), Rim.Side(side, 6, span));
            Collar(ink, side);
        }
        // The flaps grow outwards with build while their inner edges stay in place.
        foreach (var side in (int[])[-1, 1])
            ink.Form(Side(side, [(56, 650, 1), (140 + build, 634, 1), (144 + build, 676, 1), (58, 694, 1)]),
                side < 0 ? Shade.Lit(cloth.Main, .08) : cloth.Darker);
    }

    private void Robe(Ink ink)
    {
        Vest(ink);
        foreach (var side in (int[])[-1, 1])
        {
            // The inner edge never comes closer to the middle than 62, which leaves the vest
            // visible between the two panels.
            var fall = Side(side, [(62, -96, 1), (shoulder - 60, -4), (shoulder + 8, 60), (shoulder + 30, 300), (shoulder + 50, 640), (shoulder + 80, 960, 1),
                (96, 960, 1), (104, 600), (84, 300), (76, 60)]);
            ink.Moved(-side * 10, 10, () => ink.Fill(fall, cloth.Dark, .55));
            ink.Form(fall, Brush.Down(Shade.Mix(cloth.Dark, cloth.Main, .45), cloth.Dark), () =>
            {
                // The trim starts 10 inside the inner edge of the panel at each point, so no strip
                // of the panel's own colour remains along it.
                ink.Fill(Side(side, [(52, -110, 1), (66, 60), (74, 300), (94, 600), (86, 980, 1), (124, 980, 1), (130, 600), (112, 300),
                    (104, 60), (96, -110, 1)]), cloth.Accent, side < 0 ? .95 : .7);
                ink.Fill(Side(side, Leaf([(shoulder - 60, 60), (shoulder - 30, 400), (shoulder - 10, 940)], 24, .7)), Shade.Dark(cloth.Dark, .5), .5);
                ink.Fill(Side(side, Leaf([(150, 200), (160, 540), (170, 940)], 16, .7)), Shade.Dark(cloth.Dark, .5), .4);
            }, Rim.Side(side, 9, span));
        }
        // Spans the gap between both panels and therefore waits for the loop. The gems cover its
        // ends.
        ink.Fill(Leaf([(-84, 96), (0, 132), (86, 90)], 8), cloth.Metal);
        Gem(ink, -84, 92, 13, cloth.Metal, cloth.Accent);
        Gem(ink, 84, 88, 13, cloth.Metal, cloth.Accent);
    }

    private void Apron(Ink ink)
    {
        // The vest is drawn whole, although the apron hides most of it from about y 430 down,
        // including the lower buttons and the chain.
        Vest(ink);
        var w = 128 + 30 * square + build;
        ink.Form([(-w, 430, 1), (0, 452), (w, 430, 1), (w + 34, 700), (w + 50, 960, 1), (-w - 50, 960, 1), (-w - 34, 700)],
            Shade.Mix(Shade.Of("#e7d9c4"), cloth.Main, .12), () =>
        {
            ink.Fill([(30, 420, 1), (60, 700), (40, 980, 1), (400, 980, 1), (400, 420, 1)], "#7a6a88", .45);
            // The waistband runs 10 past the apron on both sides, so it reaches the edges fully.
            ink.Fill([(-w - 10, 424, 1), (0, 446), (w + 10, 424, 1), (w + 12, 458, 1), (0, 480), (-w - 12, 458, 1)], cloth.Accent, .95);
            ink.Fill(Leaf([(-70, 480), (-88, 700), (-104, 940)], 14, .6), "#7a6a88", .4);
        }, Rim.Both(7, span));
        // The pocket is a form of its own, drawn after the apron's folds so that they don't run
        // across it.
        ink.Form([(-84, 620, 1), (58, 628, 1), (50, 760), (-16, 784), (-80, 756)], Shade.Mix(Shade.Of("#dccdb6"), cloth.Main, .16),
            () => ink.Fill([(-90, 612, 1), (70, 620, 1), (70, 640, 1), (-90, 632, 1)], cloth.Accent, .7));
    }
}
