namespace Duskmere;

public sealed class LeaderboardResponse : GameResponse
{
    public List<GuildLeaderboardEntry>? GuildRows { get; set; }
    public List<UserLeaderboardEntry>? UserRows { get; set; }
    public bool RewardAvailable { get; set; }
    public GuildLeaderboardEntry? MyGuildRow { get; set; }
    public UserLeaderboardEntry? MyUserRow { get; set; }
}
