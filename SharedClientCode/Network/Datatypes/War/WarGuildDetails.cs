/*
 * A guild's public details for a war. The id is missing here because WarClientCosmetics uses it as
 * the key.
 */
namespace Duskmere;

public sealed class WarGuildDetails
{
    public string Name { get; set; } = null!;
    public string Icon { get; set; } = null!;
    public long MinPower { get; set; }
    public ulong Gxp { get; set; }
    public byte Members { get; set; }
    public byte Approval { get; set; }
    public LeaderboardDisplay? Display { get; set; }
    public string? Intro { get; set; }
}
