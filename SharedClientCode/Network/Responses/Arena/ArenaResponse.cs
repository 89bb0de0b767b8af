namespace Duskmere;

public sealed class ArenaResponse : GameResponse
{
    public List<GuildLeaderboardEntry>? GuildRows { get; set; }
    public List<UserLeaderboardEntry>? UserRows { get; set; }
    public ulong MyScore { get; set; }

    /// <summary>From 1. Before the first fight, the rank that the player would have.</summary>
    public int MyRank { get; set; }

    /// <summary>False before the first fight: no rank and no nightly prize yet.</summary>
    public bool HasFought { get; set; }
    public ReplayDesc? Replay { get; set; }
    public List<ReplayDesc>? Replays { get; set; }
    public RefillableCurrencyProgress? ArenaCurrency { get; set; }
    public PackagePayout? FightReward { get; set; }
    public PackagePayout? CurrentHandoutReward { get; set; }
    public long NextHandout { get; set; }
}
