/*
 * One guild's place in a ClusterWarList, where the war's name is the key.
 */
namespace Duskmere;

public sealed class ClusterWarMemberData
{
    public string Gid { get; set; } = null!;
    public int Shard { get; set; }
    public int Rank { get; set; }
}
