/*
 * Tests elapsed time, where the required value itself is enough, and the result of
 * battle.TuForMonster, where the comparison is strict.
 */
namespace Brindle.Battle;

/// <summary>Time units that the monster has spent on the field.</summary>
public sealed class TimeInBattleBattleCondition : BattleCondition
{
    public int RequiredTime { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => bmi.TimeInBattle >= RequiredTime;
}

/// <summary>
/// Looks at the whole battle, so the answer is the same for every monster.
/// </summary>
public sealed class BattleTimeBattleCondition : BattleCondition
{
    public int RequiredTime { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => battle.TimePassed >= RequiredTime;
}

public sealed class CurrentTuGreaterThanBattleCondition : BattleCondition
{
    public int Tu { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => battle.TuForMonster(bmi) > Tu;
}

/// <summary>A waiting monster has -1.</summary>
public sealed class CurrentTuLessThanBattleCondition : BattleCondition
{
    /// <summary>
    /// Any value from 0 up also accepts waiting monsters, because -1 is below it; a greater-than
    /// condition with Tu -1 beside it leaves them out.
    /// </summary>
    public int Tu { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => battle.TuForMonster(bmi) < Tu;
}
