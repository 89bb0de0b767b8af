/*
 * Scales a hit only when the holder is its source and Applies agrees; otherwise the damage passes
 * through unchanged. With a DamageScalar of 1.5, 100 becomes 150.
 */
namespace Brindle.Battle;

/// <summary>Multiplies the damage that the holder deals.</summary>
public sealed class DamageScalorBuffComponent : DamageFactorBuffComponent
{
    public float DamageScalar { get; set; } = 1;

    public override float ModifyDamageAmount(
        BuffInstance bi, Battle battle, BattleMonsterInstance source, BattleMonsterInstance target, float damage, List<string>? flags)
    {
        return source == bi.Parent && Applies(battle, source, target, flags) ? DamageScalar * damage : damage;
    }
}
