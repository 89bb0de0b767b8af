namespace Brindle.Battle;

/// <summary>A turn that does nothing: the monster is disabled, or it passes.</summary>
public sealed class MonsterSkipTurnStep(Battle battle, int delay, bool isPass) : WithinTurnStep(battle)
{
    public override BattleStep DoStep()
    {
        battle.NotifyOnTurn();
        return new MonsterExecuteSkipStep(battle, delay, isPass);
    }
}
