namespace Duskmere;

public sealed class LeaderboardDisplay
{
    /// <summary>The player's favourite character.</summary>
    public string? Mob { get; set; }
}
