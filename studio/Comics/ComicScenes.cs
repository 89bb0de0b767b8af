using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>
/// The pictures of the opening comic, each as wide as a screen. Moving things are drawn separately, and the game and the films lay them over the pictures.
/// </summary>
public static class ComicScenes
{
    private static readonly SKColor paper = Shade.Of("#eef3f0");
    private static readonly SKColor wool = Shade.Of("#24384c");

    public static readonly (string Name, int Height, Action<Ink, Cast> Draw)[] All =
    [
        ("Valley", 660, (ink, _) => Valley(ink)),
        ("Island", 1560, (ink, _) => Island(ink)),
        ("Sheep", 780, (ink, _) => Sheep(ink)),
        ("Lamps", 1300, (ink, _) => Lamps(ink)),
        ("DarkLamp", 1300, (ink, _) => DarkLamp(ink)),
        ("Wesley", 1560, (ink, cast) => Person(ink, cast, "CharWesAcademy", "academy", "Worried", 540, 470)),
        ("Bridge", 1300, Bridge),
        ("Launch", 1300, (ink, _) => Launch(ink)),
        ("Steps", 1300, (ink, _) => Steps(ink)),
        // The picture for this panel until its film plays.
        ("River", 1560, (ink, _) => { River(ink); PaperBoat(ink, 560, 930, 1); Reeds(ink); }),
        ("Answer", 1300, (ink, _) => Answer(ink)),
        ("Trunk", 1560, (ink, _) => Trunk(ink)),
        ("Jetty", 620, Jetty),
        ("Bell", 900, (ink, _) => Bell(ink)),
        ("Rings", 900, (ink, _) => Rings(ink)),
        ("Garret", 1560, (ink, cast) => Garret(ink, cast)),
        ("Bench", 1300, Bench),
        ("SeatLin", 1000, (ink, cast) => Seat(ink, cast, "CharLinAcademy")),
        ("SeatWes", 1000, (ink, cast) => Seat(ink, cast, "CharWesAcademy")),
        ("SeatQui", 1000, (ink, cast) => Seat(ink, cast, "CharQuiAcademy")),
        ("SeatCas", 1000, (ink, cast) => Seat(ink, cast, "CharCasAcademy")),
        ("OthersLin", 1300, (ink, cast) => Others(ink, cast, "CharLinAcademy")),
        ("OthersWes", 1300, (ink, cast) => Others(ink, cast, "CharWesAcademy")),
        ("OthersQui", 1300, (ink, cast) => Others(ink, cast, "CharQuiAcademy")),
        ("OthersCas", 1300, (ink, cast) => Others(ink, cast, "CharCasAcademy")),
        ("BoatLin", 1560, (ink, cast) => Person(ink, cast, "CharLinAcademy", "lake", "Neutral", 540, 470)),
        ("BoatWes", 1560, (ink, cast) => Person(ink, cast, "CharWesAcademy", "lake", "Worried", 540, 470)),
        ("BoatQui", 1560, (ink, cast) => Person(ink, cast, "CharQuiAcademy", "lake", "Smug", 540, 470, writes: true)),
        ("BoatCas", 1560, (ink, cast) => Person(ink, cast, "CharCasAcademy", "fog", "Neutral", 540, 470)),
        ("Spoon", 1300, (ink, _) => Gift(ink, 401, Spoon)),
        ("Match", 1300, (ink, _) => Gift(ink, 402, Match)),
        ("Pencil", 1300, (ink, _) => Gift(ink, 403, Pencil)),
        ("CatBell", 1300, (ink, _) => Gift(ink, 404, CatBell)),
    ];

    /// <summary>The academy on its hill, which has become an island.</summary>
    private static void Academy(Nightscape n, double x, double ground, double s)
    {
        void House(double dx, double w, double h, Nightscape.Roof roof, double rise, string wall, double far, bool clock = false) =>
            n.House(x + dx * s, ground, w * s, h * s, roof, rise * s, wall, far, .55, Math.Max(6, 15 * s), clock);
        House(-250, 60, 190, Nightscape.Roof.Spire, 90, "#2a4a5c", .4);
        House(190, 64, 210, Nightscape.Roof.Spire, 100, "#2a4a5c", .4);
        House(-200, 150, 150, Nightscape.Roof.Gable, 70, "#24424f", .3);
        House(60, 150, 170, Nightscape.Roof.Gable, 80, "#24424f", .3);
        House(-50, 100, 330, Nightscape.Roof.Spire, 150, "#1f3a4a", .2, clock: true);
        House(-120, 110, 110, Nightscape.Roof.Gable, 56, "#1d3646", .14);
        House(30, 110, 120, Nightscape.Roof.Gable, 60, "#1d3646", .14);
    }

    private static void Valley(Ink ink)
    {
        var n = new Nightscape(ink, 201, "#4a7080");
        n.Sky("#0a1a2c", "#24506a", "#8a8f80", 500, 90);
        n.Moon(860, 150, 62);
        n.Cloud(260, 200, 520, 60, "#4a7080", .5);
        n.Hills(430, 110, "#24485a", .55);
        ink.Fill([(180, 700, 1), (300, 520), (430, 452), (650, 450), (800, 520), (920, 700, 1)], Brush.Down(Shade.Of("#31564f"), Shade.Of("#16302f")));
        Academy(n, 545, 470, .82);
        n.Haze(380, 560, .3);
        ink.Fill([(-60, 560, 1), (200, 520), (540, 552), (860, 520), (1140, 556, 1), (1140, 760, 1), (-60, 760, 1)],
            Brush.Down(Shade.Of("#3d6450"), Shade.Of("#14302c")));
        ink.Fill(Leaf([(560, 500), (530, 548), (600, 600), (540, 700)], 34, .8), "#c9b98c", .5);
        foreach (var (x, y, s) in ((double, double, double)[])[(210, 592, .22), (296, 602, .24), (850, 598, .24)])
            OneSheep(ink, x, y, s, 1);
        n.Firs(548, 90, "#1d4440", .25, -20, 150);
        n.Firs(552, 100, "#1d4440", .25, 940, 1100);
        n.Vignette(.2);
    }

    private static void Island(Ink ink)
    {
        const double water = 720;
        var n = new Nightscape(ink, 202, "#4a7080");
        void Above()
        {
            var a = new Nightscape(ink, 203, "#4a7080");
            a.Sky("#081626", "#1d4660", "#7f8a84", water, 140);
            a.Moon(760, 250, 96);
            a.Cloud(250, 330, 620, 70, "#3f6478", .5);
            a.Hills(640, 90, "#20455a", .55);
            ink.Fill([(150, water, 1), (230, water - 40), (330, water - 62), (560, water - 74), (800, water - 58), (900, water - 30), (960, water, 1)],
                Brush.Down(Shade.Of("#31504e"), Shade.Of("#10242a")));
            Academy(a, 545, water - 58, 1.12);
            a.Haze(560, water, .22, Shade.Of("#8a8a78"));
        }
        Above();
        n.Water(water, Above, "#0a2030", 760);
        foreach (var x in (double[])[430, 520, 600, 690]) n.Light(x, water + 90, 40, 230, Shade.Of("#f0a858"), .35);
        n.Wash(1080, 1560, (0, Shade.Of("#081a28").WithAlpha(0)), (.55, Shade.Of("#081a28")), (1, Shade.Of("#061420")));
        // The treetops of the flooded valley.
        foreach (var (x, y, h) in ((double, double, double)[])[(96, 930, 150), (196, 968, 210), (930, 1010, 190)])
        {
            n.Fir(x, y, h, "#1f4a48", .1);
            ink.Oval(x, y - 4, h * .36, 13, "#14303f");
            ink.Fill(Leaf([(x - h * .42, y - 6), (x, y + 2), (x + h * .42, y - 6)], 7), "#cfe3ea", .5);
        }
        n.Vignette(.5);
    }

    private static void Sheep(Ink ink)
    {
        var n = new Nightscape(ink, 204, "#4a7080");
        n.Wash(0, 540, (0, Shade.Of("#17364c")), (1, Shade.Of("#4d7482")));
        for (var i = 0; i < 40; i++) ink.Fill(Leaf([(n.Pick(-50, 1000), 120 + i * 9), (n.Pick(300, 1100), 121 + i * 9)], 5), "#cfe3e4", .16);
        ink.Fill([(-60, 520, 1), (300, 470), (700, 480), (1140, 450, 1), (1140, 820, 1), (-60, 820, 1)], Brush.Down(Shade.Of("#45705a"), Shade.Of("#15302c")));
        OneSheep(ink, 250, 560, .9, 1);
        OneSheep(ink, 830, 570, .86, -1);
        OneSheep(ink, 545, 640, 1.12, 1);
        n.Grass(790, 90, 90, Shade.Of("#24503f"));
    }

    /// <param name="side">1 looks to the right.</param>
    private static void OneSheep(Ink ink, double x, double y, double s, int side) =>
        ink.Within(SKMatrix.CreateScaleTranslation((float)(s * side), (float)s, (float)x, (float)y), () =>
        {
            foreach (var leg in (double[])[-76, -40, 44, 78]) ink.Box(leg - 9, 60, 18, 74, "#2b2636", 1, 7);
            foreach (var (dx, dy, r) in ((double, double, double)[])[(-90, 0, 62), (-40, -44, 66), (30, -48, 70),
                (88, -14, 62), (60, 40, 60), (-50, 40, 62), (0, 8, 88)])
            {
                ink.Disc(dx, dy, r, Brush.Down(Shade.Of("#e9eee8"), Shade.Of("#9fb2ba")));
            }
            ink.Oval(138, -42, 46, 58, Brush.Down(Shade.Of("#4a4152"), Shade.Of("#2a2434")));
            ink.Fill(Leaf([(104, -74), (70, -66), (52, -46)], 26), "#3c3446");
            ink.Fill(Leaf([(172, -78), (204, -72), (222, -52)], 26), "#3c3446");
            ink.Disc(112, -92, 30, "#e9eee8");
            ink.Disc(146, -100, 32, "#e9eee8");
            foreach (var eye in (double[])[122, 158])
            {
                ink.Oval(eye, -50, 9, 10, "#f4efdf");
                ink.Disc(eye + 2, -49, 5, "#191426");
            }
        });

    private static void Wall(Nightscape n)
    {
        n.Wash(0, Nightscape.Height, (0, Shade.Of("#152c3c")), (1, Shade.Of("#0b1824")));
        for (var row = 0; row < 22; row++)
            for (var c = -1; c < 8; c++)
                n.Ink.Box(c * 164 + row % 2 * 82 + n.Pick(-3, 3), row * 74, 158, 69, row % 3 == c % 3 ? "#6f93a4" : "#050b14", n.Pick(.04, .14), 9);
    }

    private static void WallLamp(Nightscape n, double x, double y, double s, bool lit)
    {
        var ink = n.Ink;
        var iron = Shade.Of("#0a111c");
        if (lit) n.Light(x, y, 330 * s, 330 * s, Shade.Of("#ef9c40"), .6);
        ink.Line(FormattableString.Invariant($"M{x - 92 * s} {y - 120 * s}Q{x} {y - 190 * s} {x} {y - 96 * s}"), iron, 13 * s);
        ink.Box(x - 112 * s, y - 170 * s, 24 * s, 100 * s, iron, 1, 8 * s);
        ink.Fill([(x - 62 * s, y - 60 * s, 1), (x + 62 * s, y - 60 * s, 1), (x + 42 * s, y + 76 * s, 1), (x - 42 * s, y + 76 * s, 1)],
            lit ? Brush.Down(Shade.Of("#ffe6ae"), Shade.Of("#ffb050")) : Brush.Down(Shade.Of("#3f5f70"), Shade.Of("#16293a")));
        if (lit) ink.Oval(x, y + 16 * s, 24 * s, 42 * s, Brush.Glow(Shade.Of("#fffbe8")));
        else ink.Fill(Leaf([(x - 34 * s, y - 50 * s), (x - 26 * s, y + 66 * s)], 14 * s), "#9fc0d0", .5);
        ink.Fill([(x - 78 * s, y - 56 * s, 1), (x - 22 * s, y - 104 * s), (x + 22 * s, y - 104 * s), (x + 78 * s, y - 56 * s, 1)], iron);
        foreach (var k in (double[])[-58, -5, 50]) ink.Fill([(x + k * s, y - 60 * s, 1), (x + (k + 9) * s, y - 60 * s, 1),
            (x + (k * .68 + 7) * s, y + 78 * s, 1), (x + k * .68 * s, y + 78 * s, 1)], iron);
        ink.Box(x - 50 * s, y + 74 * s, 100 * s, 16 * s, iron, 1, 5 * s);
        ink.Box(x - 30 * s, y + 108 * s, 60 * s, 30 * s, Brush.Down(Shade.Of("#c9a060"), Shade.Of("#7a5a34")), lit ? 1 : .6, 6 * s);
        foreach (var k in (double[])[-16, 0, 16]) ink.Box(x + (k - 3) * s, y + 115 * s, 6 * s, 16 * s, "#2a1c20", .8, 2 * s);
    }

    private static void Lamps(Ink ink)
    {
        var n = new Nightscape(ink, 211, "#3f6478");
        Wall(n);
        foreach (var (row, s) in ((double, double)[])[(180, .62), (560, .86), (1010, 1.14)])
            for (var x = row % 7 * 18 + 110.0; x < 1120; x += 300 * s) WallLamp(n, x, row, s, true);
        n.Vignette(.3);
    }

    private static void DarkLamp(Ink ink)
    {
        var n = new Nightscape(ink, 212, "#3f6478");
        Wall(n);
        WallLamp(n, 40, 420, 1.5, true);
        n.Light(760, 200, 700, 700, Shade.Of("#7fa8c8"), .2);
        WallLamp(n, 620, 640, 2.5, false);
        // A spider's web.
        ink.Line("M560 380L480 250M560 380L430 330M520 316Q486 318 484 338M500 284Q452 290 452 322", Shade.Of("#cfe3f4"), 3, .5);
        n.Vignette(.3);
    }

    private static void Person(Ink ink, Cast cast, string key, string place, string look, double x, double top, bool writes = false)
    {
        ink.Blurred(4, () =>
            ink.Within(SKMatrix.CreateScaleTranslation(1.04f, 1.04f, -22, -560), () => (Places.All.GetValueOrDefault(place) ?? SeasonPlaces.All[place])(ink)));
        ink.Box(0, 0, 1080, 1560, Brush.Down(Shade.Of("#0a1420").Faded(.1), Shade.Of("#0a1020").Faded(.6)));
        var (who, house) = cast.Find(key);
        if (writes) who = who with { Arms = ["book", "behind"] };
        ink.Disc(x, top + 480, 460, Brush.Glow(house.Backdrop, .3));
        ink.Moved(x - 540, top - 130, () => new Portrait(who, house).Draw(ink, Look.Of(look)));
        ink.Oval(0, 1560, 760, 560, Brush.Glow(Shade.Of("#f0a050"), .2));
    }

    /// <summary>Four characters on a bench.</summary>
    private static void Bench(Ink ink, Cast cast)
    {
        ink.Blurred(4, () => ink.Within(SKMatrix.CreateTranslation(0, -700), () => SeasonPlaces.All["lake"](ink)));
        ink.Box(0, 0, 1080, 1300, Brush.Down(Shade.Of("#0a1420").Faded(.1), Shade.Of("#0a1020").Faded(.5)));
        foreach (var (key, look, x, top) in ((string, string, double, double)[])[("CharCasAcademy", "Neutral", 905, 350),
            ("CharLinAcademy", "Neutral", 180, 370), ("CharQuiAcademy", "Surprised", 675, 320), ("CharWesAcademy", "Smile", 420, 290)])
        {
            var (who, house) = cast.Find(key);
            ink.Within(SKMatrix.CreateScaleTranslation(.56f, .56f, (float)(x - 540 * .56), (float)(top - 60)),
                () => new Portrait(who, house).Draw(ink, Look.Of(look)));
        }
        ink.Box(-20, 1060, 1120, 90, Brush.Down(Shade.Of("#b07a54"), Shade.Of("#5a3a34")), 1, 12);
        ink.Box(-20, 1190, 1120, 140, Brush.Down(Shade.Of("#6a4438"), Shade.Of("#2a1a20")), 1, 12);
        ink.Disc(540, 1240, 620, Brush.Glow(Shade.Of("#f0a050"), .26));
    }

    /// <summary>The player's character and the companion in the boat, seen from behind, with the trunk on the seat between them.</summary>
    private static void Seat(Ink ink, Cast cast, string companion)
    {
        ink.Within(SKMatrix.CreateTranslation(0, -700), () => SeasonPlaces.All["lake"](ink));
        ink.Form([(540, 500, 1), (700, 600), (1000, 790), (1140, 1040, 1), (-60, 1040, 1), (80, 790), (380, 600)],
            Brush.Down(Shade.Of("#8a5f4c"), Shade.Of("#3a2630")), () =>
        {
            ink.Form([(540, 548, 1), (680, 640), (950, 820), (1060, 1040, 1), (20, 1040, 1), (130, 820), (400, 640)],
                Brush.Down(Shade.Of("#4a3438"), Shade.Of("#1c1420")));
            foreach (var x in (double[])[300, 460, 620, 780])
                ink.Fill(Leaf([(540 + (x - 540) * .2, 580), (540 + (x - 540) * .7, 780), (x, 1040)], 5), "#0e0a14", .6);
        });
        ink.Box(420, 566, 240, 132, Brush.Down(Shade.Of("#8a5a44"), Shade.Of("#4a2c34")), 1, 14);
        foreach (var x in (double[])[458, 596]) ink.Box(x, 566, 26, 132, Brush.Across(Shade.Of("#5a3832"), Shade.Of("#3a2228")));
        ink.Box(420, 606, 240, 9, "#d09a6a", .7);
        ink.Disc(760, 800, 420, Brush.Glow(Shade.Of("#f0a048"), .42));
        You(ink, cast, 330, 985, .96);
        var (who, house) = cast.Find(companion);
        Companion(ink, who, house, 760, 985);
        ink.Box(-20, 824, 1120, 76, Brush.Down(Shade.Of("#c08a60"), Shade.Of("#6a443a")), 1, 12);
        ink.Box(-20, 900, 1120, 120, Brush.Down(Shade.Of("#2a1c26"), Shade.Of("#100b14")), .94);
        new Nightscape(ink, 405, "#4a7080").Vignette(.25);
    }

    private static void Companion(Ink ink, Character who, House house, double x, double ground)
    {
        var cloth = Cloth.Of(house);
        ink.Moved(x, ground, () =>
        {
            foreach (var side in (int[])[-1, 1])
                ink.Form(Limb(side * 78, -320, 28, side * 104, -180, 23), Shade.Dark(cloth.Main, .15), null, Rim.Side(side, 7, new(-140, -90, 90, 140)));
            ink.Form([(-68, -366), (68, -366), (92, -300), (88, -200), (120, -86, 1), (0, -74), (-120, -86, 1), (-88, -200), (-92, -300)],
                Brush.Down(Shade.Lit(cloth.Main, .12), Shade.Dark(cloth.Main, .3)),
                () => ink.Fill(Leaf([(0, -330), (6, -200), (0, -70)], 12), Shade.Dark(cloth.Main, .5), .7), Rim.Both(9, new(-130, -60, 60, 130)));
            ink.Within(SKMatrix.CreateScaleTranslation(.56f, .56f, 0, -452), () =>
            {
                new Head(who, house).FromBehind(ink);
                Crown(ink, who);
            });
            if (!who.Has("scarf"))
                return;
            ink.Form([(34, -350, 1), (78, -354, 1), (94, -214, 1), (52, -208, 1)], Brush.Down(cloth.Accent, cloth.AccentDark),
                () => ink.Box(30, -240, 80, 10, cloth.Dark, .8), Rim.Side(1, 5, new(-90, -40, 40, 90)));
            ink.Form([(-76, -396), (0, -380), (76, -396), (86, -356), (0, -328), (-86, -356)], Brush.Down(cloth.Accent, cloth.AccentDark),
                () => ink.Fill(Leaf([(-70, -372), (0, -352), (70, -372)], 6, .5), cloth.AccentDark, .7), Rim.Both(7, new(-90, -40, 40, 90)));
        });
    }

    /// <summary>The hair seen from behind: the same tufts as from the front, mirrored. Braids hang over the back.</summary>
    private static void Crown(Ink ink, Character who)
    {
        var hair = HairTones.Of(who.HairColour, Complexion.Of(who.Skin));
        foreach (var l in HairStyles.Of(who.Hair).Front.Where(static x => !x.Inner && x.Shape.Min(static dot => dot.Y) < -100))
        {
            ink.Form(Mirror(l.Shape), Brush.Down(hair.Base, hair.Shade), () =>
            {
                foreach (var leaf in l.Dark) ink.Fill(Mirror(leaf), hair.Dark, .5);
                foreach (var leaf in l.Light) ink.Fill(Mirror(leaf), hair.Light, .5);
            }, Rim.Both(8, new(-200, -110, 110, 200)));
        }
    }

    /// <summary>A second boat in the distance, from which the characters who weren't chosen as companion wave.</summary>
    private static void Others(Ink ink, Cast cast, string companion)
    {
        ink.Within(SKMatrix.CreateTranslation(0, -700), () => SeasonPlaces.All["lake"](ink));
        ink.Disc(780, 760, 300, Brush.Glow(Shade.Of("#ffc060"), .5));
        ink.Oval(788, 906, 190, 12, "#04080f", .6);
        ink.Fill([(570, 806, 1), (780, 822), (1000, 800, 1), (940, 850), (640, 850)], "#20161e");
        // The boat hides the feet of the characters in it.
        using var aboard = ink.Path([(0, 0, 1), (1080, 0, 1), (1080, 850, 1), (0, 850, 1)]);
        foreach (var (i, key) in ((string[])["CharLinAcademy", "CharWesAcademy", "CharQuiAcademy", "CharCasAcademy"]).Where(key => key != companion).Index())
        {
            var (who, house) = cast.Find(key);
            var turns = new Dictionary<string, float> { ["ArmUpperNear"] = -140, ["ArmLowerNear"] = -24, ["ArmUpperFar"] = i == 1 ? 130 : 28 };
            ink.Clipped(aboard,
                () => ink.Within(SKMatrix.CreateScaleTranslation(.5f, .5f, 545 + 120 * i, 626), () => SmallFigure.Studying(who, house).Draw(ink, turns)));
        }
        ink.Form([(560, 796, 1), (660, 838), (900, 838), (1010, 788, 1), (970, 884), (880, 908), (690, 908), (606, 884)],
            Brush.Down(Shade.Of("#9a6650"), Shade.Of("#2a1a22")), () =>
            ink.Fill(Leaf([(560, 806), (680, 852), (890, 852), (1010, 798)], 10, .8), "#d09a6a", .8));
        ink.Disc(586, 774, 70, Brush.Glow(Shade.Of("#ffd080"), .8));
        ink.Box(574, 756, 24, 38, Brush.Down(Shade.Of("#ffe9b4"), Shade.Of("#ffae50")), 1, 5);
        ink.Box(570, 750, 32, 8, "#0a111c", 1, 3);
        ink.Box(570, 792, 32, 8, "#0a111c", 1, 3);
    }

    /// <summary>A small thing on the planks of the boat, in the light of a lantern.</summary>
    private static void Gift(Ink ink, int seed, Action<Ink> thing)
    {
        var n = new Nightscape(ink, seed, "#4a3a40");
        n.Wash(0, 1300, (0, Shade.Of("#0e1a28")), (.6, Shade.Of("#2a2c3c")), (1, Shade.Of("#100c16")));
        for (var i = -1; i < 6; i++)
        {
            var top = 40 + i * 250;
            ink.Fill([(-20, top, 1), (540, top + 8 - i * 3), (1100, top + 2, 1), (1100, top + 236, 1), (540, top + 240), (-20, top + 234, 1)],
                Brush.Down(Shade.Of("#5a4446"), Shade.Of("#33282f")));
            for (var grain = 1; grain < 4; grain++)
                ink.Fill(Leaf([(60 + grain * 90, top + grain * 58), (520, top + grain * 56 + 8), (1040 - grain * 70, top + grain * 60)], 3), "#1c141c", .5);
        }
        n.Light(540, 620, 620, 620, Shade.Of("#f0a850"), .55);
        thing(ink);
        n.Vignette(.5);
    }

    private static void Spoon(Ink ink)
    {
        // An empty bowl that shines.
        ink.Within(SKMatrix.CreateScaleTranslation(.8f, .8f, 130, 190), () =>
        {
            ink.Oval(400, 760, 250, 60, "#08060c", .5);
            ink.Form([(170, 560, 1), (630, 560, 1), (600, 680), (500, 770), (300, 770), (200, 680)], Brush.Across(Shade.Of("#b8d0cc"), Shade.Of("#54787c")),
                () => ink.Fill([(480, 540, 1), (520, 680), (470, 790, 1), (660, 790, 1), (660, 540, 1)], "#24404c", .4));
            ink.Oval(400, 560, 230, 66, Brush.Down(Shade.Of("#eef6f0"), Shade.Of("#9cbcb8")));
            ink.Oval(400, 568, 204, 50, Brush.Down(Shade.Of("#54747a"), Shade.Of("#b4ccc8")));
            ink.Fill(Leaf([(250, 566), (330, 596), (450, 604)], 9), "#ffffff", .7);
        });
        ink.Form(Limb(470, 900, 26, 640, 420, 18), Brush.Across(Shade.Of("#f0d8a8"), Shade.Of("#9a7048")));
        ink.Oval(668, 330, 86, 122, Brush.Down(Shade.Of("#f6e2b8"), Shade.Of("#a87c50")));
        ink.Oval(668, 340, 58, 90, Brush.Down(Shade.Of("#a87c50"), Shade.Of("#e0c08c")));
    }

    private static void Match(Ink ink)
    {
        ink.Within(SKMatrix.CreateRotationDegrees(11, 540, 680), () =>
        {
            ink.Box(524, 440, 34, 480, Brush.Across(Shade.Of("#f4dcae"), Shade.Of("#b08858")), 1, 5);
            ink.Box(530, 450, 6, 460, "#fff0cc", .5, 3);
            ink.Oval(541, 436, 29, 44, Brush.Down(Shade.Of("#d8584c"), Shade.Of("#7a2430")));
            ink.Fill(Leaf([(530, 416), (525, 436), (531, 456)], 7), "#ffc0a8", .8);
        });
    }

    private static void Pencil(Ink ink)
    {
        // A page of a novel, with a drop on its last word.
        ink.Fill([(250, 236, 1), (902, 300, 1), (840, 1110, 1), (180, 1040, 1)], "#0a0610", .4);
        ink.Fill([(236, 216, 1), (890, 280, 1), (828, 1090, 1), (166, 1020, 1)], Brush.Down(Shade.Of("#f6efdc"), Shade.Of("#b9b3a8")));
        var writing = new Nightscape(ink, 405, "#000000");
        ink.Within(SKMatrix.CreateRotationDegrees(5.6f, 292, 316), () =>
        {
            for (var line = 0; line < 7; line++)
                Closeups.Scribble(writing, 292 - line * 7, 316 + line * 84, line == 6 ? 200 : 510, 32, Shade.Of("#31435c"), .85);
        });
        ink.Oval(470, 842, 64, 30, Brush.Glow(Shade.Of("#4f9fc8"), .75));
        ink.Disc(474, 838, 15, Brush.Down(Shade.Of("#dff4ff"), Shade.Of("#4f9fc8")));
        ink.Within(SKMatrix.CreateRotationDegrees(24, 540, 650).PostConcat(SKMatrix.CreateTranslation(150, 60)), () =>
        {
            ink.Fill([(508, 470, 1), (572, 470, 1), (540, 352, 1)], "#f0d0a0");
            ink.Fill([(529, 392, 1), (551, 392, 1), (540, 352, 1)], "#20202c");
            ink.Box(508, 466, 64, 410, Brush.Across(Shade.Of("#c04a5c"), Shade.Of("#6a2038")));
            ink.Box(524, 466, 12, 410, "#f09aa4", .6);
            ink.Box(506, 876, 68, 30, Brush.Across(Shade.Of("#e8d098"), Shade.Of("#8a6a40")), 1, 4);
            ink.Box(508, 904, 64, 44, Brush.Across(Shade.Of("#f0a8a0"), Shade.Of("#a85c60")), 1, 14);
        });
    }

    /// <summary>A cat, and before it the bell that it has taken off.</summary>
    private static void CatBell(Ink ink)
    {
        ink.Within(SKMatrix.CreateScaleTranslation(3.5f, 3.5f, 590, 560), () => Craft.Cat(ink, 0));
        ink.Oval(390, 1046, 200, 22, "#08060c", .4);
        ink.Line("M210 1030Q270 900 390 960Q520 1010 600 1034", Shade.Of("#a83a4c"), 24);
        ink.Within(SKMatrix.CreateScaleTranslation(.8f, .8f, 390, 950), () =>
        {
            ink.Disc(0, 0, 118, Brush.Down(Shade.Of("#f8dc94"), Shade.Of("#a8743c")));
            ink.Box(-106, 0, 212, 18, Shade.Of("#8a5a34"), .8, 9);
            ink.Disc(0, 62, 20, "#3a2420");
            ink.Box(-8, 62, 16, 52, "#3a2420", 1, 8);
            ink.Fill(Leaf([(-70, -64), (-86, -18), (-80, 28)], 15), "#fff4d0", .8);
        });
    }

    /// <summary>The player's character, who is always drawn from behind.</summary>
    private static void You(Ink ink, Cast cast, double x, double ground, double s, bool lantern = false) =>
        ink.Within(SKMatrix.CreateScaleTranslation((float)s, (float)s, (float)x, (float)ground), () =>
        {
            var (who, house) = cast.Find("Hero01");
            ink.Oval(0, 0, 130, 14, "#04080f", .5);
            foreach (var leg in (double[])[-34, 34])
            {
                ink.Fill(Limb(leg, -130, 24, leg, -34, 19), "#1b2436");
                ink.Form([(leg - 22, -52, 1), (leg + 22, -52, 1), (leg + 25, 0, 1), (leg - 25, 0, 1)], "#5a3c40");
            }
            ink.Form(Limb(-74, -330, 27, -106, -188, 22), Shade.Dark(wool, .1), null, Rim.Side(-1, 7, new(-140, -90, 60, 120)));
            ink.Form(Limb(74, -330, 27, 100, -196, 22), Shade.Dark(wool, .2), null, Rim.Side(1, 7, new(-120, -60, 80, 130)));
            ink.Form([(-66, -372), (66, -372), (88, -300), (84, -200), (122, -86, 1), (0, -74), (-122, -86, 1), (-84, -200), (-88, -300)],
                Brush.Down(Shade.Lit(wool, .1), Shade.Dark(wool, .25)), () =>
            {
                ink.Fill(Leaf([(0, -330), (6, -200), (0, -70)], 12), "#101c2c", .7);
                ink.Box(-60, -214, 120, 18, Shade.Of("#16263a"));
                ink.Disc(-34, -205, 7, "#c9a060");
                ink.Disc(34, -205, 7, "#c9a060");
            }, Rim.Both(9, new(-130, -60, 60, 130)));
            ink.Within(SKMatrix.CreateScaleTranslation(.56f, .56f, 0, -460), () => new Head(who, house).FromBehind(ink));
            ink.Form([(50, -392, 1), (150, -420), (250, -380), (330, -404, 1), (318, -344, 1), (240, -328), (140, -362), (56, -344, 1)],
                Brush.Across(Shade.Of("#e88a44"), Shade.Of("#c8602c")));
            ink.Form([(-76, -400), (0, -384), (76, -400), (84, -362), (0, -336), (-84, -362)], Brush.Down(Shade.Of("#f2a050"), Shade.Of("#d06c30")),
                null, Rim.Both(7, new(-90, -40, 40, 90)));
            if (!lantern) return;
            ink.Line("M-108 -176V-140", Shade.Of("#0a111c"), 6);
            ink.Disc(-108, -96, 230, Brush.Glow(Shade.Of("#f0a048"), .5));
            ink.Box(-132, -140, 48, 76, Brush.Down(Shade.Of("#ffe9b4"), Shade.Of("#ffae50")), 1, 10);
            ink.Box(-138, -148, 60, 13, "#0a111c", 1, 4);
            ink.Box(-138, -68, 60, 13, "#0a111c", 1, 4);
        });

    private static void Bridge(Ink ink, Cast cast)
    {
        var n = new Nightscape(ink, 221, "#5a7a84");
        n.Sky("#12283c", "#3a6478", "#a89a80", 810, 40);
        n.Moon(250, 190, 74);
        foreach (var (x, w, h, r) in ((double, double, double, double)[])[(-40, 190, 330, 110),
            (130, 150, 260, 90), (690, 170, 290, 100), (850, 250, 400, 130)])
        {
            n.House(x, 800, w, h, Nightscape.Roof.Gable, r, "#2c4a58", .34, .4, 22);
        }
        n.Haze(560, 800, .4);
        n.Wash(800, 1300, (0, Shade.Of("#2c5262")), (1, Shade.Of("#0c2230")));
        for (var i = 0; i < 60; i++) ink.Fill(Leaf([(n.Pick(-40, 900), 830 + i * 8), (n.Pick(200, 1120), 831 + i * 8)], 5), "#dcebe6", n.Pick(.04, .2));
        // The bridge, and the player's character behind its wall.
        You(ink, cast, 560, 1010, 1.16);
        ink.Form([(-60, 900, 1), (300, 846), (780, 846), (1140, 900, 1), (1140, 1300, 1), (980, 1300, 1), (930, 1110), (540, 1010), (160, 1110), (110, 1300, 1),
            (-60, 1300, 1)], Brush.Down(Shade.Of("#4a5e68"), Shade.Of("#1a2a36")), () =>
        {
            for (var row = 0; row < 6; row++)
                for (var c = 0; c < 10; c++) ink.Box(c * 122 - 60 + row % 2 * 60, 868 + row * 62, 116, 56, "#9fb8c0", n.Pick(.03, .12), 9);
            ink.Fill([(-60, 900, 1), (300, 846), (780, 846), (1140, 900, 1), (1140, 930, 1), (780, 876), (300, 876), (-60, 930, 1)], "#8ba2aa", .7);
        });
        n.StreetLamp(930, 870, 420, .9);
        n.Vignette(.3);
    }

    private static void Launch(Ink ink)
    {
        var n = new Nightscape(ink, 222, "#5a7a84");
        n.Wash(0, 1300, (0, Shade.Of("#3a6474")), (.5, Shade.Of("#183a4c")), (1, Shade.Of("#0a1e2c")));
        for (var i = 0; i < 130; i++)
        {
            double y = 20 + i * 10, w = 60 + i * 2;
            var x = n.Pick(-60, 1100);
            ink.Fill(Leaf([(x, y), (x + w, y + n.Pick(-3, 3))], 4 + i * .04), "#dcebe6", n.Pick(.04, .24));
        }
        n.Light(380, 300, 560, 420, Shade.Of("#f0b060"), .3);
        // A sleeve with an orange cuff, and a hand that lets go.
        ink.Form([(1140, -60, 1), (960, 120), (850, 300), (950, 400), (1060, 300), (1140, 190, 1)], Brush.Across(Shade.Lit(wool, .12), Shade.Dark(wool, .2)));
        // The hand points to the left, with the thumb below. Three fingers are hidden behind the first one.
        ink.Within(SKMatrix.CreateScale(1.22f, -1.22f).PostConcat(SKMatrix.CreateRotationDegrees(138)).PostConcat(SKMatrix.CreateTranslation(880, 362)), () =>
        {
            SKColor skin = Shade.Of("#dca47f"), shadow = Shade.Of("#a3664e");
            foreach (var (tipX, tipY, tone) in ((double, double, double)[])[(262, -34, .5), (284, -12, .34), (290, 12, .17)])
                ink.Form([(96, -58), (150, -62 + (tipY + 34) * .3), (214, tipY - 26), (tipX - 8, tipY - 13), (tipX, tipY), (tipX - 14, tipY + 8),
                    (206, tipY + 4), (130, 4)], Shade.Mix(skin, shadow, tone));
            ink.Form([(-20, -46), (60, -60), (124, -56), (184, -32), (240, 6), (268, 36), (262, 48), (246, 44), (204, 18), (158, 2), (128, 14), (148, 38),
                (186, 58), (204, 76), (196, 88), (176, 84), (128, 66), (80, 50), (30, 46), (-20, 44)], Brush.Across(skin, Shade.Lit(skin, .08)), () =>
            {
                ink.Fill(Leaf([(20, 40), (84, 34), (130, 10)], 16, .5), shadow, .4);
                ink.Fill(Leaf([(118, -40), (138, -34), (152, -20)], 7, .5), shadow, .35);
                ink.Fill(Leaf([(248, 20), (260, 32), (262, 44)], 8, .5), "#f4d4b8", .8);
                ink.Fill(Leaf([(180, 66), (194, 74), (198, 84)], 7, .5), "#f4d4b8", .8);
            });
        });
        ink.Form([(838, 292), (952, 398), (918, 430), (806, 326)], "#e88a44");
        n.Vignette(.2);
    }

    /// <summary>A boat that is folded from a letter, so it has writing on it.</summary>
    public static void PaperBoat(Ink ink, double x, double y, double s, double lean = 0) =>
        ink.Within(SKMatrix.CreateRotationDegrees((float)lean).PostConcat(SKMatrix.CreateScaleTranslation((float)s, (float)s, (float)x, (float)y)), () =>
        {
            ink.Oval(0, 66, 190, 20, "#04101a", .45);
            ink.Fill([(-74, -8, 1), (0, -150, 1), (74, -8, 1)], Brush.Across(paper, Shade.Of("#9fb6be")));
            ink.Fill([(0, -150, 1), (74, -8, 1), (0, -2, 1)], "#8fa8b4", .8);
            ink.Fill([(-200, -44, 1), (0, 10, 1), (200, -44, 1), (118, 66, 1), (-118, 66, 1)], Brush.Down(Shade.Of("#fbfdfa"), Shade.Of("#b4c6cc")));
            ink.Fill([(0, 10, 1), (200, -44, 1), (118, 66, 1), (0, 66, 1)], "#7f9aa8", .4);
            foreach (var (from, to, at) in ((double, double, double)[])[(-128, -30, 14), (-112, -24, 30), (-104, -52, 46)])
                ink.Fill(Leaf([(from, at), ((from + to) / 2, at + 3), (to, at)], 5), "#31435c", .75);
        });

    public static void Duck(Ink ink, double x, double y, double s) =>
        ink.Within(SKMatrix.CreateScaleTranslation((float)s, (float)s, (float)x, (float)y), () =>
        {
            ink.Oval(0, 62, 170, 16, "#04101a", .5);
            ink.Form([(-190, -40, 1), (-120, -34), (-30, -52), (70, -40), (136, 6), (108, 58), (-60, 66), (-140, 40)],
                Brush.Down(Shade.Of("#8a6a58"), Shade.Of("#4a3640")), () =>
                ink.Fill([(-130, -20), (-20, -34), (50, 0), (-10, 36), (-110, 24)], "#c8a888", .55), Rim.Both(7, new(-160, -60, 40, 150)));
            ink.Form([(64, 0), (72, -80), (92, -150), (140, -172), (184, -146), (186, -98), (150, -70), (134, 0)],
                Brush.Down(Shade.Of("#2f7a64"), Shade.Of("#1d4a48")), () => ink.Fill([(50, -34, 1), (150, -44, 1), (150, -28, 1), (50, -16, 1)], paper),
                Rim.Side(-1, 6, new(60, 100, 150, 190)));
            ink.Form([(178, -134), (232, -122), (240, -108), (180, -100)], Brush.Down(Shade.Of("#f4b850"), Shade.Of("#c87c30")));
            ink.Disc(150, -132, 10, "#f6f4e4");
            ink.Disc(154, -131, 6, "#140f20");
        });

    /// <summary>The river at night, without the things that float on it.</summary>
    public static void River(Ink ink)
    {
        var n = new Nightscape(ink, 231, "#4a7080");
        n.Sky("#0a1a2c", "#20485e", "#748a8a", 560, 120);
        n.Moon(300, 240, 92);
        n.Hills(500, 100, "#1f4254", .5);
        n.Firs(566, 190, "#1a3c44", .4, -40, 420);
        n.Firs(566, 210, "#1a3c44", .34, 660, 1140);
        n.Haze(420, 566, .34);
        n.Wash(560, 1560, (0, Shade.Of("#3f6a78")), (.4, Shade.Of("#173a4c")), (1, Shade.Of("#081a26")));
        for (var i = 0; i < 150; i++)
        {
            double t = i / 150.0, y = 570 + 980 * t * t, x = 300 + n.Pick(-60 - 420 * t, 60 + 420 * t);
            ink.Fill(Leaf([(x - 20 - 90 * t, y), (x, y + 1), (x + 20 + 90 * t, y)], 3 + 7 * t), "#dcebe6", n.Pick(.08, .4) * (1 - t * .6));
        }
    }

    public static void Reeds(Ink ink)
    {
        var n = new Nightscape(ink, 232, "#4a7080");
        n.Grass(1570, 420, 60, Shade.Of("#163a38"), -30, 220);
        n.Grass(1570, 460, 70, Shade.Of("#163a38"), 860, 1110);
        foreach (var (x, h) in ((double, double)[])[(90, 470), (170, 380), (930, 520), (1010, 430)])
        {
            ink.Fill(Leaf([(x, 1580), (x + 8, 1560 - h)], 9, .2), "#1f4a44");
            ink.Box(x - 4, 1560 - h - 74, 24, 96, Brush.Across(Shade.Of("#8a5a40"), Shade.Of("#4a2c30")), 1, 12);
        }
    }

    private static void Steps(Ink ink)
    {
        var n = new Nightscape(ink, 241, "#4a7080");
        Wall(n);
        for (var i = 0; i < 9; i++)
        {
            var y = 250 + i * i * 5.2 + i * 40;
            ink.Box(-40, y, 1160, 92, Brush.Down(Shade.Mix(Shade.Of("#7f98a0"), "#1c3442", i / 11.0), Shade.Of("#10222e")));
            ink.Box(-40, y, 1160, 9, "#cfe3e4", .35 - i * .03);
        }
        n.Light(760, 210, 640, 420, Shade.Of("#f0a850"), .36);
        n.Wash(920, 1300, (0, Shade.Of("#2f6274").Faded(.82)), (.3, Shade.Of("#123244")), (1, Shade.Of("#081a26")));
        // A wet step above the water.
        ink.Fill([(300, 850), (520, 832), (760, 846), (800, 884), (560, 902), (330, 892)], "#0c1c28", .6);
        ink.Fill(Leaf([(340, 858), (540, 846), (740, 858)], 9), "#cfe3f4", .5);
        Ripples(ink, 520, 1060, 0, 5, 1);
        n.Vignette(.3);
    }

    private static void Ripples(Ink ink, double x, double y, double phase, int count, double strength)
    {
        for (var i = 0; i < count; i++)
        {
            double t = (i + phase) / count, r = 70 + 560 * t;
            using var ring = new SKPathBuilder();
            ring.AddOval(new SKRect((float)(x - r), (float)(y - r * .24), (float)(x + r), (float)(y + r * .24)));
            using var path = ring.Detach();
            ink.Line(path, Shade.Of("#dcebf0"), 9 - 6 * t, .62 * (1 - t) * strength);
        }
    }

    private static void Answer(Ink ink)
    {
        var n = new Nightscape(ink, 242, "#5a6a74");
        n.Wash(0, 1300, (0, Shade.Of("#2c2430")), (1, Shade.Of("#4a3838")));
        ink.Box(150, -40, 780, 640, Brush.Across(Shade.Of("#6a4a44"), Shade.Of("#3a2830")));
        for (var x = 170.0; x < 920; x += 150) ink.Box(x, -40, 136, 620, Brush.Across(Shade.Of("#7a564a"), Shade.Of("#4a3236")), .8, 8);
        ink.Disc(860, 200, 30, Brush.Down(Shade.Of("#e8c070"), Shade.Of("#8a6038")));
        ink.Box(150, 588, 780, 22, Brush.Down(Shade.Of("#bcdcec"), Shade.Of("#5f93b0")), .8);
        n.Light(540, 620, 620, 160, Shade.Of("#a9d0e8"), .5);
        for (var row = 0; row < 7; row++) ink.Box(-40, 622 + row * row * 12 + row * 40, 1160, 3 + row, "#150e18", .7);
        ink.Fill([(250, 720), (420, 640, 1), (700, 640, 1), (880, 740), (930, 930), (760, 1060), (470, 1090), (230, 980), (190, 840)],
            Brush.Down(Shade.Of("#6f9ab0").Faded(.75), Shade.Of("#1c3a50").Faded(.9)));
        ink.Fill(Leaf([(270, 900), (330, 1010), (480, 1060)], 14), "#dcebf4", .6);
        ink.Within(SKMatrix.CreateRotationDegrees(-8, 560, 850), () =>
        {
            ink.Box(330, 720, 460, 280, Brush.Down(Shade.Of("#f4f2e6"), Shade.Of("#b8c4c4")), 1, 8);
            ink.Fill([(334, 724, 1), (560, 886, 1), (786, 724, 1)], Brush.Down(Shade.Of("#dfe4dc"), Shade.Of("#a2b2b8")));
            ink.Fill(Leaf([(334, 724), (560, 890), (786, 724)], 7), "#6f8894", .7);
            ink.Disc(560, 880, 36, Brush.Down(Shade.Of("#5f9fc0"), Shade.Of("#2a5878")));
            ink.Line("M540 880q10 -14 20 0t20 0", Shade.Of("#dcebf4"), 5, .9);
            foreach (var (x, y) in ((double, double)[])[(380, 960), (720, 940), (650, 800), (440, 830)]) ink.Disc(x, y, 9, "#9fc0d0", .7);
        });
        n.Vignette(.3);
    }

    private static void Trunk(Ink ink)
    {
        var n = new Nightscape(ink, 251, "#5a6a74");
        n.Wash(0, 1560, (0, Shade.Of("#22242f")), (.5, Shade.Of("#40343a")), (1, Shade.Of("#1a141e")));
        Interiors.MoonWindow(n, 690, 30, 250, 420, 640, 252);
        n.Light(190, 300, 620, 560, Shade.Of("#f0a050"), .46);
        // A candle on the edge of a bed.
        ink.Box(166, 330, 44, 150, Brush.Across(Shade.Of("#f6ecd0"), Shade.Of("#b49a80")), 1, 8);
        ink.Fill([(188, 250, 1), (206, 300), (188, 330), (170, 300)], Brush.Glow(Shade.Of("#fffbe0"), Shade.Of("#ffae48")));
        ink.Form([(-60, 520), (300, 470), (800, 480), (1140, 520, 1), (1140, 1600, 1), (-60, 1600, 1)],
            Brush.Down(Shade.Of("#5a6f88"), Shade.Of("#1c2434")), () =>
        {
            for (var x = -40.0; x < 1140; x += 170)
                for (var y = 500.0; y < 1560; y += 170) ink.Box(x, y, 160, 160, ((int)(x + y) / 170) % 2 == 0 ? "#b07a58" : "#8fb0c4", .16, 14);
        });
        ink.Form([(170, 560, 1), (210, 330, 1), (870, 330, 1), (910, 560, 1)], Brush.Down(Shade.Of("#3a2a34"), Shade.Of("#6a4840")));
        ink.Box(150, 556, 780, 330, Brush.Down(Shade.Of("#8a5a44"), Shade.Of("#4a2c34")), 1, 22);
        ink.Fill([(176, 566, 1), (904, 566, 1), (870, 650, 1), (210, 650, 1)], "#1a1220");
        foreach (var (x, w, c) in ((double, double, string)[])[(220, 150, "#c86a48"), (356, 130, "#e8d8b0"), (470, 140, "#4f7a8c"), (726, 140, "#a2604a")])
            ink.Box(x, 572, w, 74, Brush.Down(Shade.Lit(Shade.Of(c), .1), Shade.Dark(Shade.Of(c), .3)), 1, 16);
        foreach (var x in (double[])[260, 780])
        {
            ink.Box(x, 640, 46, 246, Brush.Across(Shade.Of("#5a3832"), Shade.Of("#3a2228")));
            ink.Box(x - 6, 716, 58, 48, Brush.Down(Shade.Of("#f0c878"), Shade.Of("#9a6c3c")), 1, 8);
        }
        ink.Box(150, 640, 780, 10, "#d09a6a", .6);
        n.Vignette(.55);
    }

    private static void Jetty(Ink ink, Cast cast)
    {
        const double water = 330;
        var n = new Nightscape(ink, 261, "#4a7080");
        void Above()
        {
            var a = new Nightscape(ink, 262, "#4a7080");
            a.Sky("#081626", "#1d4660", "#6f8488", water, 90);
            a.Moon(330, 150, 74);
            a.Hills(300, 60, "#20455a", .6);
            ink.Fill([(230, water, 1), (290, water - 22), (480, water - 26), (560, water, 1)], "#17303a");
            Academy(a, 395, water - 20, .5);
            a.Haze(230, water, .24);
        }
        Above();
        n.Water(water, Above, "#0a2030", 330);
        for (var i = 0; i < 9; i++) ink.Fill([(600 - i * 8, 470 + i * 18, 1), (1140, 462 + i * 18, 1), (1140, 476 + i * 18, 1), (594 - i * 8, 484 + i * 18, 1)],
            Shade.Mix(Shade.Of("#7a6458"), "#2a2430", i / 9.0));
        foreach (var x in (double[])[620, 900]) ink.Box(x, 400, 30, 240, Brush.Across(Shade.Of("#6a564e"), Shade.Of("#2a2228")), 1, 8);
        ink.Box(850, 444, 150, 96, Brush.Down(Shade.Of("#8a5a44"), Shade.Of("#4a2c34")), 1, 12);
        ink.Box(850, 478, 150, 8, "#e8b878", .7);
        You(ink, cast, 760, 560, .62, lantern: true);
        n.Vignette(.2);
    }

    private static void Bell(Ink ink)
    {
        var n = new Nightscape(ink, 271, "#54748a");
        n.Sky("#0a1526", "#24446a", "#6f8aa0", 900, 110);
        n.Moon(190, 190, 80);
        foreach (var x in (double[])[90, 920]) ink.Box(x, -20, 76, 960, Brush.Across(Shade.Of("#7a5048"), Shade.Of("#3a2430")));
        ink.Box(40, 60, 1000, 86, Brush.Down(Shade.Of("#8a5a4c"), Shade.Of("#4a2c34")), 1, 10);
        ink.Within(SKMatrix.CreateRotationDegrees(13, 540, 130), () =>
        {
            ink.Disc(540, 740, 62, Brush.Down(Shade.Of("#a87840"), Shade.Of("#5a3828")));
            ink.Form([(470, 170), (610, 170), (720, 260), (760, 480), (860, 700, 1), (540, 740), (220, 700, 1), (320, 480), (360, 260)],
                Brush.Across(Shade.Of("#ffd98c"), Shade.Of("#a8682c")), () =>
            {
                ink.Fill([(600, 140), (700, 300), (700, 520), (760, 760), (960, 760, 1), (960, 140, 1)], "#6a3a28", .4);
                ink.Fill([(200, 610), (540, 650), (880, 610), (880, 640), (540, 682), (200, 640)], "#7a4a2c", .6);
                ink.Fill(Leaf([(430, 250), (390, 430), (330, 620)], 34), "#fff6d8", .6);
            }, Rim.Both(12, new(220, 360, 700, 860)));
            ink.Box(500, 110, 80, 80, Brush.Down(Shade.Of("#3a2c34"), Shade.Of("#1a1420")), 1, 14);
        });
    }

    private static void Rings(Ink ink)
    {
        var n = new Nightscape(ink, 272, "#4a7080");
        n.Wash(0, 900, (0, Shade.Of("#3a6a80")), (.35, Shade.Of("#163a4e")), (1, Shade.Of("#07161f")));
        for (var i = 0; i < 90; i++)
        {
            double y = 20 + i * 10, x = n.Pick(-60, 1060);
            ink.Fill(Leaf([(x, y), (x + 80 + i, y + 1)], 4), "#dcebe6", n.Pick(.03, .16));
        }
        n.Light(540, 430, 520, 200, Shade.Of("#cfe8f4"), .45);
        Ripples(ink, 540, 430, .3, 6, 1.3);
    }

    private static void Garret(Ink ink, Cast cast)
    {
        var n = new Nightscape(ink, 281, "#4a7080");
        ink.Within(SKMatrix.CreateTranslation(0, -640), () => Places.All["harbour"](ink));
        n.Wash(0, 1560, (0, Shade.Of("#0a1420").Faded(.2)), (1, Shade.Of("#0a1828").Faded(.5)));
        var (who, house) = cast.Find("CharGarAcademy");
        ink.Within(SKMatrix.CreateScaleTranslation(.86f, .86f, 190, 150), () => new Portrait(who, house).Draw(ink, Look.Neutral));
        // The boat in front of him.
        ink.Form([(-60, 1060, 1), (300, 1130), (760, 1130), (1140, 1030, 1), (1140, 1330), (900, 1420), (200, 1420), (-60, 1340)],
            Brush.Down(Shade.Of("#7a5248"), Shade.Of("#2a1c28")), () =>
        {
            ink.Fill([(-60, 1060, 1), (300, 1130), (760, 1130), (1140, 1030, 1), (1140, 1066, 1), (760, 1168), (300, 1168), (-60, 1100, 1)], "#d09a6a");
            foreach (var y in (double[])[1226, 1300, 1366]) ink.Fill(Leaf([(-60, y - 40), (540, y + 6), (1140, y - 50)], 9), "#150e18", .7);
        });
        ink.Disc(180, 1030, 330, Brush.Glow(Shade.Of("#f0a048"), .5));
        ink.Box(146, 980, 70, 112, Brush.Down(Shade.Of("#ffe9b4"), Shade.Of("#ffae50")), 1, 14);
        ink.Box(136, 966, 90, 20, "#0a111c", 1, 6);
        ink.Box(136, 1086, 90, 20, "#0a111c", 1, 6);
        n.Wash(1380, 1560, (0, Shade.Of("#0c2230").WithAlpha(0)), (.3, Shade.Of("#0c2230")), (1, Shade.Of("#06121c")));
    }
}
