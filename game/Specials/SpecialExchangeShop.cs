using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class SpecialExchangeShopViewModel(ExchangeShopService exchangeShopService, PlayerProfile player, ILogger logger)
    : GenericExchangeShopViewModel(exchangeShopService, player, logger)
{
    [ObservableProperty] private long stop = -1;

    public void Initialize(string shop, long end)
    {
        Initialize(shop);
        Stop = end;
    }
}

/// <summary>A shop that is open for a limited time. It has the same name as its special.</summary>
public sealed class SpecialExchangeShop : SpecialDetailsControllerBase<SpecialExchangeShopViewModel>
{
    protected override void OnSpecialDetailViewModelInitialized() => ViewModel.Initialize(ItemName, Stop);
}

/// <summary>Shows what a kind of flower buys when the player taps the number of flowers owned.</summary>
public sealed class FlowerGoods : Component
{
    [Wired]
    public void Show()
    {
        if (GetComponent<InventoryCurrencyElement>()?.Item is { } flower)
            GetComponentInParent<FlowerExchangeShop>()?.SetCurrency(flower.Name);
    }
}
