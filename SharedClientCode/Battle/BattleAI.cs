/*
 * Chooses an ability and targets for a monster that the computer plays. Pick lists the usable
 * abilities and the enemies, then takes the first answer from three attempts: a blow that finishes
 * the enemies, an ability with good targets, and passing, which gives an answer in any case. The
 * lists are fields that are refilled as a pick goes on, so one instance handles one pick at a
 * time. Moving, adding or skipping a random draw can change the choices that follow in the same
 * battle.
 */
using System.Runtime.InteropServices;
using Duskmere;

namespace Brindle.Battle;

/// <summary>Picks for the computer. It is part of every replay, so it draws from the battle's generator only.</summary>
internal sealed class BattleAI(Battle battle)
{
    private readonly List<Ability> candidates = [];
    private readonly List<BattleMonsterInstance> enemies = [];
    private readonly List<BattleMonsterInstance> protectors = [];

    public AbilityPickedPacket Pick(BattleMonsterInstance user)
    {
        FindCandidates(user);
        enemies.Clear();
        foreach (var enemy in battle.EnemyTeamForMonster(user).Field)
        {
            enemies.Add(enemy);
        }

        return PickFinishingBlow(user) ?? PickByTargets(user) ?? Pass(user);
    }

    /// <summary>The usable abilities by priority, those of equal priority in drawn order.</summary>
    private void FindCandidates(BattleMonsterInstance user)
    {
        candidates.Clear();
        foreach (var name in CollectionsMarshal.AsSpan(user.Mi!.Monster!.ActiveSkills))
        {
            candidates.Add(battle.GetAbility(name));
        }

        // Shuffling has to come before the keys are read and sorted: the keys match the candidates
        // by index, and the sort then leaves ties as drawn.
        candidates.ShuffleBattleList(battle.Random);
        Span<int> priorities = stackalloc int[candidates.Count];
        for (var i = 0; i < candidates.Count; i++)
        {
            priorities[i] = candidates[i].AIPriority;
        }

        BattleOrder.SortByKeys(candidates, priorities);
        for (var i = 0; i < candidates.Count;)
        {
            if (battle.IsAbilityUsable(candidates[i], out _))
            {
                i++;
            }
            else
            {
                // The next candidate moves into slot i, so i stays: when B in A, B, C goes, C is
                // tested at 1.
                candidates.RemoveAt(i);
            }
        }
    }

    /// <summary>An ability that would leave every enemy with at most one hit point.</summary>
    private AbilityPickedPacket? PickFinishingBlow(BattleMonsterInstance user)
    {
        foreach (var ability in candidates)
        {
            var targeting = battle.GetTargeting(ability.Targeting);
            // An ability counts only if it can reach all enemies: three targets are enough against
            // two, not against four.
            if ((targeting.TargetAllEnemy || targeting.EnemyTargets >= enemies.Count) && FinishesEveryEnemy(user, ability))
            {
                return new AbilityPickedPacket
                {
                    ability = ability.Name,
                    targets = targeting.ShowTargeting ? targeting.AssignRandomTargets(user, battle) : null,
                };
            }
        }

        return null;
    }

    private bool FinishesEveryEnemy(BattleMonsterInstance user, Ability ability)
    {
        var components = battle.ComponentsOf(ability);
        // An enemy whose buffs refuse the hit keeps an estimate of 0, so it rules the ability out
        // unless it has less than 2 hit points.
        foreach (var enemy in enemies)
        {
            var estimate = 0L;
            foreach (var component in components)
            {
                if (component is DamageAbilityComponent damage && enemy.CanAbilityHit(battle, user, enemies, ability.Flags))
                {
                    estimate += damage.CalculateDamage(battle, ability, user, enemy, false);
                }
            }

            // With 500 hit points an estimate of 499 leaves 1 and passes; 498 leaves 2 and fails.
            if (enemy.Hp - estimate >= 2)
            {
                return false;
            }
        }

        return true;
    }

    /// <summary>
    /// The first ability that finds good targets. An ability that is usable but finds none is kept as the last resort;
    /// a later one without targets takes its target list away again.
    /// </summary>
    private AbilityPickedPacket? PickByTargets(BattleMonsterInstance user)
    {
        AbilityPickedPacket? lastResort = null;
        foreach (var ability in candidates)
        {
            var components = battle.ComponentsOf(ability);
            // Protectors are gathered only for abilities with one of these two components; for
            // others the list stays empty.
            var redirectable = components.Exists(component => component is DamageAbilityComponent or BossSalvoAbilityComponent);
            protectors.Clear();
            foreach (var enemy in enemies)
            {
                if (redirectable && enemy.IsProtector())
                {
                    protectors.Add(enemy);
                }
            }

            var targeting = battle.GetTargeting(ability.Targeting);
            var targets = targeting.AssignTargetsForAI(
                user, battle, components, battle.GetAbilityAI(ability.AbilityAI), protectors, redirectable, out var usable);
            if (targets.Count > 0)
            {
                return new AbilityPickedPacket { ability = ability.Name, targets = targeting.ShowTargeting ? targets : null };
            }

            if (lastResort != null)
            {
                lastResort.targets = targets;
            }
            else if (usable)
            {
                // Filled once, by the first usable ability without good targets, so this random
                // draw happens at most once per pick.
                lastResort = new AbilityPickedPacket
                {
                    ability = ability.Name,
                    targets = targeting.AssignRandomTargets(user, battle),
                };
            }
        }

        return lastResort;
    }

    /// <summary>
    /// Reached when no candidate is left or none was reported usable; the packet then names no
    /// targets.
    /// </summary>
    private AbilityPickedPacket Pass(BattleMonsterInstance user)
    {
        battle.LogError($"AI did not find ability to use for: {user.Mi!.Monster!.Name}. Using pass instead");
        return new AbilityPickedPacket { ability = Ability.PASS_ABILITY };
    }
}
