using Duskmere;

namespace Nightlore;

/// <summary>Alchemy: turns stones into gold, a limited number of times a day. Each conversion uses the next step of a table.</summary>
public sealed partial class ExchangeShopService
{
    private const string AlchemyFile = "Alchemy.json";

    /// <summary>Conversions since the last reset, which is also the next step in the table.</summary>
    public int ExistingAlchemyCount { get; private set; }
    public bool IsAlchemyCountInitialized { get; private set; }
    public List<Alchemy>? Alchemy { get; private set; }
    public long? AlchemyResetTime { get; private set; }

    public bool AlchemyNeedsRefresh => AlchemyResetTime < timeService.NowUTX;

    /// <summary>How many conversions a day the player's loyalty level allows.</summary>
    public int AlchemyVIPIndexEnd => GetAlchemyEndIndex(player.VipLevel);

    public async Task InitializeAlchemyShopAsync()
    {
        Alchemy = await contentFiles.GetValidatedJson<List<Alchemy>>(AlchemyFile);
        await InitializeAlchemyCountAsync(forced: false);
    }

    public async Task InitializeAlchemyCountAsync(bool forced, ResponseHandling handling = ResponseHandling.ShowError)
    {
        if (IsAlchemyCountInitialized && !forced)
            return;
        var response = await networkService.Do(new AlchemyRequest()).ResponseHandling(handling).FetchForPageAsync<AlchemyResponse>();
        if (response is null)
            return;
        IsAlchemyCountInitialized = true;
        if (answerOrder.IsNewest(response, nameof(ExistingAlchemyCount)))
            (ExistingAlchemyCount, AlchemyResetTime) = (response.ExistingAlchemyCount, shardService.UtxOfNextShardReset(player.Shard));
    }

    /// <summary>Starts the count again on a new day.</summary>
    public void RefreshAlchemy() => (ExistingAlchemyCount, AlchemyResetTime) = (0, shardService.UtxOfNextShardReset(player.Shard));

    public int GetAlchemyEndIndex(int vip) => Alchemy is null ? 0 : Duskmere.Alchemy.Available(Alchemy, vip).Count();

    /// <summary>The price of so many conversions; for none, that of the last step.</summary>
    public CurrencyCost GetAlchemyCost(int amount) => CurrencyCost.FStones(StepsFor(amount).Sum(static x => (long)x.StonesRequired), inventory);

    public CurrencyCost GetAlchemyReward(int amount) => CurrencyCost.Gold(StepsFor(amount).Sum(x => x.GoldAtRank(player.Rank)), inventory);

    public bool CanDoAlchemy(int amount) =>
        amount > 0 && Alchemy?.Count >= ExistingAlchemyCount + amount && AlchemyVIPIndexEnd >= ExistingAlchemyCount + amount
            && inventory.CanConsume(GetAlchemyCost(amount));

    public async Task TradeAlchemyAsync(int amount)
    {
        if (amount < 1)
            return;
        var known = ExistingAlchemyCount;
        await InitializeAlchemyShopAsync();
        // The player has seen the price of another step.
        if (!CanDoAlchemy(amount) || ExistingAlchemyCount != known)
            return;
        if (await networkService.Do(new AlchemyRequest { Count = amount }).FetchGoodAsync<AlchemyResponse>() is { } response)
        {
            if (answerOrder.IsNewest(response, nameof(ExistingAlchemyCount)))
                ExistingAlchemyCount = response.ExistingAlchemyCount;
            await PurchaseView.ShowAsync(popupFactory, new PackagePayout { Currency = new() { [Constants.GOLD] = response.Converted } });
        }
        else
        {
            // If only the answer was lost, the next step costs more.
            IsAlchemyCountInitialized = false;
            await InitializeAlchemyCountAsync(forced: true, ResponseHandling.None);
        }
        foreach (var shop in (Shops ?? []).Where(static x => x.Value.Trades?.Values.Any(IsShopTradeTypeAlchemy) == true).Select(static x => x.Key).ToArray())
            NotifyListeners(shop);
    }

    private IEnumerable<Alchemy> StepsFor(int amount) =>
        Alchemy is null ? [] : amount == 0 ? Alchemy.TakeLast(1) : Alchemy.Skip(ExistingAlchemyCount).Take(amount);
}
