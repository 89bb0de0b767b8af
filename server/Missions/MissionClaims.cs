namespace Nightlore.Server;

/// <summary>What a player has been paid for. How far the missions are follows from deeds and belongings.</summary>
public sealed class MissionClaims
{
    /// <summary>In days of the shard, like the week's first one. The sets of another day count no longer.</summary>
    public long Day { get; set; }
    public long Week { get; set; }
    public HashSet<string> Dailies { get; set; } = [];
    public HashSet<string> Lifetimes { get; set; } = [];
    public HashSet<string> Weeklies { get; set; } = [];
    public int HighActivity { get; set; }

    public void BringUpTo(long day)
    {
        if (Day != day)
            (Day, Dailies) = (day, []);
        if (Tally.FirstDayOf(Period.Week, day) is var week && Week != week)
            (Week, Weeklies, HighActivity) = (week, [], 0);
    }
}
