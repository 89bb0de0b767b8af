namespace Duskmere;

/// <summary>Each member that is set is one action.</summary>
public sealed class ArenaRequest : GameRequest
{
    /// <summary>Requests the player's rank and the last offered opponents.</summary>
    public bool GetScore { get; set; }

    /// <summary>User id of the opponent.</summary>
    public string? Challenge { get; set; }

    public bool GetTargets { get; set; }

    public bool Replays { get; set; }

    /// <summary>How many refills to buy.</summary>
    public int RefillArenaChallenges { get; set; }
}
