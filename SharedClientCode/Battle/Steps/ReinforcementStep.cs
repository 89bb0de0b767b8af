namespace Brindle.Battle;

public sealed class ReinforcementStep(Battle battle) : BattleStep(battle)
{
    public override BattleStep DoStep()
    {
        battle.NotifyMonstersEntered(battle.AddReinforcementsToBattlefield(0, 0));
        return new MonsterTurnStartStep(battle);
    }
}
