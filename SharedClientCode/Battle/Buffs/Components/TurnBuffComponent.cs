namespace Brindle.Battle;

/// <summary>
/// Reacts to turns: without a condition to the holder's own, with one to those of every monster that meets it.
/// </summary>
public abstract class TurnBuffComponent : ChanceBuffComponent
{
    public string? ActiveMonsterCondition { get; set; }
    public bool OnEnemyTurnOnly { get; set; }
    public bool OnAllyTurnOnly { get; set; }

    protected void React(BuffInstance bi, Battle battle, BattleMonsterInstance activeMonster)
    {
        if (Concerns(bi, battle, activeMonster) && Triggers(battle))
        {
            GiveToTargeting(bi, battle);
        }
    }

    private bool Concerns(BuffInstance bi, Battle battle, BattleMonsterInstance activeMonster)
    {
        if (OnEnemyTurnOnly && battle.SameTeam(activeMonster, bi.Parent!))
        {
            return false;
        }

        if (OnAllyTurnOnly && !battle.SameTeam(activeMonster, bi.Parent!))
        {
            return false;
        }

        return string.IsNullOrEmpty(ActiveMonsterCondition)
            ? activeMonster == bi.Parent
            : battle.GetMonsterCondition(ActiveMonsterCondition).IsConditionMet(activeMonster, battle);
    }
}
