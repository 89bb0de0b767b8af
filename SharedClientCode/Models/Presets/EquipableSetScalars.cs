/*
 * Holds one set bonus, which GetSetScalar adds up when its stat matches.
 */
namespace Brindle.Battle;

public sealed class EquipableSetScalars
{
    public BattleStats Stat { get; set; }
    public float Scalar { get; set; }
}
