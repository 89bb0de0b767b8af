namespace Brindle.Battle;

/// <summary>Enemies can hit the holder alone, but not among several.</summary>
public sealed class StealthBuffComponent : BuffComponent
{
    private const string TriggersProperty = "StealthTriggers";

    public string? ActivateEffect { get; set; }
    public string? ActivateText { get; set; }
    public string? ActivateIcon { get; set; }

    /// <summary>After so many abilities on the holder, hostile or not, the buff goes; 0 is never.</summary>
    public int TriggersAllowed { get; set; }

    /// <summary>Flags of abilities that can hit the holder all the same.</summary>
    public List<string>? CancelFromAbilityFlags { get; set; }

    public override bool CanAbilityHit(
        BuffInstance bi, Battle battle, BattleMonsterInstance attacker, List<BattleMonsterInstance> targets, List<string>? abilityFlags)
    {
        var holder = bi.Parent!;
        if (battle.SameTeam(attacker, holder) || !targets.Contains(holder) || SharesFlag(abilityFlags, CancelFromAbilityFlags))
        {
            return true;
        }

        var targetsOnSide = 0;
        foreach (var target in targets)
        {
            if (battle.SameTeam(target, holder))
            {
                targetsOnSide++;
            }
        }

        return targetsOnSide < 2;
    }

    public override bool AllowHitTarget(
        BuffInstance bi, Battle battle, BattleMonsterInstance attacker, List<BattleMonsterInstance> targets, List<string>? abilityFlags)
    {
        var isHit = CanAbilityHit(bi, battle, attacker, targets, abilityFlags);
        if (!isHit && ActivateEffect != null)
        {
            battle.PlayEffectOn(bi.Parent!, bi.Source!, ActivateEffect, 0, ActivateText, ActivateIcon);
        }

        if (TriggersAllowed >= 1 && bi.IncrementProperty(TriggersProperty) >= TriggersAllowed)
        {
            battle.QueueBetweenStepAction(new RemoveBuffBetweenStepAction(bi));
        }

        return isHit;
    }
}
