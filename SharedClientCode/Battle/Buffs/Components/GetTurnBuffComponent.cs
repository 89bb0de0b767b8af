namespace Brindle.Battle;

/// <summary>The holder acts next.</summary>
public sealed class GetTurnBuffComponent : BuffComponent
{
    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        battle.QueueBetweenStepAction(new MoveMonsterToFrontBetweenStepAction(bi.Parent!));
    }
}
