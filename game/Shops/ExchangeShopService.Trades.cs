using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Single trades: what they give and cost, how often they are possible, and making them.</summary>
public sealed partial class ExchangeShopService
{
    /// <summary>Packages that have been loaded. They don't change while the game runs.</summary>
    private readonly Dictionary<string, PackagePayout> packages = [];

    public static bool IsShopTradeTypeAlchemy(ShopTradeClient client) => client.Template == AlchemyTradeTemplate;

    /// <summary>The shop's trades in the order of the screen; null if there is no such shop.</summary>
    public async Task<List<ShopTradeDetails>?> GetShopTradeDetails(string shopName, bool filterUnavailableTrades)
    {
        if (Shops?.GetValueOrDefault(shopName) is not { Trades: { } trades })
            return null;
        await FetchPackagesAsync(trades.Values.SelectMany(static x => new[] { x.Item, x.Cost }));
        // A trade without its price would look free.
        List<ShopTradeDetails> details = [.. trades.Values.Where(x => IsKnown(x.Item) && IsKnown(x.Cost)).Select(x => CreateDetails(shopName, x))];
        if (details.Exists(static x => x is AlchemyTradeDetails))
        {
            await InitializeAlchemyShopAsync();
            if (AlchemyNeedsRefresh)
                RefreshAlchemy();
        }
        return [.. details.Where(x => !filterUnavailableTrades || CanTrade(x))
            .OrderBy(static x => x.Client.PackRandomChoices is { Count: > 0 } ? 0 : 1)
            .ThenBy(static x => x.CanTrade ? 0 : 1)
            .ThenBy(x => IsForgeTradeLockedByRank(x) ? x.Level : x.Client.Arrange)];
    }

    /// <param name="thing">The name of what the trade gives.</param>
    public bool Gives(ShopTradeDetails trade, string thing) => trade is AlchemyTradeDetails
        ? thing == Constants.GOLD
        : PackageItemDataContentProvider.ProcessPackagePayout(trade.Icon, catalogue).Exists(x => ItemPlaces.NameOf(x) == thing);

    /// <summary>All currencies that the trades cost, each once, with the amount that the player has.</summary>
    public List<CurrencyCost>? GetShopCurrencyCost(List<ShopTradeDetails>? details)
    {
        if (details is null)
            return null;
        var all = new List<CurrencyCost>();
        foreach (var trade in details.Where(static x => x.CostIcon is not null))
        {
            trade.Currencies = GetCurrencyCost(trade.CostIcon!, 0);
            all.AddRange(trade.Currencies.Where(line => !all.Exists(x => (x.Category, x.Name) == (line.Category, line.Name))));
        }
        return all;
    }

    /// <summary>The price of this many trades, with a line for each currency.</summary>
    public List<CurrencyCost> GetCurrencyCost(PackagePayout cost, int amount) => CurrencyCost.LinesOf(cost, inventory, amount);

    /// <summary>How often the trade can be made in one go.</summary>
    public int GetTradeLimits(ShopTradeDetails? trade)
    {
        if (trade is null)
            return 0;
        var limit = HasOwnershipInTrade(trade) ? GetOwnershipTradeLimits(trade) : ExchangeShopRequest.BULK_BUY_MAX;
        return trade.Client.Max == 0 ? limit : Math.Min(limit, Math.Max(0, trade.Client.Max - GetExistingTradeCount(trade.Client.Shop, trade.Client.Name)));
    }

    public static bool HasOwnershipInTrade(ShopTradeDetails trade) => trade.Icon is { Mobs.Count: > 0 } or { PostCards.Count: > 0 };

    /// <summary>How many more copies of the character or postcard are of use: one, and those for its awakenings.</summary>
    public int GetOwnershipTradeLimits(ShopTradeDetails trade)
    {
        const int most = Tables.MAX_AWAKENING + 1;
        var owned = (trade.Icon?.Mobs ?? []).Select(static x => InventoryOwnershipKey.CreateMob(x, awakenings: true, awkTokens: true))
            .Concat((trade.Icon?.PostCards ?? []).Select(static x => InventoryOwnershipKey.CreatePostCard(x, awakenings: true, awkTokens: true)))
            .Select(x => inventory.GetAmount(x)).DefaultIfEmpty().Max();
        return (int)Math.Max(most - owned, 0);
    }

    public bool CanTrade(ShopTradeDetails? trade) =>
        trade is not null && GetTradeLimits(trade) >= trade.Amount
            && (trade.CostIcon is null || GetCurrencyCost(trade.CostIcon, trade.Amount).TrueForAll(static x => x.CanConsume));

    public bool CanIncrease(ShopTradeDetails? trade) => trade is not null && GetTradeLimits(trade) >= trade.Amount + 1;

    public static bool CanDecrease(ShopTradeDetails? trade) => trade?.Amount > 1;

    public bool Increase(ShopTradeDetails trade)
    {
        if (!CanIncrease(trade))
            return false;
        trade.Amount++;
        return true;
    }

    public static bool Decrease(ShopTradeDetails trade)
    {
        if (!CanDecrease(trade))
            return false;
        trade.Amount--;
        return true;
    }

    public static void ResetAmount(ShopTradeDetails? trade)
    {
        if (trade is not null)
            trade.Amount = 1;
    }

    /// <summary>Whether the accessory needs a higher rank to be worn.</summary>
    public bool IsForgeTradeLockedByRank(ShopTradeDetails trade) => trade.Level >= 1 && player.Rank + Tables.ADDED_MARGIN_TO_EQUIPABLE_LEVEL_CAP < trade.Level;

    public void Trade(ShopTradeDetails trade) => TradeAsync(trade).Forget();

    /// <summary>Makes the trade. Completes when the rewards are shown; errors are shown and logged here.</summary>
    public async Task TradeAsync(ShopTradeDetails trade)
    {
        if (!CanTrade(trade))
            return;
        try
        {
            var (client, amount) = (trade.Client, trade.Amount);
            var response = await networkService.Do(new ExchangeShopRequest { Shop = client.Shop, Trade = client.Name, Count = amount })
                .ResponseHandling(ResponseHandling.BlockInput | ResponseHandling.ShowError).FetchGoodAsync<ExchangeShopResponse>();
            if (response is null)
                return;
            // An answer that contains the counts has updated them already.
            if (response.ExistingTradeCounts is null)
                SetExistingTradeCount(client.Shop, client.Name, GetExistingTradeCount(client.Shop, client.Name) + amount);
            NotifyListeners(client.Shop);
            await PurchaseView.ShowAsync(popupFactory, response.Payout, response.BonusPayout);
            if (client.Shop == AccessoryExchangeShop && variables.Get(ClientVariable.AccessoryExchange, "") != bool.TrueString)
            {
                variables.SetAsync(ClientVariable.AccessoryExchange, bool.TrueString).Forget();
                messenger.Send(new NotificationBubbleViewedMessage(AccessoryExchangeShop));
            }
        }
        catch (Exception e)
        {
            logger.LogError(nameof(ExchangeShopService), $"The trade {trade.Client.Shop}/{trade.Client.Name} failed: {e}");
        }
    }

    /// <summary>Shows what a lucky offer may bring.</summary>
    public void ShowInfo(ShopTradeDetails? trade)
    {
        if (trade?.Client.PackRandomChoices is not null)
            LuckyOfferView.Show(popupFactory, trade);
    }

    /// <summary>Loads a package; null if the server doesn't know its name.</summary>
    public async Task<PackagePayout?> GetPackageAsync(string? name, ResponseHandling handling = ResponseHandling.ShowError)
    {
        await FetchPackagesAsync([name], handling);
        return name is null ? null : packages.GetValueOrDefault(name);
    }

    private async Task FetchPackagesAsync(IEnumerable<string?> names, ResponseHandling handling = ResponseHandling.ShowError)
    {
        List<string> missing = [.. names.OfType<string>().Where(x => x.Length > 0 && !packages.ContainsKey(x)).Distinct()];
        if (missing.Count == 0)
            return;
        if (await packageService.GetPackagesDictAsync(missing, handling) is not { } answer)
            return;
        foreach (var (name, package) in answer)
            packages[name] = package;
        if (missing.Exists(x => !IsKnown(x)))
            logger.LogError(nameof(ExchangeShopService), $"The server has no package {string.Join(", ", missing.Where(x => !IsKnown(x)))}");
    }

    private bool IsKnown(string? package) => string.IsNullOrEmpty(package) || packages.ContainsKey(package);

    private ShopTradeDetails CreateDetails(string shopName, ShopTradeClient client)
    {
        var trade = IsShopTradeTypeAlchemy(client) ? new AlchemyTradeDetails(this, client) : new ShopTradeDetails(this, client);
        trade.Icon = string.IsNullOrEmpty(client.Item) ? null : packages.GetValueOrDefault(client.Item);
        trade.CostIcon = string.IsNullOrEmpty(client.Cost) ? null : packages.GetValueOrDefault(client.Cost);
        if (shopName == AccessoryExchangeShop)
            trade.Level = LevelOf(trade.Icon);
        return trade;
    }

    private int LevelOf(PackagePayout? reward)
    {
        var track = reward?.Accessories?.FirstOrDefault() is { } main ? catalogue.Get<Accessory>(main)?.PresetTrack
            : reward?.SubAccessories?.FirstOrDefault() is { } sub ? catalogue.Get<SubAccessory>(sub)?.PresetTrack : null;
        return track is null ? 0 : catalogue.BattleStatsProvider.GetEquipablePreset(track, 0).Level;
    }
}
