using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class HomeMoreViewModel : VisualViewModelBase;

/// <summary>The ways from home that a player takes more rarely.</summary>
public sealed class HomeMoreView : UICanvasComponentView<HomeMoreViewModel>
{
    private const string OwnPath = "Home/HomeMore";

    [Inject] private IPopupFactory popups = null!;
    [Inject] private PopupNavigation navigation = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>That choice opens at home, which waits below.</summary>
    public bool IsCompanyToBeChosen { get; private set; }

    /// <summary>From a place that takes the whole screen one comes back here, as from all others.</summary>
    [Wired]
    public void Open(string place) => navigation.NavigateAndReturnAsync(place, OwnPath).Forget();

    [Wired]
    public async Task ChooseCompany()
    {
        IsCompanyToBeChosen = true;
        await popups.CloseThisPopupAsync(this);
    }
}
