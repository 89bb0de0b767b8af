/*
 * Tests what a monster is, has done or can do: its element, whether it was summoned, its kills and
 * the flags of its active skills.
 */
using System.Runtime.InteropServices;

namespace Brindle.Battle;

public sealed class MonsterElementBattleCondition : BattleCondition
{
    /// <summary>
    /// One match is enough; a null or empty list matches no monster.
    /// </summary>
    public List<Element>? Elements { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => Elements?.Contains(bmi.Element) == true;
}

public sealed class MonsterSummonedBattleCondition : BattleCondition
{
    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => bmi.Summoned;
}

public sealed class KillsMadeBattleCondition : BattleCondition
{
    /// <summary>
    /// Inclusive: 3 is met from the third kill on.
    /// </summary>
    public int RequiredKills { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => bmi.Kills >= RequiredKills;
}

public sealed class AbilityFlagBattleCondition : BattleCondition
{
    public string? Flag { get; set; }

    /// <summary>
    /// One flagged skill is enough. A null skill list or null flags count as not having it, but Mi
    /// and Monster must be set.
    /// </summary>
    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle)
    {
        foreach (var ability in CollectionsMarshal.AsSpan(bmi.Mi!.Monster!.ActiveSkills))
        {
            if (battle.FlagsForAbility(ability)?.Contains(Flag!) == true)
            {
                return true;
            }
        }

        return false;
    }
}
