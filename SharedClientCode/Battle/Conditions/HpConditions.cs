/*
 * Compares a monster's current hit points with a fixed limit, as a share or as a number, and
 * strictly, so a monster exactly at the limit meets neither the less-than nor the greater-than
 * condition.
 */
namespace Brindle.Battle;

/// <summary>0.5 is half health.</summary>
public sealed class HpPercentLessThanBattleCondition : BattleCondition
{
    public float HpPercent { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => bmi.HpPercent < HpPercent;
}

/// <summary>0.5 is half health.</summary>
public sealed class HpPercentGreaterThanBattleCondition : BattleCondition
{
    public float HpPercent { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => bmi.HpPercent > HpPercent;
}

/// <summary>
/// With HpValue 100, a monster at 99 meets this and one at 100 doesn't.
/// </summary>
public sealed class HpValueLessThanBattleCondition : BattleCondition
{
    public int HpValue { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => bmi.Hp < HpValue;
}

public sealed class HpValueGreaterThanBattleCondition : BattleCondition
{
    public int HpValue { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => bmi.Hp > HpValue;
}
