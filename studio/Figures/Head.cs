/*
 * Draws a character's head on an Ink in layers, from skin and hair to expression and things worn,
 * with later layers covering earlier ones. The constructor settles the traits and tones once, and
 * the expression arrives only as arguments to the methods for eyes, brows and mouth. For a front
 * view the caller sets the depth by the order of its calls: back hair, face, features, horns or
 * ears of beasts, front hair, things worn. FromBehind is the other route and does its own
 * layering. Most points pass through Slide, which turns the head, or through Hang, which also lets
 * hair droop; coordinates that skip both stay put when the head turns.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>
/// A head, in units whose origin is the middle of the eye line: crown at -207, chin near 180, half width 135.
/// The same head serves the portrait and the small figure, which has bigger eyes and turns further.
/// </summary>
public sealed class Head
{
    private readonly Character who;
    private readonly House house;
    private readonly bool small;
    /// <summary>
    /// Blends the soft face with the angular one: 0 gives the soft contour and 1 the angular one.
    /// It also flattens the eyes, lowers nose, brows and mouth, and shortens the lashes, so a
    /// change here reaches nearly the whole face.
    /// </summary>
    private readonly double square;
    /// <summary>
    /// The shift of the middle of the face, in head units. A negative turn moves the features
    /// towards negative x, which makes positive x the near side. Code that tests side * turn relies
    /// on this sign: below 0 means near, above 0 means far.
    /// </summary>
    private readonly double turn;
    private readonly Complexion skin;
    private readonly HairTones hair;
    private readonly HairStyle style;
    private readonly Cloth cloth;

    public Head(Character who, House house, bool small = false)
    {
        this.who = who;
        this.house = house;
        this.small = small;
        // The small figure keeps only about a third of the squareness, so .8 becomes .28, and it
        // has a fixed turn that ignores the character's own.
        square = small ? who.Square * .35 : who.Square;
        turn = small ? -44 : who.HeadTurn;
        skin = Complexion.Of(who.Skin);
        // The hair tones are derived from the complexion, so the skin has to be set first.
        hair = HairTones.Of(who.HairColour, skin);
        style = HairStyles.Of(who.Hair);
        cloth = Cloth.Of(house);
    }

    /// <summary>
    /// The x positions in each span rise from left to right and mirror each other around 0. The
    /// ears need a span further out than the face, since an ear without a point runs from 124 to at
    /// most 162.
    /// </summary>
    private static readonly RimSpan face = new(-150, -95, 95, 150);
    private static readonly RimSpan ear = new(-170, -120, 120, 170);
    private static readonly RimSpan mane = new(-200, -80, 80, 200);

    /// <summary>Shifts a point as if the head were turned: the middle of the face moves to the side, and the outline stays.</summary>
    public double Slide(double x) => x + turn * Math.Max(0, 1 - x * x / (158.0 * 158));

    /// <summary>
    /// Places hair and contour. Below y 120 the dots drift towards positive x, by 34 at y 420, or
    /// by 12 in the small figure. The small figure also halves lengths below 150, so y 250 becomes
    /// 200. The drift is worked out before that, from the full length.
    /// </summary>
    private Dot[] Hang(Dot[] dots) => Array.ConvertAll(dots, d =>
    {
        var (x, y, _) = d;
        if (y > 120) x += (small ? 12 : 34) * Math.Pow((y - 120) / 300, 1.4);
        if (small && y > 150) y = 150 + (y - 150) * .5;
        // The turn has full effect down to y 190 and fades to nothing at 310, so that long hair
        // does not swing along with the face. At y 250 half of the shift is left. In the small
        // figure this is the y after shortening.
        var hold = y < 190 ? 1 : Math.Max(0, 1 - (y - 190) / 120);
        return d.At(x + (Slide(x) - x) * hold, y);
    });

    /// <summary>
    /// Builds the closed outline from the crown down the right side, over the chin and back up the
    /// mirrored left side. Both tables describe the same seven places from top to bottom and are
    /// read by one index, so a dot added to one needs its partner in the other.
    /// </summary>
    private Dot[] Contour()
    {
        (double X, double Y)[] soft = [(88, -182), (130, -110), (135, -35), (128, 28), (109, 84), (72, 132), (31, 164)];
        (double X, double Y)[] angular = [(90, -184), (132, -110), (137, -35), (133, 30), (121, 94), (90, 148), (42, 183)];
        var right = new Dot[soft.Length];
        for (var i = 0; i < right.Length; i++)
        {
            // The jaw factor applies only to the three lowest dots, whose angular y is above 60,
            // so temples and cheekbones keep their width. The choice depends on the angular table
            // alone and therefore does not flip as squareness changes.
            var x = (soft[i].X + (angular[i].X - soft[i].X) * square) * (1 - .045 * square) * (angular[i].Y > 60 ? who.Jaw : 1);
            var y = soft[i].Y + (angular[i].Y - soft[i].Y) * square;
            // The chin length grows in gradually below y 120: a dot at 150 moves by half of it and
            // one at 180 by the whole. The lowest dot of the outline gets the full length
            // directly, so the curve stays even.
            right[i] = (x, y > 120 ? y + who.Chin * (y - 120) / 60 : y);
        }
        return Hang([(0, -207), .. right, (0, 175 + 20 * square + who.Chin), .. Mirror(right)]);
    }

    /// <summary>
    /// Back hair moves against the turn, which gives depth: with a turn of -44, the small figure's
    /// locks go 13.2 to the right while the face goes left. Only the outline gets this extra shift;
    /// the strands are placed by Hang alone.
    /// </summary>
    public void HairBack(Ink ink)
    {
        foreach (var l in style.Back)
        {
            var shape = Array.ConvertAll(Hang(l.Shape), d => d.At(d.X - turn * (small ? .3 : .25), d.Y));
            var top = l.Top ? hair.Base : l.Tie ? cloth.Accent : hair.Shade;
            ink.Form(shape, Brush.Down(top, l.Tie ? cloth.AccentDark : Shade.Mix(hair.Shade, hair.Dark, .5)), () =>
            {
                foreach (var leaf in l.Dark) ink.Fill(Hang(leaf), hair.Dark, .55);
                foreach (var leaf in l.Light) ink.Fill(Hang(leaf), hair.Light, .4);
            }, l.Inner || l.Tie ? default : Rim.Both(10, new(-230, -90, 90, 230)));
        }
    }

    public void HairFront(Ink ink)
    {
        foreach (var l in style.Front)
        {
            // The outline is hung before its width is measured, because the turn can carry an edge
            // across the limit of 100 that decides whether that side gets light.
            var shape = Hang(l.Shape);
            if (l.Tie)
            {
                // A ribbon is one flat shape: it skips the strands, the gradient and the rim.
                ink.Fill(shape, cloth.Accent);
                continue;
            }
            // Only outer edges are in the light. On inner ones, the light would look like an outline.
            var rim = l.Inner ? default : new Rim(shape.Min(d => d.X) <= -100, shape.Max(d => d.X) >= 100, 8, mane, Slanted: style.Big);
            // Shorn is tested first and so wins over Long. Mixing in the skin's shadow lets the
            // scalp show through, more so towards the lower end.
            var fill = l.Shorn
                ? Brush.Down(Shade.Mix(hair.Shade, skin.Shadow, .25), Shade.Mix(hair.Shade, skin.Shadow, .5))
                : Brush.Down(Shade.Mix(hair.Base, hair.Light, .25), l.Long ? hair.Shade : hair.Base);
            ink.Form(shape, fill, () =>
            {
                foreach (var leaf in l.Dark) ink.Fill(Hang(leaf), hair.Dark, .5);
                foreach (var leaf in l.Light) ink.Fill(Hang(leaf), hair.Light, .55);
            }, rim);
        }
    }

    /// <summary>Draws the ears, the skin, the signs of age and the beard: everything that stays the same in all expressions.</summary>
    public void Face(Ink ink)
    {
        // The ears come first so that the skin covers their inner edges. What is drawn inside the
        // callback below stays within the face.
        Ears(ink);
        ink.Form(Contour(), Brush.Down(skin.Base, Shade.Mix(skin.Base, skin.Shadow, .28)), () =>
        {
            // The shadow lies on the side of positive x. Ears, horns and antlers use their darker
            // colour on that side too, so the light has to be changed in all of them together.
            ink.Fill(Hang([(150, -220, 1), (70, -120), (100, -40), (114, 10), (86, 48), (88, 92), (52, 132), (12, 160), (-16, 230, 1), (160, 230, 1)]),
                skin.Shadow, .58);
            ink.Oval(Slide(-70), 60, 70, 60, Brush.Glow(skin.Light, .55));
            // The shape of the front hair, shifted and clipped to the face, serves as its shadow.
            ink.Moved(4, 15, () =>
            {
                foreach (var l in style.Front) ink.Fill(Hang(l.Shape), skin.Shadow, .62);
            });
            Age(ink);
            Beard(ink);
        }, Rim.Both(5, face, .75));
        // A full or long beard reaches past the chin, so it is drawn after the clipped part.
        // Within the face, Beard has already laid a blurred tone beneath it.
        if (who.Beard is "full" or "long") BeardBelow(ink);
    }

    private void Ears(Ink ink)
    {
        foreach (var side in (int[])[-1, 1])
        {
            // The near ear has its full width and the far one 72 percent of it. With a turn of 0
            // both count as far. Ears do not pass through Slide, so earrings and the ends of the
            // glasses can use fixed positions as well.
            var near = side * turn < 0 ? 1 : .72;
            Dot tip = who.Has("pointed ears") ? (side * (140 + 62 * near), -72, 1) : (side * (128 + 30 * near), -44);
            ink.Form([(side * 124, -20), tip, (side * (130 + 32 * near), 0), (side * (130 + 18 * near), 36), (side * 126, 52)],
                side < 0 ? skin.Base : Shade.Mix(skin.Base, skin.Shadow, .5),
                () => ink.Fill([(side * 134, -12), (side * (136 + 14 * near), -22), (side * (134 + 16 * near), 4), (side * 134, 28)], skin.Shadow, .8),
                Rim.Side(side, 4, ear));
        }
    }

    /// <summary>
    /// Lines appear from the age of 38 and deepen until 65: depth is .23 at 38, .57 at 50 and 1
    /// from 65 on. The forehead lines join at 50. The small figure has none of them.
    /// </summary>
    private void Age(Ink ink)
    {
        if (who.Age < 38 || small) return;
        var depth = Math.Min(1, (who.Age - 30) / 35.0);
        foreach (var side in (int[])[-1, 1])
        {
            // The side is applied before the slide, so one set of positive numbers serves both
            // cheeks and the turn still shifts them the same way.
            double X(double x) => Slide(side * x);
            ink.Fill(Leaf([(X(33), 82), (X(50), 104), (X(53), 130)], 5, .4), skin.Deep, .42 * depth);
            ink.Fill(Leaf([(X(40), 40), (X(64), 48), (X(92), 40)], 5), skin.Deep, .38 * depth);
            ink.Fill(Leaf([(X(108), 8), (X(118), 2), (X(126), -8)], 3.5), skin.Deep, .45 * depth);
            ink.Fill(Leaf([(X(108), 16), (X(118), 18), (X(128), 16)], 3.5), skin.Deep, .45 * depth);
        }
        if (who.Age < 50) return;
        ink.Fill(Leaf([(Slide(-60), -92), (Slide(0), -97), (Slide(60), -91)], 4), skin.Deep, .3 * depth);
        ink.Fill(Leaf([(Slide(-46), -112), (Slide(4), -116), (Slide(52), -111)], 4), skin.Deep, .24 * depth);
    }

    public void Nose(Ink ink)
    {
        double size = small ? .9 : who.Nose, y = 75 + 8 * square + (size - 1) * 22;
        // The nose moves a quarter of the turn further than the face behind it, because it stands
        // out. With a turn of -44 its middle is at -55 instead of -44. Its size changes the width
        // by only .55 of the difference, so a size of 1.2 gives a factor of 1.11.
        double X(double x) => Slide(x * (.45 + .55 * size)) + turn * .25;
        ink.Fill([(X(4), 22, 1), (X(9), 50), (X(17 + 2 * square), y - 6), (X(12), y + 3), (X(0), y + 5), (X(-11), y + 1, 1),
            (X(-2), y - 2), (X(7), y - 8), (X(6), 50)], skin.Shadow, .75);
        ink.Fill(Leaf([(X(-10), y + 1), (X(-2), y + 5), (X(9), y + 3)], 3.4), skin.Deep, .55);
        ink.Oval(X(-2), y - 13, 4, 7, skin.Light, .35);
    }

    /// <summary>
    /// Draws only what lies flat on the skin, within the clip that Face sets; the dots beyond the
    /// cheeks and chin rely on that clip. Goatee and moustache have no case here because Whiskers
    /// draws them, and without a beard nothing is drawn.
    /// </summary>
    private void Beard(Ink ink)
    {
        Dot[] At(Dot[] dots) => Array.ConvertAll(dots, d => d.At(Slide(d.X), d.Y));
        var colour = Shade.Mix(hair.Shade, skin.Shadow, .12);
        switch (who.Beard)
        {
            case "stubble" or "full" or "long":
                ink.Blurred(9,
                    () => ink.Fill(At([(-140, 20, 1), (-108, 70), (-64, 100), (0, 92), (64, 100), (108, 70), (140, 20, 1), (120, 230, 1), (-120, 230, 1)]),
                    Shade.Mix(hair.Shade, skin.Deep, .4)), .24);
                break;
            case "sideburns":
                ink.Fill(At([(-146, -30, 1), (-118, -20), (-112, 50), (-84, 116, 1), (-120, 130, 1), (-150, 60)]), colour, .9);
                ink.Fill(At([(146, -30, 1), (120, -20), (114, 50), (88, 116, 1), (124, 130, 1), (150, 60)]), hair.Dark, .8);
                break;
        }
    }

    /// <summary>Draws the part of the beard around the mouth, which moves with it.</summary>
    public void Whiskers(Ink ink)
    {
        var colour = Shade.Mix(hair.Shade, skin.Shadow, .12);
        switch (who.Beard)
        {
            case "goatee":
                // The goatee's dots go down to y 226, below the chin, so it is clipped to a
                // contour made for this purpose. The local variable hides the field of the same
                // name, which holds a span for the rim and not a path.
                using (var face = ink.Path(Contour()))
                    ink.Clipped(face, () => ink.Fill(Array.ConvertAll<Dot, Dot>([(-30, 160, 1), (0, 154), (30, 160, 1), (34, 190), (0, 226), (-34, 190)],
                        d => d.At(Slide(d.X), d.Y)), colour, .95));
                Moustache(ink, 44, colour);
                break;
            case "moustache":
                Moustache(ink, 62, colour);
                break;
            case "full" or "long":
                Moustache(ink, 58, Shade.Mix(hair.Base, hair.Shade, .35));
                break;
        }
    }

    /// <summary>
    /// Reach is the distance from the middle to each tip: 44 for a goatee, 62 for a moustache
    /// alone, 58 above a full beard. The dark strand stops 8 short of the tip on the shaded side,
    /// so it follows whichever reach is given.
    /// </summary>
    private void Moustache(Ink ink, double reach, SKColor colour)
    {
        var y = 100 + 10 * square;
        double X(double x) => Slide(x) + turn * .12;
        ink.Fill([(X(0), y - 2), (X(-20), y - 6), (X(-reach), y + 18, 1), (X(-26), y + 14), (X(0), y + 8),
            (X(26), y + 14), (X(reach), y + 18, 1), (X(20), y - 6)], colour);
        ink.Fill(Leaf([(X(4), y + 4), (X(24), y + 4), (X(reach - 8), y + 15)], 5), hair.Dark, .5);
    }

    private void BeardBelow(Ink ink)
    {
        // This places dots by Slide and not by Hang, so the beard does not drift sideways like
        // long hair, nor is it shortened.
        Dot[] At(Dot[] dots) => Array.ConvertAll(dots, d => d.At(Slide(d.X), d.Y));
        // Lengthens the inner strands for a long beard: their lower ends are at y 290 instead of
        // 200.
        var foot = who.Beard == "long" ? 1 : 0;
        // The beard begins below the temples and leaves the mouth free.
        Dot[] cheeks = [(138, -24, 1), (124, -20, 1), (113, 46), (90, 86), (58, 106), (49, 142), (24, 160), (0, 163), (-24, 160),
            (-49, 142), (-58, 106), (-90, 86), (-113, 46), (-124, -20, 1)];
        Dot[] end = foot == 1
            ? [(-136, 70), (-124, 150), (-104, 230), (-70, 290), (-40, 320, 1), (-14, 316), (14, 380, 1),
                (38, 310), (76, 296, 1), (104, 226), (124, 150), (136, 70)]
            : [(-134, 66), (-113, 146), (-74, 196, 1), (-58, 200), (-42, 220, 1), (-24, 216), (-2, 238, 1), (18, 220),
                (42, 222, 1), (56, 202), (78, 194, 1), (113, 146), (134, 66)];
        // The outline goes from the left temple along the lower edge to the right, then back along
        // the cheeks. Both lists must keep their direction, or the shape would cross itself.
        Dot[] shape = [(-138, -24, 1), .. end, .. cheeks];
        ink.Form(At(shape), Brush.Down(hair.Base, hair.Shade), () =>
        {
            ink.Fill(At([(40, 60, 1), (60, 130), (20, 260), (40, 400, 1), (160, 400, 1), (160, 0, 1)]), hair.Dark, .42);
            foreach (var x in (double[])[-92, -52, 8, 52, 92])
                ink.Fill(At(Leaf([(x, 112), (x * .9 + 4, 160), (x * .5, 200 + 90 * foot)], 10, .4)), hair.Dark, .45);
            ink.Fill(At(Leaf([(-120, 60), (-106, 130), (-64, 190)], 14, .4)), hair.Light, .5);
        }, Rim.Both(6, new(-150, -60, 60, 150)));
    }

    /// <summary>Draws the head from behind, for characters who walk away.</summary>
    public void FromBehind(Ink ink)
    {
        // From behind, the depth is reversed: ears and ribbons or buns first, then the back of the
        // head, then the hanging locks over it. Inner locks are left out unless they are tied or
        // on top, since the cap already fills the middle.
        Ears(ink);
        Dot[] cap = [(0, -238), (-88, -218), (-146, -140), (-160, -30), (-142, 70), (-96, 138), (0, 160),
            (96, 138), (142, 70), (160, -30), (146, -140), (88, -218)];
        foreach (var l in style.Back.Where(l => l.Tie || l.Top)) ink.Form(Hang(l.Shape), l.Tie ? cloth.Accent : hair.Base);
        ink.Form(Hang(cap), Brush.Down(hair.Base, hair.Shade), () =>
        {
            // The strands fan out from the crown: for x -104 they run from -31 at the top through
            // -104 to -89 at the bottom.
            foreach (var x in (double[])[-104, -58, -10, 40, 88])
                ink.Fill(Leaf([(x * .3, -220), (x, -60), (x * .86, 130)], 17, .5), hair.Dark, .42);
            ink.Fill(Leaf([(-40, -214), (-118, -120), (-134, 10)], 26, .4), hair.Light, .55);
        }, Rim.Both(8, mane));
        foreach (var l in style.Back.Where(l => !l.Inner && !l.Tie && !l.Top))
            ink.Form(Hang(l.Shape), Brush.Down(hair.Base, hair.Shade), () =>
            {
                foreach (var leaf in l.Dark)
                    ink.Fill(Hang(leaf), hair.Dark, .5);
            }, Rim.Both(8, mane));
        Behind(ink);
    }

    /// <summary>Draws the whites, irises and lids of both eyes, and the blush below them.</summary>
    public void Eyes(Ink ink, Look look)
    {
        // BlushOf can exceed 1, since the small figure adds .15 to it, so the strength is capped
        // before it is used as an opacity.
        Blush(ink, Math.Min(1, BlushOf(look)));
        foreach (var side in (int[])[-1, 1])
        {
            White(ink, look, side);
            using var opening = Opening(ink, look, side);
            // The iris is a full disc, larger than the gap between the lids, so it needs the clip.
            // It goes over the white and under the lashes. For a closed eye both white and iris
            // are left out, and Lids draws only a line.
            if (look.Lid > 0) ink.Clipped(opening, () => Iris(ink, look, side));
            Lids(ink, look, side);
        }
    }

    /// <summary>
    /// Blush is halved over the age of 40 or with a beard, and the small figure's .15 is added
    /// after that. A look with .6 gives .45 for a small bearded figure.
    /// </summary>
    public double BlushOf(Look look) => look.Blush * (who.Age > 40 || IsPlain ? .5 : 1) + (small ? .15 : 0);

    public void Blush(Ink ink, double strength = 1)
    {
        foreach (var side in (int[])[-1, 1]) ink.Oval(Slide(side * 82), 56, 40, 24, Brush.Glow(skin.Blush, .75), strength);
    }

    /// <summary>
    /// The middle of an eye before the turn, which is the origin of eye space. There, x grows
    /// outwards from the nose on both sides and y grows downwards.
    /// </summary>
    private const double EyeX = 67;
    private const double EyeY = 11;

    /// <summary>Whether the face is bearded. Such faces have hardly any lashes, and lips in the colour of the skin.</summary>
    private bool IsPlain => who.Beard is not null;

    /// <summary>
    /// The scale from eye space to head space. The small figure is tested first, so a beard does
    /// not reduce its eyes.
    /// </summary>
    private double Big => small ? 1.42 : IsPlain ? 1.03 : 1.16;

    /// <summary>
    /// The height of the upper lid above the eye's origin, in eye space. With squareness 0, a lid
    /// of 1 and an openness of 1 it is 22.5. A lid of 0 means closed.
    /// </summary>
    private double Up(Look look) => (22.5 - 4 * square) * look.Lid * who.Open;

    /// <summary>Transforms outlines from the space of one eye into that of the head: the eye on the far side is narrower, and eyes are tilted.</summary>
    private Func<Dot[], Dot[]> InEye(int side)
    {
        // The width follows from how far Slide spreads two points 60 apart around the eye. With a
        // turn of -44 the left, far eye gets .76 and the right one 1.24. Only x is narrowed. Tilt
        // raises the outer corner and lowers the inner one, by its full value 35 units from the
        // middle.
        var narrow = Math.Abs((Slide(side * (EyeX + 30)) - Slide(side * (EyeX - 30))) / 60);
        var middle = Slide(side * EyeX);
        return dots => Array.ConvertAll(dots, d => d.At(middle + side * d.X * narrow * Big, EyeY + d.Y * Big - d.X / 35 * who.Tilt));
    }

    /// <summary>
    /// Five dots from the inner corner to the outer one. A positive slant lowers the lid near the
    /// nose and raises it outside. Lids reads the middle three by index and repeats their formulas
    /// for the upper edge of the lashes, so number, order and factors have to change together.
    /// </summary>
    private Dot[] UpperLid(Look look)
    {
        double up = Up(look), slant = look.Slant;
        return [(-33, 9, 1), (-20, -up * .62 + slant * .8), (1, -up + slant * .3), (22, -up * .66 - slant * .4), (38, -3 - slant * .3, 1)];
    }

    private double Low(Look look) => 14 - 2 * square - look.Lower;

    /// <summary>
    /// Runs along the upper lid outwards and returns along the lower one, which closes the shape.
    /// The caller disposes the path.
    /// </summary>
    private SKPath Opening(Ink ink, Look look, int side)
    {
        var low = Low(look);
        return ink.Path(InEye(side)([.. UpperLid(look), (23, low * .72), (0, low), (-20, low * .92)]));
    }

    public void White(Ink ink, Look look, int side)
    {
        if (look.Lid == 0) return;
        using var opening = Opening(ink, look, side);
        ink.Fill(opening, Shade.Mix(Shade.Of("#fbf4ea"), skin.Shadow, .14));
    }

    /// <summary>Draws a complete iris, without regard to the lids.</summary>
    public void Iris(Ink ink, Look look, int side)
    {
        var colour = Shade.Of(who.Eyes);
        // The iris rises a little as the lid opens, by .15 for each unit of lid height above 16.
        // Gaze and turn are added without the side, so both eyes look the same way.
        double r = (25.5 - 3 * square) * look.Iris * Big, y = EyeY - Big - (Up(look) - 16) * .15, x = Slide(side * EyeX) + turn * .10 + look.Gaze;
        ink.Disc(x, y, r, Brush.Down(Shade.Dark(colour, .62), Shade.Lit(colour, .22)));
        ink.Oval(x, y + r * .52, r * .62, r * .36, Shade.Lit(colour, .5), .55);
        ink.Disc(x, y, r * .43, Shade.Dark(colour, .86));
        // The highlights also ignore the side: both eyes are lit from the same direction, so
        // mirroring them would be wrong.
        ink.Disc(x - r * .36, y - r * .32, r * .33, "#fff6e4");
        ink.Disc(x + r * .42, y + r * .4, r * .17, Shade.Moon, .9);
    }

    /// <summary>Draws the lashes, the creases, and the shadow of the upper lid on the eye.</summary>
    public void Lids(Ink ink, Look look, int side)
    {
        var at = InEye(side);
        if (look.Lid == 0)
        {
            // A smiling closed eye arches upwards and a resting one sags. Only the resting one
            // gets the extra lash at the corner and a visible crease, as the crease's opacity is 0
            // for a smile.
            Dot[] line = look.EyesSmile ? [(-35, 12), (-20, -3), (1, -9), (22, -5), (40, 9)] : [(-35, 6), (-20, 15), (2, 19), (22, 14), (38, 3)];
            ink.Fill(at(Leaf(line, look.EyesSmile ? 8 : 6.5, .6)), hair.Line);
            if (!look.EyesSmile) ink.Fill(at(Leaf([(28, 11), (36, 11), (46, 7)], 4, .3)), hair.Line);
            ink.Fill(at(Leaf([(-24, -8), (0, -12), (30, -7)], 3)), skin.Shadow, look.EyesSmile ? 0 : .7);
            return;
        }

        // The wing draws the lashes out beyond the outer corner. With squareness 0 and no slant
        // the tip is at (49, -12), and at (41, -4) with squareness 1. With a beard it stays at
        // (40, -4), and the lashes are thinner.
        double up = Up(look), low = Low(look), slant = look.Slant, lash = (7.5 - 2 * square) * (IsPlain ? .6 : 1), wing = IsPlain ? 0 : 1;
        var upper = UpperLid(look);
        using var opening = Opening(ink, look, side);
        ink.Clipped(opening, () => ink.Fill(at([(-40, -30, 1), (42, -34, 1), (42, -4), (upper[3].X, upper[3].Y + 7), (upper[2].X, upper[2].Y + 7),
            (upper[1].X, upper[1].Y + 7), (-40, 10)]), "#3a2348", .30));
        // The dots go outwards along the upper edge of the lashes and come back on the lid's own
        // dots, so no gap can open between lashes and eye.
        ink.Fill(at([(-38, 11, 1), (-21, -up * .62 + slant * .8 - lash * .55), (1, -up + slant * .3 - lash * .95), (24, -up * .66 - slant * .4 - lash),
            (40 + wing * (9 - 8 * square), -4 - slant * .3 - wing * (8 - 8 * square), 1), (38, -1 - slant * .3), upper[3], upper[2], upper[1]]), hair.Line);
        ink.Fill(at(Leaf([(-24, -up * .62 - 12 + slant * .6), (2, -up - 14 + slant * .2), (34, -up * .6 - 13 - slant * .3)], 3.2)), skin.Deep, .45);
        ink.Fill(at(Leaf([(8, low + 1.5), (24, low * .72 + 2), (37, 0)], 2.6, .7)), skin.Deep, .6);
    }

    public void Brows(Ink ink, Look look)
    {
        Brow(ink, look, -1);
        Brow(ink, look, 1);
    }

    public void Brow(Ink ink, Look look, int side)
    {
        // Only the brow on the far side is raised, by an amount that depends on the character's
        // manner. With a turn of 0 neither is.
        var raised = side * turn > 0 ? Manner.Of(who.Manner).RaisedBrow : 0;
        double thick = who.Brow * (6.5 + 3.2 * square) * (IsPlain ? 1.2 : 1), y = -45 + 8 * square - raised, arch = who.Arch,
            into = look.BrowIn, outer = look.BrowOut, squeeze = look.Squeeze;
        // Negative x is the end near the nose on both sides, so squeeze brings the brows together.
        // Positive values of into and outer lower their end, because y grows downwards, and the
        // middle follows with .4 of their sum.
        double X(double x) => Slide(side * (68 + x));
        ink.Fill(
        [
            (X(-38 - squeeze), y + 5 + into, 1), (X(-28 - squeeze), y - thick * .62 + into - 1), (X(2), y - 10 * arch - thick * .5 + (into + outer) * .4),
            (X(28), y - 10 * arch + 1 + outer * .8), (X(50), y + 5 + outer, 1), (X(26), y - 6 * arch + 3 + outer * .8),
            (X(2), y - 6 * arch + thick * .35 + (into + outer) * .4), (X(-32 - squeeze), y + thick * .5 + into),
        ], Shade.Mix(hair.Line, hair.Base, .35));
    }

    /// <summary>
    /// A positive corner lifts the corners of the mouth. "smile" and "closed" draw a line and
    /// return, and the other shapes go on to an open mouth. The "small" shape has nothing to do
    /// with the small figure.
    /// </summary>
    public void Mouth(Ink ink, string shape, double corner)
    {
        var y = 118 + 12 * square;
        var lip = IsPlain ? Shade.Mix(skin.Base, skin.Shadow, .8) : Shade.Mix(skin.Lip, skin.Shadow, (skin.IsDeep ? .15 : .55) * square);
        var line = Shade.Mix(skin.Deep, "#5a1028", .45);
        if (small && shape == "closed") corner = corner * 1.3 + 1;
        // One corner of the mouth is a little higher than the other, so that the face looks less regular.
        Dot[] At(Dot[] dots) => Array.ConvertAll(dots, d =>
            d.At(Slide(d.X) + turn * .12, y + d.Y - Math.Max(0, d.X * (turn < 0 ? 1 : -1)) / 27 * who.Smirk));

        if (who.Beard is not ("full" or "long")) ink.Fill(At(Leaf([(-14, 22), (0, 25), (14, 22)], 5)), skin.Shadow, .7);
        if (shape == "smile")
        {
            double w = 33 + 2 * square, c = corner * .8;
            ink.Fill(At([(-w * .8, -c * .4, 1), (-10, -5), (0, -3), (10, -5), (w * .8, -c * .4, 1), (w * .45, 4), (0, 7), (-w * .45, 4)]), lip, .8);
            ink.Fill(At([(-w * .6, 4, 1), (0, 8), (w * .6, 4, 1), (12, 15), (0, 17), (-12, 15)]), Shade.Mix(lip, skin.Light, .28), .85);
            ink.Fill(At(Leaf([(-w - 1, -c - 1), (-w * .62, 0), (0, 6.5), (w * .62, 0), (w + 1, -c - 1)], 5.5)), line);
            return;
        }
        if (shape == "closed")
        {
            double w = 27 + 2 * square, c = corner;
            ink.Fill(At([(-w, -c, 1), (-8, -6), (0, -4), (8, -6), (w, -c, 1), (10, 2 + c * .2), (0, 3 + c * .3), (-10, 2 + c * .2)]), lip, .8);
            ink.Fill(At([(-w * .72, 1, 1), (0, 4 + c * .3), (w * .72, 1, 1), (10, 11 + c * .25), (0, 13 + c * .25), (-10, 11 + c * .25)]),
                Shade.Mix(lip, skin.Light, .28), .85);
            ink.Fill(At([(-w - 2, -c - .5, 1), (-9, 1 + c * .15), (0, 2.5 + c * .3), (9, 1 + c * .15), (w + 2, -c - .5, 1),
                (10, 3.6 + c * .25), (0, 5 + c * .35), (-10, 3.6 + c * .25)]), line);
            return;
        }

        // An unknown shape gets the size of "round", but keeps the sharp corners and the lower
        // upper edge of the others. Only "open" reacts to the corner: at 10 it is 25 wide on each
        // side and its corners rise by 6.
        var (wide, high) = shape switch { "small" => (15.0, 8.0), "open" => (21 + Math.Max(0, corner - 6), 19), _ => (11.0, 16.0) };
        double top = shape == "round" ? -8 : -5, lift = shape == "open" ? Math.Max(0, corner - 4) : 0;
        var sharp = shape != "round";
        ink.Fill(At([(-wide - 4, -lift, 1), (-7, top - 5), (0, top - 3), (7, top - 5), (wide + 4, -lift, 1), (wide * .6, high + 3),
            (0, high + 6), (-wide * .6, high + 3)]), lip, .75);
        ink.Form(At([new(-wide, -lift, sharp), (-6, top), (0, top + 1), (6, top), new(wide, -lift, sharp), (wide * .62, high * .8),
            (0, high), (-wide * .62, high * .8)]), line, () =>
        {
            if (shape == "open") ink.Fill(At([(-wide, -12 - lift, 1), (wide, -12 - lift, 1), (wide * .66, 1), (0, 3), (-wide * .66, 1)]), "#f6ebe2");
            if (shape != "small") ink.Oval(Slide(0) + turn * .12, y + high, wide * .6, high * .36, "#c65a62");
        });
    }

    /// <summary>Draws the things behind the front hair: horns, antlers and tufted ears.</summary>
    public void Behind(Ink ink)
    {
        // Called before the front hair, which then covers the roots. FromBehind calls it last
        // instead. Horns and antlers do not use the turn, so they keep their place on any head.
        if (who.Has("horns")) Horns(ink);
        if (who.Has("antlers")) Antlers(ink);
        if (who.Has("tufted ears")) TuftedEars(ink);
    }

    private static void Horns(Ink ink)
    {
        foreach (var side in (int[])[-1, 1])
        {
            ink.Form(Side(side, [(70, -190, 1), (104, -236), (160, -250), (192, -288), (176, -352, 1), (220, -292), (200, -232), (152, -196), (116, -160, 1)]),
                side < 0 ? "#d9c7ae" : "#8d7f97", () =>
            {
                foreach (var ring in (Dot[][])[[(92, -250), (112, -220), (134, -184)], [(124, -268), (142, -236), (164, -206)],
                    [(156, -256), (170, -234), (196, -218)], [(180, -280), (196, -262), (222, -258)]])
                {
                    ink.Fill(Side(side, Leaf(ring, 8)), "#4c3856", .5);
                }
                ink.Fill(Side(side, [(110, -150), (170, -190), (222, -250), (236, -330), (260, -200)]), "#4c3856", .4);
            }, Rim.Side(side, 6, new(-260, -60, 60, 260)));
        }
    }

    private static void Antlers(Ink ink)
    {
        foreach (var side in (int[])[-1, 1])
        {
            // The main beam comes first and the two tines begin on it, near (92, -262) and (150,
            // -300). If the beam is moved, their first dots have to move too.
            foreach (var (line, width) in ((Dot[], double)[])[([(64, -190), (92, -262), (150, -300), (168, -372)], 26),
                ([(96, -262), (84, -318), (96, -356)], 17), ([(140, -292), (188, -306), (214, -346)], 17)])
            {
                var branch = Leaf(line, width, .2);
                ink.Form(Side(side, branch), side < 0 ? "#c9ab86" : "#86707f", null, Rim.Side(side, 5, new(-260, -60, 60, 260)));
            }
        }
    }

    private void TuftedEars(Ink ink)
    {
        foreach (var side in (int[])[-1, 1])
        {
            ink.Form(Side(side, [(40, -200, 1), (70, -280), (132, -338, 1), (156, -250), (148, -150, 1)]), side < 0 ? hair.Base : hair.Shade,
                () => ink.Fill(Side(side, [(80, -200, 1), (96, -262), (128, -308, 1), (136, -240), (130, -170, 1)]), skin.Blush, .8),
                Rim.Side(side, 7, new(-240, -60, 60, 240)));
        }
    }

    /// <summary>Draws the things on the face and over the hair: glasses, earrings, flowers, a hat.</summary>
    public void Worn(Ink ink)
    {
        // Things are drawn in the order of the character's list, so a later one covers an earlier
        // one. A name without a case is passed over silently.
        foreach (var thing in who.Wears)
        {
            switch (thing)
            {
                case "glasses": Glasses(ink, 30, -26, 76); break;
                case "half-moons": Glasses(ink, 26, 12, 42); break;
                case "monocle": Monocle(ink); break;
                case "earring": Earring(ink); break;
                case "stud": ink.Disc(-146, 46, 7, cloth.Metal); ink.Disc(-148, 44, 2.5, "#ffffff", .8); break;
                case "moonpin": Pin(ink); break;
                case "mole": ink.Disc(Slide(84), 44, 3.6, skin.Deep); break;
                case "freckles": Freckles(ink); break;
                case "scar": ink.Fill(Leaf([(Slide(-104), -70), (Slide(-82), 0), (Slide(-74), 70)], 8, .5), Shade.Mix(skin.Lip, skin.Light, .45), .75); break;
                case "plaster": Plaster(ink); break;
                case "eyepatch": Eyepatch(ink); break;
                case "flower": Flower(ink); break;
                case "feather": Feather(ink); break;
                case "headband": Headband(ink); break;
                case "goggles": Goggles(ink); break;
                case "beret": Beret(ink); break;
                case "cap": Cap(ink); break;
            }
        }
    }

    private void Glasses(Ink ink, double round, double top, double height)
    {
        foreach (var side in (int[])[-1, 1])
        {
            // The far lens is a little smaller. The bridge and the temples below start from the
            // slid middle of each lens, while the temples end at fixed points near the ears.
            double x = Slide(side * 64), r = side * turn <= 0 ? 47 : 43;
            using var path = new SKPathBuilder();
            path.AddRoundRect(SKRect.Create((float)(x - r), (float)top, (float)(2 * r), (float)height), (float)round, (float)round, SKPathDirection.Clockwise);
            using var lens = path.Detach();
            ink.Fill(lens, "#cfe0ff", .10);
            ink.Line(lens, cloth.Metal, 4.5);
            // The glint needs a tall lens, so the half-moons, with a height of 42, have none.
            if (height > 60) ink.Fill([(x - 26, -8, 1), (x - 6, -22, 1), (x + 4, -20, 1), (x - 24, 6, 1)], "#ffffff", .28);
        }
        double left = Slide(-64) + 42, right = Slide(64) - 41, y = top + 20;
        // The path text needs the invariant culture: with a decimal comma, the numbers would be
        // split wrongly.
        ink.Line(FormattableString.Invariant($"M{left} {y}Q{(left + right) / 2} {y - 8} {right} {y}"), cloth.Metal, 4.5);
        ink.Line(FormattableString.Invariant($"M{Slide(-64) - 46} {y - 6}L-122 -14M{Slide(64) + 44} {y - 6}L124 -14"), cloth.Metal, 4);
    }

    private void Monocle(Ink ink)
    {
        var x = Slide(64);
        ink.Disc(x, 10, 46, "#cfe0ff", .14);
        using var builder = new SKPathBuilder();
        builder.AddCircle((float)x, 10, 46, SKPathDirection.Clockwise);
        using var ring = builder.Detach();
        ink.Line(ring, cloth.Metal, 5);
        ink.Line(FormattableString.Invariant($"M{x + 40} 34Q{x + 62} 110 {x + 30} 190"), cloth.Metal, 3, .8);
        ink.Fill([(x - 24, -6, 1), (x - 4, -20, 1), (x + 6, -18, 1), (x - 22, 8, 1)], "#ffffff", .3);
    }

    private void Earring(Ink ink)
    {
        foreach (var x in (double[])[-146, 146])
        {
            ink.Disc(x, 56, 5, cloth.Metal);
            ink.Fill([(x, 62, 1), (x + 9, 92), (x, 112, 1), (x - 9, 92)], cloth.Accent);
            ink.Fill([(x, 62, 1), (x, 112, 1), (x - 9, 92)], "#ffffff", .35);
        }
    }

    /// <summary>
    /// The pin is drawn around its own origin, turned there and then moved. In the opposite order
    /// the rotation would also swing its position around the middle of the eye line.
    /// </summary>
    private void Pin(Ink ink) => ink.Within(SKMatrix.CreateRotationDegrees(-24).PostConcat(SKMatrix.CreateTranslation(-112, -118)), () =>
    {
        ink.FillPath("M0-30A30 30 0 1 0 28 10A24 24 0 1 1 0-30Z", cloth.Metal);
        ink.Disc(10, -4, 5, cloth.Accent);
    });

    private void Freckles(Ink ink)
    {
        // A fixed seed gives the same freckles at each drawing, so they do not jump between
        // pictures. The numbers are used in the order x, y, radius, so one more call in between
        // would rearrange them.
        var chance = new Random(4);
        foreach (var side in (int[])[-1, 1])
            for (var i = 0; i < 8; i++)
                ink.Disc(Slide(side * (36 + 68 * chance.NextDouble())), 40 + 26 * chance.NextDouble(), 1.6 + 1.2 * chance.NextDouble(), skin.Deep, .4);
    }

    private void Plaster(Ink ink) => ink.Within(SKMatrix.CreateRotationDegrees(-16).PostConcat(SKMatrix.CreateTranslation((float)Slide(-78), 66)), () =>
    {
        ink.Box(-28, -10, 56, 20, "#f0d9b8", 1, 9);
        ink.Box(-9, -9, 18, 18, "#e2c096", 1, 3);
    });

    private void Eyepatch(Ink ink)
    {
        double X(double x) => Slide(x);
        ink.Fill(Leaf([(X(-134), -66), (X(0), -84), (X(132), -40)], 9, .5), "#1d1830", .95);
        ink.Form([(X(26), -34, 1), (X(66), -44), (X(108), -26, 1), (X(110), 22), (X(72), 52), (X(32), 26)], "#2a2340",
            () => ink.Fill([(X(60), -60, 1), (X(84), 0), (X(60), 60, 1), (X(140), 60, 1), (X(140), -60, 1)], "#120d30", .5));
        ink.Disc(X(68), 4, 8, cloth.Metal);
    }

    private void Flower(Ink ink) => ink.Within(SKMatrix.CreateTranslation(-116, -112), () =>
    {
        // Five petals stand 72 degrees apart on a circle of radius 19. Neighbours are about 22
        // apart and overlap, as each has a radius of 16, so the mix changes by .08 per petal to
        // keep them distinct.
        for (var i = 0; i < 5; i++)
        {
            var (sin, cos) = Math.SinCos(i * Math.Tau / 5 - 1);
            ink.Oval(cos * 19, sin * 19, 16, 16, Shade.Mix(cloth.Accent, "#fff4ea", .35 + .08 * i));
        }
        ink.Disc(0, 0, 10, cloth.Metal);
        ink.Fill(Leaf([(18, 22), (44, 36), (58, 62)], 18, .4), "#6fa577");
    });

    private void Feather(Ink ink)
    {
        ink.Form(Leaf([(112, -120), (168, -190), (186, -290)], 46, .45), Brush.Down(Shade.Mix(cloth.Accent, "#ffffff", .4), cloth.Accent), () =>
        {
            ink.Fill(Leaf([(112, -120), (166, -192), (184, -284)], 5), cloth.AccentDark, .8);
            ink.Fill(Leaf([(190, -180), (168, -198), (150, -196)], 6), cloth.AccentDark, .6);
        }, new Rim(false, true, 5, new(-200, 0, 100, 220)));
    }

    private void Headband(Ink ink)
    {
        // The ends of the band stay at the sides of the head while its middle slides with the
        // face, so it appears to run around the forehead.
        double X(double x) => Slide(x);
        ink.Form([(-150, -112, 1), (X(-70), -134), (X(0), -140), (X(70), -134), (150, -112, 1), (152, -80, 1), (X(70), -102),
            (X(0), -108), (X(-70), -102), (-152, -80, 1)], cloth.Accent,
            () => ink.Fill([(40, -160, 1), (60, -60, 1), (170, -60, 1), (170, -160, 1)], cloth.AccentDark, .6), Rim.Both(5, face));
    }

    private void Goggles(Ink ink)
    {
        ink.Fill(Leaf([(-152, -120), (0, -168), (152, -120)], 26, .5), "#4a3038");
        foreach (var side in (int[])[-1, 1])
        {
            // Slide shifts x and -x by the same amount, so the lenses stay 96 apart at any turn.
            // With a radius of 42 they leave a gap of 12.
            var x = Slide(side * 48);
            ink.Disc(x, -150, 42, cloth.MetalDark);
            ink.Disc(x - 2, -152, 38, cloth.Metal);
            ink.Disc(x, -150, 29, Brush.Down(Shade.Of("#203a58"), Shade.Of("#86bfd8")));
            ink.Fill([(x - 18, -152, 1), (x - 4, -170, 1), (x + 4, -168, 1), (x - 14, -142, 1)], "#ffffff", .5);
        }
    }

    private void Beret(Ink ink)
    {
        ink.Form([(-150, -150, 1), (-196, -196), (-176, -262), (-70, -304), (60, -300), (150, -252), (162, -176), (140, -142, 1), (0, -176)],
            Brush.Down(Shade.Lit(cloth.Main, .14), cloth.Darker), () =>
        {
            ink.Fill([(20, -320, 1), (40, -240), (10, -150, 1), (200, -120, 1), (200, -320, 1)], cloth.Dark, .45);
            ink.Fill([(-160, -146, 1), (0, -176), (150, -138, 1), (150, -160, 1), (0, -196), (-164, -168, 1)], cloth.Accent, .9);
        }, Rim.Both(8, mane));
        ink.Disc(-18, -302, 9, cloth.Accent);
    }

    private void Cap(Ink ink)
    {
        ink.Form([(-152, -120, 1), (-160, -206), (-90, -278), (20, -292), (118, -262), (160, -196), (152, -120, 1), (0, -150)],
            Brush.Down(Shade.Lit(cloth.Main, .14), cloth.Darker), () =>
        {
            ink.Fill([(30, -300, 1), (60, -200), (40, -110, 1), (200, -110, 1), (200, -300, 1)], cloth.Dark, .45);
            ink.Fill(Leaf([(-10, -290), (-40, -220), (-44, -140)], 6), cloth.Dark, .6);
            ink.Fill(Leaf([(20, -290), (60, -220), (70, -140)], 6), cloth.Dark, .6);
        }, Rim.Both(8, mane));
        double X(double x) => Slide(x);
        // The peak comes after the crown to cover its lower edge. Unlike the crown it slides with
        // the face, and so shows which way the head is turned.
        ink.Form([(-158, -122, 1), (X(-60), -164), (X(50), -164), (154, -122, 1), (X(96), -88), (X(0), -78), (X(-104), -88)], cloth.Dark,
            () => ink.Fill([(X(-140), -122), (X(0), -158), (X(140), -122), (X(0), -136)], cloth.Light, .5), Rim.Both(5, face));
        ink.Disc(X(0), -172, 13, cloth.Metal);
    }
}
