using Brindle.Battle;
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

public sealed class FightTests
{
    private static readonly WorldContent content = new(WorldContent.FindFolder());

    /// <summary>The game gets the replay as JSON and must see the same winner.</summary>
    [Fact]
    public async Task A_fight_goes_the_same_way_when_it_is_shown_again()
    {
        await using var open = await OpenWorld.CreateAsync(content);
        open.World.Store("THEM", new UserDataIncidental { Uid = "THEM", Shard = 1, CustomName = "Odo" });
        var call = open.Call;
        var (me, them) = (call.Player, call.PlayerOf("THEM"));
        me.Receive(new() { Mobs = ["CharTobAcademy", "CharWesAcademy", "CharOstAcademy"] });
        them.Receive(new() { Mobs = ["CharMaxAcademy", "CharEmiAcademy", "CharFinAcademy"] });
        me.Lineups.PlatoonPages = new()
        {
            [2] = new()
            {
                Platoons = new()
                {
                    [0] = new() { Mobs = ["CharWesAcademy"] },
                    [3] = new() { Mobs = ["CharTobAcademy", "CharSomebody"] }, [4] = new() { Mobs = ["CharOstAcademy"] }
                }
            }
        };
        me.Lineups.PlatoonTypeToPage = new() { [PlatoonType.Arena] = 2 };

        var lineup = me.Lineup(PlatoonType.Arena);
        Assert.Equal(["CharWesAcademy", "CharTobAcademy"], lineup.Select(x => x.ModelType));
        Assert.Empty(me.Lineup(PlatoonType.Main));

        for (var i = 0; i < 12; i++)
        {
            var replay = call.Fight(FightSide.Of(me, lineup, open.World), FightSide.Of(them, them.StrongestCharacters(24), open.World), ReplayType.Arena);
            var sent = CommonUtils.Deserialize<ServerBattleConfig>(CommonUtils.Serialize(replay.Config!))!;
            Assert.Equal(replay.Winner, Fights.Decide(sent, content) ?? them.Uid);
            Assert.Equal("Odo", sent.P2Name);
            KeptReplays.Keep(replay, open.World, me.Uid, them.Uid);
        }
        Assert.Equal(10, KeptReplays.Of(me.Uid, ReplayType.Arena, open.World).Count);
        Assert.Equal(10, open.World.All<ReplayDesc>("replays").Count);
        KeptReplays.DropAll(me.Uid, open.World);
        Assert.Equal(10, KeptReplays.Of(them.Uid, ReplayType.Arena, open.World).Count);
        KeptReplays.DropAll(them.Uid, open.World);
        Assert.Empty(open.World.All<ReplayDesc>("replays"));
        // Neighbours keep none of their own.
        open.World.Store(them.Uid, new Neighbour());
        KeptReplays.Keep(call.Fight(FightSide.Of(them, lineup, open.World), FightSide.Of(them, lineup, open.World), ReplayType.Arena),
            open.World, them.Uid, them.Uid);
        Assert.Empty(open.World.All<ReplayDesc>("replays"));
        Assert.Equal("NoPlatoonsToUse",
            Assert.Throws<Refusal>(() => call.Fight(FightSide.Of(me, [], open.World), FightSide.Of(them, lineup, open.World), ReplayType.Arena)).Key);
    }

    /// <summary>
    /// Compares all turns and characters, with equipment and relationships: in the server's fight, in the replay sent to the game and in the one kept.
    /// </summary>
    [Fact]
    public async Task A_kept_fight_has_the_same_turns_and_people_as_the_fight()
    {
        await using var world = await TestWorld.StartAsync(static x => x with { PlayerStart = "SamplePlayer" });
        var player = await world.CreatePlayerAsync();
        var offer = await player.SendAsync<ArenaResponse>(new ArenaRequest { GetTargets = true });
        var shown = (await player.SendAsync<ArenaResponse>(new ArenaRequest { Challenge = offer.UserRows![0].Uid })).Replay!;
        var kept = (await player.SendAsync<ArenaResponse>(new ArenaRequest { Replays = true })).Replays![^1];
        Assert.Equal(Tell(shown.Config!), Tell(kept.Config!));
        Assert.Equal(shown.Winner, kept.Winner);

        await world.Server.DoAsync(call =>
        {
            var me = call.PlayerOf(player.Uid);
            foreach (var place in call.World.Top(Standings.In(me.Profile.Shard, Standing.Arena), 40).Where(x => x.Member != me.Uid))
            {
                var them = call.PlayerOf(place.Member);
                var fight = call.Fight(FightSide.Of(me, me.Lineup(PlatoonType.Arena), call.World),
                    FightSide.Of(them, them.Defenders(PlatoonType.Arena), call.World), ReplayType.Arena);
                var sent = CommonUtils.DeserializeBinary<ReplayDesc>(CommonUtils.SerializeBinary(fight))!;
                var told = Tell(fight.Config!);
                Assert.Equal(told, Tell(sent.Config!));
                Assert.Equal(fight.Winner, told.Winner ?? them.Uid);
            }
        });

        var climb = await player.SendAsync<EventsResponse>(new EventsRequest { ChallengeConquest = true });
        Assert.Equal(climb.BattleWon, Tell(climb.Replay!).Winner == player.Uid);
    }

    /// <summary>Otherwise a player without a team would lose nothing and still get prizes every night.</summary>
    [Fact]
    public async Task Whoever_has_saved_no_team_is_defended_by_the_strongest()
    {
        await using var open = await OpenWorld.CreateAsync(content);
        open.World.Store("THEM", new UserDataIncidental { Uid = "THEM", Shard = open.Call.Player.Profile.Shard, CustomName = "Odo" });
        var (me, them) = (open.Call.Player, open.Call.PlayerOf("THEM"));
        me.Receive(new() { Mobs = ["CharTobAcademy", "CharWesAcademy", "CharOstAcademy"] });
        them.Receive(new() { Mobs = ["CharMaxAcademy"] });
        me.Lineups.PlatoonPages = new() { [0] = new() { Platoons = new() { [0] = new() { Mobs = ["CharTobAcademy", "CharWesAcademy", "CharOstAcademy"] } } } };
        open.World.Store(me.Uid, Refills.Full(content.Refills, open.Call.Now, open.Call.NextDay));

        var ladder = Ladder.OfShard(me, open.Call);
        var replay = Arena.Challenge(ladder, me, them, open.Call)!;
        Assert.Equal(me.Uid, replay.Winner);
        Assert.True(ladder.ScoreOf(them, open.Call) < content.Arena.FirstScore);
    }

    /// <summary>A player's request stores nothing after a refusal; a neighbour's job goes on with the next attack.</summary>
    [Fact]
    public async Task Where_neither_side_can_win_a_player_is_refused_and_a_neighbour_gives_up()
    {
        await using var open = await OpenWorld.CreateAsync(content);
        open.World.Store("THEM", new UserDataIncidental { Uid = "THEM", Shard = 1, CustomName = "Odo" });
        var (me, them) = (open.Call.Player, open.Call.PlayerOf("THEM"));
        foreach (var player in (Player[])[me, them])
        {
            open.World.Store(player.Uid, Unbeatable(), "CharHubAcademy");
            open.World.Store(player.Uid,
                new PlatoonsIncidental { PlatoonPages = new() { [0] = new() { Platoons = new() { [0] = new() { Mobs = ["CharHubAcademy"] } } } } });
            open.World.Store(player.Uid, Refills.Full(content.Refills, open.Call.Now, open.Call.NextDay));
        }
        var ladder = Ladder.OfShard(me, open.Call);
        Assert.Equal("FightWithoutEnd", Assert.Throws<Refusal>(() => Arena.Challenge(ladder, me, them, open.Call)).Key);
        open.World.Store(them.Uid, new Neighbour());
        Assert.Null(Arena.Challenge(ladder, them, me, open.Call));
        Assert.Empty(KeptReplays.Of(me.Uid, ReplayType.Arena, open.World));
    }

    [Fact]
    public async Task Whoever_was_just_beaten_is_not_offered_again()
    {
        var time = new ManualTime();
        await using var world = await TestWorld.StartAsync(x => x with { PlayerStart = "SamplePlayer", Chance = Chance.From(7), Time = time });
        var player = await world.CreatePlayerAsync();
        var met = new List<string>();
        for (var fight = 0; fight < Constants.ARENA_PER_DAY; fight++)
        {
            var offer = await player.SendAsync<ArenaResponse>(new ArenaRequest { GetTargets = true });
            Assert.DoesNotContain(offer.UserRows!, x => met.Contains(x.Uid));
            met.Add(offer.UserRows![0].Uid);
            await player.SendAsync<ArenaResponse>(new ArenaRequest { Challenge = met[^1] });
            time.Pass(hours: 0.01);
        }
    }

    [Fact]
    public async Task Before_the_first_fight_each_look_finds_others_and_each_list_the_same_place()
    {
        await using var world = await TestWorld.StartAsync(static x => x with { PlayerStart = "SamplePlayer", Chance = Chance.From(7) });
        var player = await world.CreatePlayerAsync();
        var (before, again) = (new List<string>(), 0);
        for (var look = 0; look < 8; look++)
        {
            var offer = await player.SendAsync<ArenaResponse>(new ArenaRequest { GetTargets = true });
            again += offer.UserRows!.Count(x => before.Contains(x.Uid));
            before = offer.UserRows!.ConvertAll(static x => x.Uid);
        }
        Assert.InRange(again, 0, 8);

        var arena = await player.SendAsync<ArenaResponse>(new ArenaRequest { GetScore = true });
        var ranked = (await player.SendAsync<LeaderboardResponse>(new LeaderboardRequest { UserLeaderboard = UserLeaderboard.Arena })).MyUserRow!;
        Assert.Equal((arena.MyRank, arena.MyScore), (ranked.InternalRankIndex, ranked.Score));
    }

    /// <summary>Three spirits mend more than somebody at level 1 can strike.</summary>
    internal static MonsterInstance Unbeatable()
    {
        var hub = new StartingCharacter { Spirits = ["SpiritHatstandR7", "SpiritHatstandR7", "SpiritHatstandR7"] }.Dress("CharHubAcademy");
        foreach (var spirit in hub.Spirit!)
            spirit!.Xp = 1_000_000;
        return hub;
    }

    private static (ulong Turns, string? Winner) Tell(ServerBattleConfig config)
    {
        using var battle = Battle.Over(content.Catalogues);
        var recorder = new BattleRecorder(withUpdates: true);
        battle.SetBattleView(recorder);
        var (one, two) = config.CreateLineups();
        battle.StartBattle(one, two, config.Seed);
        return (PacketDigest.Of(recorder.Packets), battle.Winner);
    }
}
