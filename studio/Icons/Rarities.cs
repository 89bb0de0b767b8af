/*
 * Draws the metal letters of a rarity and the ground behind an icon, each straight into a file
 * through Picture.Save. IconMaker calls both for every entry of the table, and SaveLetters alone
 * for the ranks of spirits.
 */
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Pictures for the rarity of a thing: letters of metal, and the background of its icon.</summary>
public static class Rarities
{
    public static readonly (string Name, string Colour)[] All =
    [
        ("F", "#6c7884"), ("E", "#7c8c98"), ("D", "#8a9cac"), ("C", "#7ca890"), ("B", "#6cb08c"), ("A", "#5ca4c8"),
        ("R", "#84bdeb"), ("SR", "#b79bf5"), ("SSR", "#f3ac50"),
    ];

    /// <summary>
    /// The width grows with the text: SSR gives 60 + 3 * 54 = 222 pixels.
    /// </summary>
    public static void SaveLetters(string file, string letters, SKColor colour) => Picture.Save(file, 60 + 54 * letters.Length, 112, canvas =>
    {
        using var face = SKTypeface.FromFamilyName("Noto Serif CJK JP", SKFontStyle.Bold);
        using var font = new SKFont(face, 92);
        using var path = font.GetTextPath(letters);
        var bounds = path.Bounds;
        // Centring goes by the bounds of the drawn outline, not by the baseline, so the letters
        // sit truly in the middle.
        canvas.Translate(canvas.LocalClipBounds.MidX - bounds.MidX, 56 - bounds.MidY);
        var ink = new Ink(canvas);
        // The widest line goes first, so each later layer leaves a rim of the one below.
        ink.Line(path, Shade.Dark(colour, .75), 13);
        ink.Line(path, Shade.Lit(colour, .6), 6);
        ink.Fill(path, Brush.Down(Shade.Lit(colour, .55), Shade.Dark(colour, .12)));
    });

    /// <summary>The square background of a cell: 256 x 256, with as many dots as the grade.</summary>
    public static void SaveGround(string file, SKColor colour, int dots) => Picture.Save(file, 256, 256, canvas =>
    {
        var ink = new Ink(canvas);
        using var cell = new SKRoundRect(new(0, 0, 256, 256), 26);
        canvas.ClipRoundRect(cell, antialias: true);
        ink.Box(0, 0, 256, 256, Brush.Down(Shade.Mix(colour, "#1a3140", .62), Shade.Mix(colour, "#0d1c27", .84)), 1, 26);
        ink.Oval(128, 0, 170, 130, Brush.Glow(colour, .42));
        ink.Box(0, 246, 256, 10, colour, .9);
        // Dots step by 20, so four end at x 86.
        for (var i = 0; i < dots; i++) ink.Disc(26 + i * 20, 26, 6.5, Shade.Lit(colour, .3));
    });
}
