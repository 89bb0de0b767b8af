namespace Duskmere;

public sealed class ClusterWarList
{
    /// <summary>War name to the guilds that take part.</summary>
    public Dictionary<string, List<ClusterWarMemberData>>? MemberData { get; set; }

    /// <summary>Rank of the player's guild when it takes no part, 0 for none.</summary>
    public int UnqualifiedGuildRank { get; set; }
}
