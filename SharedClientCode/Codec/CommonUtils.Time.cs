namespace Duskmere;

/// <summary>Times travel as UTX: whole seconds since 1970 in UTC.</summary>
public static partial class CommonUtils
{
    private const long EarliestPlausibleTime = 1642896856;

    private static readonly TimeSpan gameWeekOffset = TimeSpan.FromHours(9);

    /// <summary>Half a second goes to the even neighbour. The date's reading counts as UTC, whatever its kind.</summary>
    public static long UnixTimeSeconds(DateTime date) =>
        (long)Math.Round((date.Ticks - DateTime.UnixEpoch.Ticks) / (double)TimeSpan.TicksPerSecond);

    public static long UnixTimeSeconds() => UnixTimeSeconds(DateTimeFromClockMicrosend());

    /// <summary>False if the device's clock is years behind.</summary>
    public static bool HasPlausibleClock => UnixTimeSeconds() > EarliestPlausibleTime;

    /// <summary>
    /// Throws if the device's clock is years behind. Call it once, at the start: later, a wrong clock
    /// only makes waiting times wrong, and a failure in every handler of every answer would be worse.
    /// </summary>
    public static void RequirePlausibleClock()
    {
        if (!HasPlausibleClock)
        {
            throw new InvalidOperationException("Tried to be a time way in the past");
        }
    }

    /// <summary>Whether it isn't time yet. A wait that would last longer than any was begun by a clock that was ahead, and is over.</summary>
    /// <param name="longest">In seconds, as all of them.</param>
    public static bool IsWaiting(long until, long now, long longest) => until > now && until - now <= longest;

    public static DateTime DateTimeFromUTX(long utx) => DateTime.UnixEpoch.AddSeconds(utx);

    public static DateTime UnixTimeToDateTime(long utx) => DateTimeFromUTX(utx);

    public static long TicksToDateUtx(long ticks) => UnixTimeSeconds(new DateTime(ticks, DateTimeKind.Utc));

    public static DateTime DateTimeFromClockMicrosend() => Clock.Current.GetUtcNow().UtcDateTime;

    public static DateTime NextFridayAtNoonFromUTX(long lastTimeStamp, long now, bool allowPastFriday) =>
        NextNoon(DayOfWeek.Friday, lastTimeStamp, now, allowPastFriday);

    public static DateTime NextTuesdayAtNoonFromUTX(long lastTimeStamp, long now, bool allowPastTuesday) =>
        NextNoon(DayOfWeek.Tuesday, lastTimeStamp, now, allowPastTuesday);

    /// <summary>Noon on the game's own wall clock, which is nine hours ahead of UTC for everybody.</summary>
    private static DateTime NextNoon(DayOfWeek day, long from, long now, bool allowPast)
    {
        var start = DateTimeFromUTX(from) + gameWeekOffset;
        var noon = start.Date.AddDays((day - start.DayOfWeek + 7) % 7).AddHours(12);
        if (start >= noon)
        {
            noon = noon.AddDays(7);
        }

        var result = noon - gameWeekOffset;
        var earliest = DateTimeFromUTX(now);
        while (!allowPast && result < earliest)
        {
            result = result.AddDays(7);
        }

        return result;
    }
}
