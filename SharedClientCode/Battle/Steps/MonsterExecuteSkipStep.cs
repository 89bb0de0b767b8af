namespace Brindle.Battle;

public sealed class MonsterExecuteSkipStep(Battle battle, int delay, bool isPass) : WithinTurnStep(battle)
{
    public override BattleStep DoStep()
    {
        var activeMonster = battle.SpendTurn();
        battle.AddTuToMonster(activeMonster, delay, isPass);
        return new MonsterTurnEndStep(battle, activeMonster);
    }
}
