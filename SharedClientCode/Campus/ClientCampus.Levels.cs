namespace Duskmere;

/// <summary>What all buildings together are worth.</summary>
public sealed partial class ClientCampus
{
    /// <summary>As it is shown, which milestones count.</summary>
    public static int TotalBuildingLevel(CampusData campusData, Campus campus) =>
        Buildings(campusData).Sum(x => x.Data.Level + (campus.TryGetBuilding(x.Name, out var building) ? building.LevelOffset : 0));

    /// <summary>The share by which objects make every character stronger.</summary>
    public static float StatBonus(CampusData? campusData, Campus campus)
    {
        var sum = 0f;
        foreach (var (name, data) in campusData?.Objects ?? [])
            sum += (campus.Objects.GetValueOrDefault(name)?.StatBoostIncrease ?? 0) * data.Level;
        return sum;
    }

    /// <summary>
    /// Splits a span that ends now between the days of the week: the part before its first midnight counts for that day, and all the rest for today.
    /// </summary>
    /// <param name="secondsToMidnight">From the beginning of the span.</param>
    public static Dictionary<DayOfWeek, long> SecondsPerDay(long seconds, DayOfWeek firstDay, DayOfWeek today, long secondsToMidnight)
    {
        if (firstDay == today)
            return new() { [today] = seconds };
        var days = new Dictionary<DayOfWeek, long> { [firstDay] = Math.Min(seconds, secondsToMidnight) };
        if (seconds > secondsToMidnight)
            days[today] = seconds - secondsToMidnight;
        return days;
    }

    /// <summary>The steps of a time skip: two minutes each, and an odd one at the end.</summary>
    public static List<int> StepsOf(long minutes) => [.. Enumerable.Repeat(2, (int)(minutes / 2)), .. Enumerable.Repeat(1, (int)(minutes % 2))];

    private static IEnumerable<(string Name, CampusBuildingData Data)> Buildings(CampusData data) =>
        (data.Classrooms ?? []).Select(x => (x.Key, (CampusBuildingData)x.Value))
            .Concat((data.Playrooms ?? []).Select(x => (x.Key, x.Value)))
            .Concat((data.Objects ?? []).Select(x => (x.Key, x.Value)));
}
