/*
 * Builds the jointed puppet of a character for one of three occasions: a fight, with the held
 * thing in its hand, leisure, with a set of pastimes, or the night. A factory method creates a
 * figure, whose constructor settles head, clothes and skin, and Parts then lists the puppet's
 * parts, each with its parent, its joint and the delegate that draws it. These delegates read the
 * figure's read-only fields. Joints and outlines share one coordinate space for the whole figure,
 * so a joint can't be moved without the outline that begins there.
 */
using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>
/// The small figures that walk, fight and live on the campus. Their heads are the same as in the portraits, but large in relation to the body.
/// </summary>
public sealed class SmallFigure
{
    /// <summary>
    /// Torso, FromBehind and Nightgown share this span, so the rim is laid out alike on the body
    /// from the front, from behind and at night. Its values rise from left to right, around a chest
    /// that reaches from 172 to 256.
    /// </summary>
    private static readonly RimSpan trunk = new(150, 195, 240, 280);

    private readonly Character who;
    private readonly Head head;
    private readonly Cloth cloth;
    private readonly Complexion skin;
    private readonly string outfit;
    private readonly SKColor sleeve;
    private readonly SKColor sleeveDark;
    /// <summary>
    /// True for the capelet alone. It changes three things together: the colour of the legs, the
    /// length of the body, and the place of the outer clothes, which then lie over the near arm.
    /// </summary>
    private readonly bool skirt;
    private readonly Occasion occasion;

    private SmallFigure(Character who, House house, Occasion occasion)
    {
        (this.who, this.occasion) = (who, occasion);
        head = new Head(who, house, small: true);
        cloth = occasion == Occasion.Night ? NightCloth(house) : Cloth.Of(house);
        skin = Complexion.Of(who.Skin);
        // A character's own outfit wins over that of the house, and the night overrules both. This
        // has to be settled before the skirt and the sleeves, because both are derived from it.
        outfit = occasion == Occasion.Night ? "nightgown" : who.Outfit ?? house.Outfit;
        skirt = outfit == "capelet";
        (sleeve, sleeveDark) = cloth.SleevesOf(outfit);
    }

    /// <summary>
    /// Decides the clothes, the covering of the legs and what the near hand carries.
    /// </summary>
    private enum Occasion
    {
        Fight,
        Leisure,
        Night,
    }

    public static Puppet Of(Character who, House house) => new(new SmallFigure(who, house, Occasion.Fight).Parts());

    /// <summary>The figure without its weapon. During some moves, it holds a book, a cup or a quill.</summary>
    public static Puppet Studying(Character who, House house) => new(new SmallFigure(who, house, Occasion.Leisure).Parts());

    /// <summary>The figure in a nightgown and a nightcap, with a pillow.</summary>
    public static Puppet InNightClothes(Character who, House house) =>
        new(new SmallFigure(who with { Holds = "pillow", Arms = ["behind", "behind"], Wears = [.. who.Wears.Except(["beret", "cap", "headband", "scarf"])] },
            house, Occasion.Night).Parts());

    /// <summary>
    /// Lists the parts from the back to the front: far limbs, body, held things, near arm, head.
    /// Parts with the same name are variants of one part, told apart by the last argument. Parents
    /// are given by name and may come later in the list, as with the cape, which names the torso
    /// before it is added.
    /// </summary>
    private PuppetPart[] Parts()
    {
        // Shadow, upper legs and torso have no parent, so the torso isn't the root of the whole
        // figure, only of the head, the arms and what they carry.
        List<PuppetPart> parts = [new("Shadow", null, 210, 580, ink => ink.Oval(208, 582, 92, 11, "#0a0620", .45))];
        if (who.Arms.Contains("cape") || outfit == "robe") parts.Add(new("Cape", "Torso", 225, 292, Cape));
        // The hair at the back belongs to the head but is listed before the torso, so that it lies
        // behind the shoulders.
        parts.Add(new("HairBack", "Head", 205, 288, AsHead(head.HairBack)));
        Arm(parts, "Far", 180, far: true);
        Leg(parts, "Far", 190, far: true);
        Leg(parts, "Near", 236, far: false);
        parts.Add(new("Torso", null, 214, 425, occasion == Occasion.Night ? Nightgown : Torso, "Front"));
        // The body needs both variants even at night, when the same nightgown serves for the front
        // and the back.
        parts.Add(new("Torso", null, 214, 425, occasion == Occasion.Night ? Nightgown : FromBehind, "Back"));
        // The outer clothes are added here or after the near arm, but not twice, because the two
        // conditions exclude each other. A scarf alone stays beneath the arm, while a capelet
        // covers the shoulder and brings its scarf along.
        if (!skirt && who.Has("scarf")) Outer(parts);
        if (occasion == Occasion.Leisure) InHand(parts);
        else if (Held.Of(who.Holds, cloth, 235, 431, "ArmLowerNear") is { } held) parts.Add(held);
        Arm(parts, "Near", 246, far: false);
        if (skirt) Outer(parts);
        // Each pair becomes a complete head with its own expression. The loop variable is new in
        // each round, so every delegate keeps its own look.
        foreach (var (choice, look) in ((string, Look)[])[("Front", Look.Neutral), ("Blink", Look.Of("Closed")), ("Happy", Look.Of("Laugh")),
            ("Hurt", Look.Of("Worried")), ("Fierce", Look.Of("Angry"))])
        {
            parts.Add(new("Head", "Torso", 205, 288, AsHead(ink => Face(ink, look)), choice));
        }
        parts.Add(new("Head", "Torso", 205, 288, AsHead(head.FromBehind), "Back"));
        // The cap is drawn in the figure's coordinates, without AsHead, and follows the head as
        // its parent. InNightClothes takes other headwear off beforehand, so the two don't
        // overlap.
        if (occasion == Occasion.Night) parts.Add(new("Cap", "Head", 214, 130, Nightcap));
        return [.. parts];
    }

    /// <summary>
    /// Hangs the things for leisure on the near hand. Its centre is at 235, 431, because Arm draws
    /// the hand 11 to the left of the near shoulder at 246.
    /// </summary>
    private void InHand(List<PuppetPart> parts)
    {
        // The first variant is shown whenever a move needs none of the others. It must have a visible part, so it is a nearly transparent dot.
        parts.Add(new("Upright", "ArmLowerNear", 235, 431, static ink => ink.Box(234, 430, 3, 3, "#000000", .02), "Front"));
        // The name of the pastime becomes the name of the variant, so a move has to ask for it by
        // exactly that name.
        foreach (var (pastime, draw) in Pastimes.All)
            parts.Add(new("Upright", "ArmLowerNear", 235, 431, ink => draw(ink, cloth), pastime));
    }

    /// <summary>The clothes over the coat, from the front and from behind.</summary>
    private void Outer(List<PuppetPart> parts)
    {
        parts.Add(new("Front", "Torso", 214, 425, Front, "Front"));
        parts.Add(new("Front", "Torso", 214, 425, OuterFromBehind, "Back"));
    }

    /// <summary>
    /// Paints from the skin outwards: the front hair falls over the eyes, the brows stay visible on
    /// top of the hair, and worn things cover everything else.
    /// </summary>
    private void Face(Ink ink, Look look)
    {
        head.Face(ink);
        head.Whiskers(ink);
        head.Nose(ink);
        head.Eyes(ink, look);
        head.Mouth(ink, look.Mouth, look.Corner);
        head.Behind(ink);
        head.HairFront(ink);
        head.Brows(ink, look);
        head.Worn(ink);
    }

    /// <summary>
    /// Fits a drawing in the head's own coordinates onto the body at half size. The head's origin
    /// lands on 205, 208, and its point 0, 160 lands on 205, 288, the joint at the neck, since 208
    /// + 160 × .5 = 288. Restoring the canvas keeps the later parts from being shrunk too.
    /// </summary>
    private static Action<Ink> AsHead(Action<Ink> draw) => ink =>
    {
        ink.Canvas.Save();
        ink.Canvas.Translate(205, 208);
        ink.Canvas.Scale(.5f);
        draw(ink);
        ink.Canvas.Restore();
    };

    /// <summary>
    /// Adds an upper and a lower leg around the hip at x. The foot reaches 36 to the left but only
    /// 17 to the right, so the figure faces left. The far leg is darker, which sets it apart from
    /// the near one.
    /// </summary>
    private void Leg(List<PuppetPart> parts, string name, double x, bool far)
    {
        var shade = far ? .3 : 0;
        // Legs are bare at night, a dark tone based on the skin under the capelet, and trousers in
        // the colour of the cloth otherwise.
        var colour = Shade.Dark(occasion == Occasion.Night ? skin.Base : skirt ? Shade.Mix(skin.Base, "#2a1c48", .72)
            : Shade.Mix(cloth.Dark, "#20183c", .4), shade);
        parts.Add(new("LegUpper" + name, null, x, 425, ink => ink.Fill(Limb(x, 425, 19, x - 2, 490, 15), colour)));
        // The knee's joint is at 489, between the end of the upper leg at 490 and the start of the
        // lower one at 488. This small overlap keeps the leg closed when it bends.
        parts.Add(new("LegLower" + name, "LegUpper" + name, x - 2, 489, occasion == Occasion.Night ? Slippered : ink =>
        {
            var boot = Shade.Dark(Shade.Of("#5a3c40"), far ? .35 : 0);
            ink.Fill(Limb(x - 2, 488, 15, x, 552, 12), colour);
            ink.Form([(x + 15, 516, 1), (x + 16, 566), (x + 17, 580, 1), (x - 36, 580, 1), (x - 35, 566), (x - 16, 550), (x - 16, 516, 1)], boot, () =>
            {
                ink.Box(x - 40, 573, 60, 17, Shade.Dark(cloth.MetalDark, shade));
                ink.Box(x - 20, 514, 40, 10, Shade.Lit(boot, .15));
                ink.Fill([(x + 2, 510, 1), (x + 4, 560), (x - 8, 574, 1), (x + 30, 574, 1), (x + 30, 510, 1)], Shade.Ink, .3);
            }, Rim.Side(far ? -1 : 1, 4, new(x - 24, x - 4, x + 2, x + 20), .8));
        }));

        void Slippered(Ink ink)
        {
            var wool = Shade.Dark(cloth.Accent, shade);
            ink.Fill(Limb(x - 2, 488, 14, x, 556, 11), colour);
            ink.Form([(x + 15, 552, 1), (x + 17, 572), (x + 14, 581, 1), (x - 34, 581, 1), (x - 38, 568), (x - 22, 556), (x - 8, 552, 1)], wool,
                () => ink.Box(x - 40, 574, 60, 10, Shade.Dark(wool, .35)));
            ink.Disc(x - 26, 560, 8, Shade.Dark(Shade.Of("#fbf6ec"), shade));
        }
    }

    /// <summary>
    /// Adds the lower arm before the upper one, so the upper sleeve covers the elbow. Both use the
    /// same shading and rim, which lets the sleeve run on without a visible break.
    /// </summary>
    private void Arm(List<PuppetPart> parts, string name, double x, bool far)
    {
        var shade = far ? .34 : 0;
        var colour = Shade.Dark(sleeve, shade);
        // The elbows point outwards: for the near arm from 246 to 256, for the far arm from 180 to
        // 174.
        var elbow = far ? x - 6 : x + 10;
        var rim = Rim.Side(far ? -1 : 1, 4, new(x - 24, x - 6, x + 4, x + 26), .8);
        void Inside(Ink ink) => ink.Fill([(x + 6, 300), (elbow + 4, 370), (x + 2, 430), (x + 60, 430), (x + 60, 300)], sleeveDark, .4);
        parts.Add(new("ArmLower" + name, "ArmUpper" + name, elbow, 370, ink =>
        {
            // The hand comes first, then the sleeve over the wrist, and the cuff last over the
            // sleeve's end.
            ink.Oval(x - 11, 431, 12, 13.5, Shade.Mix(skin.Base, skin.Shadow, far ? .7 : .1));
            ink.Form(Limb(elbow, 370, 15, x - 8, 414, 12), colour, () => Inside(ink), rim);
            ink.Fill([(x - 23, 408, 1), (x + 4, 413, 1), (x + 1, 426, 1), (x - 25, 420, 1)],
                Shade.Dark(outfit == "vest" ? cloth.Main : cloth.Accent, far ? .25 : 0));
        }));
        parts.Add(new("ArmUpper" + name, "Torso", x, 318, ink => ink.Form(Limb(x, 318, 18, elbow, 370, 15), colour, () => Inside(ink), rim)));
    }

    private void Torso(Ink ink)
    {
        // Long coats end at 492, the capelet's dress at 478 and everything else at 446. The long
        // ones flare by 20 on each side instead of 4, so a robe is 124 wide at the hem and a
        // blazer 92. FromBehind repeats this line and the outline, and both must change together,
        // or the figure changes its shape when it turns.
        double hem = outfit is "highcoat" or "overcoat" or "robe" ? 492 : skirt ? 478 : 446, flare = hem > 460 ? 20 : 4;
        Brush wool = outfit is "vest" or "apron"
            ? Brush.Down(Shade.Lit(cloth.Main, .1), Shade.Dark(cloth.Main, .1))
            : Brush.Down(Shade.Lit(cloth.Main, .08), Shade.Dark(cloth.Main, .15));
        ink.Form([(196, 290), (232, 290), (256, 308), (254, 350), (246, 385), (256 + flare * .6, 430), (256 + flare, hem, 1), (214, hem + 7),
            (172 - flare, hem, 1), (174 - flare * .6, 430), (180, 385), (172, 345), (174, 308)], wool, () =>
        {
            ink.Fill([(222, 280, 1), (226, 400), (216, 500, 1), (320, 500, 1), (320, 280, 1)], cloth.Dark, .45);
            if (outfit == "apron") ink.Box(150, 380, 130, 90, Shade.Mix(Shade.Of("#e7d9c4"), cloth.Main, .12));
            // A sweater has two bands in place of the belt. Its neckline further down ends at 322
            // instead of 366, so that it stays above the bands, which start at 340.
            if (outfit == "sweater")
            {
                ink.Box(150, 340, 130, 12, cloth.Accent);
                ink.Box(150, 357, 130, 5, cloth.Accent);
            }
            else
            {
                ink.Box(150, 384, 130, 14, outfit is "highcoat" or "capelet" or "apron" ? Shade.Dark(cloth.Accent, .1) : cloth.Dark, .9);
            }
            if (outfit is "blazer" or "vest" or "sweater" or "apron" or "robe")
            {
                ink.Fill([(178, 280, 1), (194, outfit == "sweater" ? 322 : 366, 1), (224, 280, 1)], cloth.Shirt);
                ink.Fill([(190, 290, 1), (202, 290, 1), (201, 320), (195, outfit == "sweater" ? 320 : 362, 1), (189, 320)], cloth.Accent);
            }
            else
            {
                // Outfits without an open collar get two columns of three buttons.
                foreach (var x in (double[])[186, 208]) foreach (var y in (double[])[330, 350, 370]) ink.Disc(x, y, 3.6, cloth.Metal);
            }
        }, Rim.Both(5, trunk));
    }

    /// <summary>
    /// Derives the night colours from the house's accent, mixed with cream in two strengths, so
    /// that the houses still differ in bed.
    /// </summary>
    private static Cloth NightCloth(House house)
    {
        var day = Cloth.Of(house);
        return new(Shade.Mix(day.Accent, "#f6f0e4", .5), Shade.Mix(day.Accent, "#f6f0e4", .12), Shade.Of("#fbf6ec"), Shade.Of("#fbf6ec"));
    }

    private void Nightgown(Ink ink)
    {
        ink.Form([(196, 290), (232, 290), (256, 308), (256, 350), (252, 395), (268, 460), (282, 520, 1), (214, 530), (148, 520, 1), (162, 460), (178, 395),
            (172, 345), (174, 308)], Brush.Down(cloth.Main, Shade.Dark(cloth.Main, .16)), () =>
        {
            // Seven stripes spread with the gown: the outermost is 33 from the middle at the top
            // and 63 at the bottom.
            for (var stripe = -3; stripe <= 3; stripe++)
                ink.Fill(Leaf([(214 + stripe * 11, 280), (214 + stripe * 15, 400), (214 + stripe * 21, 540)], 8, .7), cloth.Accent, .75);
            ink.Fill([(226, 280, 1), (232, 400), (226, 540, 1), (320, 540, 1), (320, 280, 1)], cloth.Dark, .22);
            ink.Box(140, 508, 150, 24, cloth.Shirt, .9);
        }, Rim.Both(5, trunk));
        ink.Form([(178, 292), (214, 304), (250, 292), (246, 318), (212, 326), (182, 318)], cloth.Shirt);
    }

    /// <summary>The nightcap, which hangs to the side that is turned away from the player.</summary>
    private void Nightcap(Ink ink)
    {
        ink.Form([(122, 150, 1), (128, 92), (168, 42), (232, 26), (300, 52), (338, 120), (352, 208, 1), (338, 214, 1), (318, 168), (298, 138, 1), (298, 156, 1),
            (232, 140), (160, 142)], Brush.Across(Shade.Lit(cloth.Accent, .12), Shade.Dark(cloth.Accent, .18)), () =>
        {
            foreach (var fold in (Dot[][])[[(180, 30), (168, 90), (180, 150)], [(232, 20), (236, 90), (232, 160)], [(290, 40), (322, 110), (346, 210)]])
                ink.Fill(Leaf(fold, 16, .6), cloth.Main, .8);
        }, Rim.Both(6, new(120, 190, 260, 350)));
        // The brim is drawn after the cap to hide its lower edge, and the bobble after both, on
        // the tip that hangs down at the right.
        ink.Form([(112, 146), (160, 126), (232, 122), (302, 140), (306, 168), (232, 156), (160, 158), (114, 178)],
            Brush.Down(cloth.Shirt, Shade.Of("#cfd6de")));
        ink.Disc(345, 220, 21, Brush.Down(cloth.Shirt, Shade.Of("#cfd6de")));
    }

    private void FromBehind(Ink ink)
    {
        double hem = outfit is "highcoat" or "overcoat" or "robe" ? 492 : skirt ? 478 : 446, flare = hem > 460 ? 20 : 4;
        ink.Form([(196, 290), (232, 290), (256, 308), (254, 350), (246, 385), (256 + flare * .6, 430), (256 + flare, hem, 1), (214, hem + 7),
            (172 - flare, hem, 1), (174 - flare * .6, 430), (180, 385), (172, 345), (174, 308)],
            Brush.Down(Shade.Lit(cloth.Main, .04), Shade.Dark(cloth.Main, .2)), () =>
            {
                ink.Fill([(222, 280, 1), (226, 400), (216, 500, 1), (320, 500, 1), (320, 280, 1)], cloth.Dark, .45);
                ink.Fill(Leaf([(214, 400), (212, 450), (213, hem + 8)], 6, .8), cloth.Dark, .8);
                if (outfit == "sweater") ink.Box(150, 340, 130, 12, cloth.Accent);
                ink.Box(150, 384, 130, 12, outfit == "apron" ? Shade.Of("#e7d9c4") : cloth.Dark, .9);
                if (outfit == "apron") ink.Fill([(200, 384), (176, 372), (180, 404), (206, 394), (236, 406), (240, 374)], "#e7d9c4");
            }, Rim.Both(5, trunk));
        // The cape that Parts lists lies behind the torso, so a view from behind has to draw it
        // once more on top. The condition must match the one in Parts.
        if (who.Arms.Contains("cape") || outfit == "robe") Cape(ink);
    }

    /// <summary>
    /// The capelet has the same outline as in Front. The scarf lacks its hanging end here, which is
    /// visible only from the front.
    /// </summary>
    private void OuterFromBehind(Ink ink)
    {
        if (skirt)
            ink.Form([(196, 288), (234, 288), (268, 318), (276, 372, 1), (214, 384), (156, 372, 1), (162, 318)], Shade.Lit(cloth.Main, .05), () =>
            {
                ink.Fill([(150, 362), (214, 374), (280, 362), (280, 369), (214, 381), (150, 369)], cloth.Metal);
                ink.Fill([(226, 280, 1), (236, 390, 1), (300, 390, 1), (300, 280, 1)], cloth.Dark, .4);
            }, Rim.Both(4, new(150, 200, 220, 280)));
        if (who.Has("scarf"))
            ink.Form([(170, 290), (214, 300), (258, 290), (262, 314), (212, 326), (168, 314)], cloth.Accent, null, Rim.Both(4, new(150, 200, 220, 280)));
    }

    /// <summary>
    /// Draws the capelet, the scarf or both. The scarf comes second, so it lies over the capelet's
    /// collar.
    /// </summary>
    private void Front(Ink ink)
    {
        if (skirt)
        {
            ink.Form([(196, 288), (234, 288), (268, 318), (276, 372, 1), (214, 384), (156, 372, 1), (162, 318)], Shade.Lit(cloth.Main, .1), () =>
            {
                ink.Fill([(150, 362), (214, 374), (280, 362), (280, 369), (214, 381), (150, 369)], cloth.Metal);
                ink.Fill([(226, 280, 1), (236, 390, 1), (300, 390, 1), (300, 280, 1)], cloth.Dark, .4);
            }, Rim.Both(4, new(150, 200, 220, 280)));
            ink.Fill([(176, 300), (198, 306), (220, 300), (216, 318), (198, 311), (180, 318)], cloth.Accent);
            ink.Disc(198, 309, 5, cloth.Metal);
        }
        if (!who.Has("scarf")) return;
        ink.Form([(170, 290), (214, 304), (258, 290), (262, 314), (212, 332), (168, 314)], cloth.Accent, null, Rim.Both(4, new(150, 200, 220, 280)));
        ink.Form([(236, 316, 1), (258, 312, 1), (268, 392, 1), (244, 396, 1)], cloth.AccentDark, null, Rim.Side(1, 3, new(150, 200, 220, 280)));
    }

    /// <summary>
    /// The cape reaches to 322, far beyond the body's right side, because that is the side behind a
    /// figure that faces left.
    /// </summary>
    private void Cape(Ink ink) =>
        ink.Form([(200, 292), (250, 292), (282, 340), (300, 430), (322, 524, 1), (270, 510), (232, 528, 1), (190, 420)], Shade.Mix(cloth.Main, cloth.Dark, .35),
            () => ink.Fill(Leaf([(244, 320), (272, 420), (290, 530)], 12, .7), cloth.Dark, .7), Rim.Side(1, 6, new(150, 200, 240, 310)));
}
