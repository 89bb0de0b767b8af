using System.Reflection;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Chat;

/// <summary>The player's own messages, live packets and histories overlap in every order; each message is shown once.</summary>
public sealed class ChatServiceTests : IDisposable
{
    private static readonly string school = ChatConstants.ShardRoomKey(1);

    private readonly PlayerRig rig = new();
    private readonly FakeLive live = new();
    private readonly TopicCacheService topics;
    private readonly FriendsService friends;
    private readonly ChatService chat;
    private readonly Listener screen = new();
    private long number;

    public ChatServiceTests()
    {
        var network = rig.Network;
        topics = new(network.Incidentals, network.Logger, network.Network, network.Time, network.Messenger, live);
        friends = new(network.Network, network.Incidentals, rig.Profile, network.Factory, network.Messenger, PlayerRig.Content, new());
        chat = CreateChat();
        rig.World.Files["Shards.json"] = """{"1":{"Name":"First Light"}}""";
        rig.World.Files["Clusters.json"] = "{}";
        network.Await(network.Shards.InitializeOnEntryAsync(default));
        network.Await(rig.Clusters.InitializeOnEntryAsync(default));
        rig.World.On<FriendRequest>(static _ => new FriendResponse());
        rig.World.On<ChatRequest>(static x => new ChatResponse { BlockedUsers = x.ListBlockedUsers ? ["rude"] : null });
        rig.Tell(new() { SubscribeToken = "token" });
    }

    private ChatService CreateChat() => new(
        rig.Profile, rig.House, rig.Parts.News, rig.Network.Files, rig.Network.Network, topics, rig.Network.Messenger, new(new Untranslated()), friends,
        DispatchProxy.Create<ILocalization, Korean>(), rig.Network.Logger);

    public void Dispose()
    {
        chat.Dispose();
        topics.Dispose();
        friends.Dispose();
        rig.Dispose();
    }

    [Fact]
    public void What_comes_live_while_the_history_is_read_stands_there_once()
    {
        Keep(school, Message("a", "old"), Message("b", "both"));
        live.Delay = new();
        var start = chat.InitializeOnEntryAsync(default);
        live.Delay.SetResult();
        live.Delay = null;
        rig.Network.Until(() => live.Clients[0].Streams.Exists(static x => x.Topic == school));
        Send(school, Message("b", "both"));
        Send(school, Message("c", "new"));
        rig.Network.Await(start);
        rig.Network.Until(() => Bodies.Length == 3);
        Assert.Equal(["old", "both", "new"], Bodies);

        // After a lost connection, the history brings missed messages, and those that arrived meanwhile stay.
        Send(school, Message("e", "latest"));
        rig.Network.Until(() => Bodies.Length == 4);
        Keep(school, Message("a", "old"), Message("b", "both"), Message("c", "new"), Message("d", "missed"));
        rig.Network.Await(chat.OnTopicSubscriptionSuccessAsync(school));
        Assert.Equal(["old", "both", "new", "missed", "latest"], Bodies);
    }

    [Fact]
    public void A_game_starts_without_the_rooms_that_keep_it_waiting_and_they_join_later()
    {
        Keep(school, Message("a", "there you are"));
        live.Delay = new();
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        Assert.Empty(Bodies);
        live.Delay.SetResult();
        live.Delay = null;
        rig.Network.Until(() => Bodies.Length == 1);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_room_whose_history_was_lost_on_its_way_is_read_again(bool atStart)
    {
        if (!atStart)
            rig.Network.Await(chat.InitializeOnEntryAsync(default));
        var room = $"{Constants.CHAT_CACHE_NAME} {LivePaths.List} {school}{ChatConstants.MESSAGES_SUFFIX}";
        live.Values[room] = new() { Error = "lost" };
        rig.Network.Await(atStart ? chat.InitializeOnEntryAsync(default) : chat.OnTopicSubscriptionSuccessAsync(school));
        rig.Network.Run(6);
        Assert.Empty(Bodies);
        Keep(school, Message("a", "there you are"));
        rig.Network.Run(6);
        Assert.Equal(["there you are"], Bodies);
    }

    /// <summary>Each subscription reads two rooms, and each of them wants another try.</summary>
    [Fact]
    public void Rooms_that_stay_lost_are_asked_for_every_few_seconds_and_no_more_often()
    {
        var (own, groups) = (CacheAndStreamConstants.DirectToUserStreamKey("me"), ChatConstants.GroupChatMessagesKey("me"));
        foreach (var room in new[] { ChatConstants.DirectChatMessagesKey("me"), groups })
            live.Values[$"{Constants.CHAT_CACHE_NAME} {LivePaths.List} {room}{ChatConstants.MESSAGES_SUFFIX}"] = new() { Error = "lost" };
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        rig.Network.Run(30);
        Assert.InRange(live.Clients[0].Streams.Count(x => x.Topic == own), 6, 9);
    }

    /// <summary>Somebody may have put the player into thousands of groups.</summary>
    [Fact]
    public void Rooms_are_heard_while_the_members_of_groups_are_still_looked_up()
    {
        live.Values[$"{Constants.CHAT_CACHE_NAME} {LivePaths.Set} {ChatConstants.GetMyChatGroupsKey("me")}"] = new()
        {
            Hit = true,
            Items = ["attic"u8.ToArray()]
        };
        live.Silent = ChatConstants.GetGroupChatMembersKey("attic");
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        Send(school, Message("a", "hello"));
        rig.Network.Until(() => Bodies.Length == 1);
    }

    /// <summary>Any answer may tell of a new house. Whoever opens its room then finds it read.</summary>
    [Fact]
    public void Who_moves_hears_the_new_house_and_no_longer_the_former_one()
    {
        Keep(ChatConstants.GuildRoomKey("old"), Message("a", "soup"));
        Keep(ChatConstants.GuildRoomKey("new"), Message("b", "tea"));
        rig.Tell(new() { Guilds = [new() { Gid = "old", Members = new() { ["me"] = new() } }] });
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        Assert.Equal(["soup"], House);

        live.Delay = new();
        rig.Tell(new() { Guilds = [new() { Gid = "new", Members = new() { ["me"] = new() } }] });
        var opening = chat.NotifyGuildJoined(tokenRefresh: false);
        Assert.Empty(House);
        live.Delay.SetResult();
        rig.Network.Await(opening);
        Assert.Equal(["tea"], House);
    }

    /// <summary>Founding it was answered in vain: the server has it, and the player tries again.</summary>
    [Fact]
    public void A_group_whose_founding_lost_its_answer_is_found_with_the_next_line_and_not_founded_twice()
    {
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        rig.World.On<ChatRequest>(static _ => new ChatResponse { UnhandeledError = "lost" });
        Assert.Null(rig.Network.Await(chat.CreateGroupChatAsync(["ann", "ben"])));
        Assert.Null(rig.Network.Await(chat.CreateGroupChatAsync(["ben", "ann"])));
        Assert.Null(rig.Network.Await(chat.CreateGroupChatAsync(["ben"])));
        string[] calls = [.. rig.World.Calls.Where(static x => x.Url.EndsWith(nameof(ChatRequest), StringComparison.Ordinal))
            .Select(static x => x.Headers![CallHeader.Name]).TakeLast(3)];
        Assert.Equal([0, 0, 2], calls.Select(x => Array.IndexOf(calls, x)));

        live.Values[$"{Constants.CHAT_CACHE_NAME} {LivePaths.Set} {ChatConstants.GetMyChatGroupsKey("me")}"] = new()
        {
            Hit = true,
            Items = ["attic"u8.ToArray()]
        };
        live.Values[$"{Constants.CHAT_CACHE_NAME} {LivePaths.Dictionary} {ChatConstants.GetGroupChatMembersKey("attic")}"] = new()
        {
            Hit = true,
            Fields = new() { ["ann"] = "Ann"u8.ToArray() }
        };
        var found = 0;
        chat.SilentGroupsChanged += () => found++;
        for (var i = 0; i < 2; i++)
            rig.Network.Await(chat.OnTopicSubscriptionSuccessAsync(CacheAndStreamConstants.DirectToUserStreamKey("me")));
        Assert.Equal((1, "Ann"), (found, chat.NameForPrivateChat("attic")));
    }

    [Fact]
    public void A_game_starts_also_where_no_room_can_be_read()
    {
        live.Refusal = "closed";
        rig.World.On<FriendRequest>(static _ => new FriendResponse { UnhandeledError = "down" });
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        chat.OnStreamPacket(school, new() { ChatStreamPacket = new() { Message = Message("a", "hello") } });
        Assert.Empty(friends.Friends);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_own_line_is_replaced_by_the_servers_copy_whichever_comes_first(bool packetFirst)
    {
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        chat.RegisterListener(screen);
        var copy = Message("server id", "mine", "me");
        rig.World.On<ChatRequest>(x =>
        {
            if (packetFirst)
                chat.OnStreamPacket(school, new() { ChatStreamPacket = new() { Message = copy } });
            return new ChatResponse { IDCreated = "server id" };
        });
        rig.Network.Await(chat.SendMessage("mine", school, ChatRoomType.Shard, null, false));
        if (!packetFirst)
            chat.OnStreamPacket(school, new() { ChatStreamPacket = new() { Message = copy } });
        Assert.Equal(["sending mine", "sent mine"], screen.Heard);
        Assert.Empty(chat.LocalMessagesForTopic(school));
    }

    [Fact]
    public void What_is_not_delivered_says_so_and_holds_up_nothing()
    {
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        chat.RegisterListener(screen);
        rig.World.On<ChatRequest>(static _ => new ChatResponse { UnhandeledError = "down" });
        rig.Network.Await(chat.SendMessage("lost", school, ChatRoomType.Shard, null, false));
        chat.OnStreamPacket(school, new() { ChatStreamPacket = new() { Message = Message("other device", "mine", "me") } });
        Assert.Equal(["sending lost", "error lost", "message mine"], screen.Heard);

        // Sent again, the message isn't shown twice.
        rig.World.On<ChatRequest>(static _ => new ChatResponse { IDCreated = "found" });
        rig.Network.Await(chat.SendMessage("lost", school, ChatRoomType.Shard, null, false));
        Assert.Equal(["sending lost", "forgotten 0"], screen.Heard[3..]);
        Assert.Single(chat.LocalMessagesForTopic(school));
    }

    /// <summary>The server has posted it, and covers words that this game lets pass. Only the answer was lost.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_line_that_turns_up_is_no_longer_undelivered_and_leaves_the_field(bool asHistory)
    {
        ChatMessage[] before = [Message("a", "Holy crab!", "me")];
        Keep(school, before);
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        chat.RegisterListener(screen);
        rig.World.On<ChatRequest>(static _ => new ChatResponse { UnhandeledError = "down" });
        Assert.False(rig.Network.Await(chat.SendMessage("Holy  crab!", school, ChatRoomType.Shard, null, false)));
        rig.Network.Await(chat.OnTopicSubscriptionSuccessAsync(school));
        Assert.Equal(("Holy  crab!", 1), (chat.GetCachedChatInput(ChatRoomType.Shard, null), chat.LocalMessagesForTopic(school).Count));

        var copy = Message("b", "Holy ****!", "me", seconds: 2);
        if (asHistory)
        {
            Keep(school, [.. before, copy]);
            rig.Network.Await(chat.OnTopicSubscriptionSuccessAsync(school));
        }
        else
        {
            chat.OnStreamPacket(school, new() { ChatStreamPacket = new() { Message = copy } });
        }
        Assert.Equal(["sending Holy  crab!", "error Holy  crab!", "sent Holy ****!"], screen.Heard);
        Assert.Equal(("", 0), (chat.GetCachedChatInput(ChatRoomType.Shard, null), chat.LocalMessagesForTopic(school).Count));
    }

    [Fact]
    public void A_private_line_is_announced_unless_a_screen_shows_private_talks()
    {
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        var announced = new List<string?>();
        rig.Network.Messenger.Register<ChatMessageNotificationMessage>(this, (_, x) => announced.Add(x.Message));
        screen.ShowsPrivateTalks = false;
        chat.RegisterListener(screen);
        Say("a");
        screen.ShowsPrivateTalks = true;
        Say("b");
        chat.UnregisterListener(screen);
        Say("c");
        Assert.Equal(["a", "c"], announced);

        void Say(string text) => chat.OnStreamPacket(CacheAndStreamConstants.DirectToUserStreamKey("me"),
            new() { ChatStreamPacket = new() { Message = Private(text, text, "ann") } });
    }

    /// <summary>Otherwise the desktop would tell of it twice.</summary>
    [Fact]
    public void The_houses_gift_isnt_announced_as_a_line_of_the_chat()
    {
        rig.Tell(new() { Guilds = [new() { Gid = "old", Members = new() { ["me"] = new() } }] });
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        var announced = new List<string>();
        rig.Network.Messenger.Register<ChatHeardMessage>(this, (_, x) => announced.Add(x.Message.Id));
        foreach (var isHouseGift in new[] { true, false })
        {
            var gift = Message($"{isHouseGift}", "");
            chat.OnStreamPacket(ChatConstants.GuildRoomKey("old"),
                new() { ChatStreamPacket = new() { Message = gift, Variable = new() { Id = gift.Id, GiveStonesData = new() { GuildMode = isHouseGift } } } });
        }
        Assert.Equal(["False"], announced);
    }

    [Fact]
    public void Private_talks_are_sorted_by_partner_and_the_blocked_count_for_nothing()
    {
        var direct = ChatConstants.DirectChatMessagesKey("me");
        Keep(direct, Private("a", "hi", "ann"), Private("b", "spam", "rude"), Private("c", "still there?", "ann"), Message("d", "nobody's"));
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        Assert.Equal((2, 0), (chat.RoomUnread(ChatRoomType.DirectChat, "ann"), chat.RoomUnread(ChatRoomType.DirectChat, "rude")));
        Assert.Equal("still there?", chat.LatestMessageForGroup("ann")!.ChatBody);
        ChatMessage[] group = [Message("e", "my turn to cook", "ann"), Message("f", "yuck", "rude")];
        foreach (var line in group)
        {
            (line.GroupKey, line.GroupMembers) = ("kitchen", new() { ["ann"] = "ann", ["rude"] = "rude", ["me"] = "me" });
            chat.OnStreamPacket(CacheAndStreamConstants.DirectToUserStreamKey("me"), new() { ChatStreamPacket = new() { Message = line } });
        }
        Assert.Equal("my turn to cook", chat.LatestMessageForGroup("kitchen")!.ChatBody);
        chat.MarkRoomAsRead("ann");
        chat.MarkRoomAsRead("kitchen");
        Assert.False(chat.AnyPrivateHasUnread());
        rig.Network.Run(6);
        Assert.StartsWith("""{"LastReads":{"ann":""", File.ReadAllText(rig.Network.PathOf("chat/me.json")));
    }

    [Theory]
    [InlineData(5)]
    [InlineData(30)]
    [InlineData(3652)]
    public void A_line_is_new_also_after_an_evening_with_a_clock_that_was_ahead(int days)
    {
        var direct = ChatConstants.DirectChatMessagesKey("me");
        rig.Network.Clock.Advance(days * 86400.0);
        var ahead = Private("a", "what day is it?", "ann");
        Keep(direct, ahead);
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        chat.MarkRoomAsRead("ann");
        rig.Network.Run(6);

        rig.Network.Clock.Advance(-days * 86400.0);
        Keep(direct, ahead, Private("b", "ah, that one", "ann"));
        var later = CreateChat();
        rig.Network.Await(later.InitializeOnEntryAsync(default));
        Assert.Equal(1, later.RoomUnread(ChatRoomType.DirectChat, "ann"));
        later.MarkRoomAsRead("ann");
        Assert.Equal(0, later.RoomUnread(ChatRoomType.DirectChat, "ann"));
    }

    /// <summary>This device's clock is some minutes away from the server's.</summary>
    [Theory]
    [InlineData(180)]
    [InlineData(-180)]
    public void What_was_read_stays_read_and_the_next_line_is_new_whatever_the_clock_says(int ahead)
    {
        var direct = ChatConstants.DirectChatMessagesKey("me");
        Keep(direct, Private("a", "there you are", "ann", -ahead));
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        Assert.Equal(1, Unread(chat));
        chat.MarkRoomAsRead("ann");
        Assert.Equal(0, Unread(chat));
        rig.Network.Run(6);
        Send(CacheAndStreamConstants.DirectToUserStreamKey("me"), Private("b", "and?", "ann", 10 - ahead));
        rig.Network.Until(() => Unread(chat) == 1);

        var later = CreateChat();
        rig.Network.Await(later.InitializeOnEntryAsync(default));
        Assert.Equal(0, Unread(later));

        static int Unread(ChatService chat) => chat.RoomUnread(ChatRoomType.DirectChat, "ann");
    }

    [Fact]
    public void A_house_has_no_news_from_before_the_player_moved_in()
    {
        var now = CommonUtils.UnixTimeSeconds();
        Keep(ChatConstants.GuildRoomKey("house"), Message("a", "soup", seconds: -60), Message("b", "welcome", seconds: 10));
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        rig.Tell(new() { Guilds = [new() { Gid = "house", Members = new() { ["me"] = new() { JoinUTX = now } } }] });
        rig.Network.Until(() => House.Length == 2);
        Assert.Equal(1, chat.Unread);
    }

    private string?[] Bodies => BodiesIn(ChatRoomType.Shard);
    private string?[] House => BodiesIn(ChatRoomType.Guild);

    private string?[] BodiesIn(ChatRoomType room) => [.. (chat.HistoryForType(room, null)?.Messages ?? []).Select(static x => x.ChatBody)];

    private static ChatMessage Message(string id, string text, string from = "ann", int seconds = 1) =>
        new() { Id = id, ChatBody = text, Source = from, SourceName = from, Utx = CommonUtils.UnixTimeSeconds() + seconds };

    [Fact]
    public void Neighbours_are_read_in_the_players_language_and_players_as_they_wrote()
    {
        rig.Network.Await(chat.InitializeOnEntryAsync(default));
        foreach (var key in new[] { "Talk/Deed.Floor.0", "Talk/Later" })
        {
            var line = Message(key, "rowan is on floor 20", "neighbour");
            (line.ChatBodyLocalizationKey, line.ChatBodyArgs) = (key, [nameof(Handwriting.WithoutStop), "Rowan.", "20"]);
            Send(school, line);
        }
        // An older server's text named nobody here.
        var former = Message("short", "Good to have you here.", "neighbour");
        (former.ChatBodyLocalizationKey, former.ChatBodyArgs) = ("Talk/Deed.Floor.0", [nameof(Handwriting.AsWritten), "Rowan"]);
        Send(school, former);
        Send(school, Message("c", "Hello."));
        rig.Network.Until(() => Bodies.Length == 4);
        Assert.Equal(["Rowan.님 20층 갔네요", "rowan is on floor 20", "Good to have you here.", "Hello."], Bodies);
    }

    public class Korean : DispatchProxy
    {
        protected override object? Invoke(MethodInfo? method, object?[]? args) => args?[0] switch
        {
            "Talk/Deed.Floor.0" => "{1}님 {2}층 갔네요.",
            // What no table has is answered by its own name.
            "Talk/Later" => "Later",
            _ => null,
        };
    }

    private static ChatMessage Private(string id, string text, string from, int seconds = 1)
    {
        var message = Message(id, text, from, seconds);
        message.GroupMembers = new() { [from] = from, ["me"] = "me" };
        return message;
    }

    private void Keep(string room, params ChatMessage[] messages) =>
        live.Values[$"{Constants.CHAT_CACHE_NAME} {LivePaths.List} {room}{ChatConstants.MESSAGES_SUFFIX}"] =
            new() { Hit = true, Items = [.. messages.Select(static x => CommonUtils.SerializeBinary(x))] };

    private void Send(string topic, ChatMessage message) => live.Clients[0].Streams.Find(x => x.Topic == topic).Stream.Writer.TryWrite(
        new() { Bytes = CommonUtils.SerializeBinary(new StreamPacket { ChatStreamPacket = new() { Message = message } }), Number = ++number });

    private sealed class Listener : IChatListener
    {
        public List<string> Heard { get; } = [];

        public bool ShowsPrivateTalks { get; set; } = true;

        public void OnChatMessage(ChatMessage message, ChatVariable? variable, string topic) => Heard.Add($"message {message.ChatBody}");

        public void OnChatVariable(ChatVariable variable, string topic) { }

        public void OnChatHistory(ChatHistory history, string room) { }

        public void OnChatTyping(string uid, string? group, string topic, bool isDirect) => Heard.Add($"typing {uid}");

        public void OnChatMessageSending(LocalChatMessage message, string topic) => Heard.Add($"sending {message.ChatBody}");

        public void OnChatMessageSent(LocalChatMessage localMessage, ChatMessage message, ChatVariable? variable, string topic) =>
            Heard.Add($"sent {message.ChatBody}");

        public void OnChatMessageError(LocalChatMessage message, string topic) => Heard.Add($"error {message.ChatBody}");

        public void OnChatMessageForgotten(string id) => Heard.Add($"forgotten {id}");
    }
}
