namespace Brindle.Battle;

/// <summary>The player's pick was refused; the prompt stays open.</summary>
public sealed class AbilityPickError : RemoteBattlePacket
{
    public string? key;
}
