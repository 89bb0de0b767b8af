namespace Brindle.Battle;

/// <summary>The holder survives a deadly blow with one hit point.</summary>
public sealed class HoldGroundBuffComponent : BuffComponent
{
    private const string TriggersProperty = "HoldGroundTriggers";

    public string? ActivateEffect { get; set; }
    public string? ActivateText { get; set; }
    public string? ActivateIcon { get; set; }

    /// <summary>Played when a death that nothing can prevent overrides it.</summary>
    public string? IgnoredEffect { get; set; }

    public string? IgnoredText { get; set; }
    public string? IgnoredIcon { get; set; }

    /// <summary>After so many saves the buff goes; 0 is never.</summary>
    public int TriggersAllowed { get; set; }

    /// <summary>It also saves a holder that had only one hit point before the blow.</summary>
    public bool TriggerAtOneHp { get; set; }

    public List<string>? CancelFromDamageFlags { get; set; }

    public override bool AllowDeath(BuffInstance bi, Battle battle, long startHp, List<string>? flags, bool forceAllowDeath)
    {
        if (forceAllowDeath)
        {
            Play(bi, battle, IgnoredEffect, IgnoredText, IgnoredIcon, true);
            return true;
        }

        if ((startHp <= 1 && !TriggerAtOneHp) || SharesFlag(flags, CancelFromDamageFlags))
        {
            return true;
        }

        Play(bi, battle, ActivateEffect, ActivateText, ActivateIcon, false);
        if (TriggersAllowed > 0 && bi.IncrementProperty(TriggersProperty) >= TriggersAllowed)
        {
            battle.QueueBetweenStepAction(new RemoveBuffBetweenStepAction(bi));
        }

        return false;
    }

    private static void Play(BuffInstance bi, Battle battle, string? effect, string? text, string? icon, bool isDebuff)
    {
        if (effect != null)
        {
            battle.PlayEffectOn(bi.Parent!, bi.Source!, effect, 0, text, icon, isDebuff);
        }
    }
}
