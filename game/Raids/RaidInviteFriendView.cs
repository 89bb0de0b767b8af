using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class RaidInviteFriendView : UICanvasComponentView<RaidInviteFriendViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Invited += () => CloseAsync().Forget();
        ViewModel.InitializeAsync().Forget();
    }

    private async Task CloseAsync()
    {
        await popups.CloseThisPopupAsync(this);
        await popups.ShowWarningPopupOnTopForKeyAsync("RaidInviteSuccess");
    }
}
