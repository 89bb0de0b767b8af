namespace Nightlore.Server;

/// <summary>Counts how often something happened: in all, and on each of the last days.</summary>
public sealed class Tally
{
    /// <summary>More than any month or limited mission has.</summary>
    private const int DaysToKeep = 62;

    public long Ever { get; set; }

    /// <summary>The last <see cref="DaysToKeep"/> days that have a count, by their number on the shard.</summary>
    public SortedDictionary<long, long> Days { get; set; } = [];

    public void Add(long amount, long today)
    {
        Ever = checked(Ever + amount);
        Days[today] = checked(Days.GetValueOrDefault(today) + amount);
        KeepLatest(Days, today);
    }

    internal static void KeepLatest<T>(SortedDictionary<long, T> byDay, long today)
    {
        foreach (var day in DaysToForget(byDay.Keys, today))
            byDay.Remove(day);
    }

    /// <summary>Their age doesn't matter, so that a clock that was once far ahead deletes nothing.</summary>
    internal static long[] DaysToForget(IReadOnlyCollection<long> sortedDays, long today) =>
        sortedDays.Count <= DaysToKeep ? [] : [.. sortedDays.Where(x => x != today).Take(sortedDays.Count - DaysToKeep)];

    /// <summary>The count of the whole period, with later days that a clock which was ahead has counted.</summary>
    public long Within(Period period, long today)
    {
        if (period == Period.Ever)
            return Ever;
        if (period == Period.Day)
            return Days.GetValueOrDefault(today);
        var sum = 0L;
        for (var day = FirstDayOf(period, today); FirstDayOf(period, day) == FirstDayOf(period, today); day++)
            sum += Days.GetValueOrDefault(day);
        return sum;
    }

    public long Since(long day) => Days.Where(x => x.Key >= day).Sum(x => x.Value);

    /// <summary>Weeks begin on Monday.</summary>
    public static long FirstDayOf(Period period, long today) => period switch
    {
        Period.Day => today,
        // Day 0 was a Thursday.
        Period.Week => today - (today + 3) % 7,
        Period.Month => today - DateTime.UnixEpoch.AddDays(today).Day + 1,
        _ => 0,
    };
}

public enum Period
{
    Day,
    Week,
    Month,
    Ever,
}
