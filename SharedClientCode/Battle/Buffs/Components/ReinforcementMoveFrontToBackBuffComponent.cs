/*
 * Moves the first waiting monster of the holder's team to the end, so A, B, C becomes B, C, A; a
 * list shorter than two stays as it is.
 */
namespace Brindle.Battle;

public sealed class ReinforcementMoveFrontToBackBuffComponent : BuffComponent
{
    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        var waiting = battle.TeamForMonster(bi.Parent!).Reinforcements;
        if (waiting.Count >= 2)
        {
            waiting.Add(waiting[0]);
            waiting.RemoveAt(0);
        }
    }
}
