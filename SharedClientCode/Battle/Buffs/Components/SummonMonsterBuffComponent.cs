namespace Brindle.Battle;

/// <summary>A new monster joins the waiting list of the team that applied the buff.</summary>
public sealed class SummonMonsterBuffComponent : BuffComponent
{
    public string? ModelType { get; set; }

    /// <summary>The new monster's place in the waiting list; -1 is the end.</summary>
    public int LineupPosition { get; set; } = -1;

    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        var team = battle.TeamForMonster(bi.Source!);
        var monster = battle.GenerateBattleMonsterForType(ModelType!, team);
        monster.Summoned = true;
        battle.QueueBetweenStepAction(new AddMonsterBetweenStepAction(team, monster, LineupPosition));
    }
}
