namespace Brindle.Battle;

/// <summary>Changes the holder's hit points once, when its buff is applied.</summary>
public abstract class AdjustHpBuffComponent : BuffComponent
{
    public List<string>? DamageFlags { get; set; }
    public string? AbilityEffect { get; set; }

    /// <summary>A plain hit from the buff's source that the elements and modifiers don't change.</summary>
    protected Damage Hit(BuffInstance bi, long amount)
    {
        return new Damage(amount, bi.Source!, bi.Parent!) { IgnoreScalars = true, Flags = DamageFlags };
    }

    /// <summary>The same hit, but both monsters are notified of it, and it counts as a kill.</summary>
    protected Damage OpenHit(BuffInstance bi, long amount)
    {
        return Hit(bi, amount) with { NotifyHit = true, NotifyHurt = true, AssignKiller = true };
    }

    protected void Deal(BuffInstance bi, Battle battle, in Damage damage) => Play(bi, battle, battle.DealDamage(damage, true));

    protected void Play(BuffInstance bi, Battle battle, long amount)
    {
        battle.PlayEffectOn(bi.Parent!, bi.Source!, AbilityEffect, amount);
    }
}
