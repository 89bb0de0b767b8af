namespace Brindle.Battle;

public sealed class StartBattleStep(Battle battle, BattleLineup lineup1, BattleLineup lineup2) : BattleStep(battle)
{
    public override BattleStep DoStep()
    {
        var team1 = battle.SetupBattleTeam(lineup1);
        var team2 = battle.SetupBattleTeam(lineup2);
        battle.SetStartingTeams(team1, team2);
        battle.AddReinforcementsToBattlefield(lineup1.TimePenalty, lineup2.TimePenalty);
        battle.SendBattleUpdatePacket();
        battle.AdvanceQueueToNext();
        battle.NotifyBattleStarted();
        return new AdvanceTUStep(battle);
    }
}
