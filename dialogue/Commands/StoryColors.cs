/*
 * Turns colour text from scripts, or hue, saturation and value, into a Color. TryParse brings
 * names and short forms to full hex before the engine's parser reads them; FromHsv calculates each
 * channel with one shared formula.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Colours as scripts write them.</summary>
public static class StoryColors
{
    private static readonly Dictionary<string, string> names = new(StringComparer.OrdinalIgnoreCase)
    {
        ["aqua"] = "#00FFFF", ["black"] = "#000000", ["blue"] = "#0000FF", ["brown"] = "#A52A2A", ["clear"] = "#00000000", ["cyan"] = "#00FFFF",
        ["darkblue"] = "#0000A0", ["fuchsia"] = "#FF00FF", ["gray"] = "#808080", ["green"] = "#008000", ["grey"] = "#808080", ["lightblue"] = "#ADD8E6",
        ["lime"] = "#00FF00", ["magenta"] = "#FF00FF", ["maroon"] = "#800000", ["navy"] = "#000080", ["olive"] = "#808000", ["orange"] = "#FFA500",
        ["purple"] = "#800080", ["red"] = "#FF0000", ["silver"] = "#C0C0C0", ["teal"] = "#008080", ["white"] = "#FFFFFF", ["yellow"] = "#FFFF00",
    };

    /// <summary>#RGB, #RGBA, #RRGGBB, #RRGGBBAA, or a common name.</summary>
    public static bool TryParse(string? text, out Color color)
    {
        color = Color.Clear;
        if (text is null)
            return false;
        // A name is swapped for its hex form and then takes the same path as written hex.
        if (names.TryGetValue(text, out var known))
            text = known;
        if (!text.StartsWith('#'))
            return false;
        // Doubles each digit: #0F8 becomes #00FF88, and #0F8C becomes #00FF88CC.
        if (text.Length is 4 or 5)
            text = "#" + string.Concat(text[1..].Select(x => $"{x}{x}"));
        if (Color.TryParse(text, out color))
            return true;
        // Sets the result again, because the failed parse has already assigned it.
        color = Color.Clear;
        return false;
    }

    /// <summary>All from 0 to 1; a value above 1 stays as bright as it is.</summary>
    public static Color FromHsv(float hue, float saturation, float value)
    {
        // Only the fraction of the hue counts, so 1.25 and 0.25 both give 1.5 of the 6 sectors,
        // and -0.25 acts as 0.75.
        var sector = (hue - MathF.Floor(hue)) * 6;
        return new(Part(5), Part(3), Part(1));

        float Part(float offset)
        {
            // The offsets 5, 3 and 1 shift one curve for red, green and blue. For hue 0 with
            // saturation and value 1, k is 5, 3 and 1, the clamped terms are 0, 1 and 1, and the
            // result is pure red.
            var k = (offset + sector) % 6;
            return value - value * saturation * Math.Clamp(Math.Min(k, 4 - k), 0, 1);
        }
    }
}
