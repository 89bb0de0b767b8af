using System.Globalization;
using Brindle;
using Duskmere;
using Nightlore.Engine;
using SmartFormat.Core.Extensions;

namespace Nightlore;

/// <summary>Seconds since 1970 as the player's own date or time: <c>{end:timestamp(date|time):}</c>.</summary>
public sealed class UnixTimestampFormatter(StringTables tables) : IFormatter
{
    public string Name { get; set; } = "timestamp";
    public bool CanAutoDetect { get; set; }

    public bool TryEvaluateFormat(IFormattingInfo info)
    {
        var seconds = info.CurrentValue switch
        {
            string text => long.Parse(text, CultureInfo.InvariantCulture),
            var value when LocalizeFormatterUtility.IsNumericType(value) => Convert.ToInt64(value, CultureInfo.InvariantCulture),
            var value => throw info.FormattingException($"UnixTimestampFormatter cannot format '{value?.GetType().Name}' type, only numbers!"),
        };
        var culture = tables.SelectedLocale.Culture ?? CultureInfo.InvariantCulture;
        var time = CommonUtils.DateTimeFromUTX(seconds).ToLocalTime();
        var patterns = info.FormatterOptions.Split('|').Select(x => PatternOf(x, time, culture.DateTimeFormat));
        info.Write(time.ToString(string.Join(' ', patterns), culture));
        return true;
    }

    /// <summary>"M/d/yyyy" becomes "M/d".</summary>
    public static string ShortDatePatternWithoutYear(DateTimeFormatInfo culture) =>
        culture.ShortDatePattern.Replace(culture.YearMonthPattern, "").Replace("yyyy", "").Replace("yy", "").Replace("//", "/").Trim('/', '-', '.', ' ');

    private static string PatternOf(string option, DateTime time, DateTimeFormatInfo culture) => option switch
    {
        "mddate" => culture.MonthDayPattern,
        "ltime" => culture.LongTimePattern,
        "ldate" => culture.LongDatePattern,
        "time" => culture.ShortTimePattern,
        "fdatetime" => culture.FullDateTimePattern,
        "chatdatetime" when IsToday(time) => culture.ShortTimePattern,
        "chatdatetime" => $"{ShortDatePatternWithoutYear(culture)} {culture.ShortTimePattern}",
        _ => culture.ShortDatePattern,
    };

    private static bool IsToday(DateTime time) => CommonUtils.DateTimeFromUTX(CommonUtils.UnixTimeSeconds()).ToLocalTime().Date == time.Date;
}
