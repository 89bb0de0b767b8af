namespace Duskmere;

/// <summary>What a player has counted and claimed.</summary>
public sealed class MissionsClient
{
    public HashSet<string>? DailiesClaimed { get; set; }
    public HashSet<string>? LifetimesClaimed { get; set; }

    /// <summary>By page.</summary>
    public Dictionary<string, HashSet<string>>? LimitedClaimed { get; set; }

    public Dictionary<DailyMissionTask, int>? DailiesProgress { get; set; }
    public Dictionary<LifetimeMissionTask, long>? LifetimeProgress { get; set; }

    /// <summary>By page.</summary>
    public Dictionary<string, Dictionary<LimitedMissionTask, int>>? LimitedProgress { get; set; }

    public long NextDaily { get; set; }

    /// <summary>When the second list of daily missions starts over.</summary>
    public long NextIAPReset { get; set; }

    public long HighActivityEnd { get; set; }
    public string? ActiveHighActivity { get; set; }

    /// <summary>Index of the next reward to claim.</summary>
    public int HighActivityClaimIndex { get; set; }

    /// <summary>Number of rewards earned.</summary>
    public int HighActivityProgress { get; set; }
}
