using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Shows what an accessory sells for, and sells it.</summary>
public sealed partial class SellAccessoryViewModel(
    IModelMultiContainerProvider catalogue, NetworkService networkService, IPopupFactory popupFactory, PopupNavigation navigation) : VisualViewModelBase
{
    [ObservableProperty] private AccessoryInstanceDetails? details;
    [ObservableProperty] private PackagePayout? package;
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsInteractable))] private bool isDoingRequest;

    public bool IsInteractable => !IsDoingRequest;

    public void Initialize(AccessoryInstanceDetails piece)
    {
        var price = new PackagePayout();
        Sale.Price(piece, price, catalogue.BattleStatsProvider);
        (Package, Details) = (price, piece);
    }

    /// <summary>Sells it and returns to the bag, also after an error.</summary>
    public async Task SellAsync()
    {
        if (Details is null || IsDoingRequest)
            return;
        IsDoingRequest = true;
        try
        {
            var response = await networkService.Do(Sale.Requests([Details]).Single()).IgnoreCache(true).FetchGoodAsync<SellResponse>();
            if (response is { Payout: { } payout } && await RewardsLootView.ShowAsync(popupFactory, payout) is { } rewards)
                await rewards.WaitForExitAsync();
        }
        finally
        {
            navigation.Navigate("Bag");
            IsDoingRequest = false;
        }
    }
}
