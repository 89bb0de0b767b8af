using System.Text;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class TopicTests : IDisposable
{
    private readonly NetworkRig rig = new();
    private readonly FakeLive live = new();
    private readonly TopicCacheService topics;
    private readonly TopicListener listener = new();
    private int tokens;

    public TopicTests()
    {
        topics = new(rig.Incidentals, rig.Logger, rig.Network, rig.Time, rig.Messenger, live);
        topics.RegisterTopicListener("news", listener);
        topics.RegisterTopicListener("news", listener);
        rig.World.On<MessageFeedRequest>(_ => new MessageFeedResponse { Incidentals = new() { SubscribeToken = $"token{++tokens}" } });
    }

    public void Dispose()
    {
        topics.Dispose();
        rig.Dispose();
    }

    private void Connect() => rig.Await(topics.RefreshTokenIfNeeded(force: true));

    private void Subscribe()
    {
        Connect();
        rig.Await(topics.SubscribeAndListenToTopic("news"));
    }

    [Fact]
    public void Packets_reach_the_listener_through_every_change_of_token()
    {
        Subscribe();
        live.Clients[^1].Send(new StreamPacket { Ping = "one" });
        rig.Until(() => listener.Heard.Count == 2);
        Connect();
        rig.Until(() => listener.Heard.Count == 3);
        live.Clients[^1].Send(new LiveMessage());
        live.Clients[^1].Send(new LiveMessage { Text = "text" });
        live.Clients[^1].Send(new StreamPacket { Ping = "two" });
        rig.Until(() => listener.Heard.Count == 4);

        Assert.Equal(["subscribed", "one", "subscribed", "two"], listener.Heard);
        rig.Run(3);
        Assert.True(live.Clients[0].IsClosed);
        Assert.Single(rig.Log, x => x.Contains("Expecting Binary"));
    }

    /// <summary>Packets sent while the token changes arrive on the old stream, the new one, or both.</summary>
    [Fact]
    public void No_packet_is_lost_or_doubled_while_the_streams_change()
    {
        Subscribe();
        live.Delay = new();
        Connect();
        live.Clients[0].Send(Numbered(1));
        live.Delay.SetResult();
        rig.Until(() => live.Clients[^1].Streams.Count == 1);
        live.Clients[0].Send(Numbered(2));
        live.Clients[^1].Send(Numbered(2));
        live.Clients[^1].Send(Numbered(3));
        rig.Until(() => listener.Heard.Count >= 5);
        rig.Run(0.1);
        Assert.Equal("1 2 3 subscribed subscribed", string.Join(' ', listener.Heard.Order()));

        static LiveMessage Numbered(int number) => new() { Bytes = CommonUtils.SerializeBinary(new StreamPacket { Ping = $"{number}" }), Number = number };
    }

    [Theory]
    [InlineData("server", "error overloaded")]
    [InlineData("garbage", "lost")]
    [InlineData("listener", "lost broken listener")]
    public void The_end_of_a_stream_is_told_once(string cause, string told)
    {
        Subscribe();
        if (cause == "listener")
            live.Clients[^1].Send(new StreamPacket { Ping = "break" });
        else
            live.Clients[^1].Send(cause == "server" ? new LiveMessage { Error = "overloaded" } : new() { Bytes = [1, 2] });
        live.Clients[^1].Send(new StreamPacket { Ping = "too late" });
        rig.Until(() => listener.Heard[^1].StartsWith(told));
        rig.Run(0.1);

        Assert.StartsWith(told, listener.Heard[^1]);
        Assert.Single(listener.Heard, x => x.StartsWith("error") || x.StartsWith("lost"));
    }

    [Fact]
    public void Whoever_unsubscribes_before_the_answer_gets_no_stream()
    {
        Connect();
        live.Delay = new();
        var subscription = topics.SubscribeAndListenToTopic("news");
        topics.UnsubscribeFromTopic("news");
        live.Delay.SetResult();
        rig.Await(subscription);
        live.Clients[^1].Send(new StreamPacket());
        rig.Run(0.1);
        Connect();
        rig.Run(0.1);

        Assert.Empty(listener.Heard);
        Assert.Empty(live.Clients[^1].Streams);
    }

    [Fact]
    public void A_token_that_comes_before_the_answer_costs_nobody_the_topic()
    {
        Connect();
        live.Delay = new();
        var subscription = topics.SubscribeAndListenToTopic("news");
        Connect();
        live.Delay.SetResult();
        rig.Await(subscription);
        live.Clients[^1].Send(new StreamPacket { Ping = "one" });
        rig.Until(() => listener.Heard.Count == 2);
        Assert.Equal(["subscribed", "one"], listener.Heard);
    }

    [Fact]
    public void The_token_is_renewed_every_twenty_minutes_even_after_a_failure()
    {
        Connect();
        rig.World.On<MessageFeedRequest>(_ => new MessageFeedResponse { UnhandeledError = "down" });
        rig.Run(20 * 60 + 1);
        rig.World.On<MessageFeedRequest>(_ => new MessageFeedResponse { Incidentals = new() { SubscribeToken = "late" } });
        rig.Run(20 * 60 + 1);
        Assert.Equal("late", live.Clients[^1].Token);

        var sent = rig.World.Calls.Count;
        rig.Messenger.Send(new ApplicationPauseChangedMessage(paused: true));
        rig.Messenger.Send(new ApplicationPauseChangedMessage(paused: false));
        rig.Await(topics.RefreshTokenIfNeeded(force: false));
        Assert.Equal(sent + 1, rig.World.Calls.Count);
    }

    [Fact]
    public void Nothing_under_a_key_is_empty_and_an_error_is_none()
    {
        Connect();
        live.Values["nl-prd-chat-cache list room"] = new()
        {
            Hit = true,
            Items = [CommonUtils.SerializeBinary(new StreamPacket { Version = 1 }), CommonUtils.SerializeBinary(new StreamPacket { Version = 2 })]
        };
        live.Values["nl-prd-game-cache dictionary names"] = new() { Hit = true, Fields = new() { ["a"] = Encoding.UTF8.GetBytes("Wes") } };
        live.Values["nl-prd-game-cache set broken"] = new() { Error = "gone" };

        Assert.Equal([1, 2], rig.Await(topics.FetchList<StreamPacket>("room", chat: true, compressed: true))!.Select(x => x.Version));
        Assert.Equal("Wes", rig.Await(topics.FetchDictionary("names", chat: false, compressed: false))!["a"]);
        Assert.Empty(rig.Await(topics.FetchList("room", chat: false, compressed: true))!);
        Assert.Null(rig.Await(topics.RawGet("state", chat: false)));
        Assert.Null(rig.Await(topics.FetchSet("broken", chat: false, compressed: false)));
        Assert.Single(rig.Log, x => x.Contains("Error fetching set broken: gone"));
    }
}
