namespace Brindle.Battle;

/// <summary>
/// A step of a turn that has begun. A buff may kill the monster, or hold it up, while it decides:
/// then the turn is lost, and nobody acts with another's ability.
/// </summary>
public abstract class WithinTurnStep(Battle battle) : BattleStep(battle)
{
    internal override BattleStep OrWhatComesFirst()
    {
        return battle.ResumeTurn() ? this
            : battle.HasPendingDeaths ? new MonsterDeathStep(battle)
            : new AdvanceTUStep(battle);
    }
}
