/*
 * Counts the monsters on a field that meet the named condition and stops as soon as there are
 * enough. The subclasses differ only in the field they hand to EnoughMeetIt: that of the monster's
 * own team, of the enemy team or of the whole battle.
 */
namespace Brindle.Battle;

/// <summary>Asks whether enough monsters on the field meet another condition. At least one must, whatever is asked for.</summary>
public abstract class CountingBattleCondition : BattleCondition
{
    public string? Condition { get; set; }
    public int MatchesNeeded { get; set; }

    protected bool EnoughMeetIt(OccupiedSlots field, Battle battle)
    {
        var condition = battle.GetMonsterCondition(Condition!);
        var matches = 0;
        foreach (var monster in field)
        {
            // The count rises only on a match and before it is compared: with MatchesNeeded at 0
            // or 1 the first match is enough, with 3 it takes the third. An empty field gives
            // false.
            if (condition.IsConditionMet(monster, battle) && ++matches >= MatchesNeeded)
            {
                return true;
            }
        }

        return false;
    }
}

/// <summary>
/// The monster being asked about counts too if it is on the field and meets the condition.
/// </summary>
public sealed class TeamMonsterBattleCondition : CountingBattleCondition
{
    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => EnoughMeetIt(battle.TeamForMonster(bmi).Field, battle);
}

public sealed class EnemyTeamMonsterBattleCondition : CountingBattleCondition
{
    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => EnoughMeetIt(battle.EnemyTeamForMonster(bmi).Field, battle);
}

public sealed class InBattleMonsterBattleCondition : CountingBattleCondition
{
    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => EnoughMeetIt(battle.Field, battle);
}
