using SkiaSharp;
using static Nightlore.Studio.Outline;

namespace Nightlore.Studio;

/// <summary>A cat in the basket of a balloon, with a heap of coins. The variants of the heap show how many coins are left.</summary>
public static class BalloonCat
{
    public static Puppet Make() => new(
    [
        new("Balloon", null, 210, 320, ink =>
        {
            foreach (var x in (double[])[-46, -16, 16, 46])
                ink.Line(FormattableString.Invariant($"M{210 + x * 1.5} 270L{210 + x} 404"), Shade.Of("#d8c4a0"), 4);
            ink.Form([(210, 24), (300, 50), (344, 130), (318, 220), (258, 286, 1), (162, 286, 1), (102, 220), (76, 130), (120, 50)],
                Brush.Down(Shade.Of("#fbe6b4"), Shade.Of("#e0904c")), () =>
            {
                foreach (var x in (double[])[-70, 0, 70]) ink.Fill(Leaf([(210, 20), (210 + x * 1.5, 150), (210 + x * .5, 290)], 44, .5), "#d8645c", .75);
                ink.Oval(190, 150, 70, 100, Brush.Glow(Shade.Of("#fff8dc"), .5));
            }, Rim.Both(8, new(80, 160, 260, 340)));
            ink.Box(162, 280, 96, 14, "#8a5e50", 1, 6);
        }),
        new("Cat", "Balloon", 210, 430,
            static ink => ink.Within(SKMatrix.CreateScale(.72f, .72f).PostConcat(SKMatrix.CreateTranslation(210, 416)), () => Craft.Cat(ink, 4))),
        new("Coins", "Balloon", 210, 452, static ink => Heap(ink, 11), "Full"),
        new("Coins", "Balloon", 210, 452, static ink => Heap(ink, 5), "Half"),
        new("Coins", "Balloon", 210, 452, static ink => ink.Box(209, 470, 3, 3, "#000000", .02), "Empty"),
        new("Basket", "Balloon", 210, 470, static ink =>
            ink.Form([(136, 446, 1), (284, 446, 1), (268, 530), (210, 540), (152, 530)], Brush.Down(Shade.Of("#d0a070"), Shade.Of("#80543c")), () =>
        {
            for (var y = 462; y < 540; y += 17) ink.Box(120, y, 180, 5, "#6c4434", .6);
            for (var x = 150; x < 290; x += 24) ink.Box(x, 440, 5, 110, "#f0c890", .45);
        }, Rim.Both(6, new(130, 170, 240, 290)))),
    ]);

    private static void Heap(Ink ink, int count)
    {
        for (var i = 0; i < count; i++) Craft.Coin(ink, 150 + i * 53 % 122, 448 - i * 37 % 3 * 13, 17, Shade.Of("#f0b850"));
    }
}
