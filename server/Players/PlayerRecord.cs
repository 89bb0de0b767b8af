using Duskmere;

namespace Nightlore.Server;

/// <summary>What the server keeps about a player beside the profile that everybody sees.</summary>
public sealed class PlayerRecord
{
    /// <summary>Where the account is stored.</summary>
    public string Account { get; set; } = null!;

    public string? Platform { get; set; }
    public string? Device { get; set; }
    public string? Lang { get; set; }
    public string? Version { get; set; }
    public int VipPoints { get; set; }
    public int CharactersEver { get; set; }
    public int PostcardsEver { get; set; }

    /// <summary>The highest levels to which the player has brought any piece.</summary>
    public int HistoryEver { get; set; }
    public int ArcaneEver { get; set; }
    public HashSet<string> ClientFlags { get; set; } = [];
    public HashSet<string> Relationships { get; set; } = [];
    public Dictionary<ClientVariable, string> ClientVariables { get; set; } = [];

    /// <summary>Who crossed the lake with the player; nobody yet, or in the days before there was a choice.</summary>
    public string? Companion { get; set; }

    /// <summary>Affinity levels whose reward was claimed, by character.</summary>
    public Dictionary<string, List<int>> AffinityRewardClaims { get; set; } = [];

    /// <summary>How far the player is in the messages of each person.</summary>
    public Dictionary<string, StoryChatProgress> StoryProgress { get; set; } = [];

    public GameReviewPromptStatus ReviewPromptStatus { get; set; } = new();
    public int ConsecutiveLogins { get; set; }

    /// <summary>In days of the shard.</summary>
    public long LastLoginDay { get; set; }

    public int LoginBonusesClaimed { get; set; }

    /// <summary>One after the other over the first nights, not all at once.</summary>
    public bool MeetsSpecialsInTurn { get; set; }

    /// <summary>Of the tower, beaten.</summary>
    public long TowerFloor { get; set; }

    public HashSet<string> StoriesWatched { get; set; } = [];

    /// <summary>Characters whose picture the player may wear.</summary>
    public HashSet<string> Pictures { get; set; } = [];

    /// <summary>From now on, another name costs something.</summary>
    public bool HasRenamed { get; set; }
}
