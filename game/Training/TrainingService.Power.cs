using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// What changes bring. Screens call <see cref="CheckDelta"/> before and after each; changes that follow each other quickly are one gain.
/// </summary>
public sealed partial class TrainingService
{
    private const double SecondsOfBurst = 1.5;

    private readonly LatestTask deltaCTS = new();
    private bool startedWatchingDelta;
    private long deltaCurrentCharPower;
    private long deltaBaseCharPower;
    private long deltaBaseTotalPower;
    private MonsterInstance? deltaMi;
    private string? deltaTag;

    /// <summary>The player's total power. A message reports each change.</summary>
    public long TotalPower
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            messenger.Send(new TotalPowerChangedMessage(value, Server: false));
        }
    }

    /// <summary>The power of the trained character, including changes that the server doesn't know yet.</summary>
    public long TrainedPower => GetTrainingPower(TrainingMi is { } trained && inventory.TryGetMonster(trained.ModelType, out var owned) ? owned : null);
    public long TrainedPowerDelta => deltaCurrentCharPower - deltaBaseCharPower;
    public long TrainingTotalPower => deltaBaseTotalPower;
    public long CharacterBaseDeltaPower => deltaBaseCharPower;

    /// <param name="tag">Names the kind of change. Another one begins a new burst.</param>
    public void CheckDelta(MonsterInstance instance, string? tag)
    {
        var isNew = !IsCurrentDelta(instance, tag);
        (startedWatchingDelta, deltaTag, deltaMi) = (true, tag, instance);
        deltaCurrentCharPower = GetTrainingPower(instance);
        if (isNew)
            (deltaBaseCharPower, deltaBaseTotalPower) = (deltaCurrentCharPower, TotalPowerNow());
        messenger.Send(new CharacterDeltaPowerChangedMessage(deltaCurrentCharPower, deltaBaseCharPower, deltaBaseTotalPower, instance.ModelType));
        EndBurstAsync(deltaCTS.Begin(default)).Forget();
    }

    public bool IsCurrentDelta(MonsterInstance instance, string? tag) => startedWatchingDelta && deltaTag == tag && deltaMi?.ModelType == instance.ModelType;

    public void StopWatchingDelta()
    {
        if (!startedWatchingDelta)
            return;
        (deltaMi, startedWatchingDelta) = (null, false);
        messenger.Send(new CharacterDeltaStopWatchingMessage());
    }

    /// <summary>With a last look at the character.</summary>
    public void StopWatchingDelta(MonsterInstance? instance)
    {
        if (instance is not null)
            CheckDelta(instance, deltaTag);
        StopWatchingDelta();
    }

    public void StopWatchingDelta(MonsterInstanceDetails? details) => StopWatchingDelta(details?.Instance);

    /// <summary>With all that strengthens a player's characters.</summary>
    public long GetTrainingPower(MonsterInstance? mi)
    {
        if (mi is null)
            return 0;
        mi.CacheAllSingletonsIfNeeded(ModelProvider);
        return mi.Power(player.Rank, ModelProvider.BattleStatsProvider, ModelProvider.Buffs, 0, ModelProvider.CampusStatBonus);
    }

    /// <summary>The gain has been seen: the next one begins here.</summary>
    public void ResetPowerDeltaWhenNotificationIsHidden()
    {
        if (TrainingMi is null)
            return;
        if (BaseTrainingMi is not null)
            BaseTrainingMi = TrainingMi.DeepClone();
        if (startedWatchingDelta)
            deltaCurrentCharPower = deltaBaseCharPower = GetTrainingPower(TrainingMi.Instance);
    }

    /// <summary>Something else than training may have raised it.</summary>
    public void TellTotalPower() => TotalPower = TotalPowerNow();

    private void OnMobChanged(string modelType)
    {
        free = null;
        TellTotalPower();
    }

    private long TotalPowerNow() => inventory.GetAmount(InventoryCategory.Player, nameof(PlayerDataService.TotalPower));

    private async Task EndBurstAsync(CancellationToken cancel)
    {
        await Wait.Seconds(SecondsOfBurst, cancel);
        StopWatchingDelta();
    }
}
