/*
 * Offers two pictures for each character in the cast who has a Short name, one fishing at a pond
 * and one on a wall beside a flag. Works yields each file name with its recipe and an action;
 * painting waits until that action is given a file. Save then layers the background, the figure
 * and whatever stands in front.
 */
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>Makes pictures for the buttons of the house. They show the character whom the player has at home: fishing, and beside the flag of a war.</summary>
public sealed class HouseButtonMaker : IMaker
{
    private const int Width = 480;
    private const int Height = 260;

    public IEnumerable<Work> Works(string content)
    {
        foreach (var (who, house) in Cast.Load(Path.Combine(content, "cast")).People)
        {
            // The file names differ between characters only by Short, so those without one would
            // all share the same two names.
            if (who.Short == "")
                continue;
            var recipe = Cast.RecipeOf(who, house);
            yield return new Work($"BTNSD{who.Short}Fishing.png", recipe, file => Save(file, SmallFigure.Studying(who, house), Pond, Rod));
            yield return new Work($"BTNSD{who.Short}GuildWar.png", recipe,
                file => Save(file, SmallFigure.Of(who, house), ink => Wall(ink, house), static _ => { }));
        }
    }

    /// <summary>Draws the background, the figure, and the things in front of it.</summary>
    private static void Save(string file, Puppet figure, Action<Ink> behind, Action<Ink> before) => Picture.Save(file, Width, Height, canvas =>
    {
        var ink = new Ink(canvas);
        behind(ink);
        // Scales first, then moves: the figure's point (200, 400) lands at (256, 170).
        ink.Within(SKMatrix.CreateScaleTranslation(.44f, .44f, 168, -6), () => figure.Draw(ink));
        before(ink);
    });

    private static void Pond(Ink ink)
    {
        ink.Box(0, 0, Width, Height, Brush.Down(Shade.Of("#1d3b4d"), Shade.Of("#35606a")));
        ink.Disc(96, 62, 30, Shade.Cream, .9);
        ink.Oval(96, 62, 120, 90, Brush.Glow(Shade.Moon, .4));
        for (var i = 0; i < 13; i++)
        {
            // The remainder varies the heights from 70 to 117 in a fixed pattern, so every run
            // paints the same trees. For i = 2, 74 % 48 is 26 and the height 96.
            var (x, high) = (i * 40 - 4, 70 + i * 37 % 48);
            ink.FillPath($"M {x - 26} 176 L {x} {176 - high} L {x + 26} 176 Z", Shade.Of("#16303c"));
        }
        // Starts four units above the feet of the trees and covers them.
        ink.Box(0, 172, Width, 88, Brush.Down(Shade.Of("#2a5563"), Shade.Of("#12303c")));
        ink.Oval(96, 206, 34, 5, Shade.Cream, .35);
        ink.Oval(66, 232, 44, 7, Shade.Moon, .25);
        ink.Oval(260, 252, 130, 22, Shade.Of("#24414a"));
    }

    private static void Rod(Ink ink)
    {
        // The tip at (108, 66) is also where the line starts, and the float sits at the line's
        // end. Move them together.
        ink.Line("M 252 182 L 108 66", Shade.Of("#8a5a3a"), 6);
        ink.Line("M 108 66 Q 66 120 66 228", Shade.Moon, 2, .8);
        ink.Disc(66, 228, 7, Shade.Of("#e0705a"));
    }

    private static void Wall(Ink ink, House house)
    {
        ink.Box(0, 0, Width, Height, Brush.Down(Shade.Of("#2b2450"), Shade.Of("#7a4a5c")));
        ink.Oval(240, 250, 300, 130, Brush.Glow(Shade.Lamp, .55));
        // The blocks reach down to y 208, so the wall painted next from 196 overlaps them without
        // a seam.
        for (var x = -20; x < Width; x += 84)
            ink.Box(x, 168, 50, 40, Shade.Of("#3a3350"));
        ink.Box(0, 196, Width, 64, Brush.Down(Shade.Of("#453c5c"), Shade.Of("#241d3c")));
        ink.Line("M 372 250 L 372 22", Shade.Of("#8a5a3a"), 8);
        ink.FillPath("M 372 26 Q 420 12 462 34 L 440 66 L 462 100 Q 418 84 372 98 Z", Brush.Across(house.Backdrop, Shade.Lit(house.Backdrop, .35)));
    }
}
