/*
 * One guild's row in a ranking, with the details needed to show it and to judge whether a player
 * can join. Members typed as nullable may be missing from a row.
 */
namespace Duskmere;

public sealed class GuildLeaderboardEntry
{
    public string Gid { get; set; } = null!;
    public string GuildName { get; set; } = null!;
    public string? Icon { get; set; }
    public string? Intro { get; set; }
    public ulong Score { get; set; }
    public ulong Gxp { get; set; }
    public long TotalPower { get; set; }
    /// <summary>
    /// Text here, but a number in UserLeaderboardEntry, so the two can't be compared directly.
    /// </summary>
    public string Shard { get; set; } = null!;
    public string? Extra { get; set; }
    public int InternalRankIndex { get; set; }
    public string? LeaderName { get; set; }
    public byte Members { get; set; }
    public long MinPower { get; set; }

    /// <summary>Not 0 when applicants need approval.</summary>
    public byte Approval { get; set; }

    public string? LeaderUid { get; set; }
}
