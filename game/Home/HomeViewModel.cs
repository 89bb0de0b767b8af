using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>Where the player lands after the start, and where every feature leads back to.</summary>
public sealed partial class HomeViewModel(PlayerDataService playerDataService, INLInventoryProvider inventoryProvider, IPopupFactory popupFactory) : VisualViewModelBase
{
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(PlayerName), nameof(TotalPower), nameof(StonesAmount))]
    private PlayerDataService? player = playerDataService;

    public string PlayerName => Player?.CustomName ?? "";
    public long TotalPower => Player?.TotalPower ?? 0;
    public long StonesAmount => inventoryProvider.GetAmount("Currencies", "TotalStones");

    public override void OnEntered()
    {
        base.OnEntered();
        ShowLoginPayout();
    }

    public override void OnReturned()
    {
        base.OnReturned();
        Player = null;
        Player = playerDataService;
        ShowLoginPayout();
    }

    /// <summary>What today's login brought is shown once.</summary>
    private void ShowLoginPayout()
    {
        if (!IsViewBackgrounded && playerDataService.ClaimLoginPayout() is { } payout)
            RewardsLootView.Show(popupFactory, payout);
    }
}
