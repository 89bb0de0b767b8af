using Brindle;
using Duskmere;

namespace Nightlore;

public sealed class ArenaUserRankingsViewModel(PlayerDataService playerData, INetworkService networkService, IPopupFactory popups)
    : SteppedRankingsViewModel(playerData, networkService, popups);

public sealed class ArenaRankingsView : UICanvasComponentView<ArenaUserRankingsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(UserLeaderboard.Arena, reverse: false);
}
