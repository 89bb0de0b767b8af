/*
 * Queues the move to the front as a between-step action when the buff is applied, instead of
 * reordering on the spot.
 */
namespace Brindle.Battle;

/// <summary>Makes the holder act next.</summary>
public sealed class GetTurnBuffComponent : BuffComponent
{
    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        battle.QueueBetweenStepAction(new MoveMonsterToFrontBetweenStepAction(bi.Parent!));
    }
}
