namespace Duskmere;

/// <summary>Each member that is set is one action.</summary>
public sealed class ArenaRequest : GameRequest
{
    public bool GetScore { get; set; }

    /// <summary>User id of the opponent.</summary>
    public string? Challenge { get; set; }

    public bool GetTargets { get; set; }

    /// <summary>With <see cref="GetTargets"/>: those who were offered last, as they stand against the present team.</summary>
    public bool KeepTargets { get; set; }

    public bool Replays { get; set; }

    /// <summary>How many refills to buy.</summary>
    public int RefillArenaChallenges { get; set; }
}
