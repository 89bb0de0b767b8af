using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class HomeMoreViewModel : VisualViewModelBase;

/// <summary>The buttons for which home itself has no room.</summary>
public sealed class HomeMoreView : UICanvasComponentView<HomeMoreViewModel>
{
    public const string OwnPath = "Home/HomeMore";

    [Inject] private IPopupFactory popups = null!;
    [Inject] private PopupNavigation navigation = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>Opens a screen that replaces home, so that the way back leads to this popup, as it does from all others.</summary>
    [Wired]
    public void Open(string place) => navigation.NavigateAndReturnAsync(place, OwnPath).Forget();

    /// <summary>Opens the panel of choices on the home screen below.</summary>
    [Wired]
    public async Task ChooseCompany()
    {
        var home = popups.FindTopPopup<HomeCanvasView>();
        await popups.CloseThisPopupAsync(this);
        home?.ChooseCompany();
    }
}
