/*
 * Runs a loop of hits in which ChooseTarget picks a monster, LetGuardsStepIn may put a protector
 * in its place, and Hit deals the damage. The pool of living targets and the previous target carry
 * over from hit to hit, while the volley damage stays on the monster as a property and outlasts
 * the use. The loop ends early when the pool is empty.
 */
namespace Brindle.Battle;

/// <summary>
/// A volley of single hits, each at a target chosen anew. What volleys took from a monster can't be healed back:
/// the next hit of one takes it again.
/// </summary>
public sealed class BossSalvoAbilityComponent : AbilityComponent
{
    /// <summary>Where a monster keeps the volley damage it took in this battle.</summary>
    public const string SALVO_DAMAGE_PROPERTY = "SalvoDamage";

    public float BaseDamageScalar { get; set; } = 1;
    public int NumberOfAttacks { get; set; } = 1;

    /// <summary>The chance that a hit goes to the strongest target.</summary>
    public float TargetHighestPowerWeight { get; set; }

    public List<string>? Flags { get; set; }

    public override void NotifyAbilityUsed(
        BattleMonsterInstance user,
        Ability ability,
        string? abilityEffect,
        List<BattleMonsterInstance> targets,
        MonsterAttackPacket packet)
    {
        var battle = user.Battle!;
        // A copy, because the fallen are removed from it while the caller's list must stay whole
        // for the components that follow.
        var pool = new List<BattleMonsterInstance>(targets);
        BattleMonsterInstance? previous = null;
        for (var hit = 0; hit < NumberOfAttacks && pool.Count > 0; hit++)
        {
            var target = LetGuardsStepIn(battle, user, ability, pool, ChooseTarget(battle, pool, previous));
            var dealt = Hit(battle, user, ability, target);
            // ExecuteAbility has already added the first packet, so hit 0 only fills it. Later
            // hits each get a packet of their own, added below.
            var told = hit == 0 ? packet : new() { bmi = user.Id, targets = [target.Id], abilityName = ability.Name };
            battle.TellGuards(told);
            told.AddEffectEntry(target.Id, user.Id, abilityEffect, dealt, target.Hp);
            if (hit > 0)
            {
                battle.AddPacket(told);
            }

            previous = target;
            if (target.Hp < 1)
            {
                pool.Remove(target);
                // The fallen monster has left the pool, so it no longer restricts the next choice.
                previous = null;
            }

            // Sends this hit's effects before the next hit adds its packet.
            battle.SendPendingEffects();
        }
    }

    /// <summary>
    /// Avoids choosing the previous target again unless it is the only one left. Two targets with a
    /// previous one simply alternate, without a draw.
    /// </summary>
    private BattleMonsterInstance ChooseTarget(Battle battle, List<BattleMonsterInstance> pool, BattleMonsterInstance? previous)
    {
        if (pool.Count == 1)
        {
            return pool[0];
        }

        if (pool.Count == 2 && previous != null)
        {
            return pool[0] == previous ? pool[1] : pool[0];
        }

        var strongest = pool[0];
        foreach (var monster in pool)
        {
            // On equal power the earlier monster in the pool stays the strongest.
            if (monster.Power > strongest.Power)
            {
                strongest = monster;
            }
        }

        if (battle.Random.RandomNextDouble() < TargetHighestPowerWeight && strongest != previous)
        {
            return strongest;
        }

        // The strongest is left out here even when the roll failed, so its whole chance is
        // TargetHighestPowerWeight. The pool has at least two monsters at this point, so one other
        // remains.
        var others = pool.FindAll(monster => monster != strongest);
        var target = others[battle.Random.RandomNext(others.Count)];
        while (target == previous && others.Count > 1)
        {
            target = others[battle.Random.RandomNext(others.Count)];
        }

        return target;
    }

    /// <summary>
    /// Applies protection to a single hit. Protectors come from the pool only, in a drawn order,
    /// and a target that is a protector itself keeps the hit.
    /// </summary>
    private static BattleMonsterInstance LetGuardsStepIn(
        Battle battle, BattleMonsterInstance user, Ability ability, List<BattleMonsterInstance> pool, BattleMonsterInstance target)
    {
        if (target.IsProtector())
        {
            return target;
        }

        List<BattleMonsterInstance> hitList = [target];
        List<BattleMonsterInstance> protectees = [target];
        var protectors = pool.FindAll(monster => monster.IsProtector());
        battle.Random.OrderByDraw(protectors);
        foreach (var protector in protectors)
        {
            if (protectees.Count == 0)
            {
                break;
            }

            protector.ModifyTargeting(battle, user, ability, hitList, protectees);
        }

        // Read only now, since ModifyTargeting receives this list and may have replaced its entry.
        return hitList[0];
    }

    private long Hit(Battle battle, BattleMonsterInstance user, Ability ability, BattleMonsterInstance target)
    {
        var scalar = BaseDamageScalar * DamageAbilityComponent.GLOBAL_ATTACK_SCALAR;
        var damage = new Damage(DamageAbilityComponent.BaseDamage(battle, ability, user, target, scalar), user, target)
        {
            NotifyHit = true,
            NotifyHurt = true,
            AssignKiller = true,
            Flags = Flags,
        };

        target.TryGetProperty<long>(SALVO_DAMAGE_PROPERTY, out var taken);
        // How far healing has lifted the monster above MaxHp less its earlier volley damage. With
        // MaxHp 100, 40 taken and Hp 80, the ceiling is 60 and 20 is healed back. It must be
        // worked out before the hit changes Hp.
        var healedBack = Math.Max(0, taken + target.Hp - target.MaxHp);
        // The estimate decides whether death is allowed: with 40 taken of 100, a hit of 60 or more
        // allows it.
        damage.ForceAllowDeath = battle.DealDamage(damage, false) + taken >= target.MaxHp;

        var dealt = battle.DealDamage(damage, true);
        target.Hp -= healedBack;
        // Only the new damage is added; the healed part was counted when it was first dealt.
        target.SetProperty(SALVO_DAMAGE_PROPERTY, taken + dealt);
        return healedBack + dealt;
    }
}
