namespace Duskmere;

/// <summary>Each member that is set is one action.</summary>
public sealed class CampusRequest : GameRequest
{
    public bool AdvanceTime { get; set; }

    /// <summary>One ticket for each time skip.</summary>
    public List<string>? TicketFFs { get; set; }

    public int StonesFFTimes { get; set; }

    /// <summary>At most three characters, taken to the camp.</summary>
    public List<string>? FFMobs { get; set; }

    public string? Build { get; set; }

    /// <summary>Levels to add, by building.</summary>
    public Dictionary<string, int>? Upgrades { get; set; }

    /// <summary>Levels to add, by report.</summary>
    public Dictionary<string, int>? ReportUpgrades { get; set; }

    /// <summary>All characters of a classroom.</summary>
    public Dictionary<string, List<string>>? ClassroomAssignments { get; set; }

    public bool ClaimBuildingLevelPayout { get; set; }
    public bool CatTap { get; set; }
    public string? CharacterConversation { get; set; }
}
