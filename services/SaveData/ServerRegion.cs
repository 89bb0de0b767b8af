using Duskmere;

namespace Nightlore;

/// <summary>Chooses the region of a new player's shard by the device's time zone.</summary>
public static class ServerRegion
{
    public static string OfThisDevice() => Of(TimeZoneInfo.Local, CommonUtils.DateTimeFromClockMicrosend());

    public static string Of(TimeZoneInfo zone, DateTime utc) => (zone.BaseUtcOffset.Hours - (zone.IsDaylightSavingTime(utc) ? 1 : 0)) switch
    {
        > 4 => "JST",
        < -2 => "CST",
        _ => "GMT",
    };
}
