using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The player's own profile.</summary>
public sealed class ProfileView : UICanvasComponentView<ProfileViewModel>, IVisualCanvasBackButtonOverride, IComesBack
{
    [Authored] private TextField messageInputField = null!;
    [Authored] private long publicNameCost = 300;
    [Authored] private long birthdayChangeCost = 300;
    [Authored] private string pendingChangesKey = "LeaveProfilePendingChanges";
    [Inject] private IPopupFactory popups = null!;
    [Inject] private PopupNavigation navigation = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public string OwnPath => "Home/Profile";

    [Wired]
    public void DoChoosePicture() => popups.ShowPopupOnTopAsync<IconSelectionView>().Forget();

    [Wired]
    public void ShowHouse() => GoHouseAsync().Forget();

    public void GoBack() => DoCloseAsync().Forget();

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(messageInputField, publicNameCost, birthdayChangeCost);

    private async Task GoHouseAsync()
    {
        if (await MayLeaveAsync())
            await navigation.LeadAsync("House");
    }

    private async Task DoCloseAsync()
    {
        if (await MayLeaveAsync())
            await popups.CloseThisPopupAsync(this);
    }

    private async Task<bool> MayLeaveAsync() =>
        !ViewModel.CanSaveMessage || await popups.ShowConfirmationPopupOnTopForKeyAsync(pendingChangesKey, pendingChangesKey + "Confirm",
            pendingChangesKey + "Cancel", kind: QuestionKind.Loss);
}
