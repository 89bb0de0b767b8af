/*
 * Invites a player to a raid room, naming its sender; the password may be null.
 */
namespace Duskmere;

public sealed class RaidInvite
{
    public string Name { get; set; } = null!;
    public string ID { get; set; } = null!;
    public string Sender { get; set; } = null!;

    public int FreeSeats { get; set; }

    [Secret]
    public string? Password { get; set; }
}
