namespace Brindle.Battle;

/// <summary>Switches automatic play on.</summary>
public sealed class AutoPlayPacket : ClientBattlePacket;
