using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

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
