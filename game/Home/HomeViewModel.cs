using Brindle;

namespace Nightlore;

/// <summary>Where the player lands after the start, and where every feature leads back to.</summary>
public sealed class HomeViewModel(PlayerDataService playerDataService, INLInventoryProvider inventoryProvider, IPopupFactory popupFactory) : VisualViewModelBase
{
    public PlayerDataService Player => playerDataService;
    public string PlayerName => playerDataService.CustomName;
    public long TotalPower => playerDataService.TotalPower;
    public long StonesAmount => inventoryProvider.GetAmount("Currencies", "TotalStones");

    public override void OnEntered()
    {
        base.OnEntered();
        ShowLoginPayout();
    }

    public override void OnReturned()
    {
        base.OnReturned();
        OnPropertyChanged(nameof(Player));
        OnPropertyChanged(nameof(PlayerName));
        OnPropertyChanged(nameof(TotalPower));
        OnPropertyChanged(nameof(StonesAmount));
        ShowLoginPayout();
    }

    /// <summary>What today's login brought is shown once.</summary>
    private void ShowLoginPayout()
    {
        if (!IsViewBackgrounded && playerDataService.ClaimLoginPayout() is { } payout)
            RewardsLootView.Show(popupFactory, payout);
    }
}
