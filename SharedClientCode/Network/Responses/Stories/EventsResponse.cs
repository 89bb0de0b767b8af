using Brindle.Battle;

namespace Duskmere;

public sealed class EventsResponse : GameResponse
{
    public EventFamilyClient? ActiveEventFamily { get; set; }
    public List<EventFamilyClient>? MainStoryEventFamilies { get; set; }
    public List<EventFamilyClient>? ArchivedEventFamilies { get; set; }
    public long Refresh { get; set; }
    public HashSet<int>? PointsRewardsClaimed { get; set; }
    public List<ConquestChallengeClient>? ChallengesAvailable { get; set; }
    public long ConquestFloor { get; set; }
    public long ActiveEventFloor { get; set; }
    public int ActiveEventPoints { get; set; }
    public PackagePayout? Payout { get; set; }
    public bool BattleWon { get; set; }
    public int ActiveEventCurrency { get; set; }
    public Dictionary<string, int>? CompletedRhythmStages { get; set; }
    public HashSet<string>? CompletedManualBattleStages { get; set; }
    public string? ManualBattleTemplate { get; set; }
    public List<MonsterInstance>? ManualBattleTeam { get; set; }
    public string? RhythmTemplate { get; set; }
    public ServerBattleConfig? Replay { get; set; }

    /// <summary>One for each run.</summary>
    public List<PackagePayout>? InvestigatePayouts { get; set; }

    public int InvestigateRankXp { get; set; }

    /// <summary>By family.</summary>
    public Dictionary<string, HashSet<string>>? StoriesUnlocked { get; set; }

    /// <summary>By family.</summary>
    public Dictionary<string, HashSet<string>>? StoriesWatched { get; set; }

    public int NextConquestPlatoonLimit { get; set; }
    public MonsterInstance? NextConquestEnemy { get; set; }
    public MonsterInstance? NextStoryEnemy { get; set; }

    /// <summary>Leads those who come when <see cref="Tables.EVENT_MOST_FLOORS"/> floors are one fight.</summary>
    public MonsterInstance? SeveralStoryEnemy { get; set; }
    public int InvestigateRefillsToday { get; set; }
}
