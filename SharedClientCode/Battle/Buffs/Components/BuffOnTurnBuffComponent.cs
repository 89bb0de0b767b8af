/*
 * Runs the shared turn reaction, check first and then draw, on the turn notification itself.
 */
namespace Brindle.Battle;

public sealed class BuffOnTurnBuffComponent : TurnBuffComponent
{
    public override void NotifyOnTurn(BuffInstance bi, Battle battle, BattleMonsterInstance activeMonster) => React(bi, battle, activeMonster);
}
