using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

public sealed class CommentTests
{
    private readonly ManualTime time = new();

    [Fact]
    public async Task A_thread_is_alive_and_everybody_changes_only_their_own_posts()
    {
        await using var world = await TestWorld.StartAsync(x => x with { Time = time });
        var (me, other) = (await world.CreatePlayerAsync(), await world.CreatePlayerAsync());
        time.Pass(hours: 0.1);
        var first = await me.AskAsync<CommentsResponse>(new CommentsRequest { ListComments = true, StoryID = "Pro", CommentsCount = true });
        Assert.InRange(first.CommentsCount, 3, 8);
        Assert.All(first.Comments!, x => Assert.True(x.Username!.Length > 0 && x.Text!.Length > 0 && x.Utx < time.Now.ToUnixTimeSeconds()));

        // Comments on this story come from the texts written for it.
        var bird = new WorldContent(WorldContent.FindFolder()).Neighbours.Texts["en"].CommentsOn["Wednesday"];
        Assert.All((await me.AskAsync<CommentsResponse>(new CommentsRequest { ListComments = true, StoryID = "Wednesday" })).Comments!,
            x => Assert.Contains(x.Text!, bird));

        var mine = (await me.AskAsync<CommentsResponse>(new CommentsRequest { PostComment = true, StoryID = "Pro", Text = " The lamp knew.\n" })).CreatedID;
        var reply = (await other.AskAsync<CommentsResponse>(new CommentsRequest { PostReply = true, CommentID = mine, Text = "It always does." })).CreatedID;
        await other.AskAsync(new CommentsRequest { VoteComment = 1, CommentID = mine });
        await other.AskAsync(new CommentsRequest { VoteComment = 1, CommentID = mine });
        Assert.Equal(1, (await other.AskAsync<CommentsResponse>(new CommentsRequest { MyVotes = true })).MyCommentVotes![mine]);
        var shown = (await other.AskAsync<CommentsResponse>(new CommentsRequest { ListComments = true, StoryID = "Pro", SortByAge = true })).Comments![0];
        Assert.Equal((mine, "The lamp knew.", 1, 1, me.Uid), (shown.ID, shown.Text, shown.ReplyCount, shown.UpVotes, shown.Uid));

        var rude = (await other.AskAsync<CommentsResponse>(new CommentsRequest
        {
            PostComment = true, StoryID = "Pro",
            Text = "It's bullshit, and it's hot."
        })).CreatedID;
        Assert.Equal("It's ********, and it's hot.",
            (await me.AskAsync<CommentsResponse>(new CommentsRequest { ListComments = true, StoryID = "Pro", SortByAge = true })).Comments!.Single(
                x => x.ID == rude).Text);
        await other.AskAsync(new CommentsRequest { DeleteComment = true, StoryID = "Pro", CommentID = rude });

        Assert.Equal("NotAllowed", await other.RefusedAsync(new CommentsRequest { DeleteComment = true, CommentID = mine }));
        Assert.Equal("NotAllowed", await other.RefusedAsync(new CommentsRequest { EditComment = 1, CommentID = mine, Text = "No." }));
        Assert.Equal("CommentDeleted", await me.RefusedAsync(new CommentsRequest { EditComment = 1, CommentID = reply, Text = "A reply is no comment." }));
        Assert.Equal("TextTooLong", await me.RefusedAsync(new CommentsRequest { PostComment = true, StoryID = "Pro", Text = new('x', 501) }));
        Assert.Equal("NotFound", await me.RefusedAsync(new CommentsRequest { ListComments = true, StoryID = "Boiler" }));
        time.Pass(hours: 1);
        Assert.Equal("CommentTooOld", await me.RefusedAsync(new CommentsRequest { EditComment = 1, CommentID = mine, Text = "Late." }));

        await me.AskAsync(new CommentsRequest { DeleteComment = true, StoryID = "Pro", CommentID = mine });
        Assert.Equal("ReplyDeleted", await other.RefusedAsync(new CommentsRequest { VoteReply = 1, ReplyID = reply }));
        Assert.Equal(first.CommentsCount,
            (await me.AskAsync<CommentsResponse>(new CommentsRequest { ListComments = true, StoryID = "Pro", CommentsCount = true })).CommentsCount);
    }

    /// <summary>The game takes an empty page for the end.</summary>
    [Fact]
    public async Task Whoever_is_left_out_takes_no_page_from_others_and_an_erased_account_leaves_nothing()
    {
        await using var world = await TestWorld.StartAsync(x => x with { Time = time });
        var (me, rude, late) = (await world.CreatePlayerAsync(), await world.CreatePlayerAsync(), await world.CreatePlayerAsync());
        var mine = (await me.AskAsync<CommentsResponse>(new CommentsRequest { PostComment = true, StoryID = "Pro", Text = "The lamp knew." })).CreatedID;
        time.Pass(hours: 0.1);
        for (var i = 0; i < 40; i++)
            await rude.AskAsync(new CommentsRequest { PostComment = true, StoryID = "Pro", Text = "Me!" });
        await me.SendAsync<ChatResponse>(new ChatRequest { BlockUser = rude.Uid });
        Assert.Equal(mine, (await ReadAsync(me))[0].ID);
        Assert.Equal(rude.Uid, (await ReadAsync(late))[0].Uid);

        await rude.AskAsync(new CommentsRequest { PostReply = true, CommentID = mine, Text = "Me, too!" });
        await world.SendAsync<AccountsResponse>(new AccountsRequest { RestoreCode = rude.RestoreCode, Erase = true });
        time.Pass(hours: 24 * 8);
        await late.LoginAsync();
        Assert.Equal((mine, 0), ((await ReadAsync(late))[0].ID, (await ReadAsync(late))[0].ReplyCount));
        await world.Server.DoAsync(x => Assert.DoesNotContain(x.World.All<Post>("posts").Values, y => y.Uid == rude.Uid));

        async Task<List<StoryComment>> ReadAsync(TestPlayer reader) =>
            (await reader.AskAsync<CommentsResponse>(new CommentsRequest { ListComments = true, StoryID = "Pro", SortByAge = true })).Comments!;
    }

    [Fact]
    public async Task Only_others_can_be_reported_and_blocked()
    {
        await using var world = await TestWorld.StartAsync(x => x with { Time = time });
        var (me, other) = (await world.CreatePlayerAsync(), await world.CreatePlayerAsync());
        await other.AskAsync(new CommentsRequest { PostComment = true, StoryID = "Pro", Text = "Hello!" });
        Assert.Equal([other.Uid], await BlockAsync(new() { BlockUser = other.Uid, ListBlockedUsers = true }));
        Assert.Empty((await me.AskAsync<CommentsResponse>(new CommentsRequest { ListComments = true, StoryID = "Pro" })).Comments!);
        Assert.Empty((await BlockAsync(new() { UnblockUser = other.Uid, ListBlockedUsers = true }))!);
        Assert.Single((await me.AskAsync<CommentsResponse>(new CommentsRequest { ListComments = true, StoryID = "Pro" })).Comments!);
        Assert.Null(await BlockAsync(new() { BlockUser = me.Uid, ListBlockedUsers = true }));

        Assert.Null(await ReportAsync(other.Uid));
        Assert.Equal("NotAllowed", await ReportAsync(me.Uid));
        Assert.Equal("NotFound", await ReportAsync("nobody"));

        async Task<HashSet<string>?> BlockAsync(ChatRequest request) => (await me.SendAsync<ChatResponse>(request)).BlockedUsers;

        async Task<string?> ReportAsync(string uid) => (await me.SendAsync<UserSettingsResponse>(new UserSettingsRequest { Report = uid })).ExpectedErrorKey;
    }
}
