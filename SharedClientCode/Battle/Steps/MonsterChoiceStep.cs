namespace Brindle.Battle;

/// <summary>Asks the player, once it is certain that the monster will act. A player who has skipped to the end isn't asked.</summary>
public sealed class MonsterChoiceStep(Battle battle) : WithinTurnStep(battle)
{
    public override BattleStep? DoStep()
    {
        if (battle.ActiveTeamIsAI)
        {
            return new MonsterTurnStep(battle);
        }

        if (battle.AutoPlay)
        {
            battle.ConfirmAutoPlay();
        }
        else
        {
            battle.PromptAbilityPick();
        }

        return null;
    }
}
