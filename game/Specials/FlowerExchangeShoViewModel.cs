using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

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
