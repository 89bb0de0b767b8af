using Duskmere;

namespace Brindle.Battle;

public sealed partial class SubAccessoryInstance
{
    /// <returns>False when anything in the request was over a limit; then nothing has changed.</returns>
    public bool ApplyChange(ImproveSubAccessoryRequest request, int playerRank, IBattleStatPresetProvider provider)
    {
        if (!CanClimb(request.BattleStatIndexToAdd, playerRank, provider) || !ApplyChange(request, playerRank)) return false;

        BattleStatTrackIndex += request.BattleStatIndexToAdd;
        return true;
    }
}
