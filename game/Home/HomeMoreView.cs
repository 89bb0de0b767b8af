using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class HomeMoreViewModel : VisualViewModelBase;

/// <summary>The ways from home that a player takes more rarely.</summary>
public sealed class HomeMoreView : UICanvasComponentView<HomeMoreViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    /// <summary>That choice opens at home, which waits below.</summary>
    public bool IsCompanyToBeChosen { get; private set; }

    [Wired]
    public async Task ChooseCompany()
    {
        IsCompanyToBeChosen = true;
        await popups.CloseThisPopupAsync(this);
    }
}
