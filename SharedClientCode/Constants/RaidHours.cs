namespace Duskmere;

/// <summary>Twice a day, for an hour each, by the shard's clock: from a quarter to one, and from a quarter to eight in the evening.</summary>
public static class RaidHours
{
    public const long FirstStart = 45900;
    public const long SecondStart = 71100;
    public const long Duration = 3600;

    /// <summary>The house whose characters hit harder on that day.</summary>
    public static string HouseOfTheNight(long day)
    {
        string[] houses = [.. Constants.MobShortNameToTeam.Values.Distinct()];
        return houses[day % houses.Length];
    }

    /// <param name="secondOfDay">On the shard.</param>
    public static bool IsOpen(double secondOfDay) => LeftAt(secondOfDay) > 0;

    /// <summary>Until tomorrow.</summary>
    public static bool AreOver(double secondOfDay) => secondOfDay >= SecondStart + Duration;

    /// <summary>Of the hour that is running; 0 outside of it.</summary>
    public static double LeftAt(double secondOfDay) =>
        secondOfDay is >= FirstStart and < FirstStart + Duration ? FirstStart + Duration - secondOfDay
        : secondOfDay is >= SecondStart and < SecondStart + Duration ? SecondStart + Duration - secondOfDay
        : 0;

    /// <summary>Until the next one begins. One that runs already doesn't count.</summary>
    public static double UntilNext(double secondOfDay) =>
        (secondOfDay < FirstStart ? FirstStart : secondOfDay < SecondStart ? SecondStart : FirstStart + Constants.SECONDS_IN_DAY) - secondOfDay;
}
