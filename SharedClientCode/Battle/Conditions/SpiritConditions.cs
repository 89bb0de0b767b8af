/*
 * Compares the Spirit of a team with a fixed number, for the tested monster's own team or the
 * opposing one. The monster only serves to find the team; its own values aren't read here.
 * Less-than and greater-than are strict, so for one team and one number exactly one of the three
 * comparisons holds.
 */
namespace Brindle.Battle;

public sealed class TeamSpiritLessThanBattleCondition : BattleCondition
{
    public int Spirit { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => battle.TeamForMonster(bmi).Spirit < Spirit;
}

public sealed class TeamSpiritEqualToBattleCondition : BattleCondition
{
    public int Spirit { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => battle.TeamForMonster(bmi).Spirit == Spirit;
}

/// <summary>
/// Greater than 2 together with less than 5 accepts 3 and 4.
/// </summary>
public sealed class TeamSpiritGreaterThanBattleCondition : BattleCondition
{
    public int Spirit { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => battle.TeamForMonster(bmi).Spirit > Spirit;
}

/// <summary>
/// The enemy is relative to bmi, so the same condition reads different teams for monsters on
/// opposite sides.
/// </summary>
public sealed class EnemyTeamSpiritLessThanBattleCondition : BattleCondition
{
    public int Spirit { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => battle.EnemyTeamForMonster(bmi).Spirit < Spirit;
}

public sealed class EnemyTeamSpiritEqualToBattleCondition : BattleCondition
{
    public int Spirit { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => battle.EnemyTeamForMonster(bmi).Spirit == Spirit;
}

public sealed class EnemyTeamSpiritGreaterThanBattleCondition : BattleCondition
{
    public int Spirit { get; set; }

    public override bool IsConditionMet(BattleMonsterInstance bmi, Battle battle) => battle.EnemyTeamForMonster(bmi).Spirit > Spirit;
}
