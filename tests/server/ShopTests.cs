/*
 * Checks what players pay and receive when they trade, open chests, turn stones into gold, sell
 * things and use a fountain. Before each test, InitializeAsync starts a world with a player made
 * from SamplePlayer, and many expected amounts depend on what that player owns. Successful
 * purchases are mostly checked by the difference between two calls of TablesAsync. Refused ones go
 * through RefusalAsync, which also makes sure that the refusal has cost nothing.
 */
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class ShopTests : IAsyncLifetime
{
    private readonly ManualTime time = new();
    /// <summary>
    /// InitializeAsync sets both fields before xUnit runs the test, so the tests can use them
    /// without a null check.
    /// </summary>
    private TestWorld world = null!;
    private TestPlayer player = null!;

    public async ValueTask InitializeAsync()
    {
        world = await TestWorld.StartAsync(x => x with { Time = time, PlayerStart = "SamplePlayer" });
        player = await world.CreatePlayerAsync();
    }

    public ValueTask DisposeAsync() => world.DisposeAsync();

    /// <summary>
    /// A sync without OnlyBubbles brings the tables of what the player owns, which the comparisons
    /// need.
    /// </summary>
    private async Task<Incidentals> TablesAsync() => (await player.SendAsync<SyncResponse>(new SyncRequest())).Incidentals;

    /// <summary>
    /// Sends a request that should be refused and returns the error key, or null if it went
    /// through. Currencies, tickets and improve items must be the same before and after. Other
    /// belongings, such as accessories, are not compared.
    /// </summary>
    private async Task<string?> RefusalAsync<RES>(GameRequest request)
        where RES : GameResponse
    {
        var before = await TablesAsync();
        var key = (await player.SendAsync<RES>(request)).ExpectedErrorKey;
        var after = await TablesAsync();
        // The tables are compared as text, because a tuple would compare dictionaries by
        // reference, and two answers never share one.
        Assert.Equal(CommonUtils.Serialize((before.Currency!.Currencies, before.Tickets, before.ImproveItems)),
            CommonUtils.Serialize((after.Currency!.Currencies, after.Tickets, after.ImproveItems)));
        return key;
    }

    [Fact]
    public async Task A_trade_is_paid_once_within_its_limit_which_is_back_the_next_day()
    {
        var trade = new ExchangeShopRequest { Shop = "PremiumExchange", Trade = "LimBreakFruitName", Count = 3 };
        var before = await TablesAsync();
        // Both requests carry the same call name and run at the same time, as when a client
        // repeats a call. Both get the full answer, but the tables change once: three trades cost
        // 75 stones and give 15 fruits, so one costs 25 and gives 5.
        var answers = await Task.WhenAll(player.SendAsync<ExchangeShopResponse>(trade, "one call"), player.SendAsync<ExchangeShopResponse>(trade, "one call"));
        Assert.All(answers, x =>
            Assert.Equal((15, 3), (x.Payout!.ImproveItems![ImproveItemName.LimBreakFruit], x.ExistingTradeCounts!["PremiumExchange"]["LimBreakFruitName"])));
        var after = await TablesAsync();
        Assert.Equal((75, 15), (before.Currency!.Currencies!["FStones"] - after.Currency!.Currencies!["FStones"],
            after.ImproveItems!["LimBreakFruit"] - before.ImproveItems!["LimBreakFruit"]));

        // Without the call name this is a new purchase, and the three trades already made have
        // used up the limit.
        Assert.Equal(APIExceptionConstants.NOT_ALLOWED, await RefusalAsync<ExchangeShopResponse>(trade));
        foreach (var count in new[] { 0, -1, 100 })
            Assert.Equal(APIExceptionConstants.INVALID_NUMBER,
                await RefusalAsync<ExchangeShopResponse>(new ExchangeShopRequest { Shop = "PremiumExchange", Trade = "ExpSeedName", Count = count }));
        Assert.Equal(APIExceptionConstants.NOT_FOUND,
            await RefusalAsync<ExchangeShopResponse>(new ExchangeShopRequest { Shop = "PremiumExchange", Trade = "AlchemyName", Count = 1 }));
        Assert.Equal(APIExceptionConstants.NOT_ENOUGH_TICKETS,
            await RefusalAsync<ExchangeShopResponse>(new ExchangeShopRequest { Shop = "ClusterExchange", Trade = "HammerSSRName", Count = 1 }));

        time.Now = time.Now.AddDays(1);
        await player.LoginAsync();
        // The shop must still have an entry here, as the indexer would throw without one; only the
        // trade's count is gone.
        Assert.DoesNotContain("LimBreakFruitName",
            (await player.SendAsync<ExchangeShopResponse>(new ExchangeShopRequest())).ExistingTradeCounts!["PremiumExchange"].Keys);
        Assert.NotNull((await player.SendAsync<ExchangeShopResponse>(trade)).Payout);
    }

    /// <summary>Otherwise a typing error in the data would only be noticed by players who make that trade.</summary>
    [Fact]
    public async Task All_goods_and_prices_exist_and_a_postcard_is_sold_five_times_at_most()
    {
        var shops = (await player.SendAsync<ExchangeShopResponse>(new ExchangeShopRequest())).Shops!;
        // Collects whatever a trade can name: its item, its cost, its bonus and the random
        // choices. OfType drops the nulls of trades that lack some of these.
        string[] names = [.. shops.Values.SelectMany(x => x.Trades!.Values).SelectMany(
            x => new[] { x.Item, x.Cost, x.BonusPackage }.Concat(x.PackRandomChoices?.Keys ?? Enumerable.Empty<string>())).OfType<string>().Distinct()];
        // Fails if the answer lacks a name or contains one that was not asked for.
        Assert.Equal(names.Order(), (await player.SendAsync<PackageResponse>(new PackageRequest { Pkgs = [.. names] })).Incidentals.Packages!.Keys.Order());
        Assert.Equal(APIExceptionConstants.NOT_ALLOWED,
            await RefusalAsync<ExchangeShopResponse>(new ExchangeShopRequest { Shop = "SelectPostCardChestA", Trade = "PCTobGoodNightName", Count = 6 }));
    }

    [Fact]
    public async Task Chests_give_what_they_say_and_take_their_keys()
    {
        var opened = await player.SendAsync<ChestResponse>(new ChestRequest { Open = "Chest", Count = 3 });
        Assert.True(opened.Payout!.CountAllItems > 0);
        // The sample player starts with four chests, so one is left after three. HammerR is the
        // key of this chest, as the last check shows, and nine of them remain.
        Assert.Equal((1, 9), (opened.Incidentals.Chests!.Single(x => x.Chest!.Name == "Chest").Quantity, opened.Incidentals.Tickets!["HammerR"]));
        // Two are asked for when only one is left, and the key for this is NOT_ENOUGH_CURRENCY.
        Assert.Equal(APIExceptionConstants.NOT_ENOUGH_CURRENCY, await RefusalAsync<ChestResponse>(new ChestRequest { Open = "Chest", Count = 2 }));
        Assert.Equal(APIExceptionConstants.INVALID_NUMBER, await RefusalAsync<ChestResponse>(new ChestRequest { Open = "SuitCaseSR", Count = -1 }));
        Assert.Equal(APIExceptionConstants.NOT_FOUND, await RefusalAsync<ChestResponse>(new ChestRequest { Open = "Nobody's", Count = 1 }));
        Assert.Equal("HammerR", (await player.SendAsync<ChestResponse>(new ChestRequest { ChestClient = "Chest" })).ChestClient!.Key);
    }

    [Fact]
    public async Task Stones_become_gold_a_little_dearer_each_time()
    {
        var before = await TablesAsync();
        var answer = await player.SendAsync<AlchemyResponse>(new AlchemyRequest { Count = 2 });
        var after = await TablesAsync();
        // The ten stones are the price of both conversions together.
        Assert.Equal((2, 10), (answer.ExistingAlchemyCount, before.Currency!.Currencies!["FStones"] - after.Currency!.Currencies!["FStones"]));
        Assert.Equal(answer.Converted, after.Currency.Currencies["Gold"] - before.Currency.Currencies["Gold"]);
        Assert.Equal(APIExceptionConstants.NOT_ALLOWED, await RefusalAsync<AlchemyResponse>(new AlchemyRequest { Count = 40 }));
        // A request without a count only reads the state. It still says 2, so the refused 40 have
        // not been counted.
        Assert.Equal(2, (await player.SendAsync<AlchemyResponse>(new AlchemyRequest())).ExistingAlchemyCount);
    }

    [Fact]
    public async Task What_is_sold_is_gone_and_paid_once()
    {
        var things = (await player.SendAsync<CollectionItemsResponse>(new CollectionItemsRequest { FetchAllOwn = true })).Incidentals;
        var ring = things.Accessories![player.Uid].Values.First(x => x.ModelType == "DragonRing").ID;
        // Naming the same ring twice must not pay twice. The whole request is refused, and the
        // sale below shows that the ring is still there.
        Assert.Equal(APIExceptionConstants.NOT_FOUND, await RefusalAsync<SellResponse>(new SellRequest { AccessoryIds = [ring, ring] }));
        var steel = (await TablesAsync()).CommonEQ!.CommonAccessories!["SteelRing"];
        // A ring of its own goes by its ID, while common accessories go by name and are only
        // counted. One list may hold both.
        var sold = await player.SendAsync<SellResponse>(new SellRequest { AccessoryIds = [ring, "SteelRing"], SubAccessoryIds = ["SteelPerf"] });
        Assert.True(sold.Payout!.CountAllItems > 0);
        // The default of 0 covers a last SteelRing, whose entry may be gone.
        Assert.Equal(steel - 1, (await TablesAsync()).CommonEQ!.CommonAccessories!.GetValueOrDefault("SteelRing"));
        Assert.Equal(APIExceptionConstants.NOT_FOUND, await RefusalAsync<SellResponse>(new SellRequest { AccessoryIds = [ring] }));
    }

    [Fact]
    public async Task A_fountain_takes_each_step_once_and_in_order()
    {
        foreach (var step in new[] { 1, 2, 3, 4 })
        {
            Assert.NotNull((await player.SendAsync<FountainResponse>(new FountainRequest { Fountain = "StoneFountain" })).Payout);
            // CurrentStep counts the steps taken, so it is 1 after the first payment and 4 after
            // the last one allowed.
            Assert.Equal(step, (await player.SendAsync<SpecialsResponse>(new SpecialsRequest())).Fountains!["StoneFountain"].CurrentStep);
        }
        Assert.Equal(APIExceptionConstants.NOT_ALLOWED, await RefusalAsync<FountainResponse>(new FountainRequest { Fountain = "StoneFountain" }));
    }
}
