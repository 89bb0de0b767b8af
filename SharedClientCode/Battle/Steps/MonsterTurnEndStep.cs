namespace Brindle.Battle;

public sealed class MonsterTurnEndStep(Battle battle, BattleMonsterInstance activeMonster) : BattleStep(battle)
{
    public override BattleStep DoStep()
    {
        battle.NotifyTurnEnd(activeMonster);
        return battle.HasPendingDeaths ? new MonsterDeathStep(battle) : new AdvanceTUStep(battle);
    }
}
