namespace Brindle.Battle;

/// <summary>Counts monsters on the field that meet another condition. At least one must, whatever is asked for.</summary>
public abstract class CountingBattleCondition : BattleCondition
{
    public string? Condition { get; set; }
    public int MatchesNeeded { get; set; }

    protected int CountMatches(BattleTeam team, Battle battle)
    {
        var condition = battle.GetMonsterCondition(Condition!);
        var matches = 0;
        foreach (var monster in team.Field)
        {
            if (condition.IsConditionMet(monster, battle))
            {
                matches++;
            }
        }

        return matches;
    }

    protected bool IsEnough(int matches) => matches >= Math.Max(1, MatchesNeeded);
}

public sealed class TeamMonsterBattleCondition : CountingBattleCondition
{
    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle)
    {
        return IsEnough(CountMatches(battle.TeamForMonster(bmi), battle));
    }
}

public sealed class EnemyTeamMonsterBattleCondition : CountingBattleCondition
{
    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle)
    {
        return IsEnough(CountMatches(battle.EnemyTeamForMonster(bmi), battle));
    }
}

public sealed class InBattleMonsterBattleCondition : CountingBattleCondition
{
    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle)
    {
        return IsEnough(CountMatches(battle.TeamForMonster(bmi), battle) + CountMatches(battle.EnemyTeamForMonster(bmi), battle));
    }
}
