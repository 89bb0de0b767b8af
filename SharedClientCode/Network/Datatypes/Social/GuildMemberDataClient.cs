/*
 * Describes one guild membership without naming the user, whom the holder must know.
 */
namespace Duskmere;

public sealed class GuildMemberDataClient
{
    public GuildRole Role { get; set; }
    public long JoinUTX { get; set; }
    public int Fame { get; set; }
}
