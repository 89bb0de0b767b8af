namespace Brindle.Battle;

/// <summary>The numbers behind equipment, gems and spirits.</summary>
public interface IBattleStatPresetProvider
{
    /// <summary>A level past the end of the track gives its last step.</summary>
    EquipablePreset GetEquipablePreset(string track, int level);

    int GetEquipablePresetTrackLength(string track);

    /// <summary>What the worn pieces add to the stat's scalar, by set name.</summary>
    float GetSetScalar(Dictionary<string, int> equippedSets, BattleStats stat);

    GemStatPreset GetGemPreset(string presetName);

    SpiritItemPreset GetSpiritItemPreset(SpiritRarity rarity);

    float GetSpiritItemScalar(int levelTrack, int level);

    List<string> GetSetsList();

    /// <summary>A set's bonuses by number of pieces.</summary>
    Dictionary<int, EquipableSetScalars> GetSetScalars(string setName);
}
