/*
 * A participant's name, role and guild, found by user id in WarClientCosmetics.
 */
namespace Duskmere;

public sealed class WarUserDetails
{
    public string Name { get; set; } = null!;
    public GuildRole Role { get; set; }
    public string? Gid { get; set; }
}
