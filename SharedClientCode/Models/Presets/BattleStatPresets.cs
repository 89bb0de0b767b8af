namespace Brindle.Battle;

public sealed class BattleStatPresets
{
    /// <summary>Upgrade tracks, one step per level.</summary>
    public Dictionary<string, EquipablePreset[]> EquipablePresets { get; set; } = [];

    /// <summary>Set name, then number of pieces worn.</summary>
    public Dictionary<string, Dictionary<int, EquipableSetScalars>> EquipableSetScalars { get; set; } = [];

    public Dictionary<string, GemStatPreset> GemPresets { get; set; } = [];
    public Dictionary<SpiritRarity, SpiritItemPreset> SpiritItemPresets { get; set; } = [];

    /// <summary>Level track, then level, to how much a spirit has grown.</summary>
    public Dictionary<int, Dictionary<int, float>> SpiritItemScalars { get; set; } = [];
}
