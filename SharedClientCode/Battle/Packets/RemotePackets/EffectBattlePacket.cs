namespace Brindle.Battle;

/// <summary>Effects outside an attack: buffs that were applied, ticked or triggered during a step.</summary>
public sealed class EffectBattlePacket : RemoteBattlePacket
{
    public List<EffectEntry> effects = [];
}
