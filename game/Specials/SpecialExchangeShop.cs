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

/// <summary>A shop that is open for a limited time. It has the same name as its special.</summary>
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

    /// <summary>What the thing costs that the player is looking for.</summary>
    public string? SoughtCurrency => Trades?.Find(static x => x.IsSought)?.Currencies?.FirstOrDefault()?.Name;

    public void Initialize(string shop, string firstCurrency, long end)
    {
        currency = firstCurrency;
        Initialize(shop);
        Stop = end;
    }

    /// <summary>Chooses a currency. If the trades haven't loaded yet, they are filtered on arrival.</summary>
    public void SetCurrency(string name)
    {
        currency = name;
        if (IsInitialized)
            DisplayTrades = TradesOf(Trades, currency);
    }

    /// <summary>The trades for a currency, with those that are sold out at the end.</summary>
    public static List<ShopTradeDetails> TradesOf(List<ShopTradeDetails>? trades, string currency) =>
        [.. (trades ?? []).Where(x => x.Currencies?.Exists(y => y.Name == currency) == true).OrderBy(static x => x.ReachedLimit)];

    protected override async Task UpdateAsync(string shopUpdated)
    {
        await base.UpdateAsync(shopUpdated);
        DisplayTrades = TradesOf(Trades, currency);
        IsInitialized = true;
    }
}

/// <summary>A shop for several kinds of flowers, with a tab for each.</summary>
public sealed class FlowerExchangeShop : SpecialDetailsControllerBase<FlowerExchangeShoViewModel>
{
    [Authored] private string startingCurrency = FlowerExchangeShoViewModel.Flower;
    [Authored] private TabGroupSelection TabsGroupSelection = null!;

    [Wired]
    public void SetCurrency(Tab tab)
    {
        ViewModel.SetCurrency(tab.SceneObject.Name);
        GetComponentInParent<SpecialView>()?.CloseTradeBeside();
    }

    public void SetCurrency(string currency)
    {
        if (TabsGroupSelection.Find(x => x.SceneObject.Name.Equals(currency, StringComparison.OrdinalIgnoreCase)) is { } tab)
            TabsGroupSelection.Select(tab);
        ViewModel.SetCurrency(currency);
    }

    protected override void OnSpecialDetailViewModelInitialized()
    {
        ViewModel.Sought = SpecialViewModel?.Sought;
        ViewModel.Initialize(ItemName, startingCurrency, Stop);
        SelectFirstTabAsync().Forget();
    }

    /// <summary>Selects the first tab, or the one that sells what the player is looking for. Tabs appear with the page, trades later.</summary>
    private async Task SelectFirstTabAsync()
    {
        await Wait.Until(() => ViewModel.IsInitialized, DestroyToken);
        SetCurrency(ViewModel.SoughtCurrency ?? startingCurrency);
    }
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
