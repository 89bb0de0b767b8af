using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class HomeMoreViewModel : VisualViewModelBase;

/// <summary>The ways from home that a player takes more rarely.</summary>
public sealed class HomeMoreView : UICanvasComponentView<HomeMoreViewModel>
{
    public const string OwnPath = "Home/HomeMore";

    [Inject] private IPopupFactory popups = null!;
    [Inject] private PopupNavigation navigation = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>From a place that takes the whole screen one comes back here, as from all others.</summary>
    [Wired]
    public void Open(string place) => navigation.NavigateAndReturnAsync(place, OwnPath).Forget();

    /// <summary>At home, which waits below.</summary>
    [Wired]
    public async Task ChooseCompany()
    {
        var home = popups.FindTopPopup<HomeCanvasView>();
        await popups.CloseThisPopupAsync(this);
        home?.ChooseCompany();
    }
}
