/*
 * Makes one chat sticker of 288 by 288 from a character and an expression. Save first measures
 * with TopOf, in a small trial picture, where the head begins, then chooses the scale from it and
 * paints the portrait twice: once through filters that leave only a white edge and a shadow, and
 * once plainly on top. A negative number gives a clock glyph instead.
 */
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>The stickers of the chat: the face of a character, cut out with a white edge.</summary>
public static class Stickers
{
    /// <summary>
    /// The position is the number that Save takes, 0 to 23, so an entry inserted in the middle
    /// gives the later numbers other pictures.
    /// </summary>
    public static readonly (string Who, string Look)[] All =
    [
        ("Wes", "Smile"), ("Ned", "Surprised"), ("Sil", "Closed"), ("Cas", "Shy"), ("Qui", "Smug"), ("Bas", "Laugh"), ("Tho", "Angry"), ("Ulr", "Laugh"),
        ("Emi", "Sad"), ("Roy", "Smug"), ("Pip", "Laugh"), ("Wol", "Worried"), ("Yan", "Closed"), ("Fin", "Smile"), ("Dov", "Shy"), ("Eug", "Surprised"),
        ("Jas", "Sad"), ("Nor", "Angry"), ("Raf", "Smile"), ("Ver", "Laugh"), ("Ash", "Neutral"), ("Vic", "Worried"), ("Zac", "Surprised"), ("Mor", "Sad"),
    ];

    public static void Save(string file, Cast cast, int number) => Picture.Save(file, 288, 288, canvas =>
    {
        // Number -1 is the tab with the stickers that were sent last.
        var (short3, name) = All[Math.Max(0, number)];
        if (number < 0)
        {
            Glyph(canvas);
            return;
        }
        var (who, house) = cast.Find(short3);
        // The chain runs from here: the shape grows by 7, SrcIn makes it white but keeps its
        // alpha, and the shadow falls from the grown shape.
        using var edge = SKImageFilter.CreateDilate(7, 7, null);
        using var white = SKImageFilter.CreateColorFilter(SKColorFilter.CreateBlendMode(Shade.Of("#fbf6ec"), SKBlendMode.SrcIn), edge);
        using var shadow = SKImageFilter.CreateDropShadow(0, 4, 4, 4, Shade.Of("#0a1020").Faded(.5), white);
        var look = Look.Of(name);
        // Ears, antlers and buns must fit into the sticker, with their edge.
        var top = Math.Min(44, TopOf(who, house, look) - 30);
        // Portrait height 805 lands at y 274. If the head begins at 50, top is 20 and the scale
        // 274 / 785, about .35.
        var scale = 274f / (805 - top);
        foreach (var filter in (SKImageFilter?[])[shadow, null])
        {
            using var paint = new SKPaint { ImageFilter = filter };
            canvas.SaveLayer(paint);
            canvas.Save();
            // The clip is set before the scale, so it is in sticker pixels. It leaves 14 at the
            // sides and below for the edge, which the layer's filter adds afterwards.
            canvas.ClipRect(new SKRect(14, 0, 274, 274));
            canvas.Scale(scale);
            canvas.Translate(144 / scale - 540, -top);
            new Portrait(who, house).Draw(new Ink(canvas), look);
            canvas.Restore();
            canvas.Restore();
        }
    });

    /// <summary>Returns the height at which the head begins, including hair and antlers, even above the portrait.</summary>
    private static int TopOf(Character who, House house, Look look)
    {
        const int above = 300, finer = 4;
        using var image = Picture.Draw(1080 / finer, 800 / finer, canvas =>
        {
            canvas.Scale(1f / finer);
            canvas.Translate(0, above);
            new Portrait(who, house).Draw(new Ink(canvas), look);
        });
        using var pixels = image.PeekPixels();
        // The first row with a clearly visible pixel wins. Row 70, for example, gives 70 * 4 - 300
        // = -20, so results come in steps of 4.
        for (var y = 0; y < image.Height; y++)
            for (var x = 0; x < image.Width; x++)
                if (pixels.GetPixelColor(x, y).Alpha > 40)
                    return y * finer - above;
        return 0;
    }

    private static void Glyph(SKCanvas canvas)
    {
        canvas.Scale(6);
        new Ink(canvas).Line("M24 7a17 17 0 1 0 0 34 17 17 0 0 0 0-34zM24 14v10l7 5", Shade.Of("#b7c9d1"), 3);
    }
}
