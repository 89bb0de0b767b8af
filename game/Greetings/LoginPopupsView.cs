using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class LoginPopupsViewModel : VisualViewModelBase;

/// <summary>Shows nothing of its own: it keeps the home screen quiet during the greeting that is due first, and goes when that is over or fails.</summary>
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
            if (schedule.IsAnyDue(banners))
                await schedule.StartShowCasePopupAsync(banners);
            else if (schedule.IsAnyDue(seasons))
                await schedule.StartStoryShowCasePopupAsync(seasons);
            else
                await schedule.StartClusterInvitationPopUpAsync();
        }
        finally
        {
            await popups.CloseThisPopupAsync(this);
        }
    }
}
