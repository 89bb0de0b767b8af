/*
 * Answers lookups of battle numbers from the injected preset tables. An unknown track, gem preset,
 * rarity or spirit level throws, whereas an unknown set simply adds nothing.
 */
namespace Brindle.Battle;

public sealed class BattleStatPresetProvider(BattleStatPresets presets) : IBattleStatPresetProvider
{
    public EquipablePreset GetEquipablePreset(string track, int level)
    {
        var steps = presets.EquipablePresets[track];
        // Only the top is clamped: on a track of 5 steps, level 7 reads index 4, but a negative
        // level or an empty track throws.
        return steps[Math.Min(steps.Length - 1, level)];
    }

    public int GetEquipablePresetTrackLength(string track) => presets.EquipablePresets[track].Length;

    public float GetSetScalar(Dictionary<string, int> equippedSets, BattleStats stat)
    {
        var scalar = 0f;
        foreach (var (set, pieces) in equippedSets)
        {
            if (!presets.EquipableSetScalars.TryGetValue(set, out var bonuses)) continue;

            // Bonuses add up over the counts reached: with 4 pieces, entries for 2 and 4 both
            // count if they raise this stat.
            for (var count = 1; count <= pieces; count++)
            {
                if (bonuses.TryGetValue(count, out var bonus) && bonus.Stat == stat) scalar += bonus.Scalar;
            }
        }

        return scalar;
    }

    public GemStatPreset GetGemPreset(string presetName) => presets.GemPresets[presetName];

    public SpiritItemPreset GetSpiritItemPreset(SpiritRarity rarity) => presets.SpiritItemPresets[rarity];

    public float GetSpiritItemScalar(int levelTrack, int level) => presets.SpiritItemScalars[levelTrack][level];

    public List<string> GetSetsList() => [.. presets.EquipableSetScalars.Keys];

    /// <summary>
    /// A known set returns the table's own dictionary, so a change to it would reach later lookups.
    /// </summary>
    public Dictionary<int, EquipableSetScalars> GetSetScalars(string setName) =>
        presets.EquipableSetScalars.GetValueOrDefault(setName) ?? [];
}
