/*
 * Plays the campus through requests to a test server: building, seating characters, letting time
 * pass, the cat, talks and camps. Each test has its own world and player and a ManualTime that
 * moves only when the test moves it, so amounts that grow with time can be checked exactly. Almost
 * all steps go through SendAsync, which returns either the new state or an ExpectedErrorKey. The
 * last test works on an open world instead, without requests, to compare power and fight values.
 */
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

public sealed class CampusTests : IAsyncLifetime
{
    /// <summary>
    /// Shared by all tests of the class; it serves as input for the forecast and is only read.
    /// </summary>
    private static readonly Campus rules = new WorldContent(WorldContent.FindFolder()).Campus;

    private readonly ManualTime time = new();
    private TestWorld world = null!;
    private TestPlayer player = null!;

    public async ValueTask InitializeAsync()
    {
        world = await TestWorld.StartAsync(x => x with { Time = time });
        player = await world.CreatePlayerAsync();
    }

    public ValueTask DisposeAsync() => world.DisposeAsync();

    private Task<CampusResponse> SendAsync(CampusRequest request) => player.SendAsync<CampusResponse>(request);

    /// <summary>The night begins on a Monday evening and ends on Tuesday: gold counts twice from midnight on.</summary>
    [Fact]
    public async Task A_night_brings_what_the_game_has_forecast()
    {
        time.Pass(hours: 4);
        var built = await SendAsync(new() { Build = "PillowFort" });
        Assert.Equal(["PillowFort"], built.Campus!.Campus!.Playrooms!.Keys);
        var seated = await SendAsync(new() { ClassroomAssignments = new() { ["LanternHall"] = ["CharWesAcademy"] } });
        // The request names the model, but the seat is kept under the character, here Wes.
        Assert.Equal("CharWesAcademy", seated.Campus!.Campus!.Classrooms!["LanternHall"].AssignedMobs!["Wes"]);
        var before = seated.Campus;

        // From 16:00 to 02:00; half the time before, half after midnight would hide a wrong split.
        time.Pass(hours: 10);
        await player.LoginAsync();
        // An empty request only reads: neither it nor the login may move the campus clock, or the
        // night would be settled before AdvanceTime asks for it.
        Assert.Equal(before.LastUpdateUTX, (await SendAsync(new())).Campus!.LastUpdateUTX);
        var morning = await SendAsync(new() { AdvanceTime = true });

        var wes = new Brindle.Battle.MonsterInstance { Monster = new() { Rarity = Brindle.Battle.MonsterRarity.SR } };
        // The same ten hours (36000 seconds) as on the server, split by weekday into 8 on Monday
        // and 2 on Tuesday, starting from the state before the night.
        var forecast = ClientCampus.AdvanceTime(
            36000, 36000, 0, before.Campus!, rules, new() { ["CharWesAcademy"] = wes }, null, false, false,
            new() { [DayOfWeek.Monday] = 8 * 3600, [DayOfWeek.Tuesday] = 2 * 3600 }, 0, null);
        Assert.Equal((forecast.Capital, forecast.CapitalIndex, forecast.Xp), (morning.Payout!.Capital, morning.Payout.CapitalIndex, morning.Payout.Xp), Same);
        // Eight single and two double hours make 12 * 3084 = 37008 gold. Without the doubling it
        // would be 30840, with the days swapped 55512.
        Assert.Equal((8 + 2 * 2) * 3084, morning.Payout.Payout!.Currency!["Gold"], 1.0);
        // Adds the forecast into before.Capital itself and returns only the index, so before no
        // longer holds the evening's capital afterwards.
        ClientCampus.AddToCapitalInspiration(before.Capital!, before.CapitalIndex, forecast.Capital!, forecast.CapitalIndex, out var index);
        // The server's capital must match to the last bit, which holds only if it adds in the same
        // way as this call. The 0L merely fills the place of Xp for Same.
        Assert.Equal((before.Capital, index, 0L), (morning.Campus!.Capital, morning.Campus.CapitalIndex, 0L), Same);
        Assert.True(morning.Incidentals.Users!.Single().Exp >= 221 + morning.Payout.Xp);

        // Needed because tuples would compare the arrays by reference; the amounts are compared
        // one by one and exactly.
        static bool Same((float[]? Amounts, int Index, long Xp) a, (float[]? Amounts, int Index, long Xp) b) =>
            a.Amounts!.SequenceEqual(b.Amounts!) && a.Index == b.Index && a.Xp == b.Xp;
    }

    [Fact]
    public async Task Levels_are_raised_as_far_as_the_capital_and_the_tower_allow()
    {
        // Asking for 99 levels is no error: as many are bought as can be paid, here up to level 5.
        // Only a request that can't buy a single one is refused, as the next line shows.
        var raised = (await SendAsync(new() { Upgrades = new() { ["LanternHall"] = 99 } })).Campus!;
        Assert.Equal(5, raised.Campus!.Classrooms!["LanternHall"].Level);
        Assert.Equal("NotEnoughCurrency", (await SendAsync(new() { Upgrades = new() { ["LanternHall"] = 1 } })).ExpectedErrorKey);
        Assert.Equal("NotAllowed", (await SendAsync(new() { Build = "MapRoom" })).ExpectedErrorKey);
        // The hall stands from the beginning, as the upgrade above shows, and can't be built
        // twice.
        Assert.Equal("NotAllowed", (await SendAsync(new() { Build = "LanternHall" })).ExpectedErrorKey);
        Assert.Equal("InvalidNumber", (await SendAsync(new() { Upgrades = new() { ["LanternHall"] = -1 } })).ExpectedErrorKey);
        // Uses up what the report needs, so that the same request fails right after it.
        await SendAsync(new() { ReportUpgrades = new() { ["OnLanternHall"] = 1 } });
        Assert.Equal("NotEnoughCurrency", (await SendAsync(new() { ReportUpgrades = new() { ["OnLanternHall"] = 1 } })).ExpectedErrorKey);
        await SendAsync(new() { Build = "PillowFort" });
        // An hour of income pays for the next level. Two successful raises end at 3, so a report
        // starts at level 1.
        time.Pass(hours: 1);
        Assert.Equal(3, (await SendAsync(new() { ReportUpgrades = new() { ["OnLanternHall"] = 1 } })).Campus!.Campus!.Reports!["OnLanternHall"].Level);
    }

    [Fact]
    public async Task A_seat_is_for_one_character_who_leaves_every_other()
    {
        time.Pass(hours: 3);
        await SendAsync(new() { Build = "NightKitchen" });
        await SendAsync(new() { ClassroomAssignments = new() { ["LanternHall"] = ["CharWesAcademy"] } });
        var moved = (await SendAsync(new() { ClassroomAssignments = new() { ["NightKitchen"] = ["CharWesAcademy"] } })).Campus!.Campus!.Classrooms!;
        // The old classroom may come back with an empty table or with none; both count as 0.
        Assert.Equal((0, 1), (moved["LanternHall"].AssignedMobs?.Count ?? 0, moved["NightKitchen"].AssignedMobs!.Count));
        // Two characters are too many for this hall, the MapRoom has not been built, and the last
        // name belongs to nobody the player has.
        foreach (var (classroom, mobs, refusal) in new (string, List<string>, string)[]
        {
            ("LanternHall", ["CharWesAcademy", "CharTobAcademy"], "NotAllowed"), ("MapRoom", ["CharWesAcademy"], "NotFound"),
            ("LanternHall", ["CharSomebody"], "NotFound"),
        })
        {
            Assert.Equal(refusal, (await SendAsync(new() { ClassroomAssignments = new() { [classroom] = mobs } })).ExpectedErrorKey);
        }
    }

    [Fact]
    public async Task The_cat_comes_every_three_minutes_for_five_taps()
    {
        Assert.True((await SendAsync(new() { AdvanceTime = true })).CatWasSpawned);
        // Seconds are added directly, because the cat's waiting time is checked to the second.
        time.Now = time.Now.AddSeconds(100);
        var again = await SendAsync(new() { AdvanceTime = true });
        Assert.Equal((false, 100L), (again.CatWasSpawned, again.CatSecondsAccumulated));
        // Each of the five taps must pay capital; the sixth is refused until a new cat comes.
        for (var tap = 0; tap < 5; tap++)
            Assert.True((await SendAsync(new() { CatTap = true })).Payout!.Capital![0] > 0);
        Assert.Equal("NotAllowed", (await SendAsync(new() { CatTap = true })).ExpectedErrorKey);
        // 100 + 80 seconds are exactly the three minutes. The taps in between must not have reset
        // the 100 already counted.
        time.Now = time.Now.AddSeconds(80);
        Assert.True((await SendAsync(new() { AdvanceTime = true })).CatWasSpawned);
    }

    [Fact]
    public async Task Three_talks_a_day_bring_a_present_each()
    {
        var offered = (await SendAsync(new() { AdvanceTime = true })).Campus!.Campus!.CharacterConversations!;
        Assert.Equal(3, offered.Count);
        foreach (var character in offered.Keys)
            Assert.Equal(10, (await SendAsync(new() { CharacterConversation = character })).ConversationPayout!.Currency!["FStones"]);
        // A talk that has been held is no longer on offer, so it is not found and can't pay twice.
        Assert.Equal("NotFound", (await SendAsync(new() { CharacterConversation = offered.Keys.First() })).ExpectedErrorKey);
        time.Pass(hours: 24);
        await player.LoginAsync();
        var next = (await SendAsync(new() { AdvanceTime = true })).Campus!.Campus!.CharacterConversations!;
        Assert.Equal(3, next.Count);
        // A character may be offered again the next day, but not with the same talk.
        Assert.DoesNotContain(next, x => offered.TryGetValue(x.Key, out var talk) && talk == x.Value);
    }

    [Fact]
    public async Task A_camp_pays_what_the_game_has_reckoned_and_what_is_reached_is_claimed_once()
    {
        // A new player has no camp tickets, so the tickets need the richer start below.
        Assert.Equal("NotAllowed", (await SendAsync(new() { TicketFFs = ["CampTicket2"] })).ExpectedErrorKey);

        await world.RestartAsync(x => x with { Time = time, PlayerStart = "SamplePlayer" });
        // The player has to be created again after the restart, to get the belongings of
        // SamplePlayer.
        player = await world.CreatePlayerAsync();
        var before = (await SendAsync(new() { AdvanceTime = true })).Campus!;
        var campers = new List<string> { "CharWesAcademy", "CharMorAcademy" };
        var affinity = (await player.SendAsync<SyncResponse>(new SyncRequest())).Incidentals.Ownership!.CharacterAffinity!["Wes"];
        var camp = await SendAsync(new() { TicketFFs = ["CampTicket2", "CampTicket5"], FFMobs = campers });
        // The tickets add up: 2 + 5 = 7 hours in one camp, counted as two tickets and no stones.
        Assert.Equal((2, 0, 7 * 3600L), (camp.FFTicketsToday, camp.FFStonesToday, camp.Payout!.TimePassed));
        Assert.Equal((4, 2), (camp.Incidentals.Tickets!["CampTicket2"], camp.Incidentals.Tickets["CampTicket5"]));
        Assert.Equal(affinity + 35, camp.Incidentals.Ownership!.CharacterAffinity!["Wes"]);
        Assert.True(camp.Payout.CapitalIndex >= before.CapitalIndex - 2 && camp.Payout.Payout!.ImproveItems![ImproveItemName.ExpSeed] > 0);

        // The first camp for stones is free and lasts two hours. If the answer tells no
        // currencies, the comparison of null with 3420 is false, which also means that nothing was
        // paid.
        var free = await SendAsync(new() { StonesFFTimes = 1, FFMobs = [] });
        Assert.Equal((2 * 3600L, 1, false), (free.Payout!.TimePassed, free.FFStonesToday, free.Incidentals.Currency?.Currencies?["FStones"] < 3420));
        // The second one of the day costs 30, leaving 3390 of 3420.
        Assert.Equal(30, 3420 - (await SendAsync(new() { StonesFFTimes = 1 })).Incidentals.Currency!.Currencies!["FStones"]);
        // Four of these tickets are still there, as seen above, so having them is not enough:
        // after the two camps of today this many are not allowed.
        Assert.Equal("NotAllowed", (await SendAsync(new() { TicketFFs = ["CampTicket2", "CampTicket2", "CampTicket2", "CampTicket2"] })).ExpectedErrorKey);
        // An empty ticket list is an invalid number, whereas an empty FFMobs was accepted above.
        Assert.Equal("InvalidNumber", (await SendAsync(new() { TicketFFs = [] })).ExpectedErrorKey);

        var claimed = await SendAsync(new() { ClaimBuildingLevelPayout = true });
        Assert.True(claimed.ClaimedBuildingLevelPayout!.Currency!["FStones"] > 0 && claimed.LastLevelMilestonePayout > 0);
        // Nothing was built since the first claim, so no further milestone is reached and the
        // second claim must fail.
        Assert.Equal("MissionNotFinished", (await SendAsync(new() { ClaimBuildingLevelPayout = true })).ExpectedErrorKey);
    }

    [Fact]
    public async Task What_stands_on_the_campus_makes_everybody_stronger_in_fights_too()
    {
        await using var open = await OpenWorld.CreateAsync(new(WorldContent.FindFolder()));
        var me = open.Call.Player;
        me.Receive(new() { Mobs = ["CharWesAcademy"], Capital = ["12b"] });
        var before = me.TotalPower();
        var campus = open.World.Find<ClientCampus>(me.Uid)!;
        // The letter of the text becomes the index: "12b" is stored as 12 at index 2.
        Assert.Equal((12f, 2), (campus.Capital![0], campus.CapitalIndex));
        // Changed in place and not stored. The checks below rely on the player and the fight
        // reading this same object from the world.
        campus.Campus!.Objects!["OldOak"] = new() { Level = 5000 };
        Assert.Equal(0.1f, me.CampusStatBonus, 1e-5f);
        // A range, since a bonus of 0.1 need not raise the total by exactly a tenth. The cast
        // keeps the division from dropping the fraction.
        Assert.InRange(me.TotalPower() / (double)before, 1.05, 1.2);
        // The fight computes its side separately from the player's own power, so the bonus has to
        // arrive there as well.
        Assert.Equal(0.1f, FightSide.Of(me, [], open.World).CampusStatBonus, 1e-5f);
    }
}
