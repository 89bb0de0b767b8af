namespace Nightlore.Server;

/// <summary>How often something happened: ever, and on each of the last days, from which weeks and months are added up.</summary>
public sealed class Tally
{
    /// <summary>Longer than any month, and than limited missions are open.</summary>
    private const int DaysToKeep = 62;

    public long Ever { get; set; }

    /// <summary>By day of the shard.</summary>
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

    /// <summary>By number, not by age: a clock that was far ahead for once must not make this day forget what was done.</summary>
    internal static long[] DaysToForget(IReadOnlyCollection<long> sortedDays, long today) =>
        sortedDays.Count <= DaysToKeep ? [] : [.. sortedDays.Where(x => x != today).Take(sortedDays.Count - DaysToKeep)];

    /// <summary>Later days may have been counted already, by a clock that was ahead.</summary>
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
