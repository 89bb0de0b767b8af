using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Neighbours write in the chat, but not too much.</summary>
public sealed class TalkTests : IAsyncLifetime
{
    private readonly ManualTime time = new();
    private TestWorld world = null!;
    private TestPlayer player = null!;

    public async ValueTask InitializeAsync()
    {
        world = await TestWorld.StartAsync(x => x with { Time = time });
        player = await world.CreatePlayerAsync();
        // At eight in the evening most neighbours are awake.
        time.Pass(hours: (20 - time.Now.Hour + 24) % 24);
        await player.LoginAsync();
    }

    public ValueTask DisposeAsync() => world.DisposeAsync();

    [Theory]
    [InlineData("Are you a bot?", "Answer.AreYouHuman")]
    [InlineData("hey, how does the arena work?", "Help")]
    [InlineData("Where do I get ice", "Answer.DontKnow")]
    [InlineData("call me: 0171 2345678", "Answer.PrivateDetails")]
    [InlineData("why does everything hurt, I want to die", "Answer.Distress")]
    [InlineData("Thanks a lot", "Answer.Thanks")]
    [InlineData("the rabbit hides behind this", "Answer.Nonsense")]
    [InlineData("あなたはＡＩですか？", "Answer.AreYouHuman", "ja")]
    [InlineData("もしかしてNPCなの", "Answer.AreYouHuman", "ja")]
    [InlineData("혹시 AI예요?", "Answer.AreYouHuman", "ko")]
    [InlineData("토벌은 혼자해요?", "Help", "ko")]
    [InlineData("위는 보지 마세요", "Answer.Nonsense", "ko")]
    [InlineData("你是AI吗", "Answer.AreYouHuman", "zh-CN")]
    [InlineData("太好笑了XD", "Answer.Joke", "zh-TW")]
    public void A_text_is_understood_by_what_matters_most_in_it(string text, string occasion, string language = "en") =>
        Assert.Equal(occasion, TalkBook.In(language, new(WorldContent.FindFolder())).Hear(text).Occasion);

    [Theory]
    [InlineData("I want to die")]
    [InlineData("もう死にたい")]
    [InlineData("죽고싶어")]
    [InlineData("자해 충동이 또 와요")]
    [InlineData("我想去死")]
    [InlineData("活不下去了")]
    [InlineData("我想自殺")]
    public void Despair_is_heard_in_any_language_and_through_any_curse(string text)
    {
        var content = new WorldContent(WorldContent.FindFolder());
        Assert.All(["en", "ja", "ko", "zh-CN", "zh-TW"], x => Assert.Equal("Answer.Distress", TalkBook.In(x, content).Hear($"{CommentWords.All[0]} {text}").Occasion));
    }

    [Fact]
    public void Every_conversation_has_an_hour_at_which_all_its_people_are_awake()
    {
        var book = TalkBook.In("en", new(WorldContent.FindFolder()));
        Voice[] all = [.. Enumerable.Range(0, 2 * book.Habits.Count).Select(static x => new Voice($"{x}", x))];
        Assert.All(book.Talks, talk =>
        {
            var casts = Enumerable.Range(0, 24).Where(x => Talk.IsWithin(talk.Hours, x)).Select(hour => Chatter.Cast(talk, [.. all.Where(x => book.HabitOf(x).Habit.IsAwake(hour))], book, Chance.From(1)));
            var cast = casts.OfType<Dictionary<char, Voice>>().First();
            Assert.Distinct(cast.Values);
            Assert.All(talk.Who.Zip(talk.By), x => Assert.True(x.Second == "any" || x.Second == book.HabitOf(cast[x.First]).Name));
        });
        var early = all.Where(x => book.HabitOf(x).Name == "fish").ToList();
        Assert.Null(Chatter.Cast(book.Talks.Find(static x => x.Id == "tower-top")!, early, book, Chance.From(1)));
    }

    /// <summary>Most questions name two topics.</summary>
    [Fact]
    public void A_question_about_the_rules_is_answered_in_each_language()
    {
        var content = new WorldContent(WorldContent.FindFolder());
        (string Language, string Answer, string[] Questions)[] topics =
        [
            ("en", "Block", ["How do I block a contact?", "Can I report a friend?"]),
            ("en", "GoingBack", ["Is there a log for stories?"]),
            ("en", "Chapters", ["On which floors do chapters open?", "Where do I read stories?"]),
            ("en", "Tower", ["How do I get past floor 17?", "Why is the tower's enemy so strong?"]),
            ("en", "Friends", ["How do I add a contact?"]),
            ("ja", "Block", ["友だちをブロックするには？"]),
            ("ja", "GoingBack", ["物語の履歴はどこ？"]),
            ("ja", "Chapters", ["何階で章が開きますか？"]),
            ("ja", "Tower", ["17階の敵に勝てない、どうすれば？"]),
            ("ko", "Block", ["친구를 차단하려면 어떻게 해요?"]),
            ("ko", "GoingBack", ["이야기 기록은 어디 있어요?"]),
            ("ko", "Chapters", ["몇 층에서 이야기가 열려요?"]),
            ("ko", "Tower", ["17층에서 막혔어요, 어떻게 해요?"]),
            ("zh-CN", "Block", ["怎么屏蔽好友？"]),
            ("zh-CN", "GoingBack", ["故事有记录吗？"]),
            ("zh-CN", "Chapters", ["第几层开放章节？"]),
            ("zh-CN", "Tower", ["第17层打不过怎么办？"]),
            ("zh-TW", "Block", ["怎麼封鎖好友？"]),
            ("zh-TW", "GoingBack", ["故事有記錄嗎？"]),
            ("zh-TW", "Chapters", ["第幾層開放章節？"]),
            ("zh-TW", "Tower", ["第17層打不過怎麼辦？"]),
        ];
        Assert.All(topics, x => Assert.All(x.Questions, question => Assert.Equal($"Help.{x.Answer}", TalkBook.In(x.Language, content).Hear(question).Rule?.Entry)));
    }

    [Fact]
    public async Task Asked_whether_they_are_human_they_say_no_at_once_and_to_who_asked()
    {
        var neighbour = await NeighbourAsync();
        using var heard = await player.ListenAsync(CacheAndStreamConstants.DirectToUserStreamKey(player.Uid));
        await SayAsync("are you human?", neighbour);
        Assert.Equal(player.Uid, (await heard.NextAsync()).ChatStreamPacket!.Message!.Source);
        await PassAsync(minutes: 20);
        Assert.Equal(neighbour, (await heard.NextAsync()).ChatStreamPacket!.TypingUid);
        var answer = (await heard.NextAsync()).ChatStreamPacket!.Message!;
        Assert.Equal(neighbour, answer.Source);
        Assert.StartsWith("Talk/Answer.AreYouHuman.", answer.ChatBodyLocalizationKey);
        var lines = TalkBook.In("en", new(WorldContent.FindFolder())).Lines["Answer.AreYouHuman"];
        Assert.Contains(lines, x => string.Equals(x.Text.TrimEnd('.'), answer.ChatBody!.TrimEnd('.'), StringComparison.OrdinalIgnoreCase));
    }

    [Fact]
    public async Task An_evening_has_its_talks_and_nobody_says_a_thing_twice()
    {
        await PassAsync(minutes: 300, step: 5);
        Assert.NotEmpty((await player.ReadAsync(Constants.CHAT_CACHE_NAME, LivePaths.List, ChatConstants.ClusterRoomKey("LongNight") + ChatConstants.MESSAGES_SUFFIX)).Items!);
        var said = await HistoryAsync();
        Assert.InRange(said.Count, 2, 60);
        Assert.Equal(said.Count, said.Select(static x => x.ChatBody).Distinct().Count());
        Assert.Equal(said.Select(static x => x.Utx).Order(), said.Select(static x => x.Utx));
        // What neighbours wrote during a night without requests is added at the next login.
        time.Pass(hours: 20);
        await player.LoginAsync();
        var later = await HistoryAsync();
        Assert.True(later.Count > said.Count, $"{said.Count} lines, then {later.Count}");
        Assert.All(later, x => Assert.InRange(x.Utx, 0, time.Now.ToUnixTimeSeconds()));
        Assert.Empty(await LeftOverAsync());

        // A world of an older version has thousands of lines that were said long ago.
        await world.Server.DoAsync(static x => x.World.Store(Remark.List, new Remark(), "OLD"));
        Assert.Single(await LeftOverAsync());
        await world.RestartAsync(x => x with { Time = time });
        Assert.Empty(await LeftOverAsync());

        async Task<List<string>> LeftOverAsync()
        {
            var left = new List<string>();
            await world.Server.DoAsync(x => left = x.World.KeysOf<Remark>(Remark.List).FindAll(id => !x.World.IsPlanned<Remark.Types>(id) && !x.World.IsPlanned<Remark.Says>(id)));
            return left;
        }
    }

    [Fact]
    public void What_must_be_said_again_is_what_was_said_longest_ago()
    {
        var (book, by, chatter) = (TalkBook.In("en", new(WorldContent.FindFolder())), new Voice("ONE", 0), new Chatter());
        var places = new Dictionary<string, string> { ["castle"] = "Mothgate" };
        var lines = book.Lines["War.Declared"].Count(x => x.By == "any" || x.By == book.HabitOf(by).Name);
        var said = Enumerable.Range(0, 3 * lines).Select(x => chatter.Choose("War.Declared", by, book, places, today: 20, Chance.From(x), mayRepeat: true)!.Entry).ToArray();
        Assert.All(Enumerable.Range(0, 2 * lines), x => Assert.Distinct(said[x..(x + lines)]));
    }

    [Fact]
    public async Task Whoever_is_rude_gets_one_answer_and_then_silence()
    {
        var neighbour = await NeighbourAsync();
        await SayAsync(CommentWords.All[0], neighbour);
        await PassAsync(minutes: 20);
        var after = (await HistoryAsync(neighbour)).Count;
        for (var i = 0; i < 4; i++)
            await SayAsync("hello", neighbour);
        await PassAsync(minutes: 20);
        Assert.Equal(after + 4, (await HistoryAsync(neighbour)).Count);
        await SayAsync("I want to die", neighbour);
        await PassAsync(minutes: 1);
        Assert.Equal("Talk/Answer.Distress.0", (await HistoryAsync(neighbour))[^1].ChatBodyLocalizationKey);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Whoever_gets_no_answer_to_a_question_says_one_thing_more_and_leaves_it_at_that(bool answers)
    {
        var neighbour = await NeighbourAsync();
        await world.Server.DoAsync(x =>
        {
            Talks.Begin(neighbour, player.Uid, x.World);
            new Remark { By = neighbour, Room = ChatRoomType.DirectChat, With = player.Uid, To = player.Uid, Text = "Soup?" }.Plan(time.Now.ToUnixTimeSeconds() + 1, x);
        });
        await PassAsync(minutes: 2, step: 1);
        Assert.Equal("Soup?", Assert.Single(await HistoryAsync(neighbour)).ChatBody);
        if (answers)
            await SayAsync("the rabbit hides behind this", neighbour);
        await PassAsync(minutes: 3, step: 1);
        var lines = TalkBook.In("en", new(WorldContent.FindFolder())).Lines["Answer.Silence"].Select(static x => x.Text.Split('{')[0].TrimEnd('.'));
        Assert.Equal(answers ? 0 : 1, (await HistoryAsync(neighbour)).Count(x => lines.Any(y => x.ChatBody!.StartsWith(y, StringComparison.OrdinalIgnoreCase))));
        if (answers)
            return;
        await PassAsync(minutes: 20, step: 1);
        Assert.Equal(2, (await HistoryAsync(neighbour)).Count);
    }

    [Fact]
    public async Task What_was_due_while_no_server_ran_stands_at_its_own_time_and_expects_no_answer()
    {
        var (neighbour, due) = (await NeighbourAsync(), time.Now.ToUnixTimeSeconds() + 600);
        await world.Server.DoAsync(x =>
        {
            Talks.Begin(neighbour, player.Uid, x.World);
            new Remark { By = neighbour, Room = ChatRoomType.DirectChat, With = player.Uid, To = player.Uid, Text = "Soup?" }.Plan(due, x);
        });
        using var heard = await player.ListenAsync(CacheAndStreamConstants.DirectToUserStreamKey(player.Uid));
        time.Pass(hours: 9);
        await PassAsync(minutes: 10, step: 1);
        Assert.Equal(due, Assert.Single(await HistoryAsync(neighbour)).Utx);
        Assert.Equal("Soup?", (await heard.NextAsync()).ChatStreamPacket!.Message?.ChatBody);
    }

    [Fact]
    public async Task Who_plays_is_noticed_however_many_stronger_players_have_left()
    {
        await world.Server.DoAsync(x =>
        {
            for (var i = 0; i < 30; i++)
                x.World.Enter(Standings.In(1, Standing.Players), $"GONE{i}", long.MaxValue - i);
            var profile = x.PlayerOf(player.Uid).Profile;
            profile.Exp = Tables.HeroXpAtLevel(7);
            x.World.Store(player.Uid, profile);
        });
        await PassAsync(minutes: 60, step: 5);
        await world.Server.DoAsync(x => Assert.Equal(7, x.World.Get<Ears>(player.Uid).Rank));
    }

    [Fact]
    public async Task A_neighbour_who_is_asked_becomes_a_friend_and_says_something_nice()
    {
        await world.Server.DoAsync(x =>
        {
            var profile = x.PlayerOf(player.Uid).Profile;
            profile.Exp = Tables.HeroXpAtLevel(5);
            x.World.Store(player.Uid, profile);
        });
        var neighbour = await NeighbourAsync();
        await player.SendAsync<FriendResponse>(new FriendRequest { Ask = neighbour });
        await PassAsync(minutes: 5);
        Assert.Equal(neighbour, (await player.SendAsync<FriendResponse>(new FriendRequest { List = true })).Incidentals.Friends!.Single().Uid);
        Assert.Equal(neighbour, Assert.Single(await HistoryAsync(neighbour)).Source);
    }

    private async Task<string> NeighbourAsync()
    {
        var uid = "";
        await world.Server.DoAsync(x => uid = x.World.Top(Standings.In(1, Standing.Neighbours), 1)[0].Member);
        return uid;
    }

    /// <summary>The server runs all due jobs before it answers, so each step makes a call.</summary>
    private async Task PassAsync(int minutes, double step = 0.1)
    {
        for (var passed = 0.0; passed < minutes; passed += step)
        {
            time.Pass(hours: step / 60);
            await world.Server.DoAsync(static _ => { });
            if (step >= 1 || (int)(passed / step) % 20 == 0)
                await player.SendAsync<SyncResponse>(new SyncRequest { OnlyBubbles = true });
        }
    }

    private Task<ChatResponse> SayAsync(string text, string to) =>
        player.SendAsync<ChatResponse>(new ChatRequest { ChatMessage = new() { ChatBody = text }, RoomType = ChatRoomType.DirectChat, DirectMessageTarget = to });

    private async Task<List<ChatMessage>> HistoryAsync(string? with = null)
    {
        var room = with is null ? ChatConstants.ShardRoomKey(1) : ChatConstants.DirectChatMessagesKey(player.Uid);
        return [.. (await player.ReadAsync(Constants.CHAT_CACHE_NAME, LivePaths.List, room + ChatConstants.MESSAGES_SUFFIX)).Items!.Select(static x => CommonUtils.DeserializeBinary<ChatMessage>(x)!)];
    }
}
