namespace Brindle.Battle;

/// <summary>Reacts to every death on the field but the holder's own.</summary>
public sealed class BuffOnDeathBuffComponent : ChanceBuffComponent
{
    public override void NotifyMonsterDeath(BuffInstance bi, Battle battle, BattleMonsterInstance? killer, BattleMonsterInstance dead)
    {
        if (Triggers(battle))
        {
            GiveToTargeting(bi, battle);
        }
    }
}
