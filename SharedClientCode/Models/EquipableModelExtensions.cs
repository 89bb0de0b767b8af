/*
 * Finds the preset for a step by the track that the record names.
 */
namespace Brindle.Battle;

public static class EquipableModelExtensions
{
    public static EquipablePreset GetStatPreset(this IEquipableModel model, IBattleStatPresetProvider provider, int step) =>
        provider.GetEquipablePreset(model.PresetTrack, step);
}
