namespace Brindle.Battle;

/// <summary>Does damage whenever time passes, in proportion to the time.</summary>
public sealed class DamageOverTimeBuffComponent : BuffComponent
{
    /// <summary>Where a buff keeps the attack of the monster that applied it.</summary>
    public const string ATTACK_PROPERTY = "DamageOverTimeAttack";

    /// <summary>Damage for each time unit, in percent of the applier's attack.</summary>
    public float PercentOfAttack { get; set; }

    /// <summary>Damage for each time unit, in percent of the holder's maximum; used without <see cref="PercentOfAttack"/>.</summary>
    public float PercentOfHp { get; set; }

    public string? Effect { get; set; }

    /// <summary>Spares a holder with exactly one hit point; from two on a tick can still kill.</summary>
    public bool DoesNotKill { get; set; }

    /// <summary>The part of the maximum below which it never takes the holder.</summary>
    public float DamageThreshold { get; set; }

    public List<string>? DamageFlags { get; set; }

    public override void OnBuffApplied(BuffInstance bi, Battle battle) => bi.SetProperty(ATTACK_PROPERTY, bi.Source!.Atk);

    public override void NotifyTimePassed(BuffInstance bi, Battle battle, int tuPassed)
    {
        var holder = bi.Parent!;
        if (DoesNotKill && holder.Hp == 1)
        {
            return;
        }

        var floor = DamageThreshold > 0 ? Truncation.ToInt32(DamageThreshold * holder.MaxHp) : 0;
        if (DamageThreshold > 0 && floor >= holder.Hp)
        {
            return;
        }

        var tick = new Damage(Math.Max(1, Truncation.ToInt64(Amount(bi, tuPassed))), bi.Source!, holder)
        {
            Flags = DamageFlags,
            IgnoreScalars = PercentOfHp > 0,
            MinimumRemainingHp = floor,
        };
        battle.PlayEffectOn(holder, bi.Source!, Effect, battle.DealDamage(tick, true));
    }

    private float Amount(BuffInstance bi, int tuPassed)
    {
        if (PercentOfAttack > 0)
        {
            bi.TryGetProperty<long>(ATTACK_PROPERTY, out var attack);
            return PercentOfAttack / 100 * attack * tuPassed;
        }

        return PercentOfHp > 0 ? PercentOfHp / 100 * bi.Parent!.MaxHp * tuPassed : 0;
    }
}
