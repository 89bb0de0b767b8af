/*
 * Checks that changes to a house, its chat room and friendships reach the players concerned and
 * nobody else who is tested. FoundAsync sets up the house ATTIC directly in the world through
 * Server.DoAsync, and the tests change it the same way. The players then learn of it by SyncAsync,
 * by a new login or by listening to a topic. A sync hands over a change once, so the order and
 * number of syncs matter.
 */
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Data that several players share, and which players get its changes.</summary>
public sealed class SharedTests
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so no test sees time that another
    /// one has passed.
    /// </summary>
    private readonly ManualTime time = new();

    [Fact]
    public async Task Everybody_in_a_house_hears_of_it_and_who_leaves_hears_that_it_is_gone()
    {
        await using var world = await TestWorld.StartAsync(x => x with { Time = time });
        var (head, member) = (await world.CreatePlayerAsync(), await world.CreatePlayerAsync());
        await FoundAsync(world, head, member);

        Assert.Equal(2, HouseIn(await SyncAsync(member)).MemberCount);
        // The sync just before has already delivered the house, so this one has no news of it. The
        // login that follows sends it again in full.
        Assert.Null((await SyncAsync(member)).Guilds);
        Assert.Equal("Attic", HouseIn((await member.LoginAsync()).Incidentals).Name);
        await world.Server.DoAsync(x => Residence.Leave(head.Uid, x.World));
        var news = await SyncAsync(head);
        // Whoever leaves gets a deletion entry under their own Uid, with the house's Gid as SK,
        // instead of an updated house.
        Assert.Equal(("GuildItem", head.Uid, "ATTIC"), (news.DeletedThings!.Single().Name, news.DeletedThings![0].Uid, news.DeletedThings[0].SK));
        Assert.Null(news.Guilds);
        // The member was a Knight and becomes GrandMaster because the head has left.
        Assert.Equal(GuildRole.GrandMaster, HouseIn(await SyncAsync(member)).Members![member.Uid].Role);
    }

    [Fact]
    public async Task A_house_is_heard_by_those_who_live_there_and_falls_silent_for_whoever_leaves()
    {
        await using var world = await TestWorld.StartAsync(x => x with { Time = time });
        var (head, member, stranger) = (await world.CreatePlayerAsync(), await world.CreatePlayerAsync(), await world.CreatePlayerAsync());
        await FoundAsync(world, head, member);
        var topic = ChatConstants.GuildRoomKey("ATTIC");
        var room = new Room(topic, 100, 3600, false, topic);
        // Only those who live in the house may listen, so the attempt itself must fail for the
        // stranger.
        await Assert.ThrowsAnyAsync<Exception>(() => stranger.ListenAsync(topic));
        using var heard = await member.ListenAsync(topic);
        using var own = await head.ListenAsync(topic);

        await world.Server.DoAsync(x => x.Post(room, "Anybody here?", new() { Ping = "first" }));
        Assert.Equal("first", (await heard.NextAsync()).Ping);
        // Leaving and posting happen in one call, in this order, so the second message is posted
        // when the member is already out. Their connection ends with a notice instead of that
        // message, while the head receives both.
        await world.Server.DoAsync(x =>
        {
            Residence.Leave(member.Uid, x.World);
            x.Post(room, "Alone at last.", new() { Ping = "second" });
        });
        Assert.Equal("This room is closed to you.", await heard.EndAsync());
        Assert.Equal(["first", "second"], [(await own.NextAsync()).Ping, (await own.NextAsync()).Ping]);
    }

    [Fact]
    public async Task An_erased_account_leaves_house_and_friends_and_an_empty_house_ends()
    {
        await using var world = await TestWorld.StartAsync(x => x with { Time = time });
        var (stays, leaves, asked) = (await world.CreatePlayerAsync(), await world.CreatePlayerAsync(), await world.CreatePlayerAsync());
        await FoundAsync(world, leaves);
        // The erased player gets one tie of each kind: a friend, an open request, a house with
        // nobody else in it and a message in its history.
        await world.Server.DoAsync(x =>
        {
            Friendships.Join(stays.Uid, leaves.Uid, x.World, x.Now);
            Friendships.Ask(leaves.Uid, asked.Uid, x.World, x.Now);
            x.Post(new(ChatConstants.GuildRoomKey("ATTIC") + ChatConstants.MESSAGES_SUFFIX, 10, 3600, true), new ChatMessage(), new());
        });
        // Seeing both ties first gives the empty lists below their meaning.
        Assert.Equal(leaves.Uid, (await SyncAsync(stays)).Friends!.Single().Uid);
        Assert.Equal(leaves.Uid, (await SyncAsync(asked)).FriendRequests!.Single().Uid);

        await world.SendAsync<AccountsResponse>(new AccountsRequest { RestoreCode = leaves.RestoreCode, Erase = true });
        // Eight days pass before anything is looked at, so the test does not show how soon the
        // erasure takes effect.
        time.Pass(hours: 8 * 24);
        Assert.Empty((await stays.LoginAsync()).Incidentals.Friends!);
        Assert.Empty((await asked.LoginAsync()).Incidentals.FriendRequests!);
        await world.Server.DoAsync(x =>
        {
            Assert.Null(x.World.Find<GuildIncidental>("ATTIC"));
            Assert.Null(x.World.ValueIn(Standings.In(1, Standing.HouseExp), "ATTIC"));
            Assert.Empty(x.World.History(ChatConstants.GuildRoomKey("ATTIC") + ChatConstants.MESSAGES_SUFFIX));
        });
    }

    private static Task FoundAsync(TestWorld world, params TestPlayer[] members) => world.Server.DoAsync(x =>
    {
        var house = new GuildIncidental { Gid = "ATTIC", Name = "Attic" };
        // The first player passed in becomes GrandMaster and the others become Knights, so the
        // order of the arguments matters.
        foreach (var member in members)
            Residence.Join(house, member.Uid, member == members[0] ? GuildRole.GrandMaster : GuildRole.Knight, x.World, x.Now);
    });

    private static GuildIncidental HouseIn(Incidentals news) => Assert.Single(news.Guilds!);

    private static async Task<Incidentals> SyncAsync(TestPlayer player) =>
        (await player.SendAsync<SyncResponse>(new SyncRequest { OnlyBubbles = true })).Incidentals;
}
