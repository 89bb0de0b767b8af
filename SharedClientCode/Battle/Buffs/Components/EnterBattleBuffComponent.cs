namespace Brindle.Battle;

/// <summary>Gives buffs when the holder enters later than the first lineup; for that one there is <see cref="BuffOnBattleStartBuffComponent"/>.</summary>
public sealed class EnterBattleBuffComponent : ChanceBuffComponent
{
    public override void NotifyMonsterEntered(BuffInstance bi, Battle battle, BattleMonsterInstance enteredMonster)
    {
        if (enteredMonster == bi.Parent && Triggers(battle))
        {
            GiveToTargeting(bi, battle);
        }
    }
}
