/*
 * Pairs a guild's id with its score for the lists in WarCachedDataCommon.
 */
namespace Duskmere;

public sealed class WarScore
{
    public string Gid { get; set; } = null!;
    public ulong Score { get; set; }
}
