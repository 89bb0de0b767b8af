namespace Brindle.Battle;

public sealed class SendToReinforcementsBuffComponent : BuffComponent
{
    /// <summary>The holder's place in the waiting list; -1 is the end.</summary>
    public int Position { get; set; } = -1;

    public override void OnBuffApplied(BuffInstance bi, Battle battle)
    {
        battle.PushMonsterToTeamReinforcements(battle.TeamForMonster(bi.Parent!), bi.Parent!, Position);
    }
}
