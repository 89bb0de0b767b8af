/*
 * Tells the engine whether automatic play is to be on.
 */
namespace Brindle.Battle;

public sealed class ConfirmAutoPlayPacket : ClientBattlePacket
{
    public bool on;
}
