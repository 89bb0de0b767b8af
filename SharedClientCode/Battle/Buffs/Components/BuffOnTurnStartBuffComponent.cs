/*
 * Runs the shared turn reaction, check first and then draw, when a turn starts.
 */
namespace Brindle.Battle;

public sealed class BuffOnTurnStartBuffComponent : TurnBuffComponent
{
    public override void NotifyTurnStart(BuffInstance bi, Battle battle, BattleMonsterInstance activeMonster) => React(bi, battle, activeMonster);
}
