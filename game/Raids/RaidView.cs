using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class RaidView : UICanvasComponentView<RaidViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        RefreshRaids();
        ViewModel.InitializeAsync().Forget();
    }

    protected override void OnViewReturn() => RefreshRaids();

    /// <summary>Called by the countdown, too, when an hour begins or ends.</summary>
    [Wired]
    public void RefreshRaids() => RefreshAsync().Forget();

    [Wired]
    public void OpenRaidMissions() => ViewModel.OpenRaidMissions();

    [Wired]
    public void OpenRaid(int index) => ViewModel.OpenRaid(index);

    private async Task RefreshAsync()
    {
        if (await (ViewModel.RaidFetchTask = ViewModel.FetchRaidsAsync()) is null)
            await popups.CloseThisPopupAsync(this);
    }
}
