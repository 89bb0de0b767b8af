namespace Brindle.Battle;

/// <summary>A question about one monster in a battle.</summary>
public abstract class BattleCondition
{
    public abstract bool IsConditionMet(BattleMonsterInstance bmi, Battle battle);
}
