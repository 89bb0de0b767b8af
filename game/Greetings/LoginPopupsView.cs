using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class LoginPopupsViewModel : VisualViewModelBase;

/// <summary>Shows nothing of its own: it keeps the home screen quiet while one greeting follows the other, and goes when the last is over or one fails.</summary>
/// <remarks>User objects: the invitations, and the seasons.</remarks>
public sealed class LoginPopupsView : UICanvasComponentView<LoginPopupsViewModel>
{
    [Inject] private IPopupFactory popups = null!;
    [Inject] private ScheduleAdPopupsService schedule = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewEnter(object?[]? userObjects) =>
        GreetAsync(GetUserObjectOrDefault<List<BannerDetails>>(userObjects, 0), GetUserObjectOrDefault<List<MainStoryEventFamilyDetails>>(userObjects, 1)).Forget();

    private async Task GreetAsync(List<BannerDetails>? banners, List<MainStoryEventFamilyDetails>? seasons)
    {
        try
        {
            await schedule.StartShowCasePopupAsync(banners);
            await schedule.StartStoryShowCasePopupAsync(seasons);
            await schedule.StartClusterInvitationPopUpAsync();
        }
        finally
        {
            await popups.CloseThisPopupAsync(this);
        }
    }
}
