/*
 * Swaps the holder into the target list in place of one protectee, and tells the caller through
 * the return value whether it did.
 */
namespace Brindle.Battle;

/// <summary>The holder takes a hit that was meant for an ally.</summary>
public sealed class GuardBuffComponent : BuffComponent
{
    /// <summary>Succeeds when the draw is at most this, unlike every other chance.</summary>
    public float Chance { get; set; }

    public override bool IsProtector() => true;

    public override bool ModifyTargeting(
        BuffInstance bi,
        Battle battle,
        BattleMonsterInstance source,
        Ability ability,
        List<BattleMonsterInstance> targets,
        List<BattleMonsterInstance> protectees)
    {
        // An empty list costs no draw, but the chance is drawn before the ability is checked, so
        // an ability without damage still uses one up. Another order would shift the random
        // numbers that follow.
        if (protectees.Count == 0 || battle.Random.RandomNextDouble() > Chance || !DoesDamage(battle, ability))
        {
            return false;
        }

        // A second draw happens only with two or more candidates; a single one is taken directly.
        var protectee = protectees[protectees.Count > 1 ? battle.Random.RandomNext(protectees.Count) : 0];
        protectees.Remove(protectee);
        targets.Remove(protectee);
        targets.Add(bi.Parent!);
        battle.NoteGuard(bi.Parent!, protectee);
        return true;
    }

    private static bool DoesDamage(Battle battle, Ability ability)
    {
        return battle.AbilityContainsComponentOfType<DamageAbilityComponent>(ability)
            || battle.AbilityContainsComponentOfType<BossSalvoAbilityComponent>(ability);
    }
}
