using Duskmere;

namespace Nightlore;

/// <summary>Stones for gold, some times a day. Each conversion uses the next step of a table.</summary>
public sealed partial class ExchangeShopService
{
    private const string AlchemyFile = "Alchemy.json";

    /// <summary>Conversions since the last reset, and so the next step.</summary>
    public int ExistingAlchemyCount { get; private set; }
    public bool IsAlchemyCountInitialized { get; private set; }
    public List<Alchemy>? Alchemy { get; private set; }
    public long? AlchemyResetTime { get; private set; }

    public bool AlchemyNeedsRefresh => AlchemyResetTime < timeService.NowUTX;

    /// <summary>How many conversions a day the player's loyalty opens.</summary>
    public int AlchemyVIPIndexEnd => GetAlchemyEndIndex(player.VipLevel);

    public async Task InitializeAlchemyShopAsync()
    {
        Alchemy = await contentFiles.GetValidatedJson<List<Alchemy>>(AlchemyFile);
        await InitializeAlchemyCountAsync(forced: false);
    }

    public async Task InitializeAlchemyCountAsync(bool forced)
    {
        if (IsAlchemyCountInitialized && !forced)
            return;
        var response = await networkService.Do(new AlchemyRequest()).ResponseHandling(ResponseHandling.ShowError).FetchAsync<AlchemyResponse>();
        if (response is not { IsErroredOrMaintenance: false })
            return;
        IsAlchemyCountInitialized = true;
        (ExistingAlchemyCount, AlchemyResetTime) = (response.ExistingAlchemyCount, shardService.UtxOfNextShardReset(player.Shard));
    }

    /// <summary>A new day has begun.</summary>
    public void RefreshAlchemy() => (ExistingAlchemyCount, AlchemyResetTime) = (0, shardService.UtxOfNextShardReset(player.Shard));

    public int GetAlchemyEndIndex(int vip) => Alchemy is null ? 0 : Duskmere.Alchemy.Available(Alchemy, vip).Count();

    /// <summary>For no conversion at all, what the last step costs.</summary>
    public CurrencyCost GetAlchemyCost(int amount) => CurrencyCost.FStones(StepsFor(amount).Sum(static x => (long)x.StonesRequired), inventory);

    public CurrencyCost GetAlchemyReward(int amount) => CurrencyCost.Gold(StepsFor(amount).Sum(x => x.GoldAtRank(player.Rank)), inventory);

    public bool CanDoAlchemy(int amount) =>
        amount > 0 && Alchemy?.Count >= ExistingAlchemyCount + amount && AlchemyVIPIndexEnd >= ExistingAlchemyCount + amount && inventory.CanConsume(GetAlchemyCost(amount));

    public async Task TradeAlchemyAsync(int amount)
    {
        if (amount < 1)
            return;
        await InitializeAlchemyShopAsync();
        if (!CanDoAlchemy(amount))
            return;
        if (await networkService.Do(new AlchemyRequest { Count = amount }).FetchAsync<AlchemyResponse>() is not { IsErroredOrMaintenance: false } response)
            return;
        ExistingAlchemyCount = response.ExistingAlchemyCount;
        await PurchaseView.ShowAsync(popupFactory, new PackagePayout { Currency = new() { [Constants.GOLD] = response.Converted } });
        foreach (var shop in (Shops ?? []).Where(static x => x.Value.Trades?.Values.Any(IsShopTradeTypeAlchemy) == true).Select(static x => x.Key).ToArray())
            NotifyListeners(shop);
    }

    private IEnumerable<Alchemy> StepsFor(int amount) => Alchemy is null ? [] : amount == 0 ? Alchemy.TakeLast(1) : Alchemy.Skip(ExistingAlchemyCount).Take(amount);
}
