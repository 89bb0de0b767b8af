using Duskmere;

namespace Nightlore.Server;

/// <summary>Currencies that are refilled with time, on a new day, or both. The game computes the same between two answers.</summary>
public sealed class Refills
{
    public Dictionary<RefillableCurrency, RefillableCurrencyProgress> Progress { get; set; } = [];
    public Dictionary<RefillableCurrency, int> StoneRefillsToday { get; set; } = [];

    /// <summary>When the amounts were last computed.</summary>
    public long At { get; set; }

    /// <summary>Seconds of each day that have refilled something.</summary>
    public SortedDictionary<long, long> FilledByDay { get; set; } = [];

    /// <summary>Days that have refilled something. One that comes again after a change of the clock refills nothing.</summary>
    public SortedSet<long> NewDays { get; set; } = [];

    public static int DailyAmount(RefillableCurrency currency) => currency switch
    {
        RefillableCurrency.Arena => Constants.ARENA_PER_DAY,
        RefillableCurrency.ClusterArena => Constants.CLUSTER_ARENA_PER_DAY,
        RefillableCurrency.ConquestInvestigate => Constants.CONQUEST_INVESTIGATE_PER_DAY,
        _ => Constants.MAX_STAMINA,
    };

    public static Refills Full(IReadOnlyDictionary<RefillableCurrency, RefillableCurrencyConfig> rules, long now, long nextDay)
    {
        var full = new Refills();
        full.Fill(rules, now, nextDay);
        return full;
    }

    /// <summary>Everything full, as for a new player.</summary>
    public void Fill(IReadOnlyDictionary<RefillableCurrency, RefillableCurrencyConfig> rules, long now, long nextDay)
    {
        (At, NewDays) = (now, [nextDay - Constants.SECONDS_IN_DAY]);
        Progress = rules.ToDictionary(x => x.Key, x => new RefillableCurrencyProgress
        {
            Amount = DailyAmount(x.Key),
            TimeUntilReset = x.Value.RefillOnNewDay ? nextDay : 0,
            TimeUntilNextRegen = x.Value.SecondsPerRegen,
            SecondsPerRegen = x.Value.SecondsPerRegen,
            ProgressPerStoneRefill = x.Value.ProgressPerStoneRefill,
        });
    }

    public void BringUpTo(long now)
    {
        if (now < At)
            SetBack(now);
        var elapsed = Math.Max(0, now - At);
        At = now;
        var begun = new HashSet<long>();
        foreach (var (currency, progress) in Progress)
        {
            Regenerate(currency, progress, elapsed);
            if (progress.TimeUntilReset < 1 || now < progress.TimeUntilReset)
                continue;
            var today = progress.TimeUntilReset + (now - progress.TimeUntilReset) / Constants.SECONDS_IN_DAY * Constants.SECONDS_IN_DAY;
            progress.TimeUntilReset = today + Constants.SECONDS_IN_DAY;
            if (NewDays.Contains(today))
                continue;
            begun.Add(today);
            progress.Amount = DailyAmount(currency);
            StoneRefillsToday.Remove(currency);
        }
        NewDays.UnionWith(begun);
        if (begun.Count > 0)
            NewDays.ExceptWith(Tally.DaysToForget(NewDays, begun.Max()));
    }

    /// <summary>
    /// After the clock was set back, time that was counted before refills nothing. But no more than was refilled is held back:
    /// a clock that was a year ahead doesn't cost a year.
    /// </summary>
    private void SetBack(long now)
    {
        var (undone, owed) = (At - now, 0L);
        foreach (var day in FilledByDay.Keys.Where(x => x >= now / Constants.SECONDS_IN_DAY).Reverse().ToArray())
        {
            var seconds = Math.Min(undone, FilledByDay[day]);
            FilledByDay[day] -= seconds;
            owed += seconds;
            undone -= seconds;
        }
        foreach (var progress in Progress.Values.Where(x => x.SecondsPerRegen > 0))
            progress.TimeUntilNextRegen += owed;
        // The day begins again, and is treated like any other.
        foreach (var progress in Progress.Values.Where(x => x.TimeUntilReset > now))
            progress.TimeUntilReset -= ((progress.TimeUntilReset - now - 1) / Constants.SECONDS_IN_DAY + 1) * Constants.SECONDS_IN_DAY;
    }

    private void Regenerate(RefillableCurrency currency, RefillableCurrencyProgress progress, long elapsed)
    {
        if (progress.SecondsPerRegen <= 0)
            return;
        progress.TimeUntilNextRegen -= elapsed;
        if (progress.TimeUntilNextRegen > 0)
            return;
        var units = -progress.TimeUntilNextRegen / progress.SecondsPerRegen + 1;
        progress.TimeUntilNextRegen += units * progress.SecondsPerRegen;
        var most = currency == RefillableCurrency.Stam ? Constants.MAX_STAMINA : int.MaxValue;
        var amount = (int)Math.Min(most, progress.Amount + units);
        var day = At / Constants.SECONDS_IN_DAY;
        FilledByDay[day] = FilledByDay.GetValueOrDefault(day) + Math.Max(0, amount - progress.Amount) * progress.SecondsPerRegen;
        progress.Amount = amount;
        Tally.KeepLatest(FilledByDay, day);
    }
}
