namespace Brindle.Battle;

/// <summary>Decides what the monster at the front does: the computer's pick or the player's.</summary>
public sealed class MonsterTurnStep(Battle battle, AbilityPickedPacket? pickedAbility = null) : WithinTurnStep(battle)
{
    public AbilityPickedPacket? PickedAbility { get; private set; } = pickedAbility;

    private bool ComputerDecides => PickedAbility == null || battle.ActiveTeamIsAI || battle.AutoPlay;

    public override BattleStep DoStep()
    {
        if (ComputerDecides)
        {
            PickedAbility = battle.ResolveAiForActive();
            if (PickedAbility.ability == Ability.PASS_ABILITY)
            {
                return new MonsterSkipTurnStep(battle, battle.TUToAddForSkip(), true);
            }
        }

        battle.SendPendingEffects();
        battle.NotifyOnTurn();
        return new MonsterExecuteAbilityStep(battle, PickedAbility!);
    }
}
