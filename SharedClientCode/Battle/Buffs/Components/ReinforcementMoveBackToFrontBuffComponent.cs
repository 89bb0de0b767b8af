/*
 * Moves the last waiting monster of the holder's team to the front, so A, B, C becomes C, A, B; a
 * list shorter than two stays as it is.
 */
namespace Brindle.Battle;

public sealed class ReinforcementMoveBackToFrontBuffComponent : BuffComponent
{
    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        var waiting = battle.TeamForMonster(bi.Parent!).Reinforcements;
        if (waiting.Count >= 2)
        {
            waiting.Insert(0, waiting[^1]);
            waiting.RemoveAt(waiting.Count - 1);
        }
    }
}
