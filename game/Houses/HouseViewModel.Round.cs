using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>The daily round: a fish, the gift, and what cats have left, in one press.</summary>
public sealed partial class HouseViewModel
{
    /// <summary>Something of it can be had now.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanOnlyCollect), nameof(CanCollectAndRaid))] private bool canCollect;

    public bool CanOnlyCollect => CanCollect && !CanRaid;
    public bool CanCollectAndRaid => CanCollect && CanRaid;

    /// <summary>The first fish is caught by hand.</summary>
    private bool CanCast => CanFish && owned.AmountsOf(Belonging.Fish).Count > 0;

    [RelayCommand]
    private Task CollectAll() => CollectAllAsync(welcomeGold: 0);

    /// <param name="welcomeGold">Was paid at the door and is shown with the rest.</param>
    private async Task CollectAllAsync(long welcomeGold)
    {
        if (await houses.CommandAsync(new() { CollectAll = true, FishCharacter = CanCast ? Angler.Find(variables, homeChoice, inventory)?.Monster?.CharacterName : null }) is not { } reply)
            return;
        CanCollect = false;
        foreach (var taken in new[] { NotificationFlags.CanSendGift, NotificationFlags.HouseGift, NotificationFlags.CatGifts })
            viewMessenger.Send(new NotificationBubbleViewedMessage(taken));
        if (reply.FishCaught is not null)
            viewMessenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.CanFish));
        OnPropertyChanged(nameof(CanFish));
        var payout = reply.PayoutGiven ?? new();
        if (welcomeGold > 0)
            payout.AddCurrency(Constants.GOLD, welcomeGold);
        if (payout.CountAllItems > 0)
            await RewardsLootView.ShowAsync(popups, payout);
        await FetchSceneAsync();
    }
}
