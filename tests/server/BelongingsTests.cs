/*
 * Checks how a player's belongings are received, paid and reported, directly on a world file
 * without a server. Each test gets its own temporary folder, one exclusively opened world in it
 * and a player built on that world. Tests change the player through Receive and Pay, then compare
 * his tables, the stored things or the Incidentals that SideEffects fills. Where something must
 * already be committed, GoOnAsync replaces both world and player, so the fields have to be read
 * again after it.
 */
using Brindle.Battle;
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

public sealed class BelongingsTests : IAsyncLifetime
{
    private const string Uid = "ME";

    private readonly DirectoryInfo data = Directory.CreateTempSubdirectory("world");
    private readonly WorldContent content = new(WorldContent.FindFolder());
    private WorldFile file = null!;
    private World world = null!;
    private Player player = null!;

    public async ValueTask InitializeAsync()
    {
        file = new(Path.Combine(data.FullName, "world.db"));
        world = await file.OpenExclusiveAsync(TestContext.Current.CancellationToken);
        world.Store(Uid, new UserDataIncidental { Uid = Uid, Shard = 1 });
        player = new(Uid, world, content, 0);
    }

    /// <summary>
    /// The world goes before the file it was opened from, and the folder last, when nothing holds
    /// the database open any more.
    /// </summary>
    public ValueTask DisposeAsync()
    {
        world.Dispose();
        file.Dispose();
        data.Delete(recursive: true);
        return ValueTask.CompletedTask;
    }

    /// <summary>
    /// The last value lists what is left, sorted by name; null stands for a refusal. A price of 103
    /// FStones takes all 100 free stones and 3 of the 5 paid ones, while PStones alone are never
    /// topped up from free stones, so 6 are refused.
    /// </summary>
    [Theory]
    [InlineData("Gold", 100, "FStones 100, PStones 5")]
    [InlineData("Gold", 101, null)]
    // Free stones go first, then paid ones.
    [InlineData("FStones", 60, "FStones 40, Gold 100, PStones 5")]
    [InlineData("FStones", 103, "Gold 100, PStones 2")]
    [InlineData("TotalStones", 105, "Gold 100")]
    [InlineData("TotalStones", 106, null)]
    [InlineData("PStones", 6, null)]
    public void A_price_is_paid_whole_or_refused(string currency, long price, string? left)
    {
        player.Receive(new() { Currency = new() { ["Gold"] = 100, ["FStones"] = 100, ["PStones"] = 5 } });
        var cost = new PackagePayout { Currency = new() { [currency] = price } };
        if (left is null)
        {
            Assert.Equal("NotEnoughCurrency", Assert.Throws<Refusal>(() => player.Pay(cost)).Key);
            return;
        }
        player.Pay(cost);
        // A currency that is spent to the last piece has no entry left, so that it is missing from
        // the text instead of showing 0.
        Assert.Equal(left, string.Join(", ", player.Table(Stock.Currencies).OrderBy(x => x.Key, StringComparer.Ordinal).Select(x => $"{x.Key} {x.Value}")));
    }

    public static TheoryData<string> Kinds => [.. Belonging.All.Select(x => x.Category)];

    [Theory, MemberData(nameof(Kinds))]
    public void Every_kind_can_be_given_told_and_paid(string category)
    {
        // One name serves all kinds. It is a member of ImproveItemName because the improve items
        // are keyed by that enum, where a made-up name would not fit.
        const string thing = nameof(ImproveItemName.ExpSeed);
        var kind = Belonging.All.Single(x => x.Category == category);
        var gift = new PackagePayout();
        kind.AddTo(gift, thing, 2);
        // A payout that counts as empty could be passed over, so each kind must show up in both
        // counts; only MaestroBrushTokens is exempt.
        Assert.True(gift is { Count: > 0, CountAllItems: > 0 } || kind == Belonging.MaestroBrushTokens);
        // The round trip through the serializer shows that the kind also survives being sent or
        // stored.
        player.Receive(CommonUtils.Deserialize<PackagePayout>(CommonUtils.Serialize(gift))!);

        var news = new Incidentals();
        SideEffects.TellTables(player, news);
        Assert.Equal(2, kind.In(news)![thing]);

        // Paying exactly what was given empties the table, and the same price must then be
        // refused.
        player.Pay(gift);
        Assert.Empty(player.Table(kind));
        Assert.Throws<Refusal>(() => player.Pay(gift));
    }

    [Fact]
    public async Task Fame_is_the_houses_of_today_and_yesterday_and_remembered_of_its_member()
    {
        // Received before the player has a house, so these 3 count for no house: below it is 5 + 2
        // = 7, not 10.
        player.Receive(new() { Fame = 3 });
        player.Profile.Gid = "HOUSE";
        world.Store("HOUSE", new GuildIncidental { Gid = "HOUSE", Members = new() { [Uid] = new() } });
        player.Receive(new() { Fame = 5 });
        player.Receive(new() { Fame = 2 });

        Assert.Equal(7, world.Find<GuildIncidental>("HOUSE")!.Members![Uid].Fame);
        Assert.Equal(7, world.ValueIn(Standings.In(1, Standing.HouseFame), "HOUSE"));

        // EndDay gets the field world, which GoOnAsync has just replaced; the fame above is
        // committed by then.
        await GoOnAsync();
        HouseFame.EndDay(1, 1, world);
        player.Receive(new() { Fame = 4 });
        await GoOnAsync();
        HouseFame.EndDay(1, 1, world);
        // The first standing holds 7 + 4 = 11 over both days, the second only the 4 received since
        // the first EndDay.
        Assert.Equal((11, 4),
            (world.ValueIn(Standings.In(1, Standing.HouseFame), "HOUSE"), world.ValueIn(Standings.In(1, Standing.HouseFameYesterday), "HOUSE")));
    }

    /// <summary>
    /// Subtracting a price of -5 would add five tickets, so it is rejected as a bad argument, not
    /// with a Refusal.
    /// </summary>
    [Fact]
    public void A_negative_price_gives_nothing() =>
        Assert.Throws<ArgumentOutOfRangeException>(() => player.Pay(new() { Tickets = new() { ["MainGachaTicket"] = -5 } }));

    [Fact]
    public void Second_ones_become_tokens_and_common_things_are_counted()
    {
        // The post card is carried by the character and has no entry of its own, yet it must count
        // as owned when the same card arrives below.
        world.Store(Uid, new MonsterInstance { ModelType = "CharTobAcademy", PostCard = new() { ModelType = "PCTobGoodNight" } }, "CharTobAcademy");
        player.Receive(new()
        {
            Mobs = ["CharTobAcademy", "CharWesAcademy", "CharWesAcademy"],
            PostCards = ["PCTobGoodNight", "PCAshmere"],
            Accessories = ["SteelRing", "SteelRing", "DragonRing", "DragonRing"],
        });

        Assert.Equal(["CharTobAcademy", "CharWesAcademy"], world.All<MonsterInstance>(Uid).Keys.Order());
        Assert.Equal(["PCAshmere"], world.All<PostCardInstance>(Uid).Keys);
        // Tob was there already, Wes comes twice in one payout and the card is on Tob: each gives
        // one token. PCAshmere is new and gives none.
        Assert.Equal(new Counts { ["CharTobAcademy"] = 1, ["CharWesAcademy"] = 1, ["PCTobGoodNight"] = 1 }, player.Table(Stock.AwkTokens));
        Assert.Equal(2, player.Amount(Stock.CommonAccessories, "SteelRing"));
        // The two DragonRings are kept as separate instances, while the SteelRings are only a
        // number.
        Assert.Equal(2, world.All<AccessoryInstance>(Uid).Count);
    }

    /// <summary>The game replaces its whole table with the one it gets, so that a part of a table would lose the rest.</summary>
    [Fact]
    public async Task Changes_are_told_as_whole_tables_and_single_things()
    {
        player.Receive(new()
        {
            Tickets = new() { ["HammerR"] = 1, ["HammerSR"] = 2 },
            Mobs = ["CharTobAcademy", "CharWesAcademy"], Gems = new() { ["GemMoss1"] = 1 }
        });
        // Commits the starting stock, so that only what follows counts as a change.
        await GoOnAsync();

        player.Pay(new() { Tickets = new() { ["HammerR"] = 1 } });
        world.Store(Uid, new MonsterInstance { ModelType = "CharWesAcademy", Awakening = 1 }, "CharWesAcademy");
        world.Delete<MonsterInstance>(Uid, "CharTobAcademy");
        player.Record.VipPoints = 70;
        player.Save();
        var news = new Incidentals();
        SideEffects.TellChanges(world, player, news);

        // HammerR fell to 0 and is left out, while the untouched HammerSR must be told along with
        // it.
        Assert.Equal(new Dictionary<string, int> { ["HammerSR"] = 2 }, news.Tickets);
        Assert.Equal("CharWesAcademy", Assert.Single(news.Mobs![Uid]).Key);
        var deleted = Assert.Single(news.DeletedThings!);
        Assert.Equal(("MonsterItem", Uid, "CharTobAcademy"), (deleted.Name, deleted.Uid, deleted.SK));
        Assert.Equal(70, news.MyVipPoints);
        Assert.True(news.TotalPower > 0);
        // Tables in which nothing has changed stay null.
        Assert.Null(news.Ownership);
        Assert.Null(news.Recipes);
    }

    /// <summary>Continues in a new transaction, which sees what this one has stored.</summary>
    private async Task GoOnAsync()
    {
        world.Commit();
        world.Dispose();
        world = await file.OpenExclusiveAsync(TestContext.Current.CancellationToken);
        // The old player still refers to the disposed world, so a new one is needed.
        player = new(Uid, world, content, 0);
    }
}
