using Duskmere;

namespace Brindle.Battle;

public abstract partial class CommonEquipable
{
    /// <summary>Applies the research that the request asks for, all of it or none.</summary>
    /// <returns>Whether the request was within the limits.</returns>
    public bool ApplyChange(ImproveCommonHeldItemRequest request, int playerRank)
    {
        var highestRank = Math.Min(Tables.PeculiarDustForLevel.Length, playerRank - 1);
        if (!CanAdd(request.HistoryLevelsToAdd, HistoryLevel, Tables.MAX_HISTORY_LEVEL)
            || !CanAdd(request.ArcaneLevelsToAdd, ArcaneLevel, Tables.MAX_ARCANE_LEVEL)
            || !CanAdd(request.PeculiarityRanksToAdd, PeculiarityRank, highestRank))
        {
            return false;
        }

        HistoryLevel += request.HistoryLevelsToAdd;
        ArcaneLevel += request.ArcaneLevelsToAdd;
        PeculiarityRank += request.PeculiarityRanksToAdd;
        return true;
    }

    protected bool CanClimb(int steps, int playerRank, IBattleStatPresetProvider provider) =>
        steps == 0
        || (CanAdd(steps, BattleStatTrackIndex, provider.GetEquipablePresetTrackLength(PresetTrack) - 1)
            && EquipRules.CanWearLevel(playerRank, provider.GetEquipablePreset(PresetTrack, BattleStatTrackIndex + steps).Level));

    /// <summary>Adding nothing is always possible, taking away never is.</summary>
    protected static bool CanAdd(int amount, int current, int maximum) =>
        amount == 0 || (amount > 0 && amount <= maximum - current);
}
