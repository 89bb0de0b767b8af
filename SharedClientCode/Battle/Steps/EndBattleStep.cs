namespace Brindle.Battle;

public sealed class EndBattleStep(Battle battle) : BattleStep(battle)
{
    public override BattleStep? DoStep()
    {
        battle.FinishBattle();
        return null;
    }
}
