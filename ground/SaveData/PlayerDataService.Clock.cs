using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Currencies that fill up with time, the new day, and the time played.</summary>
public sealed partial class PlayerDataService
{
    private const string PlayTimeKey = "PlayTime";
    private const float refillableUpdateRate = 1;
    private const float PlayTimeStep = 60;
    private const int Day = 86400;

    /// <summary>In seconds. Here the clock is looked at every second.</summary>
    private const int LongestStep = 600;

    private float timeToRefillableUpdate;
    private float playTimePassed;

    /// <summary>Up to when refills are counted.</summary>
    public long RefillableCheckUtx { get; private set; }

    public long GetPlaytimeMinutes() => LocalSaveData?.GetCustomLong(PlayTimeKey, 0) ?? 0;

    private void TakeRefillables(Dictionary<RefillableCurrency, RefillableCurrencyProgress>? news)
    {
        if (news is null)
            return;
        foreach (var (currency, progress) in news)
        {
            Refillables[currency] = progress.Amount;
            if (progress.TimeUntilReset >= 1 && RefillablesProgress.GetValueOrDefault(currency)?.TimeUntilReset < progress.TimeUntilReset)
                NotifyRefillableCurrencyReset(currency);
        }
        RefillablesProgress = news;
        RefillableCheckUtx = timeService.NowUTX;
        UpdateRefillablesNotificationFlags();
    }

    private void UpdateRefillables()
    {
        timeToRefillableUpdate -= host.Time.UnscaledDelta;
        if (RefillablesProgress.Count == 0 || timeToRefillableUpdate > 0)
            return;
        timeToRefillableUpdate = refillableUpdateRate;
        var now = timeService.NowUTX;
        var elapsed = now - RefillableCheckUtx;
        RefillableCheckUtx = now;
        // The machine has slept, or somebody has set its clock. Only the server knows what that brings.
        if (elapsed is < 0 or > LongestStep)
        {
            networkService.Do<SyncRequest>().ResponseHandling(ResponseHandling.None).FetchAsync<SyncResponse>().Forget();
            return;
        }
        foreach (var (currency, progress) in RefillablesProgress)
        {
            if (progress.SecondsPerRegen == 0)
                continue;
            if (elapsed >= 1)
                Refill(currency, progress, elapsed);
            if (progress.TimeUntilReset >= 1 && now >= progress.TimeUntilReset)
                StartDay(currency, progress);
        }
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
        Refillables[currency] = progress.Amount;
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
        Refillables[currency] = progress.Amount;
        NotifyRefillableCurrencyReset(currency);
    }

    private void NotifyRefillableCurrencyReset(RefillableCurrency currency)
    {
        if (currency == RefillableCurrency.ConquestInvestigate)
            InvestigateStoneRefillsToday = 0;
        else if (currency == RefillableCurrency.ClusterArena)
            ClusterArenaStoneRefillsToday = 0;
        else if (currency == RefillableCurrency.Arena)
            ArenaStoneRefillsToday = 0;
        messenger.Send(new RefillableCurrencyResetMessage(currency));
        UpdateRefillablesNotificationFlags();
    }

    private void UpdateRefillablesNotificationFlags()
    {
        if (Refillables.TryGetValue(RefillableCurrency.ConquestInvestigate, out var investigations))
            Show(NotificationFlags.ConquestInvestigate, investigations >= 1);
        if (Refillables.TryGetValue(RefillableCurrency.Arena, out var fights))
            Show(NotificationFlags.Arena, fights >= 1);
    }

    private void UpdatePlayTime()
    {
        playTimePassed += host.Time.UnscaledDelta;
        if (playTimePassed <= PlayTimeStep)
            return;
        playTimePassed = 0;
        if (LocalSaveData is not { } save)
            return;
        save.SetCustomLong(PlayTimeKey, GetPlaytimeMinutes() + 1);
        SaveLocalData().Forget();
    }
}
