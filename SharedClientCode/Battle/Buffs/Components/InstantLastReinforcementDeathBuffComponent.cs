/*
 * Kills the last monster in the waiting list of the holder's team when the buff is applied; with
 * an empty list nothing happens.
 */
namespace Brindle.Battle;

public sealed class InstantLastReinforcementDeathBuffComponent : BuffComponent
{
    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        var team = battle.TeamForMonster(bi.Parent!);
        if (team.Reinforcements.Count > 0)
        {
            team.KillMonsterInReinforcementsAtIndex(team.Reinforcements.Count - 1);
        }
    }
}
