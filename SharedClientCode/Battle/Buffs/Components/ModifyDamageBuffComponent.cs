/*
 * Scales a hit only when the holder is its target and Applies agrees; otherwise the damage passes
 * through unchanged. With a DamageModifier of 0.5, 80 becomes 40.
 */
namespace Brindle.Battle;

/// <summary>Multiplies the damage that the holder takes.</summary>
public sealed class ModifyDamageBuffComponent : DamageFactorBuffComponent
{
    public float DamageModifier { get; set; } = 1;

    public override float ModifyDamageAmount(
        BuffInstance bi, Battle battle, BattleMonsterInstance source, BattleMonsterInstance target, float damage, List<string>? flags)
    {
        return target == bi.Parent && Applies(battle, source, target, flags) ? DamageModifier * damage : damage;
    }
}
