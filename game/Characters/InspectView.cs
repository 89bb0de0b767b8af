using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Introduces one character or postcard, owned or not. There is one popup of each kind at a time.</summary>
public abstract class InspectView<T> : UICanvasComponentView<T> where T : MemberViewModel
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected IPopupFactory Popups { get; private set; } = null!;

    [Inject]
    public void Constructor(IPopupFactory popups) => Popups = popups;

    [Wired]
    public abstract void GoToFullScreen();
}
