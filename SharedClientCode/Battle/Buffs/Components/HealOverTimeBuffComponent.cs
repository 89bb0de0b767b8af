namespace Brindle.Battle;

/// <summary>Heals the same whenever time passes, however long it was.</summary>
public sealed class HealOverTimeBuffComponent : BuffComponent
{
    /// <summary>Where a buff keeps the attack of the monster that applied it.</summary>
    public const string ATTACK_PROPERTY = "HealOverTimeAttack";

    /// <summary>
    /// Heals nothing: the attack is stored as a long and read as an int. Every battle already fought counts on it,
    /// so healing buffs go by <see cref="PercentOfHp"/>.
    /// </summary>
    public float PercentOfAttack { get; set; }

    /// <summary>Percent of the holder's maximum.</summary>
    public float PercentOfHp { get; set; }

    public string? Effect { get; set; }

    public override void OnBuffApplied(BuffInstance bi, Battle battle) => bi.SetProperty(ATTACK_PROPERTY, bi.Source!.Atk);

    public override void NotifyTimePassed(BuffInstance bi, Battle battle, int tuPassed)
    {
        var holder = bi.Parent!;
        var heal = 0;
        if (PercentOfAttack > 0)
        {
            bi.TryGetProperty<int>(ATTACK_PROPERTY, out var attack);
            heal = Truncation.ToInt32(PercentOfAttack / 100 * attack);
        }
        else if (PercentOfHp > 0)
        {
            heal = Truncation.ToInt32(PercentOfHp / 100 * holder.MaxHp);
        }

        holder.Hp = Math.Min(holder.Hp + heal, holder.MaxHp);
        battle.PlayEffectOn(holder, bi.Source!, Effect, -heal);
    }
}
