/*
 * Loads the preset file once at the start and answers each lookup by passing it to the
 * BattleStatPresetProvider built from that file. InitializeOnEntryAsync must have finished before
 * the first lookup; until then Presets throws. The attribute places this start after that of
 * JsonInvalidationService, which supplies the content.
 */
using Brindle;
using Brindle.Battle;

namespace Nightlore;

/// <summary>What equipment, sets, gems and spirits are worth, level by level.</summary>
[GameEntryPointInitializeAfter(typeof(JsonInvalidationService))]
[GameService]
public sealed class BattleStatPresetService(JsonInvalidationService jsonInvalidationService) : IBattleStatPresetProvider, IGameEntryPointInitializerAsync
{
    private const string File = "BattleStatPresets.json";

    private BattleStatPresetProvider? presets;

    private BattleStatPresetProvider Presets => presets ?? throw new InvalidOperationException($"{File} is not loaded yet.");

    public async Task InitializeOnEntryAsync(CancellationToken cancel)
    {
        // Missing content ends the initialization with an exception here, instead of surfacing
        // later at some lookup.
        var content = await jsonInvalidationService.GetValidatedJson<BattleStatPresets>(File) ?? throw new IOException($"Failed to fetch {File}");
        // Copies each dictionary key into the presets below it, so that a preset handed out alone
        // still tells its track.
        foreach (var (track, steps) in content.EquipablePresets)
        {
            foreach (var preset in steps)
                preset.Track = track;
        }
        // Set last, so no lookup can meet presets whose Track is not yet filled in.
        presets = new(content);
    }

    public EquipablePreset GetEquipablePreset(string track, int level) => Presets.GetEquipablePreset(track, level);

    public int GetEquipablePresetTrackLength(string track) => Presets.GetEquipablePresetTrackLength(track);

    public float GetSetScalar(Dictionary<string, int> equippedSets, BattleStats stat) => Presets.GetSetScalar(equippedSets, stat);

    public GemStatPreset GetGemPreset(string presetName) => Presets.GetGemPreset(presetName);

    public SpiritItemPreset GetSpiritItemPreset(SpiritRarity rarity) => Presets.GetSpiritItemPreset(rarity);

    public float GetSpiritItemScalar(int levelTrack, int level) => Presets.GetSpiritItemScalar(levelTrack, level);

    public List<string> GetSetsList() => Presets.GetSetsList();

    public Dictionary<int, EquipableSetScalars> GetSetScalars(string setName) => Presets.GetSetScalars(setName);
}
