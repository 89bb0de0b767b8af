namespace Duskmere;

public sealed class MissionsRequest : TimestampCacheableRequest
{
    public bool ListMissions { get; set; }
    public bool MissionsProgress { get; set; }
    public List<string>? DailyMissionsToClaim { get; set; }

    /// <summary>From the second daily list.</summary>
    public List<string>? DailyIAPMissionsToClaim { get; set; }

    public List<string>? LifetimeMissionsToClaim { get; set; }

    /// <summary>By page.</summary>
    public Dictionary<string, List<string>>? LimitedMissionsToClaim { get; set; }

    public bool ClaimNextHighActivity { get; set; }

    /// <summary>What the client counts itself.</summary>
    public Dictionary<LifetimeMissionTask, long>? ClientMissionTask { get; set; }

    /// <summary>What the client counts itself.</summary>
    public Dictionary<DailyMissionTask, int>? ClientDailyMissionTask { get; set; }
}
