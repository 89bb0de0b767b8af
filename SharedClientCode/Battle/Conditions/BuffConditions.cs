/*
 * Two conditions that walk a monster's buffs and stop at the first match, one by exact stack name
 * and one by tag. A monster without buffs meets neither.
 */
namespace Brindle.Battle;

/// <summary>Without a name it finds a buff that has none.</summary>
public sealed class BuffStackNameBattleCondition : BattleCondition
{
    public string? StackName { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle)
    {
        foreach (var held in bmi.Buffs)
        {
            if (held.Buff!.StackName == StackName)
            {
                return true;
            }
        }

        return false;
    }
}

public sealed class BuffTagBattleCondition : BattleCondition
{
    public string? Tag { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle)
    {
        foreach (var held in bmi.Buffs)
        {
            // A buff whose Tags is null counts as no match, and the search goes on with the next
            // one.
            if (held.Buff!.Tags?.Contains(Tag!) == true)
            {
                return true;
            }
        }

        return false;
    }
}
