using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// What fills up with time and anew each day: stamina, and the tries of the arenas and the tower. The server counts; this clock only runs ahead of it.
/// </summary>
public sealed class Refills(TimeService time, NetworkService network, IMessenger messenger, ILogger logger)
{
    private const float SecondsBetweenLooks = 1;
    private const int Day = 86400;

    /// <summary>In seconds. Here the clock is looked at every second.</summary>
    private const int LongestStep = 600;

    /// <summary>While the server doesn't answer.</summary>
    private const float SecondsBetweenQuestions = 10;

    private readonly GameTime frame = Host.Current.Time;
    private float untilNextLook;

    public Dictionary<RefillableCurrency, RefillableCurrencyProgress> Progress { get; private set; } = [];
    public Dictionary<RefillableCurrency, long> Amounts { get; } = [];

    public long Stamina => Amounts.GetValueOrDefault(RefillableCurrency.Stam);

    /// <summary>Up to when refills are counted.</summary>
    public long CountedUntil { get; private set; }

    /// <summary>How often the player has bought more today.</summary>
    public int InvestigationsBoughtToday { get; private set; }
    public int ArenaBoughtToday { get; private set; }
    public int ClusterArenaBoughtToday { get; private set; }

    public void Take(Incidentals news)
    {
        if (news.Currency?.Refillables is { } refills)
            Take(refills);
        // After the refills: a new day among them forgets yesterday's counts, not those that this answer brings.
        InvestigationsBoughtToday = news.InvestigateStoneRefillsToday ?? InvestigationsBoughtToday;
        ArenaBoughtToday = news.ArenaStoneRefillsToday ?? ArenaBoughtToday;
        ClusterArenaBoughtToday = news.ClusterArenaStoneRefillsToday ?? ClusterArenaBoughtToday;
    }

    /// <summary>For every frame.</summary>
    public void Tick()
    {
        untilNextLook -= frame.UnscaledDelta;
        if (Progress.Count == 0 || untilNextLook > 0)
            return;
        untilNextLook = SecondsBetweenLooks;
        var now = time.NowUTX;
        var elapsed = now - CountedUntil;
        // The device has slept, or its clock was set. Only the server knows what has been refilled.
        if (elapsed is < 0 or > LongestStep)
        {
            AskAsync().Forget();
            return;
        }
        CountedUntil = now;
        foreach (var (currency, progress) in Progress)
        {
            if (progress.SecondsPerRegen == 0)
                continue;
            if (elapsed >= 1)
                Refill(currency, progress, elapsed);
            if (progress.TimeUntilReset >= 1 && now >= progress.TimeUntilReset)
                StartDay(currency, progress);
        }
    }

    /// <summary>
    /// A device that has just woken may have no network yet. Until there is an answer, the sleep isn't counted, and the next look asks again.
    /// </summary>
    private async Task AskAsync()
    {
        untilNextLook = float.PositiveInfinity;
        try
        {
            if (await network.Do<SyncRequest>().ResponseHandling(ResponseHandling.None).FetchGoodAsync<SyncResponse>() is not null)
                CountedUntil = time.NowUTX;
        }
        finally
        {
            untilNextLook = SecondsBetweenQuestions;
        }
    }

    private void Take(Dictionary<RefillableCurrency, RefillableCurrencyProgress> refills)
    {
        // Whoever hears of a new day looks at its amounts.
        var former = Progress;
        (Progress, CountedUntil) = (refills, time.NowUTX);
        foreach (var (currency, progress) in refills)
        {
            Amounts[currency] = progress.Amount;
            if (progress.TimeUntilReset >= 1 && former.GetValueOrDefault(currency)?.TimeUntilReset < progress.TimeUntilReset)
                TellOfNewDay(currency);
        }
        ShowDots();
    }

    private void Refill(RefillableCurrency currency, RefillableCurrencyProgress progress, long elapsed)
    {
        progress.TimeUntilNextRegen -= elapsed;
        if (progress.TimeUntilNextRegen > 0)
            return;
        var units = (int)MathF.Floor(-progress.TimeUntilNextRegen / (float)progress.SecondsPerRegen) + 1;
        progress.Amount += units;
        progress.TimeUntilNextRegen += progress.SecondsPerRegen * units;
        if (currency == RefillableCurrency.Stam)
            progress.Amount = Math.Min(progress.Amount, Constants.MAX_STAMINA);
        Amounts[currency] = progress.Amount;
    }

    private void StartDay(RefillableCurrency currency, RefillableCurrencyProgress progress)
    {
        logger.Log($"Reset RefillableCurrency {currency}");
        progress.TimeUntilReset += Day;
        progress.Amount = currency switch
        {
            RefillableCurrency.Arena => Constants.ARENA_PER_DAY,
            RefillableCurrency.ClusterArena => Constants.CLUSTER_ARENA_PER_DAY,
            RefillableCurrency.ConquestInvestigate => Constants.CONQUEST_INVESTIGATE_PER_DAY,
            _ => progress.Amount,
        };
        Amounts[currency] = progress.Amount;
        TellOfNewDay(currency);
    }

    private void TellOfNewDay(RefillableCurrency currency)
    {
        if (currency == RefillableCurrency.ConquestInvestigate)
            InvestigationsBoughtToday = 0;
        else if (currency == RefillableCurrency.ClusterArena)
            ClusterArenaBoughtToday = 0;
        else if (currency == RefillableCurrency.Arena)
            ArenaBoughtToday = 0;
        messenger.Send(new RefillableCurrencyResetMessage(currency));
        ShowDots();
    }

    private void ShowDots()
    {
        if (Amounts.TryGetValue(RefillableCurrency.ConquestInvestigate, out var investigations))
            messenger.ShowDot(NotificationFlags.ConquestInvestigate, investigations >= 1);
        if (Amounts.TryGetValue(RefillableCurrency.Arena, out var fights))
            messenger.ShowDot(NotificationFlags.Arena, fights >= 1);
    }
}
