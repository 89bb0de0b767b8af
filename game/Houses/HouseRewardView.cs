using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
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

/// <summary>The house's daily gift: today's catch, and whether it can be sent or claimed.</summary>
public sealed partial class HouseRewardViewModel(IPopupFactory popups, HouseMembership house, HouseService houses) : VisualViewModelBase
{
    [ObservableProperty] private int activityCount;
    [ObservableProperty] private float activityProgress;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowSend))] private bool canSend;
    [ObservableProperty] private bool canClaim;
    [ObservableProperty] private bool isTaken;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(KnowsHour))] private long sendTimeStart;
    [ObservableProperty] private long sendTimeEnd;
    [ObservableProperty] private bool canFish;

    public bool KnowsHour => SendTimeStart > 0;
    public bool CanDoHandout => house.Role?.CanGift() == true;
    public bool ShowSend => CanSend && CanDoHandout;

    public async Task RefreshAsync(bool isQuiet = false)
    {
        var question = new GuildCommandRequest { GuildGiftDetails = true };
        if (await (isQuiet ? houses.AskQuietlyAsync(question) : houses.CommandAsync(question)) is not { } reply)
            return;
        ActivityCount = reply.FishCaughtToday;
        ActivityProgress = (float)ActivityCount / house.MostMembers;
        (CanSend, CanClaim, IsTaken, CanFish) = (reply.GuildGiftSendEnabled, reply.GuildGiftClaimEnabled, reply.GuildGiftTaken, house.CanFish);
        viewMessenger.ShowDot(NotificationFlags.HouseGift, CanClaim);
        SendTimeStart = HouseService.NextGiftHour(houses.Now, reply.GMTOffset);
        SendTimeEnd = SendTimeStart + HouseService.SecondsOfGifts;
    }

    /// <returns>Whether the server has accepted it.</returns>
    public async Task<bool> SendGiftAsync()
    {
        if (!await houses.SendGiftAsync())
            return false;
        await popups.ShowWarningPopupOnTopForKeyAsync("HouseGiftSentSuccess");
        await RefreshAsync();
        return true;
    }

    public async Task ClaimGiftAsync()
    {
        if (await houses.ClaimGiftAsync())
            await popups.ShowWarningPopupOnTopForKeyAsync("HouseGiftTaken");
        await RefreshAsync();
    }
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
