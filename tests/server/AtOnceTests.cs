/*
 * Sends requests of eight players to one test server at the same moment and checks that no update
 * is lost or applied twice. xUnit makes a new instance for each test, so InitializeAsync starts a
 * fresh world with its players every time. The tests start the competing requests together, await
 * them with Task.WhenAll and only then read the stored state through DoAsync.
 */
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Requests of several players at the same moment have the same result as one after the other.</summary>
public sealed class AtOnceTests : IAsyncLifetime
{
    /// <summary>
    /// Even, so that i ^ 1 and Chunk(2) find a partner for everybody, and greater than the last
    /// arena round, 4, so that nobody challenges himself.
    /// </summary>
    private const int People = 8;

    private readonly ManualTime time = new();
    private readonly List<TestPlayer> players = [];
    private TestWorld world = null!;

    public async ValueTask InitializeAsync()
    {
        world = await TestWorld.StartAsync(x => x with { Time = time });
        while (players.Count < People)
            players.Add(await world.CreatePlayerAsync());
    }

    public ValueTask DisposeAsync() => world.DisposeAsync();

    [Fact]
    public async Task What_one_wins_in_the_arena_another_loses()
    {
        await world.Server.DoAsync(call => players.ForEach(x => call.World.Enter(Arena.ListOf(call.PlayerOf(x.Uid)), x.Uid, call.Content.Arena.FirstScore)));
        for (var round = 1; round < 5; round++)
        {
            time.Pass(hours: 0.01);
            await world.Server.DoAsync(call =>
            {
                foreach (var player in players)
                {
                    // Offers and refills are stored anew each round, so that no challenge hangs on
                    // what an earlier round has used up.
                    call.World.Store(player.Uid, new ArenaState { Offered = [.. players.Select(static x => x.Uid)] });
                    call.World.Store(player.Uid, Refills.Full(call.Content.Refills, call.Now, call.Content.NextDayOn(1, call.Now)));
                }
            });
            // In round 2 player 7 challenges (7 + 2) % 8 = 1: each player attacks once and is
            // attacked once per round.
            var answers =
                await Task.WhenAll(players.Select((x, i) => x.SendAsync<ArenaResponse>(new ArenaRequest { Challenge = players[(i + round) % People].Uid })));
            Assert.All(answers, static x => Assert.NotNull(x.Replay));

            await world.Server.DoAsync(call =>
            {
                // Points only change hands, so the sum over all players must stay what it was at
                // the start.
                Assert.Equal(People * call.Content.Arena.FirstScore, players.Sum(x => call.World.ValueIn(Arena.ListOf(call.PlayerOf(x.Uid)), x.Uid)));
                // One replay as attacker and one as defender make two per round.
                Assert.All(players, x => Assert.Equal(2 * round, KeptReplays.Of(x.Uid, ReplayType.Arena, call.World).Count));
            });
        }
    }

    [Fact]
    public async Task Who_ask_each_other_are_friends()
    {
        // Pairs 0 with 1, 2 with 3 and so on. Both sides ask at once, and no request may stay open
        // beside the friendship.
        await Task.WhenAll(players.Select((x, i) => x.SendAsync<FriendResponse>(new FriendRequest { Ask = players[i ^ 1].Uid })));

        await world.Server.DoAsync(call => Assert.All(players.Index(), x =>
        {
            var mine = Friendships.Of(x.Item.Uid, call.World);
            Assert.Equal(players[x.Index ^ 1].Uid, Assert.Single(mine.Friends).Uid);
            Assert.Empty(mine.Requests.Select(static x => x.Uid).Concat(mine.Asked));
        }));
    }

    /// <summary>The last member leaves while another player joins: either the house has ended, or it is the new member's.</summary>
    [Fact]
    public async Task Nobody_moves_into_a_house_that_has_ended()
    {
        foreach (var pair in players.Chunk(2))
        {
            await pair[0].AskAsync(new GuildCommandRequest { GuildCreateName = $"Lamp {players.IndexOf(pair[0])}" });
            var house = (await pair[0].AskAsync<GuildCommandResponse>(new GuildCommandRequest { GuildUpdateSettings = new() { AutoAccept = true } })).GID;
            await Task.WhenAll(pair[0].SendAsync<GameResponse>(new GuildCommandRequest { GuildQuit = true }),
                pair[1].SendAsync<GameResponse>(new GuildCommandRequest { GuildJoin = house }));

            await world.Server.DoAsync(call =>
            {
                var home = call.PlayerOf(pair[1].Uid).Profile.Gid;
                Assert.Null(call.PlayerOf(pair[0].Uid).Profile.Gid);
                // A null home means the join found no house, which must then be gone or empty;
                // otherwise the joiner is its only member.
                Assert.Equal(home is null ? [] : [pair[1].Uid], House.Of(house, call.World)?.Members?.Keys.ToArray() ?? []);
            });
        }
    }
}
