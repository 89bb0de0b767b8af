namespace Brindle.Battle;

/// <summary>Removes the buff when its source goes back to the bench or dies.</summary>
public sealed class RemoveOnSourceLeaveBuffComponent : BuffComponent
{
    public override void NotifyMonsterLeft(BuffInstance bi, Battle battle, BattleMonsterInstance leftMonster)
    {
        if (leftMonster == bi.Source)
        {
            battle.QueueBetweenStepAction(new RemoveBuffBetweenStepAction(bi));
        }
    }
}
