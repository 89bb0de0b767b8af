namespace Brindle.Battle;

public sealed class MonsterDeathStep(Battle battle) : BattleStep(battle)
{
    public override BattleStep DoStep()
    {
        battle.DoMonsterDeaths();
        return battle.IsBattleFinished ? new EndBattleStep(battle) : new AdvanceTUStep(battle);
    }
}
