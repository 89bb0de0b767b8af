namespace Brindle.Battle;

/// <summary>Gives buffs when something happens to its holder. Buffs go out after the step, with the holder as their source.</summary>
public abstract class TriggeredBuffComponent : BuffComponent
{
    public List<string>? Buffs { get; set; }

    /// <summary>A targeting rule, seen from the holder.</summary>
    public string? Targeting { get; set; }

    protected void GiveToTargeting(BuffInstance bi, Battle battle)
    {
        battle.QueueBuffs(Buffs, battle.ResolveTargeting(bi.Parent!, Targeting), bi.Parent!);
    }

    protected void GiveTo(BuffInstance bi, Battle battle, BattleMonsterInstance target)
    {
        battle.QueueBuffs(Buffs, [target], bi.Parent!);
    }

    /// <summary>Gives the buffs to one monster; with <paramref name="keepTargetingCondition"/> only if it meets the condition of the targeting rule.</summary>
    protected void GiveTo(BuffInstance bi, Battle battle, BattleMonsterInstance target, bool keepTargetingCondition)
    {
        if (!keepTargetingCondition || battle.GetTargetingMonsterCondition(Targeting)?.IsConditionMet(target, battle) != false)
        {
            GiveTo(bi, battle, target);
        }
    }
}
