using Duskmere;
using Microsoft.Data.Sqlite;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

public sealed class StartTests
{
    [Fact]
    public async Task A_new_player_reaches_home()
    {
        await using var world = await TestWorld.StartAsync();
        var player = await world.CreatePlayerAsync();
        Assert.Equal(12, player.RestoreCode.Length);

        var sync = (await player.SendAsync<SyncResponse>(new SyncRequest())).Incidentals;
        Assert.Equal(player.Uid, Assert.Single(sync.Users!).Uid);
        Assert.True(sync.Currency!.Currencies!["Gold"] > 0);
        Assert.Equal(300, sync.Currency.Refillables![RefillableCurrency.Stam].Amount);
        Assert.True(sync.TotalPower > 0);

        var things = (await player.SendAsync<CollectionItemsResponse>(new CollectionItemsRequest { FetchAllOwn = true })).Incidentals;
        Assert.Contains("CharWesAcademy", things.Mobs![player.Uid].Keys);
        Assert.Equal(2, things.CommonEQ!.CommonAccessories!["SteelRing"]);

        Assert.NotNull((await player.SendAsync<CampusResponse>(new CampusRequest())).Campus);
        Assert.NotNull((await player.SendAsync<MessageFeedResponse>(new MessageFeedRequest())).Incidentals.SubscribeToken);
        Assert.NotNull((await player.SendAsync<MissionsResponse>(new MissionsRequest { ListMissions = true, MissionsProgress = true })).DailyIAPMissions);
        foreach (var list in new GameRequest[] { new BannersRequest(), new RelationshipsRequest(), new EventsRequest { ListEventFamilies = true },
            new ExchangeShopRequest(), new SpecialsRequest() })
        {
            Assert.False((await player.SendAsync<GameResponse>(list)).IsErroredOrMaintenance);
        }
    }

    /// <summary>Events, shops and tasks use these counts, not the characters themselves.</summary>
    [Fact]
    public async Task Who_begins_awake_or_with_a_postcard_is_counted()
    {
        await using var world = await TestWorld.StartAsync(x => x with { PlayerStart = "SamplePlayer" });
        var player = await world.CreatePlayerAsync();
        var counted = (await player.SendAsync<SyncResponse>(new SyncRequest())).Incidentals.Ownership!;
        var owned = (await player.SendAsync<CollectionItemsResponse>(new CollectionItemsRequest { FetchAllOwn = true })).Incidentals;
        var characters = owned.Mobs![player.Uid];
        Assert.Equal(characters.Where(x => x.Value.Awakening > 0).Select(x => (x.Key, x.Value.Awakening)).Order(),
            counted.Awks!.Select(x => (x.Key, x.Value)).Order());
        Assert.Equal(characters.Values.Count(x => x.PostCard is not null) + owned.PostCards![player.Uid].Count, counted.PostcardsEver);
    }

    [Fact]
    public async Task A_warm_up_succeeds_and_leaves_nobody_behind()
    {
        await using var world = await TestWorld.StartAsync(x => x with { WarmsUp = true });
        await world.RestartAsync();
        Assert.DoesNotContain(world.Log, x => x.Contains("warm-up failed"));

        await using var file = new SqliteConnection($"Data Source={Path.Combine(world.Data, "world.db")};Pooling=False");
        await file.OpenAsync();
        await using var accounts = file.CreateCommand();
        accounts.CommandText = "SELECT count(*) FROM things WHERE kind = 'Account'";
        Assert.Equal(0L, await accounts.ExecuteScalarAsync());
    }

    [Fact]
    public async Task A_server_whose_port_is_taken_says_so_and_leaves_its_world_to_the_next()
    {
        await using var first = await TestWorld.StartAsync();
        await using var world = await TestWorld.StartAsync();
        await Assert.ThrowsAnyAsync<IOException>(() => world.RestartAsync(x => x with { Port = new Uri(first.Address).Port, WarmsUp = true }));
        await world.RestartAsync();
        Assert.NotNull((await (await world.CreatePlayerAsync()).LoginAsync()).Session);
    }

    [Fact]
    public async Task Whoever_lives_there_takes_no_harm_from_a_warm_up()
    {
        var time = new ManualTime();
        Func<ServerOptions, ServerOptions> warmsUp = x => x with { WarmsUp = true, Time = time };
        await using var world = await TestWorld.StartAsync(warmsUp);
        var player = await world.CreatePlayerAsync();
        var before = CommonUtils.Serialize(await player.SendAsync<SyncResponse>(new SyncRequest()));
        await world.RestartAsync(warmsUp);
        Assert.Equal(before, CommonUtils.Serialize(await player.SendAsync<SyncResponse>(new SyncRequest())));
        await world.RestartAsync(warmsUp);
        Assert.DoesNotContain(world.Log, x => x.Contains("warm-up failed"));
    }
}
