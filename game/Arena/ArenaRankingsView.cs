/*
 * Opens the rankings on the arena leaderboard with reverse off. The view model only hands its
 * services to SteppedRankingsViewModel, so changes to the ranking's behaviour belong in that base
 * class.
 */
using Brindle;
using Duskmere;

namespace Nightlore;

public sealed class ArenaUserRankingsViewModel(
    PlayerProfile player, PlayerSave save, HouseMembership house, INetworkService networkService, IPopupFactory popups)
    : SteppedRankingsViewModel(player, save, house, networkService, popups);

public sealed class ArenaRankingsView : UICanvasComponentView<ArenaUserRankingsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(UserLeaderboard.Arena, reverse: false);
}
