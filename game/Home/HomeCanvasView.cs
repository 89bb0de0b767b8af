using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The home screen: somebody who waits for the player, at a place that the player chose.</summary>
public sealed class HomeCanvasView : UICanvasView<HomeViewModel>
{
    [Authored] private HomeTachie homeTachie = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    protected override void OnViewEnter(object?[]? userObjects) => homeTachie.OnViewEntered();

    protected override void OnViewReturn() => homeTachie.OnViewReturned();

    protected override void OnBackgroundView() => homeTachie.OnBackgroundView();
}
