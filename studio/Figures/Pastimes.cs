using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>
/// The things in a small figure's hand during pastimes. The hand is at 235, 431, the ground at 580. The things stay upright however the arm turns.
/// </summary>
public static class Pastimes
{
    private const string Wood = "#9a6c48";

    private static readonly RimSpan edge = new(150, 195, 240, 280);

    public static readonly Dictionary<string, Action<Ink, Cloth>> All = new()
    {
        ["Reading"] = static (ink, c) =>
        {
            ink.Form([(166, 396, 1), (206, 408, 1), (246, 396, 1), (250, 440, 1), (206, 454, 1), (162, 440, 1)], c.Accent, null, Rim.Both(4, edge));
            ink.Fill([(172, 392, 1), (206, 403, 1), (240, 392, 1), (242, 434, 1), (206, 446, 1), (168, 434, 1)], "#f8efdc");
            ink.Fill(Leaf([(206, 400), (205, 424), (206, 448)], 6), "#b8a488");
        },
        ["Drinking"] = static (ink, _) =>
        {
            ink.Line("M244 416C262 414 262 440 242 438", Shade.Of("#d8e4ec"), 6);
            ink.Form([(204, 404, 1), (246, 404, 1), (241, 444), (209, 444)], "#eef4f6", () => ink.Box(200, 418, 50, 9, "#84bdeb"));
            foreach (var (x, y) in ((double, double)[])[(216, 388), (232, 376)]) ink.Fill(Leaf([(x, y + 14), (x + 6, y), (x, y - 16)], 7), "#ffffff", .5);
        },
        ["Writing"] = static (ink, _) =>
        {
            ink.Fill(Leaf([(222, 450), (238, 412), (270, 362)], 20, .7), "#f4f8fa");
            ink.Line("M220 454L244 402", Shade.Of("#8a6c54"), 4.5);
        },
        ["Painting"] = static (ink, _) =>
        {
            ink.Line("M244 440L188 404", Shade.Of(Wood), 7);
            ink.Fill(Leaf([(196, 410), (182, 400), (166, 390)], 15, .4), "#f4806a");
        },
        ["Watering"] = static (ink, _) =>
        {
            ink.Line("M238 424C252 396 196 392 196 424", Shade.Of("#c4d4de"), 7);
            ink.Line("M188 452L138 418", Shade.Of("#8fb4c4"), 12);
            ink.Form([(182, 422, 1), (244, 422, 1), (238, 470, 1), (188, 470, 1)], Brush.Across(Shade.Of("#a8ccd8"), Shade.Of("#5c8496")));
            foreach (var (x, y) in ((double, double)[])[(126, 438), (114, 462), (132, 474), (118, 498), (136, 512), (122, 536)])
                ink.Fill(Leaf([(x + 4, y - 12), (x, y), (x - 4, y + 12)], 9), "#bfe8fa", .9);
        },
        ["Toasting"] = static (ink, _) =>
        {
            ink.Line("M250 426L112 470", Shade.Of(Wood), 7);
            ink.Form([(96, 456), (126, 452), (128, 484), (98, 488)], Brush.Across(Shade.Of("#fff8ec"), Shade.Of("#e0a868")));
        },
        ["Feeding"] = static (ink, _) =>
        {
            ink.Form([(206, 408, 1), (216, 414, 1), (228, 406, 1), (240, 413, 1), (252, 407, 1), (248, 458, 1), (210, 458, 1)],
                Brush.Across(Shade.Of("#d8b088"), Shade.Of("#9a7452")));
            foreach (var (x, y) in ((double, double)[])[(176, 420), (150, 446), (168, 470), (126, 486), (144, 512), (104, 530)]) ink.Disc(x, y, 5, "#f8e4bc");
        },
        ["Fluting"] = static (ink, _) =>
        {
            ink.Line("M256 418L128 440", Shade.Of("#e6cfa0"), 12);
            foreach (var x in (double[])[160, 180, 200]) ink.Disc(x, 434 - (x - 160) * .17, 3, "#6a4a34");
            foreach (var (x, y) in ((double, double)[])[(112, 380), (72, 338)])
            {
                ink.Oval(x, y, 10, 7, "#ffd890");
                ink.Line(FormattableString.Invariant($"M{x + 8} {y}V{y - 34}L{x + 24} {y - 26}"), Shade.Of("#ffd890"), 4);
            }
        },
        ["Lighting"] = static (ink, _) =>
        {
            ink.Line("M252 452L88 252", Shade.Of(Wood), 9);
            ink.Disc(84, 240, 40, Brush.Glow(Shade.Of("#ffbe6c"), .8));
            ink.Fill(Leaf([(86, 254), (78, 234), (86, 210)], 20, .35), "#ffe9a8");
        },
        ["Sweeping"] = static (ink, _) =>
        {
            ink.Line("M258 372L190 546", Shade.Of(Wood), 10);
            ink.Form([(178, 536, 1), (204, 546, 1), (200, 586, 1), (138, 576, 1)], Brush.Across(Shade.Of("#e2bf7c"), Shade.Of("#a5793f")));
        },
        ["Kiting"] = static (ink, c) =>
        {
            ink.Line("M236 428C190 330 130 250 92 150", Shade.Of("#e8eef2"), 2.5, .8);
            ink.Form([(70, 30, 1), (118, 84, 1), (96, 160, 1), (34, 96, 1)], Brush.Across(c.Accent, c.AccentDark),
                () => ink.Fill([(70, 30, 1), (80, 92, 1), (34, 96, 1)], "#ffffff", .35));
            ink.Line("M96 160C120 190 84 214 108 246", c.Accent, 5);
        },
        ["Fishing"] = static (ink, _) =>
        {
            ink.Line("M258 446L96 300", Shade.Of(Wood), 7);
            ink.Line("M96 300L84 560", Shade.Of("#e8eef2"), 2.5, .8);
            ink.Disc(84, 560, 8, "#f4806a");
        },
        ["Eating"] = static (ink, _) =>
        {
            ink.Disc(222, 418, 18, Brush.Across(Shade.Of("#f4806a"), Shade.Of("#a83c44")));
            ink.Disc(206, 410, 9, "#fbeccb");
            ink.Fill(Leaf([(224, 402), (232, 392), (244, 392)], 9), "#8cc49c");
        },
        ["Knitting"] = static (ink, c) =>
        {
            ink.Form([(182, 420, 1), (232, 420, 1), (230, 498), (184, 506)], c.Accent, () =>
            {
                for (var y = 432; y < 510; y += 18) ink.Box(176, y, 60, 8, "#f6f0e4", .7);
            });
            ink.Line("M176 408L246 432", Shade.Of("#e6cfa0"), 6);
            ink.Line("M176 432L246 408", Shade.Of("#e6cfa0"), 6);
        },
    };
}
