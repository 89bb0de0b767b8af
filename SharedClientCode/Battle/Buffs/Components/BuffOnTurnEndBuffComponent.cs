/*
 * Runs the shared turn reaction, check first and then draw, when a turn ends.
 */
namespace Brindle.Battle;

public sealed class BuffOnTurnEndBuffComponent : TurnBuffComponent
{
    public override void NotifyTurnEnd(BuffInstance bi, Battle battle, BattleMonsterInstance activeMonster) => React(bi, battle, activeMonster);
}
