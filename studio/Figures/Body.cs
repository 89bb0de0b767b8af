/*
 * Turns a character and the colours of a house into the measures of a body, and draws its arms,
 * neck and scarf from them. The constructor works out the widths and colours once; the drawing
 * methods only read them, so they share no changing state, and the caller decides the order of the
 * layers. Widths are distances from the middle line, mostly given relative to the shoulder, so a
 * change to that one measure moves the sleeves as well as the coat. Arm tells the methods which
 * pose each side has.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>
/// A body from the neck to the hips; the origin is the pit of the neck. It is drawn in parts, back to front, because
/// arms are behind, beside and in front of the coat.
/// </summary>
public sealed partial class Body
{
    private static readonly RimSpan span = new(-330, -110, 110, 330);

    private readonly Character who;
    private readonly double square;
    private readonly double shoulder;
    /// <summary>
    /// An offset in drawing units, not the factor from the description: a Build of 1.1 gives 11,
    /// and .9 gives -11.
    /// </summary>
    private readonly double build;
    private readonly Complexion skin;
    private readonly Cloth cloth;
    private readonly string outfit;
    private readonly SKColor sleeve;
    private readonly SKColor sleeveDark;

    public Body(Character who, House house)
    {
        this.who = who;
        square = who.Square;
        build = (who.Build - 1) * 110;
        // Needs square and build, so it must come after them; a Square of .85 and a Build of 1
        // give 239.1.
        shoulder = 200 + 46 * square + build;
        skin = Complexion.Of(who.Skin);
        cloth = Cloth.Of(house);
        // Only a missing outfit falls back to that of the house. The sleeves depend on the result,
        // so they are chosen afterwards.
        outfit = who.Outfit ?? house.Outfit;
        (sleeve, sleeveDark) = cloth.SleevesOf(outfit);
    }

    /// <summary>
    /// Moves a point of a straight body so that it stands naturally: the front turns to one side, the shoulders tilt, and the weight is on one leg.
    /// </summary>
    public (double X, double Y) Stance(double x, double y)
    {
        // The strength t is 1 at a Turn of 14 and 0 for a figure seen from the front, whose points
        // stay where they are. The factor k grows from 0 at a height of -50 to 1 at 110, which
        // leaves the upper neck unmoved.
        double t = who.Turn / 14, k = Math.Clamp((y + 50) / 160, 0, 1), u = Math.Clamp(y / 700, 0, 1);
        // Eases the change in and out, so that outlines get no kink at 0 and 700; .25 becomes
        // about .16.
        u = u * u * (3 - 2 * u);
        // The first shift is strongest in the middle and ends 240 from it, so the front turns but
        // the outer edges do not. The second pushes the hips the other way. The tilt lowers one
        // shoulder, raises the other and fades out towards 700. At a Turn of 14, the point 0, 350
        // moves to 13, 350.
        return (x + t * 30 * k * Math.Max(0, 1 - x * x / (240 * 240)) - t * 34 * u, y + t * .075 * x * k * (1 - u));
    }

    /// <summary>
    /// Lists the right half from neck to hem and lets Mirror supply the left. Build counts in full
    /// from the waist down but only .9 at the chest.
    /// </summary>
    private Dot[] Torso()
    {
        Dot[] side =
        [
            (46 + 12 * square, -60), (100 + 10 * square, -14), (shoulder - 44, 18), (shoulder - 6, 66), (shoulder - 22, 190),
            (160 + 30 * square + build * .9, 300), (122 + 36 * square + build, 520), (168 + 14 * square + build, 720), (192 + 8 * square + build, 940, 1),
        ];
        return [.. side, .. Mirror(side)];
    }

    /// <summary>
    /// A negative side is the left of the picture. The description must list two arms, or the index
    /// fails.
    /// </summary>
    private string Arm(int side) => who.Arms[side < 0 ? 0 : 1];

    /// <summary>
    /// Not to be confused with Rest: this is true for arms that go behind the back, that one for
    /// poses in front of the coat.
    /// </summary>
    private bool Rests(int side) => Arm(side) is "behind" or "cape";

    public void ArmsBehind(Ink ink)
    {
        foreach (var side in (int[])[-1, 1])
        {
            if (!Rests(side)) continue;
            // The inner points, at 80 and 130, lie within the coat, which has to be drawn later to
            // hide them. The upper arm later covers the elbow end.
            Dot[] fore = [(shoulder + 36, 430), (shoulder + 55, 470), (shoulder + 55, 548), (shoulder + 14, 676), (130, 800), (80, 720), (shoulder - 30, 540)];
            ink.Form(Side(side, fore), Shade.Dark(sleeve, .3),
                () => ink.Fill(Side(side, [(shoulder - 60, 500), (shoulder + 20, 560), (shoulder - 20, 660), (100, 820), (60, 700)]), sleeveDark, .6),
                Rim.Side(side, 7, span));
        }
    }

    public void UpperArms(Ink ink)
    {
        foreach (var side in (int[])[-1, 1])
        {
            // Both outlines start with the same three points, so the shoulder does not depend on
            // the pose. An arm that goes back has its elbow further out, at shoulder + 55 instead
            // of + 40, to meet the forearm from ArmsBehind.
            Dot[] arm = Rests(side)
                ? [(shoulder - 70, 14), (shoulder - 14, 34), (shoulder + 24, 104), (shoulder + 36, 250), (shoulder + 55, 430), (shoulder + 48, 516),
                    (shoulder + 16, 552), (shoulder - 14, 480), (shoulder - 28, 300), (shoulder - 52, 150)]
                : [(shoulder - 70, 14), (shoulder - 14, 34), (shoulder + 24, 104), (shoulder + 32, 250), (shoulder + 40, 410), (shoulder + 24, 516),
                    (shoulder - 24, 530), (shoulder - 52, 440), (shoulder - 44, 300), (shoulder - 60, 150)];
            ink.Form(Side(side, arm), Brush.Down(Shade.Lit(sleeve, .05), Shade.Dark(sleeve, .14)), () =>
            {
                ink.Fill(Side(side, [(shoulder - 80, 120), (shoulder - 10, 200), (shoulder + 4, 380), (shoulder + 20, 580), (shoulder - 60, 560)]),
                    sleeveDark, side > 0 ? .55 : .38);
                // These points need no Side, as they are used only on the right.
                if (side > 0) ink.Fill([(shoulder - 6, 20), (shoulder + 14, 160), (shoulder + 24, 380), (shoulder + 44, 590),
                    (shoulder + 90, 500), (shoulder + 70, 60)], sleeveDark, .35);
                if (Rests(side))
                {
                    ink.Fill(Side(side, Leaf([(shoulder + 50, 470), (shoulder + 16, 500), (shoulder - 10, 480)], 15, .3)), sleeveDark, .55);
                    ink.Fill(Side(side, Leaf([(shoulder + 54, 520), (shoulder + 22, 528), (shoulder - 2, 510)], 10, .3)), sleeveDark, .5);
                }
            }, Rim.Side(side, 9, span));
        }
    }

    public void Neck(Ink ink)
    {
        // Build counts for only .15 here, so a heavy body widens the neck far less than the coat.
        var w = 44 + 13 * square + build * .15;
        ink.Form([(w, -200), (w, -100), (w + 9, -40), (60, 10), (0, 90, 1), (-60, 10), (-w - 9, -40), (-w, -100), (-w, -200)], skin.Base, () =>
        {
            ink.Fill([(-120, -210, 1), (120, -210, 1), (130, 0, 1), (w - 8, -30), (24, -44), (-14, -64), (-w - 10, -100)], skin.Shadow, .85);
            ink.Fill(Leaf([(-56, 8), (-30, 16), (-8, 30)], 7), skin.Shadow, .7);
            ink.Fill(Leaf([(64, 8), (34, 16), (10, 30)], 7), skin.Shadow, .9);
        }, Rim.LampOnly(5, new(-90, -40, 40, 120)));
    }

    public void Scarf(Ink ink)
    {
        if (!who.Has("scarf")) return;
        ink.Form([(40, 20, 1), (104, 10, 1), (132, 200), (128, 430, 1), (56, 440, 1), (58, 220)], cloth.Accent, () =>
        {
            foreach (var y in (double[])[330, 372]) ink.Fill([(20, y, 1), (170, y - 8, 1), (170, y + 14, 1), (20, y + 22, 1)], cloth.Main, .9);
            ink.Fill([(96, 0, 1), (104, 200), (96, 460, 1), (180, 460, 1), (180, 0, 1)], cloth.AccentDark, .55);
        }, Rim.Side(1, 6, span));
        // The wrap comes after the hanging end and reaches down to 84, which hides where that end
        // begins, at 10 to 20.
        ink.Form([(-96, -96), (-40, -60), (30, -58), (98, -100), (128, -30), (100, 44), (0, 84), (-104, 44), (-130, -30)], cloth.Accent, () =>
        {
            ink.Fill([(10, -120, 1), (50, -30), (20, 100, 1), (200, 90, 1), (200, -120, 1)], cloth.AccentDark, .5);
            ink.Fill(Leaf([(-120, -20), (-30, 34), (90, 10)], 15, .5), cloth.AccentDark, .7);
            ink.Fill(Leaf([(-104, -60), (-10, -14), (100, -50)], 10, .5), cloth.AccentDark, .6);
        }, Rim.Both(7, new(-200, -40, 40, 200)));
    }

    private void Button(Ink ink, double x, double y, double r = 8)
    {
        (x, y) = ink.Place(x, y);
        // The position is mapped once, before the offsets are added, so the three discs keep their
        // arrangement wherever the button sits.
        ink.Disc(x, y + 2.5, r, cloth.Dark);
        ink.Disc(x, y, r, cloth.Metal);
        ink.Disc(x + r * .2, y + r * .25, r * .6, cloth.MetalDark, .5);
    }

    private static void Gem(Ink ink, double x, double y, double r, SKColor metal, SKColor stone)
    {
        (x, y) = ink.Place(x, y);
        ink.Disc(x, y, r, metal);
        ink.Disc(x, y, r * .66, Shade.Dark(stone, .2));
        // The glint reaches about .53 of the radius from the centre, so it stays within the stone,
        // which fills .66.
        ink.Disc(x - r * .22, y - r * .25, r * .2, "#ffffff", .85);
    }
}
