/*
 * Checks which specials and banners a player sees, when they announce something to claim and what
 * happens once they end. A special's state is read through SpecialsAsync, while the claims that
 * light the red dots come with a sync; the first test requires the two to agree. Days pass only
 * when a test moves the shared ManualTime, usually followed by a login. Most amounts and names
 * rest on SamplePlayer, except for the newcomer, who starts without it in a second world on the
 * same clock.
 */
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class SpecialsTests : IAsyncLifetime
{
    private readonly ManualTime time = new();
    private TestWorld world = null!;
    private TestPlayer player = null!;

    public async ValueTask InitializeAsync()
    {
        world = await TestWorld.StartAsync(x => x with { Time = time, PlayerStart = "SamplePlayer" });
        player = await world.CreatePlayerAsync();
    }

    public ValueTask DisposeAsync() => world.DisposeAsync();

    /// <summary>
    /// ToDictionary throws on a repeated key, so this also requires that no two specials have the
    /// same name.
    /// </summary>
    private async Task<Dictionary<string, SpecialDetail>> SpecialsAsync() =>
        (await player.SendAsync<SpecialsResponse>(new SpecialsRequest())).Specials!.ToDictionary(x => x.Name);

    /// <summary>
    /// Takes one step with the egg. The callers read the refusal or the new level from the answer.
    /// </summary>
    private Task<ImprovingEggResponse> PressAsync() =>
        player.SendAsync<ImprovingEggResponse>(new ImprovingEggRequest { Name = "PatientEgg", StepForward = true });

    [Fact]
    public async Task Red_dots_go_with_the_last_thing_to_do_and_come_back_the_next_day()
    {
        var now = CommonUtils.UnixTimeSeconds(time.Now.UtcDateTime);
        // This first list is kept for the whole test, as ClaimsAsync looks up the types of the
        // specials in it.
        var specials = await SpecialsAsync();
        // Only specials that end have an end time.
        Assert.All(specials.Values, x => Assert.True(x.Type == SpecialType.LimitedMissionPage ? x.Stop > now : x.Stop == 0 || x.Stop > now, x.Name));
        Assert.Equal(0, specials["PatientEgg"].Stop);
        Assert.Equal(["LuckyLantern", "PatientEgg", "WishingBell"], await ClaimsAsync());

        // The free spin is what LuckyLantern had to offer today, so its claim is missing from the
        // next list.
        await player.SendAsync<TimedCumulativeBonusPackageResponse>(new TimedCumulativeBonusPackageRequest { Name = "LuckyLantern", FreeSpin = true });
        // Four steps are all the fountain has, and once they are taken it leaves the list of
        // specials.
        for (var step = 0; step < 4; step++)
            await player.SendAsync<FountainResponse>(new FountainRequest { Fountain = "StoneFountain" });
        Assert.DoesNotContain("StoneFountain", (await SpecialsAsync()).Keys);
        // The fountain has taken 2,200 stones: three goals of the week are reached.
        var week = (await SpecialsAsync()).Values.Single(x => x.Template == "Specials/Week");
        Assert.Equal([week.Name, "PatientEgg", "WishingBell"], await ClaimsAsync());
        // All three goals reached are claimed in one request, which leaves the weekly page nothing
        // to announce.
        await player.SendAsync<MissionsResponse>(
            new MissionsRequest { LimitedMissionsToClaim = new() { [week.Name] = ["Spend100", "Spend500", "Spend1500"] } });
        Assert.DoesNotContain(week.Name, await ClaimsAsync());

        time.Now = time.Now.AddDays(1);
        await player.LoginAsync();
        Assert.Contains("LuckyLantern", await ClaimsAsync());

        async Task<IEnumerable<string>> ClaimsAsync()
        {
            var claims = (await player.SendAsync<SyncResponse>(new SyncRequest { OnlyBubbles = true })).SpecialClaims!;
            // The names must match in order as well, because two sequences are compared. A dot in
            // the one list without its claim in the other fails here.
            Assert.Equal((await SpecialsAsync()).Values.Where(x => x.HasNotification).Select(x => x.Name), claims);
            // Presents for rank are claimed on a page of their own.
            return claims.Where(x => specials.GetValueOrDefault(x)?.Type != SpecialType.IAPTrack).Order(StringComparer.Ordinal);
        }
    }

    [Fact]
    public async Task Specials_and_banners_end()
    {
        var end = 0L;
        // Changes the end times in the running server's content, before the player asks for any of
        // it.
        await world.Server.DoAsync(call =>
        {
            end = time.Now.ToUnixTimeSeconds() + 600;
            foreach (var special in new[] { "NightMarket", "PatientEgg", "StairwayTrack", "LamplightWeek" })
                call.Content.Specials[special].Stop = end;
            call.Content.Summons.Banners["PostRound"].Client.Stop = end;
        });
        Assert.Null((await PressAsync()).ExpectedErrorKey);
        Assert.Null(await ClaimAsync("Rank2"));
        // A weekly page that ends before the week says so in both lists.
        var pages = (await player.SendAsync<MissionsResponse>(new MissionsRequest { ListMissions = true })).LimitedMissionPages!;
        // The weekly page is found by the start of its name in one list and by its template in the
        // other.
        Assert.Equal([end, end], [pages.Single(static x => x.Name!.StartsWith("LamplightWeek", StringComparison.Ordinal)).Stop,
            (await SpecialsAsync()).Values.Single(static x => x.Template == "Specials/Week").Stop]);
        var banners = await player.SendAsync<BannersResponse>(new BannersRequest());
        // Refresh tells when the lists will next change, here at the earliest end that was set.
        // All three banners are still open.
        Assert.Equal((end, end, 3), (banners.Refresh, (await player.SendAsync<SpecialsResponse>(new SpecialsRequest())).Refresh, banners.Banners!.Count));

        // 0.2 hours are 720 seconds, so the clock is now 120 seconds past the end.
        time.Pass(hours: 0.2);
        banners = await player.SendAsync<BannersResponse>(new BannersRequest());
        // PostRound is gone, and Refresh has moved on to a later time instead of staying at one
        // that has passed.
        Assert.Equal((true, 2), (banners.Refresh > end, banners.Banners!.Count));
        Assert.Empty((await SpecialsAsync()).Keys.Intersect(["NightMarket", "PatientEgg"]));
        Assert.Equal("NotFound", (await PressAsync()).ExpectedErrorKey);
        // Rank5 has not been claimed before, so the refusal cannot come from an earlier claim as
        // it could with Rank2.
        Assert.Equal("NotFound", await ClaimAsync("Rank5"));
        Assert.Equal("NotFound", (await player.SendAsync<SummonResponse>(new SummonRequest { Banner = "PostRound" })).ExpectedErrorKey);
        Assert.DoesNotContain("NightMarket", (await player.SendAsync<ExchangeShopResponse>(new ExchangeShopRequest())).Shops!.Keys);

        async Task<string?> ClaimAsync(string item) =>
            (await player.SendAsync<IAPTrackClaimResponse>(new IAPTrackClaimRequest { Track = "StairwayTrack", Item = item })).ExpectedErrorKey;
    }

    [Fact]
    public async Task A_new_player_meets_one_special_after_the_other()
    {
        await using var school = await TestWorld.StartAsync(x => x with { Time = time });
        var newcomer = await school.CreatePlayerAsync();
        List<string> met = [];
        for (var night = 1; night <= 7; night++)
        {
            // If the game asks before the login of the new day, the list is the same.
            var early = await NamesAsync();
            await newcomer.LoginAsync();
            var names = await NamesAsync();
            Assert.Equal(names, early);
            // Whatever was met on an earlier night must still be there; specials are added and
            // none is lost.
            Assert.Empty(met.Except(names));
            // Each night has to bring one or two new ones. On the first night nothing has been met
            // yet, so the whole list may have two entries at most.
            Assert.InRange(names.Count - met.Count, 1, 2);
            met = names;
            // Each round is 23 hours and 59 minutes after the last, so a new special must appear
            // although no full 24 hours have passed.
            time.Now = time.Now.AddDays(1).AddMinutes(-1);
        }
        // After a week, a new player has the same specials as an older one.
        await player.LoginAsync();
        await newcomer.LoginAsync();
        // Templates are compared, not names, and sorted first, so neither a different name nor a
        // different order matters.
        Assert.Equal((await SpecialsAsync()).Values.Select(static x => x.Template).Order(),
            (await newcomer.SendAsync<SpecialsResponse>(new SpecialsRequest())).Specials!.Select(static x => x.Template).Order());

        async Task<List<string>> NamesAsync() =>
            (await newcomer.SendAsync<SpecialsResponse>(new SpecialsRequest())).Specials!.ConvertAll(static x => x.Template);
    }

    [Fact]
    public async Task An_egg_takes_a_ticket_for_each_step_until_somebody_hatches()
    {
        Assert.Equal(APIExceptionConstants.NOT_FOUND,
            (await player.SendAsync<ImprovingEggResponse>(new ImprovingEggRequest { Name = "Egg", StepForward = true })).ExpectedErrorKey);
        var status = await player.SendAsync<ImprovingEggResponse>(new ImprovingEggRequest { Name = "PatientEgg", Status = true });
        // Asking for the status takes no step: the level stays 0 and the first step still costs
        // one EggPurchaseTicket.
        Assert.Equal((0, "EggPurchaseTicket", 1), (status.Level, status.NextTicketName, status.NextTicketCount));
        var egg = await PressAsync();
        Assert.Equal((1, "EggWarmingTicket", 1), (egg.Level, egg.NextTicketName, egg.Incidentals.Tickets!["EggPurchaseTicket"]));

        // Nine is the number of EggWarmingTickets that SamplePlayer owns. The test keeps its own
        // count from here on and compares it with the server's after each step.
        var (tickets, bought) = (9, 0);
        // The level falls back to 0 when somebody hatches, and this is also the only step with a
        // payout.
        while (egg.Level > 0)
        {
            // With too few tickets, the step must be refused first; then the test goes to the next
            // day and buys three. It buys only once per step, so three more must be enough for the
            // next one.
            if (tickets < egg.NextTicketCount)
            {
                Assert.Equal(APIExceptionConstants.NOT_ENOUGH_TICKETS, (await PressAsync()).ExpectedErrorKey);
                time.Now = time.Now.AddDays(1);
                await player.LoginAsync();
                Assert.Equal(3, (await player.SendAsync<ExchangeShopResponse>(new ExchangeShopRequest
                {
                    Shop = "EggExchange", Trade = "EggWarmingTicketName",
                    Count = 3
                })).Payout!.Tickets!["EggWarmingTicket"]);
                tickets += 3;
                // Stops a loop that would otherwise run on if the egg never hatched. At most 39
                // purchases pass, which makes 9 + 39 * 3 = 126 tickets.
                Assert.True(++bought < 40, "Nobody hatches.");
            }
            tickets -= egg.NextTicketCount;
            egg = await PressAsync();
            // Tickets that are used up are no longer in the table.
            Assert.Equal(tickets, egg.Incidentals.Tickets!.GetValueOrDefault("EggWarmingTicket"));
            Assert.Equal(egg.Level == 0, egg.Payout is not null);
        }
        Assert.StartsWith("Spirit", Assert.Single(egg.Payout!.Spirits!));
        // The payout names only the model, so the new spirit is looked for by ModelType among
        // those the player owns.
        Assert.Contains(egg.Incidentals.Spirits![player.Uid].Values, x => x.ModelType == egg.Payout.Spirits![0]);
    }
}
