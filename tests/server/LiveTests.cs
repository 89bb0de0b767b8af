using System.Net;
using System.Text;
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

public sealed class LiveTests
{
    private readonly ManualTime time = new();

    [Fact]
    public async Task Packets_reach_everybody_who_listens()
    {
        await using var world = await TestWorld.StartAsync();
        var player = await world.CreatePlayerAsync();
        using var first = await player.ListenAsync("Public-Global");
        using var second = await player.ListenAsync("Public-Global");
        using var own = await player.ListenAsync(CacheAndStreamConstants.DirectToUserStreamKey(player.Uid));

        world.Server.Publish("Public-Global", new() { CacheCleared = true });
        world.Server.Publish(CacheAndStreamConstants.DirectToUserStreamKey(player.Uid), new() { Ping = "there?" });

        Assert.True((await first.NextAsync()).CacheCleared);
        Assert.True((await second.NextAsync()).CacheCleared);
        Assert.Equal("there?", (await own.NextAsync()).Ping);
    }

    [Fact]
    public async Task What_many_post_at_once_is_kept_and_heard_in_one_order_and_never_grows_beyond_its_limit()
    {
        await using var world = await TestWorld.StartAsync();
        var player = await world.CreatePlayerAsync();
        var room = new Room("Public-Hall", 30, 3600, false, "Public-Hall");
        using var heard = await player.ListenAsync("Public-Hall");
        await Task.WhenAll(Enumerable.Range(0, 50).Select(i => world.Server.DoAsync(x =>
        {
            x.Post(room, $"{i}", new() { Ping = $"{i}" }, key: $"{i}");
            x.World.Store(room.History, new ChatVariable { Id = $"{i}" }, $"{i}");
        })));

        var order = new List<string?>();
        while (order.Count < 50)
            order.Add((await heard.NextAsync()).Ping);
        var kept = (await player.ReadAsync(Constants.GAME_CACHE_NAME, LivePaths.List, "Public-Hall")).Items!.Select(x => Encoding.UTF8.GetString(x).Trim('"'))
            .ToArray();
        Assert.Equal(order[^30..], kept);
        await world.Server.DoAsync(x => Assert.Equal(kept.Order(), x.World.All<ChatVariable>(room.History).Keys.Order()));
        await world.Server.DoAsync(x => x.World.ForgetHistory(room.History));
        await world.Server.DoAsync(x => Assert.Empty(x.World.History(room.History).Cast<object>().Concat(x.World.All<ChatVariable>(room.History).Values)));
    }

    [Fact]
    public async Task A_token_opens_what_is_public_and_what_is_ones_own_for_an_hour()
    {
        await using var world = await TestWorld.StartAsync(x => x with { Time = time });
        var (player, other) = (await world.CreatePlayerAsync(), await world.CreatePlayerAsync());
        var token = await TokenAsync(player);

        var mine = LivePaths.Of(Constants.CHAT_CACHE_NAME, LivePaths.Set, ChatConstants.GetMyChatGroupsKey(player.Uid));
        (string Path, string? Token, HttpStatusCode Expected)[] cases =
        [
            (mine, token, HttpStatusCode.OK),
            (LivePaths.Of(Constants.GAME_CACHE_NAME, LivePaths.List, CacheAndStreamConstants.ShardNotificationsKey(1)), token, HttpStatusCode.OK),
            (LivePaths.Of(Constants.CHAT_CACHE_NAME, LivePaths.Set, ChatConstants.GetMyChatGroupsKey(other.Uid)), token, HttpStatusCode.Forbidden),
            (LivePaths.Of(Constants.STREAM_CACHE_NAME, LivePaths.Topic, ChatConstants.GuildPrivateRoomKey("any")), token, HttpStatusCode.Forbidden),
            (mine, player.Session, HttpStatusCode.Unauthorized),
            (mine, null, HttpStatusCode.Unauthorized),
        ];
        foreach (var (path, with, expected) in cases)
        {
            using var answer = await world.GetAsync(path, with);
            Assert.Equal(expected, answer.StatusCode);
        }

        time.Pass(hours: 1.1);
        using var late = await world.GetAsync(mine, token);
        Assert.Equal(HttpStatusCode.Unauthorized, late.StatusCode);
    }

    [Fact]
    public async Task Topics_without_listeners_are_forgotten_and_nobody_holds_too_many()
    {
        await using var world = await OpenWorld.CreateAsync(new(WorldContent.FindFolder()));
        var topics = world.Topics;
        var mine = Connect("me")!;
        Assert.Null(Connect("me"));
        Assert.Equal([true, true, true, false], new[] { "a", "b", "a", "c" }.Select(x => mine.Join(x, most: 2)));
        using (var other = Connect("other")!)
        {
            other.Join("a", most: 2);
            mine.Leave("b");
            Assert.Equal(1, topics.Count);
            mine.Dispose();
            Assert.Equal(1, topics.Count);
        }
        Assert.Equal(0, topics.Count);
        Assert.Null(topics.Find("me", "one"));

        // However many connect at once, only the allowed ones stay.
        const int Devices = 8, Rounds = 1000;
        using var together = new Barrier(Devices);
        Thread[] devices = [.. Enumerable.Range(0, Devices).Select(device => new Thread(() =>
        {
            for (var round = 0; round < Rounds; round++)
            {
                together.SignalAndWait();
                topics.Connect("me", $"{device} {round}", most: 6, static _ => true);
            }
        }))];
        Array.ForEach(devices, static x => x.Start());
        Array.ForEach(devices, static x => x.Join());
        Assert.Equal(6, Enumerable.Range(0, Devices * Rounds).Count(x => topics.Find("me", $"{x % Devices} {x / Devices}") is not null));

        Topics.Listener? Connect(string uid) => topics.Connect(uid, "one", most: 2, static _ => true);
    }

    private static async Task<string> TokenAsync(TestPlayer player) =>
        (await player.SendAsync<MessageFeedResponse>(new MessageFeedRequest())).Incidentals.SubscribeToken!;
}
