using System.Globalization;
using System.Text.RegularExpressions;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>When something was posted: "3h" becomes "3 hours ago", or a date.</summary>
public static partial class LampHiveTime
{
    private const long Minute = 60, Hour = 60 * Minute, Day = 24 * Hour, Week = 7 * Day, Month = 30 * Day, Year = 365 * Day;

    private static readonly (long Seconds, string Key)[] units =
    [
        (Year, "LampHiveDateYearFormat"), (Month, "LampHiveDateMonthFormat"), (Week, "LampHiveDateWeekFormat"),
        (Day, "LampHiveDateDayFormat"), (Hour, "LampHiveDateHourFormat"), (Minute, "LampHiveDateMinuteFormat"),
    ];

    /// <summary>Reads times such as "1h 30m". Unknown parts are ignored.</summary>
    public static long ParseShortTimeStringToSeconds(string? shortTime)
    {
        var sum = 0L;
        foreach (Match part in Parts().Matches(shortTime ?? ""))
        {
            if (long.TryParse(part.Groups[1].ValueSpan, CultureInfo.InvariantCulture, out var count))
                sum += count * SecondsOf(part.Groups[2].Value);
            else
                Log.Error($"A forum tells of a time that nobody can wait for: {part.Value}");
        }
        return sum;
    }

    /// <returns>Number of the largest unit that fits, with its text; null within the first minute.</returns>
    public static (long Count, string? Key) TimeSpanToShortDate(long seconds)
    {
        foreach (var (unit, key) in units)
        {
            if (seconds >= unit)
                return (seconds / unit, key);
        }
        return (0, null);
    }

    /// <summary>Adds up the parts, so that month 13 is January of the next year.</summary>
    public static DateTime CreatePostingDate(LampHiveData data, DateTime now) => new DateTime(data.Year ?? now.Year, 1, 1)
        .AddMonths((data.Month ?? now.Month) - 1).AddDays((data.Day ?? now.Day) - 1)
        .AddHours(data.Hour ?? now.Hour).AddMinutes(data.Minute ?? now.Minute).AddSeconds(data.Second ?? now.Second);

    /// <returns>Null if the forum shows the age instead of a date.</returns>
    public static string? DateOf(string? time, LampHiveData data, DateTime now, CultureInfo culture)
    {
        var format = data.DateFormatType switch
        {
            LampHiveData.DateFormatType_InternetPosting => LampHiveData.DateFormat_InternetPosting,
            LampHiveData.DateFormatType_Custom => data.DateFormat,
            _ => null,
        };
        return format is null ? null : CreatePostingDate(data, now).AddSeconds(ParseShortTimeStringToSeconds(time)).ToString(format, culture);
    }

    private static long SecondsOf(string unit) => unit switch
    {
        "y" => Year,
        "mo" => Month,
        "w" => Week,
        "d" => Day,
        "h" => Hour,
        "m" => Minute,
        "s" => 1,
        _ => 0,
    };

    [GeneratedRegex(@"(\d+)(\w+)")]
    private static partial Regex Parts();
}
