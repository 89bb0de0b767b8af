/*
 * Pairs a guild's id with a time, as FriendEntry does for a user.
 */
namespace Duskmere;

public sealed class GuildInviteEntry
{
    public string Gid { get; set; } = null!;
    public long Utx { get; set; }
}
