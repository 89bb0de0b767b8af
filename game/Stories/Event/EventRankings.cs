using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class EventRankingsViewModel(PlayerDataService playerData, INetworkService networkService, IPopupFactory popups)
    : SteppedRankingsViewModel(playerData, networkService, popups)
{
    [ObservableProperty] private EventFamilyDetails? details;

    public override LeaderboardRequest GenerateLeaderBoardRequest() => new() { UserLeaderboard = UserLeaderboard.Event, StoryTable = true };
}

/// <remarks>User object: the event.</remarks>
public sealed class EventRankingsView : UICanvasComponentView<EventRankingsViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(EventFamilyDetails details, IPopupFactory popupFactory) => popupFactory.ShowPopupOnTopAsync<EventRankingsView>(details).Forget();

    public static void Show(EventsResponse response, IPopupFactory popupFactory)
    {
        if (ActiveEventFamilyDetails.GenerateDetails(response) is { } details)
            Show(details, popupFactory);
    }

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Details = GetUserObjectOrDefault<EventFamilyDetails>(userObjects, 0);
        ViewModel.Initialize(UserLeaderboard.Event, reverse: false);
    }
}
