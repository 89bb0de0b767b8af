namespace Brindle.Battle;

/// <summary>One hit. Every loss of hit points that a component deals goes through here.</summary>
public struct Damage(long baseDamage, BattleMonsterInstance attacker, BattleMonsterInstance defender)
{
    private const float Strong = 1.25f;
    private const float Weak = 0.8f;

    /// <summary>Skips the elements and both monsters' damage modifiers.</summary>
    public bool IgnoreScalars { get; set; }

    /// <summary>Notifies the attacker that it dealt damage.</summary>
    public bool NotifyHit { get; set; }

    /// <summary>Notifies the defender that it took damage.</summary>
    public bool NotifyHurt { get; set; }

    /// <summary>Records the attacker as the killer when the hit kills.</summary>
    public bool AssignKiller { get; set; }

    /// <summary>The defender keeps at least this many hit points.</summary>
    public long MinimumRemainingHp { get; set; }

    /// <summary>No buff can keep the defender alive.</summary>
    public bool ForceAllowDeath { get; set; }

    public List<string>? Flags { get; set; }

    public static bool IsElementStrongAgainst(Element attacker, Element defender)
    {
        return (attacker, defender) is (Element.Fire, Element.Earth) or (Element.Water, Element.Fire) or (Element.Earth, Element.Water)
            or (Element.Light, Element.Light) or (Element.Dark, Element.Dark);
    }

    public static bool IsElementWeakAgainst(Element attacker, Element defender)
    {
        return (attacker, defender) is (Element.Fire, Element.Water) or (Element.Water, Element.Earth) or (Element.Earth, Element.Fire);
    }

    /// <summary>
    /// Returns the final damage, at least 1. Single precision, one rounded operation at a time:
    /// anything wider would differ from what the other side computes.
    /// </summary>
    public readonly long DoDamage(Battle battle, bool dealDamage)
    {
        var amount = (float)baseDamage;
        if (!IgnoreScalars)
        {
            amount = ElementMultiplier(attacker.Element, defender.Element) * amount;
            amount = defender.ModifyDamageAmount(battle, attacker, defender, amount, Flags);
            amount = attacker.ModifyDamageAmount(battle, attacker, defender, amount, Flags);
        }

        var damage = Truncation.ToInt64(MathF.Ceiling(MathF.Max(1f, amount)));
        if (dealDamage)
        {
            Deal(battle, damage);
        }

        return damage;
    }

    public static float ElementMultiplier(Element attacker, Element defender)
    {
        return IsElementStrongAgainst(attacker, defender) ? Strong : IsElementWeakAgainst(attacker, defender) ? Weak : 1f;
    }

    private readonly void Deal(Battle battle, long damage)
    {
        var startHp = defender.Hp;
        defender.Hp = Math.Max(MinimumRemainingHp, startHp - damage);
        if (NotifyHurt)
        {
            defender.NotifyTookDamage(battle, attacker, defender, damage, Flags);
        }

        if (NotifyHit)
        {
            attacker.NotifyDealtDamage(battle, attacker, defender, damage);
        }

        if (defender.Hp > 0)
        {
            return;
        }

        if (!defender.AllowDeath(battle, startHp, Flags, ForceAllowDeath))
        {
            defender.Hp = 1;
        }
        else if (AssignKiller)
        {
            defender.NotifyWillDie(battle, startHp);
            defender.SourceOfDeath = attacker;
        }
    }
}
