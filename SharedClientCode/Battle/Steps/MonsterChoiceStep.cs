namespace Brindle.Battle;

/// <summary>Asks the player, once it is certain that the monster will act.</summary>
public sealed class MonsterChoiceStep(Battle battle) : WithinTurnStep(battle)
{
    public override BattleStep? DoStep()
    {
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
