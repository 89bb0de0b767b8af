using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;

namespace Nightlore;

/// <summary>A shop for accessories that shows one rarity at a time.</summary>
public sealed partial class ForgeExchangeShopViewModel(
    ExchangeShopService exchangeShopService, PlayerProfile player, ILogger logger, IModelMultiContainerProvider catalogue)
    : GenericExchangeShopViewModel(exchangeShopService, player, logger)
{
    /// <summary>Up to this rank the shop begins with SR, since SSR accessories need a much higher one.</summary>
    public const int LastRankForSR = 89;

    [ObservableProperty] private List<ShopTradeDetails> displayTrades = [];
    [ObservableProperty, NotifyPropertyChangedFor(nameof(SharesHammers))] private AccessoryRarity rarity = AccessoryRarity.SSR;

    public bool IsInitialized { get; private set; }

    /// <summary>The rarity of the accessory that the player is looking for.</summary>
    public AccessoryRarity? RarityOfSought =>
        Trades?.Find(static x => x.IsSought) is { } sought ? Enum.GetValues<AccessoryRarity>().FirstOrDefault(x => TradesOf(x).Contains(sought)) : null;
    protected override List<ShopTradeDetails> ShownTrades => DisplayTrades;
    public int Rank => Player.Rank;

    /// <summary>Whether one general hammer makes all accessories of this rarity. It also counts as each of the special hammers.</summary>
    public bool SharesHammers => Rarity == AccessoryRarity.SSR;

    public void SetRarity(AccessoryRarity to)
    {
        Rarity = to;
        if (IsInitialized)
            ShowTrades();
    }

    public void SetRarity(string name)
    {
        if (Enum.TryParse<AccessoryRarity>(name.ToUpperInvariant(), out var to))
            SetRarity(to);
        else
            Logger.LogError(nameof(ForgeExchangeShopViewModel), $"No accessory has the rarity '{name}'.");
    }

    public override void Initialize(string name)
    {
        if (Rank <= LastRankForSR)
            SetRarity(AccessoryRarity.SR);
        base.Initialize(name);
    }

    protected override async Task UpdateAsync(string shopUpdated)
    {
        await base.UpdateAsync(shopUpdated);
        ShowTrades();
        IsInitialized = true;
    }

    private void ShowTrades()
    {
        DisplayTrades = TradesOf(Rarity);
        ShowCurrencies();
    }

    private List<ShopTradeDetails> TradesOf(AccessoryRarity wanted) => [.. (Trades ?? []).Where(x =>
        x.Icon?.Accessories?.Exists(name => catalogue.Get<Accessory>(name)?.Rarity == wanted) == true
        || x.Icon?.SubAccessories?.Exists(name => catalogue.Get<SubAccessory>(name)?.Rarity == wanted) == true)];
}
