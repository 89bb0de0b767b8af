using System.Globalization;

namespace Brindle;

public enum ShortDigitStyle
{
    Default = 0,
    Compact = 1,
    Stats = 2,
}

public enum ShortDigitOption
{
    Round = 0,
    Floor = 1,
    Ceiling = 2,
}

/// <summary>Large numbers in a short form with a unit: 1.2K, 35M, 1.2万.</summary>
public static class LocalizeFormatterUtility
{
    /// <summary>The units from the largest to the smallest. Each is Step times the next.</summary>
    private sealed record Units(double Step, double[] Sizes, string[] Names);

    private static readonly Units western = new(1e3, [1e12, 1e9, 1e6, 1e3], ["T", "B", "M", "K"]);
    private static readonly double[] myriads = [1e16, 1e12, 1e8, 1e4];
    private static readonly Dictionary<string, Units> eastern = new()
    {
        ["ja"] = new(1e4, myriads, ["京", "兆", "億", "万"]),
        ["ko"] = new(1e4, myriads, ["경", "조", "억", "만"]),
        ["zh-TW"] = new(1e4, myriads, ["京", "兆", "億", "萬"]),
        ["zh-CN"] = new(1e4, myriads, ["京", "兆", "亿", "万"]),
    };

    public static bool IsNumericType(object? value) =>
        value is sbyte or byte or short or ushort or int or uint or long or ulong or float or double or decimal;

    public static ShortDigitStyle ParseStyle(string text) => text == "compact" ? ShortDigitStyle.Compact : ShortDigitStyle.Default;

    public static bool TryParseStyle(string text, out ShortDigitStyle style)
    {
        (var isKnown, style) = text switch
        {
            "compact" => (true, ShortDigitStyle.Compact),
            "stats" => (true, ShortDigitStyle.Stats),
            "default" => (true, ShortDigitStyle.Default),
            _ => (false, ShortDigitStyle.Default),
        };
        return isKnown;
    }

    public static ShortDigitOption ParseChar(char character) => character switch
    {
        'c' or 'u' => ShortDigitOption.Ceiling,
        'd' or 'f' => ShortDigitOption.Floor,
        _ => ShortDigitOption.Round,
    };

    public static bool TryParseShortDigitOptionChar(string text, out ShortDigitOption option)
    {
        option = text.Length == 1 ? ParseChar(text[0]) : ShortDigitOption.Round;
        return text is "r" or "f" or "d" or "c" or "u";
    }

    /// <summary>Shows one decimal when there are fewer than ten units, and none from there on.</summary>
    public static string ToShortDigit(double value, string localeCode, ShortDigitOption rounding = ShortDigitOption.Round)
    {
        var units = eastern.GetValueOrDefault(localeCode, western);
        var (shown, unit) = Shorten(value, units, rounding, 10, forceDecimal: false);
        return shown.ToString(CultureInfo.CurrentCulture) + NameOf(units, unit);
    }

    /// <summary>Shows up to two decimals in languages with units of ten thousand, and always one in others.</summary>
    public static string ToShortDigitStats(double value, string localeCode, ShortDigitOption rounding = ShortDigitOption.Round)
    {
        var isEastern = eastern.TryGetValue(localeCode, out var units);
        units ??= western;
        var (shown, unit) = Shorten(value, units, rounding, isEastern ? 100 : 10, forceDecimal: true);
        var format = !isEastern ? "F1" : shown == Math.Truncate(shown) ? "F0" : "F2";
        return shown.ToString(format, CultureInfo.InvariantCulture) + NameOf(units, unit);
    }

    /// <summary>Uses units from ten thousand on. A number that rounds up to a thousand units stays in its unit.</summary>
    public static string ToShortDigitCompact(double value, string localeCode, ShortDigitOption rounding = ShortDigitOption.Round)
    {
        var (size, unit) = value switch
        {
            < 1e4 => (1, ""),
            < 1e6 => (1e3, "K"),
            < 1e9 => (1e6, "M"),
            < 1e12 => (1e9, "B"),
            _ => (1e12, "T"),
        };
        var part = value / size;
        var shown = part < 10 && size > 1 ? Round(part * 10, rounding) / 10 : Round(part, rounding);
        return shown.ToString("0.#", CultureInfo.CurrentCulture) + unit;
    }

    private static (double Shown, int Unit) Shorten(double value, Units units, ShortDigitOption rounding, double scale, bool forceDecimal)
    {
        var unit = Array.FindIndex(units.Sizes, x => value >= x);
        var part = unit < 0 ? value : value / units.Sizes[unit];
        var shown = forceDecimal || part < 10 && unit >= 0 ? Round(part * scale, rounding) / scale : Round(part, rounding);

        // A number that rounds up to a whole step becomes 1 of the next unit, except in the largest unit.
        if (shown < units.Step || unit == 0)
            return (shown, unit);
        return (shown / units.Step, unit < 0 ? units.Sizes.Length - 1 : unit - 1);
    }

    /// <summary>Rounds the value. Adding 0 removes the sign of a negative number that rounds to zero.</summary>
    private static double Round(double value, ShortDigitOption option) => 0 + option switch
    {
        ShortDigitOption.Floor => Math.Floor(value),
        ShortDigitOption.Ceiling => Math.Ceiling(value),
        _ => Math.Round(value, MidpointRounding.ToEven),
    };

    private static string NameOf(Units units, int unit) => unit < 0 ? "" : units.Names[unit];
}
