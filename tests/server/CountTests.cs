using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

public sealed class CountTests
{
    private static readonly WorldContent content = new(WorldContent.FindFolder());

    /// <summary>2 March 2026 was a Monday.</summary>
    [Theory]
    [InlineData("2026-03-04", 4, 9, 9, 10)]
    [InlineData("2026-03-05", 0, 9, 9, 10)]
    [InlineData("2026-03-09", 0, 0, 9, 10)]
    [InlineData("2026-04-01", 0, 0, 0, 10)]
    public async Task Counts_begin_anew_with_the_day_the_week_and_the_month_of_the_shard(string day, long today, long week, long month, long ever)
    {
        await using var world = await OpenWorld.CreateAsync(content);
        foreach (var (date, amount) in new[] { ("2026-02-28", 1), ("2026-03-02", 2), ("2026-03-03", 3), ("2026-03-04", 4) })
            world.PlayerAt(date).Did(Deed.Summon, amount);

        var player = world.PlayerAt(day);
        Assert.Equal((today, week, month, ever),
            (player.Done(Deed.Summon, Period.Day), player.Done(Deed.Summon, Period.Week), player.Done(Deed.Summon, Period.Month), player.Done(Deed.Summon)));
        Assert.Equal(7, player.DoneSince(Deed.Summon, world.PlayerAt("2026-03-03").Today));
    }

    [Fact]
    public async Task A_limit_holds_until_its_period_ends()
    {
        await using var world = await OpenWorld.CreateAsync(content);
        world.PlayerAt("2026-03-03").Use("Lamp", most: 5, Period.Week, times: 3);
        Assert.Equal("NotAllowed", Assert.Throws<Refusal>(() => world.PlayerAt("2026-03-08").Use("Lamp", most: 5, Period.Week, times: 3)).Key);
        world.PlayerAt("2026-03-08").Use("Lamp", most: 5, Period.Week, times: 2);
        world.PlayerAt("2026-03-09").Use("Lamp", most: 5, Period.Week, times: 5);
        Assert.Throws<ArgumentOutOfRangeException>(() => world.PlayerAt("2026-03-09").Use("Lamp", most: 5, Period.Week, times: -1));
        Assert.Equal(10, world.PlayerAt("2026-03-09").Used("Lamp", Period.Month));
    }

    /// <summary>However far the clock is set, a player never gets the prizes of one day twice.</summary>
    [Fact]
    public async Task A_day_that_comes_back_finds_what_was_used_and_claimed()
    {
        await using var world = await OpenWorld.CreateAsync(content);
        string[] days = ["2026-03-03", "2027-03-03", "2026-03-04", "2026-03-17"];
        foreach (var day in days)
        {
            var player = world.PlayerAt(day);
            player.Use("Lamp", most: 1, Period.Day);
            Assert.True(player.Missions.DailiesClaimed.Add("Daily"));
            player.Missions.ClaimsOfWeek.HighActivity++;
            world.World.Store(player.Uid, player.Missions.Claims);
        }
        foreach (var player in days.Select(world.PlayerAt))
        {
            Assert.Throws<Refusal>(() => player.Use("Lamp", most: 1, Period.Day));
            Assert.Equal(["Daily"], player.Missions.DailiesClaimed);
            Assert.Equal(player.Now < world.PlayerAt("2026-03-09").Now ? 2 : 1, player.Missions.ClaimsOfWeek.HighActivity);
        }
    }

    [Fact]
    public void Draws_meet_the_published_odds()
    {
        const int Draws = 100_000;
        var odds = new PackageOdds
        {
            Payouts = [new(0, new() { Fame = 0 }), new(1, new() { Fame = 1 }), new(29, new() { Fame = 2 }), new(70, new() { Fame = 3 })]
        };
        var chance = Chance.From(seed: 1);
        var drawn = new int[4];
        for (var i = 0; i < Draws; i++)
            drawn[chance.Draw(odds).Fame]++;

        foreach (var item in odds.Payouts)
        {
            var share = item.Odds / 100.0;
            Assert.InRange(Math.Abs(drawn[item.Payout.Fame] - Draws * share), 0, 5 * Math.Sqrt(Draws * share * (1 - share)));
        }
        Assert.Throws<ContentException>(() => chance.Draw(new PackageOdds { Payouts = [new(0, new())] }));
    }
}
