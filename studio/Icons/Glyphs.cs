using SkiaSharp;

namespace Nightlore.Studio;

/// <summary>
/// Line icons on a grid of 48: stats, elements and the marks that effects leave in battle. Light strokes, round ends,
/// and their own colour at a sixth as a fill.
/// </summary>
public static class Glyphs
{
    private const string Up = "M38 20V8M33 13 38 8 43 13", Down = "M38 8V20M33 15 38 20 43 15";
    private const string Sword = "M34 6 26 8 11 23 19 31 34 16ZM7 19 23 35M13 29 6 36", Shield = "M21 8 35 13V22C35 32 29 37 21 41 13 37 7 32 7 22V13Z";
    private const string Spark = "M20 8C21 18 26 23 36 24 26 25 21 30 20 40 19 30 14 25 4 24 14 23 19 18 20 8Z";

    public static readonly Dictionary<string, (string Path, string Colour)> All = new()
    {
        ["Strength"] = ("M8 30C8 20 13 18 14 10L22 9C24 14 22 18 21 21 28 16 40 18 41 28 42 38 33 41 24 41 14 41 8 38 8 30ZM21 21C18 23 17 26 17 28", "#f4806a"),
        ["Vitality"] = ("M24 41C10 31 6 25 6 18a9.5 9.5 0 0 1 18-4 9.5 9.5 0 0 1 18 4c0 7-4 13-18 23zM12 24H19L22 18 27 30 30 24H36", "#86cfa0"),
        ["WillPower"] = ("M24 6C32 14 36 20 36 28A12 13 0 0 1 12 28C12 23 15 20 17 17 19 20 20 21 21 22 20 16 21 10 24 6ZM24 28C28 32 27 37 24 38 21 37 20 32 24 28Z", "#ffd08a"),
        ["Intelligence"] = ("M24 13C20 9 13 8 7 9v28c6-1 13 0 17 4 4-4 11-5 17-4V9c-6-1-13 0-17 4zM24 13v28", "#84bdeb"),
        ["HP"] = ("M24 41C10 31 6 25 6 18a9.5 9.5 0 0 1 18-4 9.5 9.5 0 0 1 18 4c0 7-4 13-18 23z", "#86cfa0"),
        ["Atk"] = ("M9 9l24 24M39 9 15 33M28 38l10-10M10 28l10 10M35 35l5 5M13 35l-5 5", "#f4806a"),
        ["PAtk"] = ("M40 8 30 10 15 25l8 8 15-15zM10 22l16 16M16 32l-8 8", "#f4806a"),
        ["PDef"] = ("M24 6l16 6v11c0 10-7 16-16 20C15 39 8 33 8 23V12z", "#f0b06a"),
        ["MAtk"] = ("M24 5c1.5 12 7 17.5 19 19-12 1.5-17.5 7-19 19-1.5-12-7-17.5-19-19 12-1.5 17.5-7 19-19z", "#b79bf5"),
        ["MDef"] = ("M24 6l16 6v11c0 10-7 16-16 20C15 39 8 33 8 23V12zM24 15C25 21 27 23 33 24 27 25 25 27 24 33 23 27 21 25 15 24 21 23 23 21 24 15Z", "#84bdeb"),
        ["Speed"] = ("M5 19h23a6 6 0 1 0-6-6M5 27h32a6 6 0 1 1-6 6M5 35h14a4 4 0 1 1-4 4", "#a0eba8"),
        ["Icon_ElementFire"] = ("M24 5C32 13 37 19 37 28A13 14 0 0 1 11 28C11 23 14 19 16 16 18 19 19 21 20 22 20 15 21 9 24 5ZM24 27C28 31 28 37 24 38 20 37 20 31 24 27Z", "#f4806a"),
        ["Icon_ElementWater"] = ("M24 6C31 16 37 22 37 30A13 13 0 0 1 11 30C11 22 17 16 24 6ZM17 31A7 7 0 0 0 23 37", "#84bdeb"),
        ["Icon_ElementEarth"] = ("M6 39 18 15 25 28 30 20 42 39ZM14 23 18 27 21 22", "#86cfa0"),
        ["Icon_ElementLight"] = ("M24 15A9 9 0 1 0 24 33 9 9 0 0 0 24 15ZM24 4V8M24 40V44M4 24H8M40 24H44M10 10 13 13M35 35 38 38M38 10 35 13M13 35 10 38", "#ffd08a"),
        ["Icon_ElementDark"] = ("M30 7a18 18 0 1 0 11 23A15 15 0 0 1 30 7z", "#b79bf5"),
        ["Icon_battleTargetAmount001"] = ("M24 10A14 14 0 1 0 24 38 14 14 0 0 0 24 10ZM24 4V14M24 34V44M4 24H14M34 24H44M24 23.5V24.5", "#b7c9d1"),
        ["Icon_battleTargetAmount002"] = ("M15 14A9 9 0 1 0 15 32 9 9 0 0 0 15 14ZM33 14A9 9 0 1 0 33 32 9 9 0 0 0 33 14ZM15 9V14M33 9V14M15 32V37M33 32V37", "#b7c9d1"),
        ["Icon_battleWheel"] = ("M24 6a18 18 0 1 0 0 36 18 18 0 0 0 0-36zM24 6V42M6 24H42M11 11 37 37M37 11 11 37", "#b7c9d1"),
        ["BuffAttackUp"] = (Sword + Up, "#f4806a"),
        ["BuffAttackDown"] = (Sword + Down, "#8fa8b4"),
        ["BuffDefenseUp"] = (Shield + Up, "#f0b06a"),
        ["BuffDefenseDown"] = (Shield + Down, "#8fa8b4"),
        ["BuffMagicUp"] = (Spark + Up, "#b79bf5"),
        ["BuffMagicDown"] = (Spark + Down, "#8fa8b4"),
        ["BuffSpeedUp"] = ("M5 20H20a5 5 0 1 0-5-5M5 27H28a5 5 0 1 1-5 5M5 34H14" + Up, "#a0eba8"),
        ["BuffSpeedDown"] = ("M5 20H20a5 5 0 1 0-5-5M5 27H28a5 5 0 1 1-5 5M5 34H14" + Down, "#8fa8b4"),
        ["BuffRegen"] = ("M24 41C10 31 6 25 6 18a9.5 9.5 0 0 1 18-4 9.5 9.5 0 0 1 18 4c0 7-4 13-18 23zM24 18V32M17 25H31", "#86cfa0"),
        ["BuffPoison"] = ("M24 6C31 16 37 22 37 30A13 13 0 0 1 11 30C11 22 17 16 24 6ZM19 27V28M29 27V28M20 35 24 33 28 35", "#b5bf4a"),
        ["BuffBurn"] = ("M24 5C32 13 37 19 37 28A13 14 0 0 1 11 28C11 23 14 19 16 16 18 19 19 21 20 22 20 15 21 9 24 5Z", "#f4806a"),
        ["BuffFreeze"] = ("M24 4V44M7 14 41 34M41 14 7 34M19 8 24 13 29 8M19 40 24 35 29 40", "#8ce8f2"),
        ["BuffStun"] = ("M24 8 27 17 37 17 29 23 32 33 24 27 16 33 19 23 11 17 21 17ZM8 38C14 44 34 44 40 38", "#ffd08a"),
        ["BuffSleep"] = ("M8 12H22L8 28H22M28 20H40L28 34H40M18 36H26L18 44H26", "#ab98b8"),
        ["BuffSilence"] = ("M11 9h26a4 4 0 0 1 4 4v17a4 4 0 0 1-4 4H22l-9 7v-7h-2a4 4 0 0 1-4-4V13a4 4 0 0 1 4-4zM18 16 30 28M30 16 18 28", "#ab98b8"),
        ["BuffBlind"] = ("M4 24c6-9 13-13 20-13s14 4 20 13c-6 9-13 13-20 13S10 33 4 24zM9 41 39 7", "#8fa8b4"),
        ["BuffBarrier"] = ("M6 38A18 18 0 0 1 42 38ZM13 38A11 11 0 0 1 35 38M24 20V9M17 10 14 4M31 10 34 4", "#84bdeb"),
        ["BuffTaunt"] = ("M7 18h8l10-9v30l-10-9H7zM32 17a10 10 0 0 1 0 14M37 11a18 18 0 0 1 0 26", "#f4806a"),
        ["BuffRevive"] = ("M39 17A17 17 0 1 0 41 26M40 7v11H29M24 17V31M17 24H31", "#ffd08a"),
        ["BuffLuck"] = ("M24 24C18 20 12 22 12 16 12 11 18 9 21 12 21 8 27 8 27 12 30 9 36 11 36 16 36 22 30 20 24 24ZM24 24C26 32 28 38 34 42M24 24C16 25 12 32 17 35 21 37 24 30 24 24Z", "#a0eba8"),
        ["BuffMark"] = ("M24 6a18 18 0 1 0 0 36 18 18 0 0 0 0-36zM24 16a8 8 0 1 0 0 16 8 8 0 0 0 0-16zM24 2V10M24 38V46M2 24H10M38 24H46", "#f4806a"),
        ["BuffCurse"] = ("M10 41V22a14 14 0 0 1 28 0v19l-7-5-7 5-7-5zM19 21v2M29 21v2M20 30 24 28 28 30", "#b79bf5"),
        ["BuffImmune"] = ("M24 6l16 6v11c0 10-7 16-16 20C15 39 8 33 8 23V12zM16 24l6 6 11-13", "#86cfa0"),
        ["BuffCounter"] = ("M8 16H32a8 8 0 0 1 0 16H14M20 24 12 32 20 40M14 10 8 16 14 22", "#f0b06a"),
        ["BuffStealth"] = ("M24 7c-6 0-8 5-8 8C10 20 8 32 7 41h34c-1-9-3-21-9-26 0-3-2-8-8-8zM16 15c3 5 13 5 16 0M20 24v1M28 24v1", "#ab98b8"),
        ["BuffEnergy"] = ("M27 5 11 27h12l-2 16 16-23H25z", "#84bdeb"),
    };

    public static void Draw(Ink ink, string name, double size)
    {
        var (data, hex) = All[name];
        var colour = Shade.Of(hex);
        ink.Canvas.Save();
        ink.Canvas.Scale((float)(size / 48));
        using var path = SKPath.ParseSvgPathData(data);
        ink.Fill(path, colour, .17);
        ink.Line(path, Shade.Mix(colour, "#ffffff", .18), 2.8);
        ink.Canvas.Restore();
    }
}
