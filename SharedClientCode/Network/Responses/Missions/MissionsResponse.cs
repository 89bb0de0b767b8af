namespace Duskmere;

public sealed class MissionsResponse : GameResponse
{
    public List<DailyMissionClient>? DailyMissions { get; set; }

    /// <summary>The second daily list. A listing is complete only with it, even when it is empty.</summary>
    public List<DailyMissionClient>? DailyIAPMissions { get; set; }

    public List<LifetimeMissionClient>? LifetimeMissions { get; set; }
    public List<LimitedMissionPageClient>? LimitedMissionPages { get; set; }
    public long Refresh { get; set; }
    public PackagePayout? Payout { get; set; }

    /// <summary>One package for each step.</summary>
    public List<string>? HighActivityRewards { get; set; }

    public MissionsClient? MissionsProgress { get; set; }
}
