namespace Brindle.Battle;

/// <summary>The source goes back to the bench, or dies.</summary>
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
