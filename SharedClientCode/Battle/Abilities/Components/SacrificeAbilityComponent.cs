/*
 * Kills the last entry of the Reinforcements of the user's team, or does nothing when none wait.
 * The targets play no part, and it adds no entry to the packet.
 */
namespace Brindle.Battle;

/// <summary>The user's team loses its last waiting monster.</summary>
public sealed class SacrificeAbilityComponent : AbilityComponent
{
    public override void NotifyAbilityUsed(
        BattleMonsterInstance user,
        Ability ability,
        string? abilityEffect,
        List<BattleMonsterInstance> targets,
        MonsterAttackPacket packet)
    {
        var team = user.Battle!.TeamForMonster(user);
        if (team.Reinforcements.Count > 0)
        {
            team.KillMonsterInReinforcementsAtIndex(team.Reinforcements.Count - 1);
        }
    }
}
