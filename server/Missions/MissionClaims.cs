namespace Nightlore.Server;

/// <summary>The missions that a player has claimed. Their progress isn't stored, but computed from deeds and belongings.</summary>
public sealed class MissionClaims
{
    public HashSet<string> Lifetimes { get; set; } = [];

    /// <summary>By day of the shard, so that a day that comes again after a change of the clock can't be claimed twice.</summary>
    public SortedDictionary<long, HashSet<string>> DailiesByDay { get; set; } = [];

    /// <summary>By the week's first day.</summary>
    public SortedDictionary<long, WeeklyClaims> ByWeek { get; set; } = [];

    public HashSet<string> DailiesOf(long day) => Of(day, DailiesByDay);

    public WeeklyClaims OfWeek(long firstDay) => Of(firstDay, ByWeek);

    private static T Of<T>(long day, SortedDictionary<long, T> all)
        where T : new()
    {
        if (!all.TryGetValue(day, out var claims))
            all[day] = claims = new();
        Tally.KeepLatest(all, day);
        return claims;
    }
}

public sealed class WeeklyClaims
{
    public HashSet<string> Missions { get; set; } = [];

    /// <summary>Steps of activity that were paid.</summary>
    public int HighActivity { get; set; }
}
