/*
 * Draws an arm whose forearm lies in front of the coat, in one of three poses. Pocket, Crossed and
 * Chin each work out a forearm from the measures of the body, lay down a dark copy of it as a
 * shadow, and then draw the sleeve and whatever shows of cuff and hand. The order of the calls is
 * therefore the order of the layers. Points are written as for the right of the picture, and the
 * local function At sends them through Side. Cuff and HandOnSleeve take that function as an
 * argument, so they need not know the side.
 */
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>The poses of arms that hold nothing: in a pocket, crossed, or with a hand under the chin.</summary>
public sealed partial class Body
{
    /// <summary>Whether the arm is in such a pose and must not move: if it turned about its elbow, the hand would leave the pocket.</summary>
    public bool Rest(int side) => Arm(side) is "pocket" or "crossed" or "chin";

    /// <summary>
    /// Builds the pose in layers: sleeve, hand, pocket cloth over the fingers, thumb over the
    /// cloth, and last the cuff over the join of sleeve and hand. Swapping any two neighbours after
    /// the sleeve would show a part that should be covered.
    /// </summary>
    private void Pocket(Ink ink, int side)
    {
        Dot[] At(Dot[] dots) => Side(side, dots);
        // The pocket ends where the hip is widest.
        var hip = 150 + 20 * square + build;
        var fore = At([(shoulder + 34, 440), (shoulder + 44, 492), (shoulder + 28, 544), (hip + 34, 592), (hip - 6, 624), (hip - 70, 600),
            (hip - 50, 556), (shoulder - 54, 488), (shoulder - 30, 452)]);
        // The shadow goes 10 down and 7 towards the middle on either side, because the shift is
        // multiplied by the side.
        ink.Moved(-7 * side, 10, () => ink.Fill(fore, cloth.Dark, .5));
        ink.Form(fore, Brush.Down(Shade.Dark(sleeve, .12), Shade.Mix(sleeve, sleeveDark, .45)), () =>
        {
            ink.Fill(At([(shoulder - 60, 450), (shoulder - 26, 520), (hip - 10, 620), (hip - 40, 760), (hip - 80, 700)]), sleeveDark, .5);
            ink.Fill(At(Leaf([(shoulder + 44, 486), (shoulder + 10, 506), (shoulder - 30, 500)], 14, .4)), sleeveDark, .55);
            ink.Fill(At(Leaf([(shoulder + 36, 520), (shoulder + 6, 534), (shoulder - 24, 530)], 9, .4)), sleeveDark, .45);
        }, Rim.Side(side, 7, span));
        // The fingers are in the pocket, the thumb is outside.
        ink.Form(At([(hip - 72, 596), (hip - 12, 612), (hip - 8, 650), (hip - 14, 690), (hip - 92, 690), (hip - 92, 640)]), Glove,
            () => ink.Fill(At([(hip - 44, 600), (hip - 24, 660), (hip - 54, 740), (hip + 26, 740), (hip + 26, 600)]), GloveDark, .55));
        // The right pocket takes more of the darker shade than the left, like the sleeves; only
        // the vest has the same colour on both sides.
        var pocket = outfit switch
        {
            "apron" => Shade.Mix(cloth.Shirt, cloth.ShirtDark, side < 0 ? .2 : .6),
            "vest" => Shade.Mix(cloth.Dark, "#1a1430", .45),
            _ => Shade.Mix(cloth.Main, cloth.Dark, side < 0 ? .25 : .6),
        };
        // The path is released when the method ends, so it may be used only inside this call.
        using var torso = ink.Path(Torso());
        ink.Clipped(torso, () =>
        {
            // The cloth reaches out to hip + 60, past the edge of the coat: with a Square of .85
            // and a Build of 1 that is 227, while the coat is only about 180 wide at a height of
            // 720. The clip cuts off the surplus. The hand goes down to 690, so its lower part
            // disappears behind the upper edge at 652 to 676.
            ink.Fill(At([(hip - 116, 652, 1), (hip + 60, 676, 1), (hip + 60, 960, 1), (hip - 130, 960, 1)]), pocket);
            ink.Fill(At(Leaf([(hip - 118, 652), (hip - 50, 662), (hip + 30, 674)], 9)), cloth.Dark, .8);
        });
        // A dark copy, 2 to 3 across and 4 down, sets the thumb off from the cloth and must come
        // before it.
        ink.Fill(At(Limb(hip - 78, 626, 13, hip - 104, 682, 10)), cloth.Dark, .5);
        ink.Fill(At(Limb(hip - 80, 622, 13, hip - 107, 678, 10)), Glove);
        ink.Form(At([(hip - 80, 582, 1), (hip + 2, 608, 1), (hip - 5, 632, 1), (hip - 87, 606, 1)]), cloth.Accent,
            () => ink.Fill(At([(hip - 78, 570, 1), (hip - 48, 590, 1), (hip - 56, 640, 1), (hip - 104, 640, 1)]), cloth.AccentDark, .6));
    }

    /// <summary>Draws crossed arms: the arm on the right of the picture is in front, with its hand on the other sleeve.</summary>
    private void Crossed(Ink ink, int side)
    {
        // The right arm ends up in front only if the left one, with side -1, has been drawn
        // earlier.
        var isOver = side > 0;
        var reach = isOver ? shoulder - 96 : shoulder - 130;
        var (from, to) = isOver ? (482.0, 408.0) : (470.0, 452.0);
        Dot[] At(Dot[] dots) => Side(side, dots);
        // The end at -reach lies beyond the middle. With a shoulder of 239, the right forearm runs
        // from 237 to -143 and rises from 482 to 408.
        var fore = At(Limb(shoulder - 2, from, 45, -reach, to, 33));
        ink.Moved(0, 14, () => ink.Fill(fore, cloth.Dark, .5));
        ink.Form(fore, isOver ? Brush.Down(Shade.Lit(sleeve, .05), Shade.Mix(sleeve, sleeveDark, .3)) : Shade.Mix(sleeve, sleeveDark, .2), () =>
        {
            ink.Fill(At([(shoulder + 60, from + 4), (0, (from + to) / 2 + 14), (-reach - 40, to + 10), (-reach, to + 80), (shoulder, from + 80)]),
                sleeveDark, .5);
            ink.Fill(At(Leaf([(shoulder - 44, from - 36), (shoulder - 24, from + 4), (shoulder - 52, from + 40)], 13, .4)), sleeveDark, .55);
            ink.Fill(At(Leaf([(shoulder - 84, from - 34), (shoulder - 70, from - 4), (shoulder - 92, from + 26)], 9, .4)), sleeveDark, .45);
        }, Rim.Side(side, 6, span));
        // The arm below needs no cuff or hand, since its end is covered. With a shoulder of 239 it
        // stops at 109, 452 with a half width of 33, and there the upper forearm spans roughly 416
        // to 498.
        if (!isOver) return;
        Cuff(ink, At, -reach + 14, to, 36);
        HandOnSleeve(ink, At, -reach - 26, to - 2);
    }

    /// <summary>Draws an elbow that rests on the other hand, with the chin on the fingers.</summary>
    private void Chin(Ink ink, int side)
    {
        Dot[] At(Dot[] dots) => Side(side, dots);
        // The wrist is fixed near the neck while the elbow follows the shoulder, so broader people
        // get a flatter forearm. A negative height is above the pit of the neck.
        double elbowX = shoulder - 46, wristX = 40, wristY = -28;
        var fore = At(Limb(elbowX, 486, 44, wristX + 14, wristY + 66, 29));
        ink.Moved(-8 * side, 12, () => ink.Fill(fore, cloth.Dark, .5));
        ink.Form(fore, Brush.Down(Shade.Lit(sleeve, .06), Shade.Mix(sleeve, sleeveDark, .3)), () =>
        {
            ink.Fill(At([(wristX + 50, wristY), (wristX + 40, 160), (elbowX, 420), (elbowX - 10, 560), (elbowX + 90, 560), (elbowX + 70, 300)]),
                sleeveDark, side > 0 ? .5 : .3);
            ink.Fill(At(Leaf([(elbowX - 50, 440), (elbowX - 16, 456), (elbowX + 20, 440)], 13, .4)), sleeveDark, .55);
        }, Rim.Side(side, 6, span));
        Cuff(ink, At, wristX + 12, wristY + 66, 31, upright: true);
        // A loose fist: four fingers bent under the chin, and the thumb along the jaw.
        ink.Form(At([(wristX - 20, wristY + 62), (wristX - 34, wristY + 10), (wristX - 30, wristY - 36), (wristX + 10, wristY - 58), (wristX + 46, wristY - 36),
            (wristX + 50, wristY + 20), (wristX + 36, wristY + 62)]), Glove,
            () => ink.Fill(At([(wristX + 20, wristY - 60), (wristX + 30, wristY), (wristX + 8, wristY + 70), (wristX + 80, wristY + 60),
                (wristX + 70, wristY - 50)]), GloveDark, .6));
        // The tips are 22 apart but only 20 thick, and the dark copy, 4 lower, fills the gap as a
        // line between the fingers. The first tip ends at -60, the next begins at -58, and the
        // shadow reaches -56.
        for (var i = 0; i < 4; i++)
        {
            var finger = Limb(wristX + 16, wristY - 40 + i * 21, 12, wristX - 34 + i * 3, wristY - 42 + i * 22, 10);
            ink.Fill(At(Moved(finger, 0, 4)), GloveDark, .8);
            ink.Fill(At(finger), i < 3 ? Glove : Shade.Mix(Glove, GloveDark, .25));
        }
    }

    /// <summary>
    /// The point is the middle of the wrist, and half is a little more than the half width of the
    /// sleeve there, so that the band stands out on both sides. An upright band crosses a forearm
    /// that points up; the other one crosses a forearm that lies flat.
    /// </summary>
    private void Cuff(Ink ink, Func<Dot[], Dot[]> at, double x, double y, double half, bool upright = false)
    {
        Dot[] band = upright
            ? [(x - half - 2, y - 8, 1), (x + half + 4, y + 6, 1), (x + half + 8, y - 20, 1), (x - half + 4, y - 32, 1)]
            : [(x + 10, y - half - 3, 1), (x + 16, y + half + 3, 1), (x - 14, y + half + 1, 1), (x - 20, y - half - 1, 1)];
        ink.Form(at(band), cloth.Accent,
            () => ink.Fill(at([(x - 60, y + 6, 1), (x + 60, y + 14, 1), (x + 60, y + 60, 1), (x - 60, y + 60, 1)]), cloth.AccentDark, .6));
    }

    private void HandOnSleeve(Ink ink, Func<Dot[], Dot[]> at, double x, double y)
    {
        for (var i = 0; i < 4; i++)
        {
            // Math.Abs(i - 1) makes the second finger the longest: the tips lie 41, 46, 41 and 36
            // beyond x.
            var finger = Limb(x, y - 24 + i * 18, 12, x - 46 + Math.Abs(i - 1) * 5, y - 28 + i * 19, 9);
            ink.Fill(at(Moved(finger, 0, 5)), GloveDark, .9);
            ink.Fill(at(finger), i < 3 ? Glove : Shade.Mix(Glove, GloveDark, .25));
        }
        // The back of the hand comes after the fingers to hide their round roots at x.
        ink.Form(at([(x + 24, y - 34), (x - 8, y - 38), (x - 20, y), (x - 6, y + 40), (x + 26, y + 36)]), Glove,
            () => ink.Fill(at([(x - 30, y + 20), (x + 10, y + 14), (x + 40, y + 24), (x + 30, y + 60), (x - 20, y + 60)]), GloveDark, .6));
        ink.Fill(at(Limb(x + 14, y - 34, 10, x - 18, y - 52, 8)), Glove);
    }
}
