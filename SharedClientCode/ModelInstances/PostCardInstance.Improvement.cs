using Duskmere;

namespace Brindle.Battle;

public sealed partial class PostCardInstance
{
    /// <returns>False when anything in the request was over a limit; then nothing has changed.</returns>
    public bool ApplyChange(ImprovePostCardRequest request, int playerRank, IBattleStatPresetProvider provider)
    {
        if (!CanAdd(request.AwkToAdd, Awakening, Tables.MAX_AWAKENING)
            || !CanClimb(request.BattleStatTrackIndexToAdd, playerRank, provider)
            || !ApplyChange(request, playerRank))
        {
            return false;
        }

        Awakening += request.AwkToAdd;
        BattleStatTrackIndex += request.BattleStatTrackIndexToAdd;
        return true;
    }
}
