/*
 * Gives buffs when a monster from another team than the holder's dies; the team check comes first,
 * so an ally's death uses no draw.
 */
namespace Brindle.Battle;

public sealed class BuffOnEnemyDeathBuffComponent : ChanceBuffComponent
{
    public override void NotifyMonsterDeath(BuffInstance bi, Battle battle, BattleMonsterInstance? killer, BattleMonsterInstance dead)
    {
        if (!battle.SameTeam(dead, bi.Parent!) && Triggers(battle))
        {
            GiveToTargeting(bi, battle);
        }
    }
}
