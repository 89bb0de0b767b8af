namespace Duskmere;

public sealed class ArenaResponse : GameResponse
{
    public List<GuildLeaderboardEntry>? GuildRows { get; set; }
    public List<UserLeaderboardEntry>? UserRows { get; set; }

    /// <summary>By the user ids of those who can be challenged.</summary>
    public Dictionary<string, ArenaOdds>? Odds { get; set; }
    public ulong MyScore { get; set; }

    /// <summary>From 1; 0 before the first fight.</summary>
    public int MyRank { get; set; }
    public ReplayDesc? Replay { get; set; }
    public List<ReplayDesc>? Replays { get; set; }
    public RefillableCurrencyProgress? ArenaCurrency { get; set; }
    public PackagePayout? FightReward { get; set; }
    public PackagePayout? CurrentHandoutReward { get; set; }
    public long NextHandout { get; set; }
}
