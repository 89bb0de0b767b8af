/*
 * Queues its own removal at the first turn end it is told of once TurnsInBattle has reached Turns,
 * whichever monster was active.
 */
namespace Brindle.Battle;

public sealed class RemoveAfterTurnsBuffComponent : BuffComponent
{
    /// <summary>Turns that the holder has ended.</summary>
    public int Turns { get; set; }

    public override void NotifyTurnEnd(BuffInstance bi, Battle battle, BattleMonsterInstance activeMonster)
    {
        if (bi.TurnsInBattle >= Turns)
        {
            battle.QueueBetweenStepAction(new RemoveBuffBetweenStepAction(bi));
        }
    }
}
