/*
 * Combines many tests on one monster into a single answer. IsConditionMet tries the Or names
 * first, then the And names, then the Not names, and last the conditions held in the object's own
 * properties. Names are resolved through battle.GetMonsterCondition at the moment of the test and
 * asked about the same monster, so conditions can build on one another. The test stops at the
 * first result that settles it, and nothing is kept between calls.
 */
using System.Runtime.InteropServices;

namespace Brindle.Battle;

/// <summary>
/// A named test on one monster in a battle. It is met when any of its Or conditions is; otherwise when all its And conditions
/// are met, none of its Not conditions is, and all conditions in its own properties are met.
/// </summary>
public sealed class MonsterConditions : Model
{
    /// <summary>
    /// One met name is enough by itself, so neither a Not condition nor a property can overrule it.
    /// </summary>
    public List<string>? OrConditions { get; set; }
    /// <summary>
    /// One name that isn't met fails the test. Null or empty demands nothing.
    /// </summary>
    public List<string>? AndConditions { get; set; }
    /// <summary>
    /// One met name fails the test, unless an Or condition has settled it before.
    /// </summary>
    public List<string>? NotConditions { get; set; }

    /// <summary>
    /// From here on, a property narrows the test when it is set and is ignored when null. There is
    /// one property for each kind, so a second condition of the same kind has to come in by name
    /// through AndConditions. A new kind needs a property here and its own line in IsConditionMet,
    /// or setting it has no effect.
    /// </summary>
    public AllyReinforcementCountBattleCondition? AllyReinforcementCountBattleCondition { get; set; }
    public AllyReinforcementCountLessThanBattleCondition? AllyReinforcementCountLessThanBattleCondition { get; set; }
    public EnemyReinforcementCountBattleCondition? EnemyReinforcementCountBattleCondition { get; set; }
    public EnemyReinforcementCountLessThanBattleCondition? EnemyReinforcementCountLessThanBattleCondition { get; set; }
    public MyTeamLastMonsterCondition? MyTeamLastMonsterCondition { get; set; }
    public EnemyTeamLastMonsterCondition? EnemyTeamLastMonsterCondition { get; set; }
    public MonsterElementBattleCondition? MonsterElementBattleCondition { get; set; }
    public BuffStackNameBattleCondition? BuffStackNameBattleCondition { get; set; }
    public BuffTagBattleCondition? BuffTagBattleCondition { get; set; }
    public AbilityFlagBattleCondition? AbilityFlagBattleCondition { get; set; }
    public MonsterSummonedBattleCondition? MonsterSummonedBattleCondition { get; set; }
    public TeamSpiritLessThanBattleCondition? TeamSpiritLessThanBattleCondition { get; set; }
    public TeamSpiritEqualToBattleCondition? TeamSpiritEqualToBattleCondition { get; set; }
    public TeamSpiritGreaterThanBattleCondition? TeamSpiritGreaterThanBattleCondition { get; set; }
    public EnemyTeamSpiritLessThanBattleCondition? EnemyTeamSpiritLessThanBattleCondition { get; set; }
    public EnemyTeamSpiritEqualToBattleCondition? EnemyTeamSpiritEqualToBattleCondition { get; set; }
    public EnemyTeamSpiritGreaterThanBattleCondition? EnemyTeamSpiritGreaterThanBattleCondition { get; set; }
    /// <summary>
    /// Together with the next property this makes a window: less than 0.5 and greater than 0.2
    /// accept 0.3 and reject 0.5.
    /// </summary>
    public HpPercentLessThanBattleCondition? HpPercentLessThanBattleCondition { get; set; }
    public HpPercentGreaterThanBattleCondition? HpPercentGreaterThanBattleCondition { get; set; }
    public HpValueLessThanBattleCondition? HpValueLessThanBattleCondition { get; set; }
    public HpValueGreaterThanBattleCondition? HpValueGreaterThanBattleCondition { get; set; }
    public KillsMadeBattleCondition? KillsMadeBattleCondition { get; set; }
    public TimeInBattleBattleCondition? TimeInBattleBattleCondition { get; set; }
    public BattleTimeBattleCondition? BattleTimeBattleCondition { get; set; }
    public CurrentTuGreaterThanBattleCondition? CurrentTuGreaterThanBattleCondition { get; set; }
    public CurrentTuLessThanBattleCondition? CurrentTuLessThanBattleCondition { get; set; }
    public TeamMonsterBattleCondition? TeamMonsterBattleCondition { get; set; }
    public EnemyTeamMonsterBattleCondition? EnemyTeamMonsterBattleCondition { get; set; }
    public InBattleMonsterBattleCondition? InBattleMonsterBattleCondition { get; set; }

    /// <summary>
    /// Null counts as met, because a property that isn't set must not exclude a monster.
    /// </summary>
    public static bool ConditionNullOrMet(BattleCondition? condition, BattleMonsterInstance bmi, Battle battle)
    {
        return condition == null || condition.IsConditionMet(bmi, battle);
    }

    /// <summary>
    /// The names must not lead back to this condition, since they are tested by recursion. With
    /// nothing set at all, the result is true.
    /// </summary>
    public bool IsConditionMet(BattleMonsterInstance bmi, Battle battle)
    {
        if (AnyMet(OrConditions, bmi, battle))
        {
            return true;
        }

        // AsSpan turns a null list into an empty span, which saves a null check. The list must not
        // gain or lose items during the walk.
        foreach (var name in CollectionsMarshal.AsSpan(AndConditions))
        {
            if (!battle.GetMonsterCondition(name).IsConditionMet(bmi, battle))
            {
                return false;
            }
        }

        // Everything that is set must hold together; && stops at the first failure, so the
        // conditions after it aren't asked.
        return !AnyMet(NotConditions, bmi, battle)
            && ConditionNullOrMet(AllyReinforcementCountBattleCondition, bmi, battle)
            && ConditionNullOrMet(AllyReinforcementCountLessThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(EnemyReinforcementCountBattleCondition, bmi, battle)
            && ConditionNullOrMet(EnemyReinforcementCountLessThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(MyTeamLastMonsterCondition, bmi, battle)
            && ConditionNullOrMet(EnemyTeamLastMonsterCondition, bmi, battle)
            && ConditionNullOrMet(MonsterElementBattleCondition, bmi, battle)
            && ConditionNullOrMet(BuffStackNameBattleCondition, bmi, battle)
            && ConditionNullOrMet(BuffTagBattleCondition, bmi, battle)
            && ConditionNullOrMet(AbilityFlagBattleCondition, bmi, battle)
            && ConditionNullOrMet(MonsterSummonedBattleCondition, bmi, battle)
            && ConditionNullOrMet(TeamSpiritLessThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(TeamSpiritEqualToBattleCondition, bmi, battle)
            && ConditionNullOrMet(TeamSpiritGreaterThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(EnemyTeamSpiritLessThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(EnemyTeamSpiritEqualToBattleCondition, bmi, battle)
            && ConditionNullOrMet(EnemyTeamSpiritGreaterThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(HpPercentLessThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(HpPercentGreaterThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(HpValueLessThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(HpValueGreaterThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(KillsMadeBattleCondition, bmi, battle)
            && ConditionNullOrMet(TimeInBattleBattleCondition, bmi, battle)
            && ConditionNullOrMet(BattleTimeBattleCondition, bmi, battle)
            && ConditionNullOrMet(CurrentTuGreaterThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(CurrentTuLessThanBattleCondition, bmi, battle)
            && ConditionNullOrMet(TeamMonsterBattleCondition, bmi, battle)
            && ConditionNullOrMet(EnemyTeamMonsterBattleCondition, bmi, battle)
            && ConditionNullOrMet(InBattleMonsterBattleCondition, bmi, battle);
    }

    /// <summary>
    /// Stops at the first met name. False for a null or empty list suits both callers: a missing Or
    /// list doesn't settle the test, and a missing Not list doesn't fail it.
    /// </summary>
    private static bool AnyMet(List<string>? names, BattleMonsterInstance bmi, Battle battle)
    {
        foreach (var name in CollectionsMarshal.AsSpan(names))
        {
            if (battle.GetMonsterCondition(name).IsConditionMet(bmi, battle))
            {
                return true;
            }
        }

        return false;
    }
}
