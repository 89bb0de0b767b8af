namespace Brindle.Battle;

public sealed class MonsterExecuteAbilityStep(Battle battle, AbilityPickedPacket pickedAbility) : WithinTurnStep(battle)
{
    public AbilityPickedPacket PickedAbility { get; } = pickedAbility;

    public override BattleStep DoStep()
    {
        var activeMonster = battle.SpendTurn();
        battle.ExecuteAbility(PickedAbility.ability, PickedAbility.targets?.ConvertAll(battle.MonsterForId) ?? []);
        return new MonsterTurnEndStep(battle, activeMonster);
    }
}
