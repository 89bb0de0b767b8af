/*
 * Holds the numbers of one spirit rarity; LevelTrack selects the growth table in
 * SpiritItemScalars.
 */
namespace Brindle.Battle;

public sealed class SpiritItemPreset
{
    public long BaseStatAmount { get; set; }
    public float PercentStatAmount { get; set; }
    public int LevelTrack { get; set; }
}
