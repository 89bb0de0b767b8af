using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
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

/// <summary>A shop that stays for a while. It is called as its special.</summary>
public sealed class SpecialExchangeShop : SpecialDetailsControllerBase<SpecialExchangeShopViewModel>
{
    protected override void OnSpecialDetailViewModelInitialized() => ViewModel.Initialize(ItemName, Stop);
}

/// <summary>A shop that shows the trades for one currency at a time.</summary>
public sealed partial class FlowerExchangeShoViewModel(ExchangeShopService exchangeShopService, PlayerProfile player, ILogger logger)
    : GenericExchangeShopViewModel(exchangeShopService, player, logger)
{
    public const string Flower = nameof(Flower);

    [ObservableProperty] private List<ShopTradeDetails> displayTrades = [];
    [ObservableProperty] private long stop;
    private string currency = Flower;

    public bool IsInitialized { get; private set; }

    public void Initialize(string shop, string firstCurrency, long end)
    {
        currency = firstCurrency;
        Initialize(shop);
        Stop = end;
    }

    /// <summary>What is chosen before the trades are there is shown with them.</summary>
    public void SetCurrency(string name)
    {
        currency = name;
        if (IsInitialized)
            DisplayTrades = TradesOf(Trades, currency);
    }

    /// <summary>What can still be had comes first.</summary>
    public static List<ShopTradeDetails> TradesOf(List<ShopTradeDetails>? trades, string currency) =>
        [.. (trades ?? []).Where(x => x.Currencies?.Exists(y => y.Name == currency) == true).OrderBy(static x => x.ReachedLimit)];

    protected override async Task UpdateAsync(string shopUpdated)
    {
        await base.UpdateAsync(shopUpdated);
        DisplayTrades = TradesOf(Trades, currency);
        IsInitialized = true;
    }
}

/// <summary>The tabs are called after the currencies.</summary>
public sealed class FlowerExchangeShop : SpecialDetailsControllerBase<FlowerExchangeShoViewModel>
{
    [Authored] private string startingCurrency = FlowerExchangeShoViewModel.Flower;
    [Authored] private TabGroupSelection TabsGroupSelection = null!;

    [Wired]
    public void SetCurrency(Tab tab) => ViewModel.SetCurrency(tab.SceneObject.Name);

    public void SetCurrency(string currency)
    {
        if (TabsGroupSelection.Find(x => x.SceneObject.Name.Equals(currency, StringComparison.OrdinalIgnoreCase)) is { } tab)
            TabsGroupSelection.Select(tab);
        ViewModel.SetCurrency(currency);
    }

    protected override void OnSpecialDetailViewModelInitialized()
    {
        ViewModel.Initialize(ItemName, startingCurrency, Stop);
        SelectFirstTabAsync().Forget();
    }

    /// <summary>The tabs come with the page, the trades after them.</summary>
    private async Task SelectFirstTabAsync()
    {
        await Wait.Until(() => ViewModel.IsInitialized, DestroyToken);
        SetCurrency(startingCurrency);
    }
}

/// <summary>A press on the flowers that the player holds shows what they buy.</summary>
public sealed class FlowerGoods : Component
{
    [Wired]
    public void Show()
    {
        if (GetComponent<InventoryCurrencyElement>()?.Item is { } flower)
            GetComponentInParent<FlowerExchangeShop>()?.SetCurrency(flower.Name);
    }
}
