namespace Brindle.Battle;

/// <summary>Gives buffs when the holder dies.</summary>
public sealed class RevengeBuffComponent : ChanceBuffComponent
{
    /// <summary>The buffs go to the killer, if there is one.</summary>
    public bool TargetKiller { get; set; }

    public override void NotifyDied(BuffInstance bi, Battle battle, BattleMonsterInstance? killer)
    {
        if (!Triggers(battle))
        {
            return;
        }

        if (!TargetKiller)
        {
            GiveToTargeting(bi, battle);
        }
        else if (killer != null)
        {
            GiveTo(bi, battle, killer);
        }
    }
}
