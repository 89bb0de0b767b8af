using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The home screen: somebody who waits for the player, at a place that the player chose.</summary>
public sealed class HomeCanvasView : UICanvasView<HomeViewModel>, IVisualCanvasBackButtonOverride
{
    [Authored] private HomeTachie homeTachie = null!;
    [Inject] private IPopupFactory popups = null!;
    [Inject] private PopupNavigation navigation = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    /// <summary>There is no screen before this one: the way back leads out of the open choice, then out of the game.</summary>
    public void GoBack()
    {
        if (homeTachie.DisplayCustomization)
            homeTachie.HideCustomization();
        else
            ViewModel.LeaveGameAsync().Forget();
    }

    [Wired]
    public void ShowMore() => popups.ShowPopupOnTopAsync<HomeMoreView>().Forget();

    /// <summary>Whoever has chosen comes back to the other doors.</summary>
    public void ChooseCompany()
    {
        homeTachie.ShowCustomization();
        homeTachie.OnClosed = () => navigation.ComeBackTo(HomeMoreView.OwnPath);
    }

    [Wired]
    public void DoOpenStoryView() => ViewModel.OpenStoryView();

    /// <summary>Somebody else has something to say.</summary>
    public void FallSilent() => homeTachie.Presenter.Live()?.StopScript();

    public override void OnHideUnderViewChanged(bool isHidden) => homeTachie.OnHideUnderViewChanged(isHidden);

    protected override Task OnFetchViewDataAsync() => homeTachie.PrepareAsync();

    protected override void OnViewEnter(object?[]? userObjects) => homeTachie.OnViewEntered();

    protected override void OnViewReturn() => homeTachie.OnViewReturned();

    protected override void OnBackgroundView() => homeTachie.OnBackgroundView();
}
