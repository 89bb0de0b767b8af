/*
 * Gives buffs when a monster other than the holder enters, either to the newcomer or to whatever
 * the targeting rule picks.
 */
namespace Brindle.Battle;

public sealed class OthersEnterBuffComponent : ChanceBuffComponent
{
    /// <summary>The buffs go to the monster that entered.</summary>
    public bool EntreeIsTarget { get; set; }

    public bool KeepTargetingCondition { get; set; }
    public bool OnEnemyEnterOnly { get; set; }
    public bool OnAllyEnterOnly { get; set; }

    public override void NotifyMonsterEntered(BuffInstance bi, Battle battle, BattleMonsterInstance enteredMonster)
    {
        if (enteredMonster == bi.Parent)
        {
            return;
        }

        var isAlly = battle.SameTeam(enteredMonster, bi.Parent!);
        // The side checks come before the draw, so a newcomer on the wrong side uses none up. With
        // both OnEnemyEnterOnly and OnAllyEnterOnly set, every newcomer is turned away.
        if ((OnEnemyEnterOnly && isAlly) || (OnAllyEnterOnly && !isAlly) || !Triggers(battle))
        {
            return;
        }

        if (EntreeIsTarget)
        {
            GiveTo(bi, battle, enteredMonster, KeepTargetingCondition);
        }
        else
        {
            GiveToTargeting(bi, battle);
        }
    }
}
