namespace Brindle.Battle;

/// <summary>Only hit points, attacks and defences change in battle; a scalar on a base stat does nothing.</summary>
public sealed class BattleStatScalarBuffComponent : BuffComponent
{
    public BattleStats Stat { get; set; }

    /// <summary>0.25 adds a quarter.</summary>
    public float Scalar { get; set; }

    /// <summary>A monster condition that the holder must meet.</summary>
    public string? Condition { get; set; }

    public override void OnBuffApplied(BuffInstance bi, Battle battle) => bi.Parent!.RecalculateCachedBattleStats();

    public override void OnBuffRemoved(BuffInstance bi, Battle battle) => bi.Parent!.RecalculateCachedBattleStats();

    public override float ScalarForStat(BuffInstance bi, Battle battle, BattleStats stat)
    {
        return stat == Stat && (Condition == null || battle.GetMonsterCondition(Condition).IsConditionMet(bi.Parent!, battle))
            ? Scalar
            : 0f;
    }
}
