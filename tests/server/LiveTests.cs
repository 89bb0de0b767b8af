using System.Net;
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
        var token = await TokenAsync(player);
        using var first = await OpenAsync(world, "Public-Global", token);
        using var second = await OpenAsync(world, "Public-Global", token);
        using var own = await OpenAsync(world, CacheAndStreamConstants.DirectToUserStreamKey(player.Uid), token);

        world.Server.Publish("Public-Global", new() { CacheCleared = true });
        world.Server.Publish(CacheAndStreamConstants.DirectToUserStreamKey(player.Uid), new() { Ping = "there?" });

        Assert.True((await ReadAsync(first)).CacheCleared);
        Assert.True((await ReadAsync(second)).CacheCleared);
        Assert.Equal("there?", (await ReadAsync(own)).Ping);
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
    public void Topics_without_listeners_are_forgotten_and_nobody_holds_too_many()
    {
        var topics = new Topics();
        var mine = Enumerable.Range(0, 6).Select(x => topics.Subscribe($"topic {x % 4}", "me", most: 5)).ToArray();
        Assert.Null(mine[^1]);
        using (topics.Subscribe("topic 0", "other", most: 5))
        {
            Array.ForEach(mine, x => x?.Dispose());
            Assert.Equal(1, topics.Count);
        }
        Assert.Equal(0, topics.Count);
        Assert.NotNull(topics.Subscribe("topic 0", "me", most: 5));
    }

    private static async Task<string> TokenAsync(TestPlayer player) =>
        (await player.SendAsync<MessageFeedResponse>(new MessageFeedRequest())).Incidentals.SubscribeToken!;

    private static async Task<StreamReader> OpenAsync(TestWorld world, string topic, string token)
    {
        var answer = await world.GetAsync(LivePaths.Of(Constants.STREAM_CACHE_NAME, LivePaths.Topic, topic), token);
        var reader = new StreamReader(await answer.Content.ReadAsStreamAsync());
        Assert.Equal("{}", await reader.ReadLineAsync());
        return reader;
    }

    private static async Task<StreamPacket> ReadAsync(StreamReader stream) =>
        CommonUtils.DeserializeBinary<StreamPacket>(CommonUtils.Deserialize<LiveMessage>((await stream.ReadLineAsync())!)!.Bytes!)!;
}
