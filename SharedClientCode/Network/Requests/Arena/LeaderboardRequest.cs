namespace Duskmere;

/// <summary>One table, either of players or of guilds.</summary>
public sealed class LeaderboardRequest : GameRequest
{
    public UserLeaderboard? UserLeaderboard { get; set; }
    public GuildLeaderboard? GuildLeaderboard { get; set; }

    /// <summary>The players' table of the running story event.</summary>
    public bool StoryTable { get; set; }

    /// <summary>The character whose power is compared.</summary>
    public string? Mob { get; set; }
}
