/*
 * Passes the entry screen's opening and its three wired actions to the view model; the
 * asynchronous ones start with Forget, so no method here waits for their end.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class ArenaEntryView : UICanvasComponentView<ArenaEntryViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.InitializeAsync().Forget();

    [Wired]
    public void DoShowArena() => ViewModel.ShowArenaAsync().Forget();

    [Wired]
    public void DoShowClusterArena() => ViewModel.ShowClusterArena();

    [Wired]
    public void DoGoOn() => ViewModel.GoOnAsync().Forget();
}
