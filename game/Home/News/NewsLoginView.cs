using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The news and the present of the day. Back claims the present, as the button does.</summary>
/// <remarks>User objects, all optional: packages, payout and day that replace the player's own.</remarks>
public sealed class NewsLoginView : UICanvasComponentView<NewsLoginViewModel>, IVisualCanvasBackButtonOverride
{
    [Authored] private Button m_ClaimAllButton = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
    public Button ClaimAllButton => m_ClaimAllButton;

    [Wired]
    public void ClaimAll() => ViewModel.LeaveAsync(this).Forget();

    public void GoBack() => ClaimAll();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Initialize();
        ViewModel.InitializeSevenDayTrack(
            GetUserObjectOrDefault<List<Duskmere.LoginPackage>>(userObjects, 0),
            GetUserObjectOrDefault<Duskmere.PackagePayout>(userObjects, 1),
            TryGetUserObject<int>(userObjects, 2, out var day) ? day : null).Forget();
    }

    protected override void OnViewEnter(object?[]? userObjects) => ViewModel.PlayLoginBonusVoice().Forget();
}
