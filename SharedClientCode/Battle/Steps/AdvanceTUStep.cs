namespace Brindle.Battle;

/// <summary>Lets time run to the next actor.</summary>
public sealed class AdvanceTUStep(Battle battle) : BattleStep(battle)
{
    public override BattleStep DoStep()
    {
        battle.NotifyTimePassed(battle.AdvanceQueueToNext());
        return new ReinforcementStep(battle);
    }
}
