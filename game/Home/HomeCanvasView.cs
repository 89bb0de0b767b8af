using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The home screen: a character at a place, both chosen by the player.</summary>
public sealed class HomeCanvasView : UICanvasView<HomeViewModel>, IVisualCanvasBackButtonOverride
{
    [Authored] private HomeTachie homeTachie = null!;
    [Inject] private IPopupFactory popups = null!;
    [Inject] private PopupNavigation navigation = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.FadeThrough;

    /// <summary>No screen comes before this one: Back closes the panel of choices, then asks whether to leave the game.</summary>
    public void GoBack()
    {
        if (homeTachie.DisplayCustomization)
            homeTachie.HideCustomization();
        else
            ViewModel.LeaveGameAsync().Forget();
    }

    [Wired]
    public void ShowMore() => popups.ShowPopupOnTopAsync<HomeMoreView>().Forget();

    /// <summary>Opens the panel of choices; closing it leads back to the popup with the other doors.</summary>
    public void ChooseCompany()
    {
        homeTachie.ShowCustomization();
        homeTachie.OnClosed = () => navigation.ComeBackTo(HomeMoreView.OwnPath);
    }

    [Wired]
    public void DoOpenStoryView() => ViewModel.OpenStoryView();

    /// <summary>Stops the character's line, for a screen that speaks itself.</summary>
    public void FallSilent() => homeTachie.Presenter.Live()?.StopScript();

    public override void OnHideUnderViewChanged(bool isHidden) => homeTachie.OnHideUnderViewChanged(isHidden);

    protected override Task OnFetchViewDataAsync() => homeTachie.PrepareAsync();

    protected override void OnViewEnter(object?[]? userObjects) => homeTachie.OnViewEntered();

    protected override void OnViewReturn() => homeTachie.OnViewReturned();

    protected override void OnBackgroundView() => homeTachie.OnBackgroundView();
}
