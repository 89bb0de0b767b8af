using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class OneButtonViewModel(IPopupFactory popupFactory) : VisualViewModelBase
{
    public void CloseView(IVisualBase view) => popupFactory.CloseThisPopup(view);
}

/// <summary>A popup that says what its template says, and can be closed.</summary>
public sealed class OneButtonView : UICanvasComponentView<OneButtonViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoCloseView() => ViewModel.CloseView(this);
}
