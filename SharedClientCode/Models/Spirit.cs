/*
 * Describes a spirit and derives its rarity key and image addresses from Rarity and FamilyName on
 * each read.
 */
namespace Brindle.Battle;

public sealed class Spirit : Model
{
    public SpiritRarity Rarity { get; set; }

    /// <summary>The stat that the spirit raises.</summary>
    public BattleStats Stat { get; set; }

    public string FamilyName { get; set; } = null!;
    public bool Visible { get; set; }

    public string SpiritRarityKey => Rarity.ToString();

    public string IconAddress => FamilyName;

    /// <summary>
    /// Family "Abc" gives "FSAbc".
    /// </summary>
    public string FullSizeImageAddress => "FS" + FamilyName;
}
