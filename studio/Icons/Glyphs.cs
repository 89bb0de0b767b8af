/*
 * Holds a table of SVG outlines with their colours, and a method that paints one of them on a
 * canvas. A key is the name to draw by and also, through IconMaker, the name of a picture file or
 * of a part in the shared picture of elements. Draw looks the entry up, darkens its colour if
 * asked, scales the grid to the wanted size, and lays a faint fill under a strong line. The table
 * is shared and the path is parsed anew at each drawing, so a new icon needs one more entry and no
 * code.
 */
using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>
/// Line icons on a grid of 48: stats, elements and the marks of effects in battle. They have light strokes with round ends,
/// and are filled with the same colour at a sixth of its strength.
/// </summary>
public static class Glyphs
{
    /// <summary>
    /// Both arrows sit in the top right corner, x 33 to 43 and y 8 to 20. They begin with an
    /// absolute M, so their text can follow another path directly, wherever that path ended. A
    /// relative m would shift the arrow by the last point.
    /// </summary>
    private const string Up = "M38 20V8M33 13 38 8 43 13", Down = "M38 8V20M33 15 38 20 43 15";
    /// <summary>
    /// These two leave the corner to the arrow: the shield is centred on x 21, not 24, and ends at
    /// x 35. PDef and BuffGuard carry no arrow and have a centred shield of their own, from x 8 to
    /// 40.
    /// </summary>
    private const string Sword = "M34 6 26 8 11 23 19 31 34 16ZM7 19 23 35M13 29 6 36", Shield = "M21 8 35 13V22C35 32 29 37 21 41 13 37 7 32 7 22V13Z";

    /// <summary>
    /// Entries are set through the indexer, so a repeated key replaces the earlier entry without an
    /// error. Renaming a key renames the file or part that IconMaker makes from it, and the prefix
    /// Icon_Element decides which of the two it becomes. Coordinates must keep to the grid of 48,
    /// because Draw scales by that number.
    /// </summary>
    public static readonly Dictionary<string, (string Path, string Colour)> All = new()
    {
        ["Strength"] = ("M8 30C8 20 13 18 14 10L22 9C24 14 22 18 21 21 28 16 40 18 41 28 42 38 33 41 24 41 14 41 8 38 8 30ZM21 21C18 23 17 26 17 28",
            "#f4806a"),
        ["Vitality"] = ("M24 41C10 31 6 25 6 18a9.5 9.5 0 0 1 18-4 9.5 9.5 0 0 1 18 4c0 7-4 13-18 23zM12 24H19L22 18 27 30 30 24H36", "#86cfa0"),
        ["WillPower"] =
            ("M24 6C32 14 36 20 36 28A12 13 0 0 1 12 28C12 23 15 20 17 17 19 20 20 21 21 22 20 16 21 10 24 6ZM24 28C28 32 27 37 24 38 21 37 20 32 24 28Z",
            "#ffd08a"),
        ["Intelligence"] = ("M24 13C20 9 13 8 7 9v28c6-1 13 0 17 4 4-4 11-5 17-4V9c-6-1-13 0-17 4zM24 13v28", "#84bdeb"),
        ["HP"] = ("M24 41C10 31 6 25 6 18a9.5 9.5 0 0 1 18-4 9.5 9.5 0 0 1 18 4c0 7-4 13-18 23z", "#86cfa0"),
        ["Atk"] = ("M9 9l24 24M39 9 15 33M28 38l10-10M10 28l10 10M35 35l5 5M13 35l-5 5", "#f4806a"),
        ["PAtk"] = ("M40 8 30 10 15 25l8 8 15-15zM10 22l16 16M16 32l-8 8", "#f4806a"),
        ["PDef"] = ("M24 6l16 6v11c0 10-7 16-16 20C15 39 8 33 8 23V12z", "#f0b06a"),
        ["MAtk"] = ("M24 5c1.5 12 7 17.5 19 19-12 1.5-17.5 7-19 19-1.5-12-7-17.5-19-19 12-1.5 17.5-7 19-19z", "#b79bf5"),
        ["MDef"] = ("M24 6l16 6v11c0 10-7 16-16 20C15 39 8 33 8 23V12zM24 15C25 21 27 23 33 24 27 25 25 27 24 33 23 27 21 25 15 24 21 23 23 21 24 15Z",
            "#84bdeb"),
        ["Speed"] = ("M5 19h23a6 6 0 1 0-6-6M5 27h32a6 6 0 1 1-6 6M5 35h14a4 4 0 1 1-4 4", "#a0eba8"),
        ["Icon_ElementFire"] =
            ("M24 5C32 13 37 19 37 28A13 14 0 0 1 11 28C11 23 14 19 16 16 18 19 19 21 20 22 20 15 21 9 24 5ZM24 27C28 31 28 37 24 38 20 37 20 31 24 27Z",
            "#f4806a"),
        ["Icon_ElementWater"] = ("M24 6C31 16 37 22 37 30A13 13 0 0 1 11 30C11 22 17 16 24 6ZM17 31A7 7 0 0 0 23 37", "#84bdeb"),
        ["Icon_ElementEarth"] = ("M6 39 18 15 25 28 30 20 42 39ZM14 23 18 27 21 22", "#86cfa0"),
        ["Icon_ElementLight"] =
            ("M24 15A9 9 0 1 0 24 33 9 9 0 0 0 24 15ZM24 4V8M24 40V44M4 24H8M40 24H44M10 10 13 13M35 35 38 38M38 10 35 13M13 35 10 38", "#ffd08a"),
        ["Icon_ElementDark"] = ("M30 7a18 18 0 1 0 11 23A15 15 0 0 1 30 7z", "#b79bf5"),
        ["Icon_battleTargetAmount001"] =
            ("M24 5A5.5 5.5 0 1 0 24 16 5.5 5.5 0 0 0 24 5ZM16 29C16 23 19.2 19 24 19S32 23 32 29ZM10 18A5 5 0 1 0 10 28 5 5 0 0 0 10 18ZM2.5 42C2.5 35 5.5 31 10 31S17.5 35 17.5 42ZM38 18A5 5 0 1 0 38 28 5 5 0 0 0 38 18ZM30.5 42C30.5 35 33.5 31 38 31S45.5 35 45.5 42Z", "#b7c9d1"),
        ["Icon_battleTargetAmount002"] = ("M24 6A8 8 0 1 0 24 22 8 8 0 0 0 24 6ZM11 42C11 29 16.2 25 24 25S37 29 37 42Z", "#b7c9d1"),
        ["Icon_battleTargetAmount003"] =
            ("M14 10A6 6 0 1 0 14 22 6 6 0 0 0 14 10ZM4.5 39C4.5 29 8.3 25 14 25S23.5 29 23.5 39ZM34 10A6 6 0 1 0 34 22 6 6 0 0 0 34 10ZM24.5 39C24.5 29 28.3 25 34 25S43.5 29 43.5 39Z", "#b7c9d1"),
        ["Icon_battleWheel"] = ("M24 6a18 18 0 1 0 0 36 18 18 0 0 0 0-36zM24 6V42M6 24H42M11 11 37 37M37 11 11 37", "#b7c9d1"),
        ["LocationTower"] = ("M14 42V16L24 5 34 16V42ZM20 42V33a4 4 0 0 1 8 0v9M20 21h8M24 17v8", "#b7c9d1"),
        ["LocationShop"] = ("M10 17h28l3 24H7zM17 22v-8a7 7 0 0 1 14 0v8", "#ffd08a"),
        ["LocationArena"] = ("M9 9l24 24M39 9 15 33M28 38l10-10M10 28l10 10M35 35l5 5M13 35l-5 5", "#f4806a"),
        ["LocationCampus"] = ("M8 22 24 9l16 13M12 20v19h24V20M20 39V29h8v10", "#86cfa0"),
        ["LocationHouse"] = ("M9 8 17 13H31L39 8V26C39 36 33 42 24 42S9 36 9 26ZM18 22v1M30 22v1M21 29 24 31 27 29", "#f0b06a"),
        ["LocationPond"] = ("M6 24C14 12 28 12 35 22L42 16V32L35 26C28 36 14 36 6 24ZM14 23v1", "#84bdeb"),
        ["LocationMissions"] =
            ("M13 7h22a4 4 0 0 1 4 4v27a4 4 0 0 1-4 4H13a4 4 0 0 1-4-4V11a4 4 0 0 1 4-4zM15 18l3 3 5-6M28 19h5M15 31l3 3 5-6M28 32h5", "#b7c9d1"),
        ["LocationAlchemy"] = ("M19 6H29M21 6V18L9 37C8 40 10 42 13 42H35C38 42 40 40 39 37L27 18V6M14 30H34M20 36v.1M27 35v.1", "#b79bf5"),
        ["BuffCourage"] = (Sword + Up, "#f4806a"),
        ["BuffShaken"] = (Sword + Down, "#8fa8b4"),
        ["BuffCoat"] = (Shield + Up, "#f0b06a"),
        ["BuffGuard"] = ("M24 6l16 6v11c0 10-7 16-16 20C15 39 8 33 8 23V12zM16 24l6 6 11-13", "#84bdeb"),
        ["BuffHurry"] = ("M5 20H20a5 5 0 1 0-5-5M5 27H28a5 5 0 1 1-5 5M5 34H14" + Up, "#a0eba8"),
        ["BuffInked"] = ("M24 6C31 16 37 22 37 30A13 13 0 0 1 11 30C11 22 17 16 24 6ZM18 28V29M30 28V29M20 36 24 34 28 36", "#b79bf5"),
        ["BuffHidden"] = ("M4 24c6-9 13-13 20-13s14 4 20 13c-6 9-13 13-20 13S10 33 4 24zM9 41 39 7", "#ab98b8"),
        ["BuffSleep"] = ("M8 12H22L8 28H22M28 20H40L28 34H40M18 36H26L18 44H26", "#ab98b8"),
        ["BuffChill"] = ("M24 4V44M7 14 41 34M41 14 7 34M19 8 24 13 29 8M19 40 24 35 29 40", "#8ce8f2"),
        ["BuffEarworm"] = ("M18 34V11L37 7V30M18 34A5 5 0 1 1 8 34 5 5 0 0 1 18 34ZM37 30A5 5 0 1 1 27 30 5 5 0 0 1 37 30Z", "#f4806a"),
        ["BuffSerenade"] =
            ("M14 34V10L26 7M14 34A5 5 0 1 1 4 34 5 5 0 0 1 14 34ZM33 38C25 32 22 28 22 24A5.500 5.500 0 0 1 33 22 5.500 5.500 0 0 1 44 24C44 28 41 32 33 38Z",
            "#edb4f5"),
        ["BuffMilk"] = ("M8 17h26v11a10 10 0 0 1-10 10h-6A10 10 0 0 1 8 28zM34 20h3a5 5 0 0 1 0 10h-3M16 11V7M26 11V7", "#86cfa0"),
        ["BuffFuse"] = ("M20 16A13 13 0 1 0 20 42 13 13 0 0 0 20 16ZM27 18 31 13C34 10 37 12 37 15M37 5V9M44 12H40M42 7 40 9", "#f0b06a"),
        ["BuffMomentum"] = ("M10 38 24 26 38 38M10 27 24 15 38 27M10 16 24 5 38 16", "#f0dc94"),
        ["BuffStillHere"] = ("M24 41C10 31 6 25 6 18a9.500 9.500 0 0 1 18-4 9.500 9.500 0 0 1 18 4c0 7-4 13-18 23zM12 24H19L22 18 27 30 30 24H36", "#86cfa0"),
        ["BuffNightOwl"] =
            ("M9 8 17 13H31L39 8V26C39 36 33 42 24 42S9 36 9 26ZM18 18A5 5 0 1 0 18 28 5 5 0 0 0 18 18ZM30 18A5 5 0 1 0 30 28 5 5 0 0 0 30 18ZM22 31 24 34 26 31", "#ffd08a"),
        ["BuffUnderdog"] =
            ("M24 24C16 24 12 32 14 37 16 41 20 39 24 39S32 41 34 37C36 32 32 24 24 24ZM11 17A3 4 0 1 0 11 25 3 4 0 0 0 11 17ZM37 17A3 4 0 1 0 37 25 3 4 0 0 0 37 17ZM19 8A3 4.500 0 1 0 19 17 3 4.500 0 0 0 19 8ZM29 8A3 4.500 0 1 0 29 17 3 4.500 0 0 0 29 8Z", "#dc8648"),
    };

    /// <param name="ink">What to draw with.</param>
    /// <param name="shade">Darkens the lines, for light paper.</param>
    public static void Draw(Ink ink, string name, double size, double shade = 0)
    {
        // A name that is not in the table throws a KeyNotFoundException. IconMaker avoids this by
        // taking its names from All.Keys.
        var (data, hex) = All[name];
        var colour = Shade.Dark(Shade.Of(hex), shade);
        // Save and Restore keep the scale from leaking to the caller. IconMaker moves the canvas
        // by 148 between two elements; with a scale of 3 left over, that step would become 444
        // pixels.
        ink.Canvas.Save();
        // At size 144 the factor is 144 / 48 = 3, so the line of 2.8 units comes out 8.4 pixels
        // thick.
        ink.Canvas.Scale((float)(size / 48));
        // Skia returns null, and does not throw, for text it cannot read as a path.
        using var path = SKPath.ParseSvgPathData(data);
        // The fill comes first so that the line lies over its edge. Skia closes open outlines when
        // it fills them, so the two strokes of an arrow's head get a tinted triangle, while a
        // single straight stroke encloses nothing and gets no tint.
        ink.Fill(path, colour, .17);
        // White is mixed in only when shade is 0, since it would work against the darkening asked
        // for on light paper.
        ink.Line(path, Shade.Mix(colour, "#ffffff", shade > 0 ? 0 : .18), 2.8);
        ink.Canvas.Restore();
    }
}
