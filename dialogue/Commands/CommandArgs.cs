/*
 * Holds one argument of a command and turns its text into numbers, truth values and colours. The
 * instance methods pass Value on to the static ones, which also serve text from elsewhere. There
 * are three ways to meet bad input: the Parse methods return a fallback, the Nullable ones null,
 * and the TryParse ones false. Words are compared without regard to case, and numbers are read in
 * the invariant culture, so a script means the same on every device.
 */
using System.Globalization;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One argument of a story command: a word, or a key with its value.</summary>
/// <param name="Seperator">A comma followed it, or it is the last one.</param>
public readonly record struct CommandArgs(string? Key, string? Value, bool Seperator)
{
    /// <summary>As scripts write numbers on every device: no groups, a point, perhaps an exponent.</summary>
    private const NumberStyles FloatStyle = NumberStyles.Float;

    /// <summary>
    /// A lone word such as STOP has no key and is found in Value.
    /// </summary>
    public bool HasKey => Key is not null;

    public bool EqualsKey(string text) => Key is not null && Key.Equals(text, StringComparison.OrdinalIgnoreCase);

    public bool EqualsValue(string text) => Value is not null && Value.Equals(text, StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Finds a word whether it stands alone or has a value: LOOP matches both "LOOP" and "LOOP=1".
    /// </summary>
    public bool EqualsKV(string text) => EqualsKey(text) || EqualsValue(text);

    public bool StartsWithKey(string text) => Key is not null && Key.StartsWith(text, StringComparison.OrdinalIgnoreCase);

    public bool EndsWithKey(string text) => Key is not null && Key.EndsWith(text, StringComparison.OrdinalIgnoreCase);

    public float ParseFloat(float otherwise = 0) => ParseFloatDefault(Value, otherwise);

    public int ParseInt(int otherwise = 0) => ParseIntDefault(Value, otherwise);

    public bool ParseBool(bool otherwise = false) => ParseBoolDefault(Value, otherwise);

    public float? NullableFloat() => TryParseFloat(Value, out var value) ? value : null;

    /// <summary>
    /// Stricter than ParseInt, as it allows neither a point nor an exponent: "2.0" gives null here
    /// but 2 there.
    /// </summary>
    public int? NullableInt() => int.TryParse(Value, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : null;

    /// <summary>
    /// Null only if there is no value. Any text gives an answer, so "maybe" is false and not null.
    /// </summary>
    public bool? NullableBool() => Value is null ? null : ParseBoolDefault(Value, false);

    public bool TryParseBool(out bool value) => TryParseBool(Value, out value);

    public bool TryParseFloat(out float value) => TryParseFloat(Value, out value);

    public bool TryParseInt(out int value) => TryParseInt(Value, out value);

    public bool TryParseDouble(out double value) => TryParseDouble(Value, out value);

    public bool TryParseLong(out long value) => TryParseLong(Value, out value);

    public bool TryParseColor(out Color color) => TryParseColor(Value, out color);

    public bool TryParseJsonString(out string? json) => CommonCommandHandlers.TryGetJsonString(Value, out json);

    public static float ParseFloatDefault(string? text, float otherwise) => TryParseFloat(text, out var value) ? value : otherwise;

    public static int ParseIntDefault(string? text, int otherwise) => TryParseInt(text, out var value) ? value : otherwise;

    /// <summary>Anything that contains "true" is true, all else false; only a missing text is neither.</summary>
    public static bool ParseBoolDefault(string? text, bool otherwise) => text is null ? otherwise : text.Contains("true", StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Unlike ParseBoolDefault it wants the whole word: "untrue" is true there, but fails here.
    /// </summary>
    public static bool TryParseBool(string? text, out bool value)
    {
        value = string.Equals(text, "true", StringComparison.OrdinalIgnoreCase);
        return value || string.Equals(text, "false", StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>
    /// A comma is refused, not skipped as a group sign, so "1,5" fails and doesn't become 15.
    /// </summary>
    public static bool TryParseFloat(string? text, out float value) => float.TryParse(text, FloatStyle, CultureInfo.InvariantCulture, out value);

    /// <summary>
    /// The float style lets whole numbers be written with a point or exponent: "1e3" is 1000 and
    /// "2.0" is 2, but "2.5" fails.
    /// </summary>
    public static bool TryParseInt(string? text, out int value) => int.TryParse(text, FloatStyle, CultureInfo.InvariantCulture, out value);

    public static bool TryParseDouble(string? text, out double value) => double.TryParse(text, FloatStyle, CultureInfo.InvariantCulture, out value);

    public static bool TryParseLong(string? text, out long value) => long.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out value);

    /// <summary>"hsv(hue, saturation, value)" with parts that may be left out, or a colour as in a web page.</summary>
    public static bool TryParseColor(string? text, out Color color)
    {
        // Every failure within the hsv form leaves this clear colour behind.
        color = Color.Clear;
        if (text is null)
            return false;
        if (!text.StartsWith("hsv(", StringComparison.OrdinalIgnoreCase) || !text.EndsWith(')'))
            return StoryColors.TryParse(text, out color);

        // Cuts off the four characters of "hsv(" and the closing bracket.
        var inner = text[4..^1];
        // Without a comma the text moves on to the next part, so the last number is always the
        // value. "hsv(0.5)" has hue 0, saturation 1 and value 0.5; "hsv(0.3,0.5)" has hue 0.3,
        // saturation 1 and value 0.5. A fourth part stays attached to the value and makes it
        // unreadable.
        var (hue, rest) = Split(inner, ("", inner));
        var (saturation, value) = Split(rest, ("", rest));
        if (!Read(hue, 0, out var h) || !Read(saturation, 1, out var s) || !Read(value, 1, out var v))
            return false;
        color = StoryColors.FromHsv(h, s, v);
        return true;

        static (string, string) Split(string text, (string, string) otherwise) =>
            text.IndexOf(',') is var comma and >= 0 ? (text[..comma], text[(comma + 1)..]) : otherwise;

        // Only an empty part gets its default, so "hsv(0.3,,0.8)" has saturation 1. A part that
        // holds just a space fails.
        static bool Read(string part, float otherwise, out float value)
        {
            value = otherwise;
            return part.Length == 0 || TryParseFloat(part, out value);
        }
    }

    public override string ToString() => HasKey ? $"{Key} = {Value}" : Value ?? "";
}
