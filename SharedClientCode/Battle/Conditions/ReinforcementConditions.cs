/*
 * Tests the monsters that a team holds in reserve, either the tested monster's own team or the
 * opposing one. The count conditions come in pairs, at least Count and fewer than Count, so for
 * the same Count exactly one of a pair is met. The last-monster conditions hand a named condition
 * on to the final entry of the reserve list.
 */
namespace Brindle.Battle;

public sealed class AllyReinforcementCountBattleCondition : BattleCondition
{
    /// <summary>
    /// With 2, a reserve of 2 or 3 is enough and 1 isn't; the default of 0 is met even by an empty
    /// reserve.
    /// </summary>
    public int Count { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) =>
        battle.TeamForMonster(bmi).Reinforcements.Count >= Count;
}

public sealed class AllyReinforcementCountLessThanBattleCondition : BattleCondition
{
    public int Count { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) =>
        battle.TeamForMonster(bmi).Reinforcements.Count < Count;
}

public sealed class EnemyReinforcementCountBattleCondition : BattleCondition
{
    public int Count { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) =>
        battle.EnemyTeamForMonster(bmi).Reinforcements.Count >= Count;
}

public sealed class EnemyReinforcementCountLessThanBattleCondition : BattleCondition
{
    public int Count { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) =>
        battle.EnemyTeamForMonster(bmi).Reinforcements.Count < Count;
}

/// <summary>Asks the monster that would enter last.</summary>
public sealed class MyTeamLastMonsterCondition : BattleCondition
{
    public string? Condition { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle)
    {
        // The list pattern fails on an empty reserve, so the answer is false and Condition isn't
        // looked up.
        return battle.TeamForMonster(bmi).Reinforcements is [.., var last]
            && battle.GetMonsterCondition(Condition!).IsConditionMet(last, battle);
    }
}

/// <summary>Asks the enemy that would enter last.</summary>
public sealed class EnemyTeamLastMonsterCondition : BattleCondition
{
    public string? Condition { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle)
    {
        // The named condition gets the enemy as its monster, so its tests on the own team look at
        // the team opposing bmi.
        return battle.EnemyTeamForMonster(bmi).Reinforcements is [.., var last]
            && battle.GetMonsterCondition(Condition!).IsConditionMet(last, battle);
    }
}
