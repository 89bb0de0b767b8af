namespace Brindle.Battle;

/// <summary>A decision of the player.</summary>
public abstract class ClientBattlePacket;
