/*
 * Queues its own removal when the monster that applied it dies; the deaths of other monsters
 * change nothing.
 */
namespace Brindle.Battle;

public sealed class RemoveOnSourceDeathBuffComponent : BuffComponent
{
    public override void NotifyMonsterDeath(BuffInstance bi, Battle battle, BattleMonsterInstance? killer, BattleMonsterInstance dead)
    {
        if (dead == bi.Source)
        {
            battle.QueueBetweenStepAction(new RemoveBuffBetweenStepAction(bi));
        }
    }
}
