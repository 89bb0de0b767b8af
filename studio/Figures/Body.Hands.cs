/*
 * Draws the arm that lies in front of the body on one side, together with what its hand holds, or
 * the cape that hides it. ArmBefore picks a method by the name of the arm's pose, and any name
 * that is no pose goes through Hold to Thing. Outlines are written for the right side and mirrored
 * by Side, while single points are multiplied by side instead. Later shapes cover earlier ones, so
 * the order of the draw calls decides what lies in front. Sleeves and capes take their outer
 * points from shoulder and so follow the width of the body.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

public sealed partial class Body
{
    /// <summary>
    /// Lies 72 per cent of the way from the accent of the clothes to a pale tone, so gloves keep a
    /// hint of the outfit. GloveDark is mixed from it and follows along.
    /// </summary>
    private SKColor Glove => Shade.Mix(cloth.Accent, "#f1e8e2", .72);

    private SKColor GloveDark => Shade.Mix(Glove, "#5a4a80", .42);

    /// <summary>Draws an arm in front of the body, with the thing in its hand, or the cape over the shoulder.</summary>
    public void ArmBefore(Ink ink, int side)
    {
        // A name without a case of its own is taken for a thing, so a misspelt pose ends in the
        // exception that Thing throws. A new pose needs a case here, a new thing only one in
        // Thing.
        switch (Arm(side))
        {
            case "behind": break;
            case "cape": Cape(ink, side); break;
            case "lantern": Lantern(ink, side); break;
            case "pocket": Pocket(ink, side); break;
            case "crossed": Crossed(ink, side); break;
            case "chin": Chin(ink, side); break;
            case var thing: Hold(ink, side, thing); break;
        }
    }

    /// <summary>The point about which the arm or the cape turns: the elbow, or the pin of the cape.</summary>
    public (double X, double Y) Joint(int side) => Arm(side) == "cape" ? Stance(side * 110, 20) : Stance(side * (shoulder + 6), 500);

    /// <summary>
    /// The thing is drawn first, then the fingers over it, then the hand over the roots of the
    /// fingers, the thumb, the sleeve and the cuff. That order makes the hand close around the
    /// thing. Drawn later, the thing would hide the grip.
    /// </summary>
    private void Hold(Ink ink, int side, string thing)
    {
        // Enlarges the hand about (74, 392) before mirroring, so the centre is given for the right
        // side only. A point at (94, 392) moves to 99 and, on the left, to -99. The sleeve goes
        // through At and keeps its size.
        Dot[] Hand(Dot[] dots) => Side(side, Scaled(dots, 74, 392, 1.25));
        Dot[] At(Dot[] dots) => Side(side, dots);
        Thing(ink, side, thing);
        for (var i = 0; i < 4; i++)
        {
            // Each finger starts 15 lower than the one before and its tip lies 23 lower, so they
            // spread. The tips are at x -20, -19, -10 and -1; without the extra 8 the first would
            // reach out to -28.
            var finger = Limb(38, 354 + i * 15, 12, -28 + i * 9 + (i == 0 ? 8 : 0), 318 + i * 23, 9);
            ink.Fill(Hand(Moved(finger, 1, 5)), GloveDark, .9);
            ink.Fill(Hand(finger), i < 3 ? Glove : Shade.Mix(Glove, GloveDark, .25));
        }
        ink.Form(Hand([(30, 340), (62, 336), (92, 366), (82, 424), (40, 420), (18, 386)]), Glove,
            () => ink.Fill(Hand([(60, 440), (30, 410), (60, 396), (84, 360), (110, 400)]), GloveDark, .7));
        ink.Fill(Hand(Limb(54, 348, 12, 22, 312, 8)), Glove);
        // The points near the elbow depend on shoulder, those near the hand are fixed. A broader
        // body therefore stretches the sleeve and leaves the hand on the thing.
        ink.Form(At([(shoulder + 37, 450), (shoulder + 26, 520), (shoulder - 20, 552), (120, 500), (72, 450), (74, 400), (98, 362),
            (150, 404), (shoulder - 40, 430), (shoulder + 8, 410)]),
            side < 0 ? sleeve : Shade.Mix(sleeve, sleeveDark, .18), () =>
            {
                ink.Fill(At([(shoulder + 40, 480), (shoulder - 40, 486), (120, 452), (40, 400), (40, 520), (shoulder - 10, 580)]), sleeveDark, .6);
                ink.Fill(At(Leaf([(shoulder - 30, 426), (shoulder - 16, 462), (shoulder - 40, 500)], 14, .4)), sleeveDark, .6);
            }, Rim.Side(side, 6, span));
        // The cuff comes last because it covers the seam between sleeve and hand.
        ink.Form(At([(66, 338, 1), (104, 358, 1), (84, 462, 1), (44, 430, 1)]), cloth.Accent,
            () => ink.Fill(At([(60, 400, 1), (110, 410, 1), (90, 480, 1), (40, 440, 1)]), cloth.AccentDark, .6));
    }

    /// <summary>Draws the thing under the fingers, near (-10, 300) on the hand's side.</summary>
    private void Thing(Ink ink, int side, string thing)
    {
        Dot[] At(Dot[] dots) => Side(side, dots);
        var cover = Shade.Mix(cloth.Accent, "#2a1838", .58);
        // The shape is moved after mirroring, so the shadow falls to the lower right on both
        // sides, away from the lamp on the left. Moving it inside At would send it to the left for
        // the left hand.
        void Shadow(Dot[] shape) => ink.Fill(Moved(At(shape), 8, 13), cloth.Dark, .6);
        switch (thing)
        {
            case "book":
                Dot[] book = [(-108, 190, 1), (62, 166, 1), (96, 424, 1), (-74, 448, 1)];
                Shadow(book);
                ink.Form(At(book), cover, () => ink.Fill(At([(20, 150, 1), (120, 150, 1), (120, 460, 1), (56, 460, 1)]), Shade.Ink, .3), Rim.LampOnly(5, span));
                ink.Fill(At([(-96, 202, 1), (52, 181, 1), (54, 188, 1), (-95, 209, 1)]), cloth.Metal, .9);
                ink.Fill(At([(-84, 206, 1), (-78, 205, 1), (-48, 432, 1), (-54, 433, 1)]), cloth.Metal, .6);
                ink.Fill(At([(-14, 222, 1), (4, 252), (16, 270, 1), (0, 292), (-6, 318, 1), (-20, 292), (-40, 276, 1), (-22, 254)]), cloth.Metal);
                break;
            case "letter":
                Dot[] letter = [(-122, 216, 1), (50, 180, 1), (78, 310, 1), (-94, 346, 1)];
                Shadow(letter);
                ink.Form(At(letter), "#f3e6cf", () =>
                {
                    // The darker triangle lies a little lower than the light one drawn over it.
                    // What remains visible of it is the shadow under the flap.
                    ink.Fill(At([(-122, 216, 1), (50, 180, 1), (-10, 284, 1)]), "#dcc7b4");
                    ink.Fill(At([(-118, 212, 1), (46, 178, 1), (-14, 270, 1)]), "#fbf1de");
                }, Rim.LampOnly(4, span));
                // Gem takes a point and not an outline, so Side cannot mirror it and its x is
                // multiplied by side.
                Gem(ink, -14 * side, 266, 15, Shade.Of("#b23a48"), Shade.Of("#8a2438"));
                break;
            case "cup":
                // Each strand of steam starts at y 232, within the rim that is painted afterwards
                // and hides its lower end. For a height of 120 the line bends at 184 and 136 and
                // ends at 112.
                foreach (var (x, h) in ((double, double)[])[(-66, 90), (-30, 120), (4, 80)])
                    ink.Fill(At(Leaf([(x, 232), (x - 14, 232 - h * .4), (x + 8, 232 - h * .8), (x - 4, 232 - h)], 12, .4)), "#fff2dc", .3);
                ink.Form(At([(-104, 238, 1), (-30, 256), (44, 238, 1), (36, 320), (0, 372), (-60, 372), (-96, 320)]), "#f2e9df", () =>
                {
                    ink.Fill(At([(-10, 230, 1), (60, 230, 1), (60, 390, 1), (-20, 390, 1), (10, 320)]), "#8a7aa4", .45);
                    ink.Fill(At([(-110, 276, 1), (-30, 294), (50, 276, 1), (50, 290, 1), (-30, 308), (-110, 290, 1)]), cloth.Accent);
                }, Rim.LampOnly(5, span));
                ink.Fill(At([(-104, 238, 1), (-80, 226), (-30, 220), (20, 226), (44, 238, 1), (20, 251), (-30, 257), (-80, 251)]), "#fbf5ee");
                // The drink is the rim's oval drawn smaller: it runs from -94 to 34 inside -104 to
                // 44, which leaves 10 of the rim at either end.
                ink.Fill(At([(-94, 239, 1), (-74, 230), (-30, 226), (14, 230), (34, 239, 1), (14, 247), (-30, 252), (-74, 247)]), "#7a4630");
                break;
            case "quill":
                // The shaft reaches down to y 400, where the fingers drawn later cover it, so the
                // quill seems to pass through the hand.
                ink.Fill(At(Leaf([(-12, 400), (-44, 300), (-62, 200)], 9)), "#e9dccb");
                ink.Form(At([(-34, 300, 1), (-76, 262), (-82, 236, 1), (-96, 232), (-116, 150), (-104, 120, 1), (-112, 90), (-92, 10), (-40, -50, 1), (-24, 30),
                        (-30, 66, 1), (-18, 74), (-20, 160), (-34, 186, 1), (-26, 214), (-26, 260)]),
                    Brush.Down(Shade.Of("#fff8ee"), Shade.Mix(cloth.Accent, "#f6ecda", .3)), () =>
                {
                    ink.Fill(At([(-36, 310, 1), (-66, 200), (-70, 90), (-40, -60, 1), (40, 0, 1), (40, 300, 1)]), cloth.Accent, .4);
                    ink.Fill(At(Leaf([(-36, 310), (-66, 200), (-70, 90), (-42, -44)], 6)), cloth.AccentDark, .8);
                }, Rim.LampOnly(5, span));
                break;
            case "key":
                Dot[] key = [(-26, 120, 1), (-8, 118, 1), (6, 380, 1), (-12, 380, 1)];
                ink.Fill(At(key), cloth.Metal);
                ink.Fill(At([(-24, 140, 1), (-70, 146, 1), (-68, 168, 1), (-44, 166, 1), (-42, 186, 1), (-66, 188, 1), (-64, 208, 1), (-20, 204, 1)]),
                    cloth.Metal);
                var (kx, ky) = ink.Place(-side * 0.0 + side * 4, 424);
                ink.Disc(kx, ky, 46, cloth.Metal);
                // The ring is no real hole: a disc in the dark colour of the cloth lies on the
                // metal one. Against another background it would show as a dark spot.
                ink.Disc(kx, ky, 27, cloth.Dark);
                break;
            case "flower":
                ink.Fill(At(Leaf([(6, 430), (-20, 300), (-34, 170)], 10, .5)), "#5d8a66");
                ink.Fill(At(Leaf([(-16, 300), (-70, 270), (-96, 218)], 26, .5)), "#6fa577");
                var (fx, fy) = ink.Place(-36 * side, 146);
                for (var i = 0; i < 6; i++)
                {
                    // Six petals stand 60 degrees apart, turned by .3 radians so that none points
                    // straight to the side. Their share of the pale tone rises from .25 to .60,
                    // which keeps neighbours distinguishable.
                    var (sin, cos) = Math.SinCos(i * Math.Tau / 6 + .3);
                    ink.Oval(fx + cos * 32, fy + sin * 32, 27, 27, Shade.Mix(cloth.Accent, "#fff4ea", .25 + .07 * i));
                }
                ink.Disc(fx, fy, 17, cloth.Metal);
                break;
            case "candle":
                var (cx, cy) = ink.Place(-34 * side, 150);
                // The glow has to come before candle and flame, or it would tint them.
                ink.Disc(cx, cy, 230, Brush.Glow(Shade.Of("#ffb45e"), .5));
                ink.Fill(At([(-62, 190, 1), (-8, 186, 1), (2, 380, 1), (-54, 384, 1)]), Brush.Down(Shade.Of("#fff0d0"), Shade.Of("#d9b48e")));
                ink.Fill(At([(-34, 186), (-56, 160), (-34, 96, 1), (-14, 158)]), Brush.Down(Shade.Of("#ffd27a"), Shade.Of("#ff9a45")));
                ink.Fill(At([(-34, 184), (-45, 164), (-34, 128, 1), (-24, 164)]), "#fffbe8");
                break;
            case "cards":
                for (var i = 0; i < 4; i++)
                {
                    // A lambda captures the loop variable itself, which all rounds of a for loop
                    // share. The copy gives each card its own number, whenever the callback runs.
                    var fan = i;
                    var (px, py) = ink.Place(10 * side, 390);
                    // The card is turned about the origin first and then moved to the hand, so the
                    // cards fan out from a point below them. On the right the angles are -46, -24,
                    // -2 and 20 degrees; on the left the signs change, which mirrors the fan.
                    // Coordinates inside are the card's own and need no At.
                    ink.Within(SKMatrix.CreateRotationDegrees(side * (-46 + fan * 22)).PostConcat(SKMatrix.CreateTranslation((float)px, (float)py)), () =>
                    {
                        ink.Box(-48, -222, 100, 150, cloth.Dark, .5, 10);
                        ink.Box(-50, -226, 100, 150, fan % 2 == 0 ? "#f6ecda" : Shade.Mix(cloth.Accent, "#f6ecda", .35), 1, 10);
                        ink.Fill([(0, -190, 1), (20, -152), (0, -112, 1), (-20, -152)], cover);
                    });
                }
                break;
            case "fish":
                ink.Form(At([(-118, 250, 1), (-60, 200), (20, 216), (70, 280), (110, 250, 1), (104, 310), (120, 356, 1), (66, 322), (10, 340), (-70, 312)]),
                    Brush.Down(Shade.Of("#a9c9d6"), Shade.Of("#54748e")), () =>
                {
                    ink.Fill(At([(-60, 296), (0, 318), (70, 306), (0, 350), (-80, 330)]), "#eef3f0", .7);
                    // The eye's x comes to -54 on the right and 54 on the left: the mirrored -74,
                    // then 20 towards the middle of the fish.
                    ink.Disc(At([(-74, 250)])[0].X + 20 * side, 250, 8, Shade.Ink);
                }, Rim.LampOnly(5, span));
                break;
            case "cat":
                Cat(ink, side);
                break;
            // This is where an unknown arm name is noticed, because ArmBefore passes on whatever
            // it doesn't recognise.
            default:
                throw new InvalidOperationException($"{who.Name}: nobody can hold \"{thing}\" yet.");
        }
    }

    /// <summary>
    /// Draws the body first, the head over it and the face last. Hold then lays the fingers over
    /// the body, so the cat sits in the hand.
    /// </summary>
    private void Cat(Ink ink, int side)
    {
        Dot[] At(Dot[] dots) => Side(side, dots);
        var fur = Shade.Of("#c07a46");
        ink.Form(At([(-90, 470), (-128, 380), (-110, 270), (-50, 220), (20, 240), (70, 330), (80, 440), (20, 500)]),
            Brush.Down(Shade.Lit(fur, .14), fur), null, Rim.LampOnly(6, span));
        ink.Form(At([(-118, 250), (-124, 200), (-126, 140, 1), (-88, 168), (-46, 166), (-10, 130, 1), (-4, 196), (-12, 244), (-62, 276)]), Shade.Lit(fur, .12),
            () => ink.Fill(At([(-50, 120, 1), (-40, 200), (-60, 290, 1), (30, 290, 1), (30, 120, 1)]), Shade.Ink, .3), Rim.LampOnly(5, span));
        // The eyes lie 24 to either side of x -66, where the nose is. All three have to move
        // together if the head does.
        foreach (var x in (double[])[-90, -42])
        {
            var (ex, ey) = ink.Place(x * side, 208);
            ink.Oval(ex, ey, 12, 13, "#f4e3a0");
            ink.Oval(ex, ey, 3.5, 10, Shade.Ink);
        }
        var (nx, ny) = ink.Place(-66 * side, 230);
        ink.Fill([(nx - 6, ny - 3, 1), (nx + 6, ny - 3, 1), (nx, ny + 5, 1)], "#e58f9a");
    }

    private void Lantern(Ink ink, int side)
    {
        // The grip of the hand. Forearm, cuff, lamp and fingers are all placed relative to it, so
        // changing these two numbers moves them together, while the elbow stays at the shoulder's
        // width.
        double hx = shoulder + 112, hy = 306;
        Dot[] At(Dot[] dots) => Side(side, dots);
        Dot[] Hand(Dot[] dots) => Side(side, Scaled(dots, hx - 14, hy + 14, 1.25));
        var (x, y) = ink.Place(hx * side, hy);
        // The light is behind the arm, because it would hide the sleeve. It is narrow, as the picture ends beside the lamp.
        ink.Moved(x, y, () => ink.Unwarped(() => LampGlow(ink, 118)));
        var forearm = At(Limb(shoulder + 2, 484, 42, hx - 8, hy + 44, 27));
        ink.Fill(Moved(forearm, -10 * side, 8), sleeveDark, .7);
        // The sleeve takes on more of the lamp's colour at the top, .34 against .14, because that
        // end is nearer to the light.
        ink.Form(forearm, Brush.Down(Shade.Mix(sleeve, Shade.Lamp, .34), Shade.Mix(sleeve, Shade.Lamp, .14)),
            () => ink.Fill(At([(shoulder - 50, 560), (shoulder - 10, 430), (hx - 58, 360), (hx - 44, 440), (shoulder + 10, 540)]), sleeveDark, .5),
            Rim.Side(side, 8, span));
        ink.Form(At([(hx - 42, hy + 48, 1), (hx + 20, hy + 66, 1), (hx + 27, hy + 32, 1), (hx - 32, hy + 14, 1)]), cloth.Accent);
        // The lamp goes over the cuff and under the fingers, which are drawn next and close around
        // its handle.
        ink.Moved(x, y, () => ink.Unwarped(() => LampBody(ink, cloth.Metal, cloth.MetalDark)));
        // The fingers are drawn from the lowest, at y 326, up to 287. The shadow of each, 5 lower,
        // thus falls on the finger already drawn beneath it.
        for (var i = 0; i < 4; i++)
        {
            ink.Fill(Hand(Moved(Limb(hx - 24, hy + 20 - i * 13, 11, hx + 12, hy + 22 - i * 13, 10), 1, 5)), GloveDark);
            ink.Fill(Hand(Limb(hx - 24, hy + 20 - i * 13, 11, hx + 12, hy + 22 - i * 13, 10)), Glove);
        }
        ink.Fill(Hand([(hx - 40, hy + 34), (hx - 44, hy - 6), (hx - 30, hy - 26), (hx - 16, hy - 14), (hx - 10, hy + 14), (hx - 12, hy + 36)]), Glove);
        ink.Fill(Hand(Limb(hx - 30, hy - 16, 10, hx + 2, hy - 28, 8)), Glove);
    }

    /// <summary>A hand lantern that hangs from the origin.</summary>
    public static void Lamp(Ink ink, SKColor metal, SKColor metalDark)
    {
        // Lantern calls these two separately, because there the forearm has to come between the
        // light and the lamp.
        LampGlow(ink, 250);
        LampBody(ink, metal, metalDark);
    }

    private static void LampGlow(Ink ink, double across) => ink.Oval(0, 150, across, 250, Brush.Glow(Shade.Of("#ffb45e"), .55));

    /// <summary>
    /// The handle starts just below the origin and the base ends at y 226. Neighbouring pieces
    /// overlap by a few units, such as the glass to 206 and the base from 204, so no gap opens
    /// between them.
    /// </summary>
    private static void LampBody(Ink ink, SKColor metal, SKColor metalDark)
    {
        ink.Line("M0 8V60", metalDark, 5);
        ink.Fill([(-12, 56, 1), (12, 56, 1), (40, 84, 1), (-40, 84, 1)], metal);
        ink.Fill([(-36, 84, 1), (36, 84, 1), (30, 206, 1), (-30, 206, 1)], Brush.Down(Shade.Of("#fff0c0"), Shade.Of("#ff9d45")));
        ink.Fill([(0, 112), (12, 150), (9, 178), (0, 186), (-9, 178), (-12, 150)], "#fffbe8");
        // The bars narrow with the glass, whose half width shrinks from 36 to 30, a factor of
        // about .83. A bar at 33 on top stands at 27.4 below.
        foreach (var x in (double[])[-38, -14, 10, 33]) ink.Fill([(x, 84, 1), (x + 5, 84, 1), (x * .83 + 5, 206, 1), (x * .83, 206, 1)], metalDark);
        ink.Fill([(-40, 204, 1), (40, 204, 1), (32, 226, 1), (-32, 226, 1)], metal);
    }

    private void Cape(Ink ink, int side)
    {
        Dot[] At(Dot[] dots) => Side(side, dots);
        // The outer edge follows shoulder and the inner one is fixed. The inner points are
        // repeated in the metal trim below, so both outlines have to be changed together.
        var cape = At([(98, -4, 1), (130, -14), (shoulder - 4, 24), (shoulder + 50, 130), (shoulder + 74, 380), (shoulder + 96, 700), (shoulder + 120, 960, 1),
            (70, 960, 1), (96, 640), (110, 380), (104, 170), (84, 60, 1)]);
        ink.Moved(-12 * side, 12, () => ink.Fill(cape, cloth.Dark, .6));
        ink.Form(cape, Brush.Down(Shade.Lit(cloth.Main, .16), Shade.Dark(cloth.Main, .2)), () =>
        {
            ink.Fill(At(Leaf([(110, 30), (160, 300), (150, 960)], 34, .7)), cloth.Dark, .6);
            ink.Fill(At(Leaf([(shoulder - 40, 60), (shoulder + 10, 320), (shoulder + 20, 960)], 30, .7)), cloth.Dark, .6);
            ink.Fill(At(Leaf([(shoulder + 20, 140), (shoulder + 50, 420), (shoulder + 76, 960)], 18, .7)), cloth.Dark, .6);
        }, Rim.Side(side, 11, span));
        // Runs down the inner edge of the cape and back about 15 further out.
        ink.Fill(At([(84, 60, 1), (104, 170), (110, 380), (96, 640), (70, 960, 1), (84, 960, 1), (112, 640), (125, 380), (119, 166), (98, 50, 1)]),
            cloth.Metal, .9);
        // The two chains hang 26 apart in the middle but only 7.8 at their ends. The gems come
        // afterwards and cover those ends on both sides of the chest.
        foreach (var drop in (double[])[0, 26])
            ink.Fill(At(Leaf([(98, 46 + drop * .3), (20, 104 + drop), (-70, 96 + drop), (-118, 40 + drop * .3)], 7, .5)), cloth.Metal);
        Gem(ink, 96 * side, 44, 15, cloth.Metal, Stone);
        Gem(ink, -118 * side, 44, 12, cloth.Metal, Stone);
    }
}
