using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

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
