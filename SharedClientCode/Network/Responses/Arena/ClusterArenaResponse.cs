namespace Duskmere;

public sealed class ClusterArenaResponse : GameResponse
{
    public List<GuildLeaderboardEntry>? GuildRows { get; set; }
    public List<UserLeaderboardEntry>? UserRows { get; set; }
    public UserLeaderboardEntry? MyRow { get; set; }
    public ulong MyScore { get; set; }
    public ulong ScoreAdded { get; set; }
    public ReplayDesc? Replay { get; set; }
    public List<ReplayDesc>? Replays { get; set; }
    public RefillableCurrencyProgress? ArenaCurrency { get; set; }
    public PackagePayout? FightReward { get; set; }
    public PackagePayout? CurrentHandoutReward { get; set; }
    public long NextHandout { get; set; }
    public ClusterArenaState State { get; set; }
    public long TimeForRecessEnd { get; set; }
    public long TimeForSeasonEnd { get; set; }
    public long TimeForRanking { get; set; }
    public long TimeForNewSeasonStart { get; set; }
    public bool HasAccess { get; set; }
}
