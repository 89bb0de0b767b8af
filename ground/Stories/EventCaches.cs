using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Data that the server sends on demand. Every later answer brings it up to date.</summary>
public abstract class EventCache(EventsRequest request)
{
    public long Floor { get; protected set; }

    /// <summary>The cache's own request has succeeded.</summary>
    public bool IsInitialized { get; private set; }

    /// <returns>Whether the data has been loaded.</returns>
    public async Task<bool> InitializeRequest(INetworkService network, bool force)
    {
        if (IsInitialized && !force)
            return true;
        IsInitialized = false;
        if (await network.Do(request).IgnoreCache(true).FetchAsync<EventsResponse>() is { IsErroredOrMaintenance: false } response)
        {
            UpdateData(response);
            IsInitialized = true;
        }
        return IsInitialized;
    }

    /// <summary>Takes what the answer contains. In an answer about something else, zeros mean nothing.</summary>
    public abstract void UpdateData(EventsResponse response);

    public virtual void Reset() => (Floor, IsInitialized) = (0, false);
}

/// <summary>The player in the running event.</summary>
public sealed class ActiveEventCache() : EventCache(new() { ActiveEventDetails = true })
{
    public int Points { get; private set; }
    public int Currency { get; private set; }
    public HashSet<int>? PointsRewardsClaimed { get; private set; }

    /// <summary>Leads those on the next floor.</summary>
    public MonsterInstance? NextStoryEnemy { get; private set; }

    /// <summary>The same, when several floors are one fight.</summary>
    public MonsterInstance? SeveralStoryEnemy { get; private set; }

    public override void UpdateData(EventsResponse response)
    {
        if (response.ActiveEventFloor >= 1) Floor = response.ActiveEventFloor;
        if (response.ActiveEventPoints >= 1) Points = response.ActiveEventPoints;
        if (response.ActiveEventCurrency >= 1) Currency = response.ActiveEventCurrency;
        PointsRewardsClaimed = response.PointsRewardsClaimed ?? PointsRewardsClaimed;
        NextStoryEnemy = response.NextStoryEnemy ?? NextStoryEnemy;
        SeveralStoryEnemy = response.SeveralStoryEnemy ?? SeveralStoryEnemy;
    }

    public override void Reset()
    {
        base.Reset();
        (Points, Currency, PointsRewardsClaimed) = (0, 0, []);
    }
}

/// <summary>The player in the tower.</summary>
public sealed class ConquestCache() : EventCache(new() { ConquestDetails = true })
{
    public List<ConquestChallengeClient>? ChallengesAvailable { get; private set; }

    /// <summary>With their scores.</summary>
    public Dictionary<string, int>? CompletedRhythmStages { get; private set; }
    public HashSet<string>? CompletedManualBattleStages { get; private set; }
    public MonsterInstance? NextConquestEnemy { get; private set; }
    public int NextConquestPlatoonLimit { get; private set; }

    public override void UpdateData(EventsResponse response)
    {
        if (response.ConquestFloor >= 1) Floor = response.ConquestFloor;
        if (response.NextConquestPlatoonLimit >= 1) NextConquestPlatoonLimit = response.NextConquestPlatoonLimit;
        ChallengesAvailable = response.ChallengesAvailable ?? ChallengesAvailable;
        CompletedRhythmStages = response.CompletedRhythmStages ?? CompletedRhythmStages;
        CompletedManualBattleStages = response.CompletedManualBattleStages ?? CompletedManualBattleStages;
        NextConquestEnemy = response.NextConquestEnemy ?? NextConquestEnemy;
    }
}
