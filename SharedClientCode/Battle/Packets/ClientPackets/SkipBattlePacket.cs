namespace Brindle.Battle;

/// <summary>Computes the rest of the battle at once.</summary>
public sealed class SkipBattlePacket : ClientBattlePacket;
