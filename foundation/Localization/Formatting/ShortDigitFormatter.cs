/*
 * Writes a number in a short form with a unit when a text calls the formatter by its name.
 * TryEvaluateFormat converts the value, has Read turn the options into style, rounding and
 * language, and leaves the arithmetic to LocalizeFormatterUtility. The selected locale is read at
 * each call, so a change of language needs no new formatter.
 */
using Nightlore.Engine;
using SmartFormat.Core.Extensions;

namespace Brindle;

public sealed class ShortDigitFormatter(StringTables tables) : IFormatter
{
    public string Name { get; set; } = "digit";
    public bool CanAutoDetect { get; set; }

    public bool TryEvaluateFormat(IFormattingInfo info)
    {
        // Throws a formatting exception for null or a non-number instead of returning false.
        var value = NumberFormatters.ToNumber(info, "Short digit");
        // Empty entries are dropped before Read counts them: "compact,,f" has two options, not
        // three.
        var options = info.FormatterOptions.Split(',', StringSplitOptions.RemoveEmptyEntries);
        var (style, rounding, code) = Read(options, tables.SelectedLocale.Code);
        info.Write(style switch
        {
            ShortDigitStyle.Stats => LocalizeFormatterUtility.ToShortDigitStats(value, code, rounding),
            ShortDigitStyle.Compact => LocalizeFormatterUtility.ToShortDigitCompact(value, code, rounding),
            _ => LocalizeFormatterUtility.ToShortDigit(value, code, rounding),
        });
        return true;
    }

    /// <summary>
    /// One option is a style or a rounding. More are style, language and rounding; the language counts only with a third option, the rounding with a fourth.
    /// </summary>
    private static (ShortDigitStyle, ShortDigitOption, string) Read(string[] options, string code)
    {
        if (options.Length == 0)
            return (ShortDigitStyle.Default, ShortDigitOption.Round, code);
        if (options.Length > 1)
            return (LocalizeFormatterUtility.ParseStyle(options[0]),
                options.Length > 3 ? LocalizeFormatterUtility.ParseChar(options[2][0]) : ShortDigitOption.Round, options.Length > 2 ? options[1] : code);
        if (LocalizeFormatterUtility.TryParseStyle(options[0], out var style))
            return (style, ShortDigitOption.Round, code);
        // The result can be ignored, because an unknown text leaves Round. "f" gives the default
        // style with Floor.
        LocalizeFormatterUtility.TryParseShortDigitOptionChar(options[0], out var rounding);
        return (ShortDigitStyle.Default, rounding, code);
    }
}
