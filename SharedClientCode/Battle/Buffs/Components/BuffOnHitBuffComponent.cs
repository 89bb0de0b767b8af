/*
 * Gives buffs when the holder deals damage, either to the monster it hit or to whatever the
 * targeting rule picks.
 */
namespace Brindle.Battle;

public sealed class BuffOnHitBuffComponent : ChanceBuffComponent
{
    /// <summary>The buffs go to the monster that was hit.</summary>
    public bool TargetIsTarget { get; set; }

    public bool KeepTargetingCondition { get; set; }

    public override void NotifyDealtDamage(
        BuffInstance bi, Battle battle, BattleMonsterInstance source, BattleMonsterInstance target, long amount)
    {
        // The draw comes last, so hits without damage and hits by other monsters leave the random
        // sequence untouched.
        if (amount <= 0 || source != bi.Parent || !Triggers(battle))
        {
            return;
        }

        if (TargetIsTarget)
        {
            GiveTo(bi, battle, target, KeepTargetingCondition);
        }
        else
        {
            GiveToTargeting(bi, battle);
        }
    }
}
