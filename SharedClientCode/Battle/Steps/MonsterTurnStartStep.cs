namespace Brindle.Battle;

/// <summary>Opens the turn of the monster at the front, and finds out who decides for it.</summary>
public sealed class MonsterTurnStartStep(Battle battle) : BattleStep(battle)
{
    public override BattleStep DoStep()
    {
        battle.BeginTurn();
        battle.NotifyTurnStart();
        if (battle.ActiveMonster.IsDisabled(out var delay))
        {
            return new MonsterSkipTurnStep(battle, delay, false);
        }

        return battle.ActiveTeamIsAI ? new MonsterTurnStep(battle) : new MonsterChoiceStep(battle);
    }

    /// <summary>
    /// A monster that died may still be in its slot, and the one that entered last may not be due yet.
    /// A team can also run out of monsters without a death on the field, when its last ones leave from the waiting list.
    /// </summary>
    internal override BattleStep OrWhatComesFirst()
    {
        return battle.HasPendingDeaths || battle.IsBattleFinished ? new MonsterDeathStep(battle)
            : battle.QueueIsAtFront ? this
            : new AdvanceTUStep(battle);
    }
}
