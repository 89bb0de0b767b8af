/*
 * One player's row in a ranking; the portrait's character comes through Display, which may be
 * null.
 */
namespace Duskmere;

public sealed class UserLeaderboardEntry
{
    public string Uid { get; set; } = null!;
    public string UserName { get; set; } = null!;
    public string? Gid { get; set; }
    public ulong Exp { get; set; }
    public LeaderboardDisplay? Display { get; set; }
    public string? Message { get; set; }
    public ulong Score { get; set; }
    /// <summary>
    /// Unsigned, unlike the signed TotalPower of GuildLeaderboardEntry, so mixing them needs a
    /// cast.
    /// </summary>
    public ulong TotalPower { get; set; }
    public int Shard { get; set; }
    public string? Extra { get; set; }
    public int InternalRankIndex { get; set; }
    public DateTime Updated { get; set; }
}
