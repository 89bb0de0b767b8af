using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The gold for the day's first visit.</summary>
public sealed class HouseLoginViewModel(PlayerProfile player) : VisualViewModelBase
{
    private const int GoldPerRank = 3500;

    public long Gold => player.Rank * GoldPerRank;
}

public sealed class HouseLoginView : UICanvasComponentView<HouseLoginViewModel>
{
    [Inject] private IPopupFactory popups = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public Task Take() => popups.CloseThisPopupAsync(this);
}

/// <remarks>User objects: the fish in the tank, the visiting cats.</remarks>
public sealed class HouseRewardView : UICanvasComponentView<HouseRewardViewModel>, IHouseRoom
{
    private const float SecondsBetweenLooks = 30;

    [Inject] private IPopupFactory popups = null!;
    private object?[]? lists;
    private float sinceLook;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        lists = userObjects;
        ViewModel.RefreshAsync().Forget();
    }

    protected override void OnViewReturn() => ViewModel.RefreshAsync().Forget();

    /// <summary>The hour of gifts begins and ends, and others fish and send, while this screen is open.</summary>
    protected override void OnUpdate()
    {
        base.OnUpdate();
        sinceLook += Host.Time.Delta;
        if (sinceLook < SecondsBetweenLooks || !ReferenceEquals(popups.GetCurrentPopup(), this))
            return;
        sinceLook = 0;
        ViewModel.RefreshAsync(isQuiet: true).Forget();
    }

    [Wired]
    public async Task DoGiftSend()
    {
        if (!await ViewModel.SendGiftAsync())
            await popups.CloseThisPopupAsync(this);
    }

    [Wired]
    public async Task DoGiftClaim() => await ViewModel.ClaimGiftAsync();

    [Wired]
    public async Task DoFishing() => await popups.ShowPopupOnTopAsync<HouseFishingView>(lists);
}
