/*
 * Describes a kind of accessory as content: equipment pricing reads its rarity, type and preset
 * track, and the text keys are built from Name, so "Ruby" gives "RubyEName", and renaming it
 * changes them all.
 */
namespace Brindle.Battle;

public sealed class Accessory : Model, IEquipableModel
{
    public AccessoryRarity Rarity { get; set; }
    public AccessoryType Type { get; set; }
    public string PresetTrack { get; set; } = null!;
    public string Image { get; set; } = null!;
    public bool Visible { get; set; }

    public string EvolvedNameKey => Name + "EName";

    public string DescriptionKey => Name + "Description";

    public string EvolvedDescriptionKey => Name + "EDescription";
}
