using System.Runtime.InteropServices;

namespace Brindle.Battle;

public sealed class MonsterExecuteAbilityStep(Battle battle, AbilityPickedPacket pickedAbility) : WithinTurnStep(battle)
{
    public AbilityPickedPacket PickedAbility { get; } = pickedAbility;

    public override BattleStep DoStep()
    {
        var activeMonster = battle.SpendTurn();
        var targets = new List<BattleMonsterInstance>(PickedAbility.targets?.Count ?? 0);
        foreach (var target in CollectionsMarshal.AsSpan(PickedAbility.targets))
        {
            targets.Add(battle.MonsterForId(target));
        }

        battle.ExecuteAbility(PickedAbility.ability, targets);
        return new MonsterTurnEndStep(battle, activeMonster);
    }
}
