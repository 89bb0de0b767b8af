/*
 * Gives its buffs when the battle starts, provided one draw against ChanceToTrigger succeeds.
 */
namespace Brindle.Battle;

public sealed class BuffOnBattleStartBuffComponent : ChanceBuffComponent
{
    public override void NotifyBattleStarted(BuffInstance bi, Battle battle)
    {
        if (Triggers(battle))
        {
            GiveToTargeting(bi, battle);
        }
    }
}
