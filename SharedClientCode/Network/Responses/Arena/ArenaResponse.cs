namespace Duskmere;

public sealed class ArenaResponse : GameResponse
{
    public List<GuildLeaderboardEntry>? GuildRows { get; set; }
    public List<UserLeaderboardEntry>? UserRows { get; set; }
    public ulong MyScore { get; set; }

    /// <summary>From 1. Before the first fight, where the player would stand.</summary>
    public int MyRank { get; set; }

    /// <summary>Only then the player stands on the ladder, and gets the night's prizes.</summary>
    public bool HasFought { get; set; }
    public ReplayDesc? Replay { get; set; }
    public List<ReplayDesc>? Replays { get; set; }
    public RefillableCurrencyProgress? ArenaCurrency { get; set; }
    public PackagePayout? FightReward { get; set; }
    public PackagePayout? CurrentHandoutReward { get; set; }
    public long NextHandout { get; set; }
}
