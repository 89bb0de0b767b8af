namespace Brindle.Battle;

/// <summary>A step of a turn that has begun. It is left out when the turn was lost, so that no monster acts with another's ability.</summary>
public abstract class WithinTurnStep(Battle battle) : BattleStep(battle)
{
    internal override BattleStep OrWhatComesFirst()
    {
        return battle.IsTurnRunning ? this
            : battle.HasPendingDeaths ? new MonsterDeathStep(battle)
            : new AdvanceTUStep(battle);
    }
}
