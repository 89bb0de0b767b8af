using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the end of the season, the time of the next rewards, and the time when the arena opens again (0 while it is open).</remarks>
public sealed class ClusterArenaRankingsView : UICanvasComponentView<ClusterArenaUserRankingsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        base.OnViewInitialize(userObjects);
        ViewModel.Initialize(UserLeaderboard.ClusterArena, reverse: false);
        ViewModel.Initialize(new GrandArenaTimes(GetUserObjectOrDefault<long>(userObjects, 0), GetUserObjectOrDefault<long>(userObjects, 1),
            GetUserObjectOrDefault<long>(userObjects, 2)));
    }

    [Wired]
    public void DoGoOn() => ViewModel.GoOnAsync().Forget();
}
