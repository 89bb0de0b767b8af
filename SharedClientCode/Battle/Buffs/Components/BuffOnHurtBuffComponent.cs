namespace Brindle.Battle;

public sealed class BuffOnHurtBuffComponent : ChanceBuffComponent
{
    /// <summary>The buffs go to the monster that did the damage.</summary>
    public bool SourceIsTarget { get; set; }

    public bool KeepTargetingCondition { get; set; }
    public List<string>? CancelFromDamageFlags { get; set; }

    public override void NotifyTookDamage(
        BuffInstance bi, Battle battle, BattleMonsterInstance source, BattleMonsterInstance target, long amount, List<string>? flags)
    {
        // The draw comes before the flags: a cancelled reaction still uses it up.
        if (amount <= 0 || target != bi.Parent || !Triggers(battle) || SharesFlag(flags, CancelFromDamageFlags))
        {
            return;
        }

        if (SourceIsTarget)
        {
            GiveTo(bi, battle, source, KeepTargetingCondition);
        }
        else
        {
            GiveToTargeting(bi, battle);
        }
    }
}
