/*
 * Holds the filter that the damage multipliers ask before they change an amount.
 */
namespace Brindle.Battle;

/// <summary>Multiplies damage that the holder deals or takes.</summary>
public abstract class DamageFactorBuffComponent : BuffComponent
{
    public string? SourceCondition { get; set; }
    public string? TargetCondition { get; set; }
    public List<string>? CancelFromDamageFlags { get; set; }

    /// <summary>
    /// A condition left null passes. Source, target and flags must all agree, and a flag shared
    /// with CancelFromDamageFlags switches the factor off.
    /// </summary>
    protected bool Applies(Battle battle, BattleMonsterInstance source, BattleMonsterInstance target, List<string>? flags)
    {
        return (SourceCondition == null || battle.GetMonsterCondition(SourceCondition).IsConditionMet(source, battle))
            && (TargetCondition == null || battle.GetMonsterCondition(TargetCondition).IsConditionMet(target, battle))
            && !SharesFlag(flags, CancelFromDamageFlags);
    }
}
