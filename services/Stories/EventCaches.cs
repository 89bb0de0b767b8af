using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Data that the server sends on demand. Every later answer brings it up to date.</summary>
public abstract class EventCache(EventsRequest request, AnswerOrder order)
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
        if (await network.Do(request).IgnoreCache(true).FetchForPageAsync<EventsResponse>() is { } response)
        {
            UpdateData(response);
            IsInitialized = true;
        }
        return IsInitialized;
    }

    /// <summary>Takes what the answer contains. In an answer about something else, zeros mean nothing.</summary>
    public abstract void UpdateData(EventsResponse response);

    public virtual void Reset() => (Floor, IsInitialized) = (0, false);

    /// <param name="state">The name of the answer's member.</param>
    protected T Newest<T>(EventsResponse response, string state, T? told, T known) =>
        told is not (null or int and <= 0 or long and <= 0) && order.IsNewest(response, state) ? told : known;
}

/// <summary>The player in the running event.</summary>
public sealed class ActiveEventCache(AnswerOrder order) : EventCache(new() { ActiveEventDetails = true }, order)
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
        Floor = Newest(response, nameof(response.ActiveEventFloor), response.ActiveEventFloor, Floor);
        Points = Newest(response, nameof(response.ActiveEventPoints), response.ActiveEventPoints, Points);
        Currency = Newest(response, nameof(response.ActiveEventCurrency), response.ActiveEventCurrency, Currency);
        PointsRewardsClaimed = Newest(response, nameof(response.PointsRewardsClaimed), response.PointsRewardsClaimed, PointsRewardsClaimed);
        NextStoryEnemy = Newest(response, nameof(response.NextStoryEnemy), response.NextStoryEnemy, NextStoryEnemy);
        SeveralStoryEnemy = Newest(response, nameof(response.SeveralStoryEnemy), response.SeveralStoryEnemy, SeveralStoryEnemy);
    }

    public override void Reset()
    {
        base.Reset();
        (Points, Currency, PointsRewardsClaimed) = (0, 0, []);
    }
}

/// <summary>The player in the tower.</summary>
public sealed class ConquestCache(AnswerOrder order) : EventCache(new() { ConquestDetails = true }, order)
{
    public List<ConquestChallengeClient>? ChallengesAvailable { get; private set; }

    /// <summary>With their scores.</summary>
    public Dictionary<string, int>? CompletedRhythmStages { get; private set; }
    public HashSet<string>? CompletedManualBattleStages { get; private set; }
    public MonsterInstance? NextConquestEnemy { get; private set; }
    public int NextConquestPlatoonLimit { get; private set; }

    public override void UpdateData(EventsResponse response)
    {
        Floor = Newest(response, nameof(response.ConquestFloor), response.ConquestFloor, Floor);
        NextConquestPlatoonLimit = Newest(response, nameof(response.NextConquestPlatoonLimit), response.NextConquestPlatoonLimit, NextConquestPlatoonLimit);
        ChallengesAvailable = Newest(response, nameof(response.ChallengesAvailable), response.ChallengesAvailable, ChallengesAvailable);
        CompletedRhythmStages = Newest(response, nameof(response.CompletedRhythmStages), response.CompletedRhythmStages, CompletedRhythmStages);
        CompletedManualBattleStages =
            Newest(response, nameof(response.CompletedManualBattleStages), response.CompletedManualBattleStages, CompletedManualBattleStages);
        NextConquestEnemy = Newest(response, nameof(response.NextConquestEnemy), response.NextConquestEnemy, NextConquestEnemy);
    }
}
