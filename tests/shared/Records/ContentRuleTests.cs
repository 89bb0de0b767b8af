using Duskmere;
using Xunit;

namespace Nightlore.Tests.Records;

public class ContentRuleTests
{
    [Fact]
    public void A_floor_belongs_to_the_first_section_that_holds_it()
    {
        List<ConquestTowerMapConfig> maps = [new() { Name = "Cellar", StartFloor = 1, EndFloor = 10 }, new() { Name = "Hall", StartFloor = 10, EndFloor = 20 }];

        Assert.Equal(["Cellar", "Cellar", "Hall", null],
            new long[] { 1, 10, 20, 21 }.Select(floor => ConquestTowerMapUtility.GetCurrentMap(maps, floor)?.Name));
    }

    [Fact]
    public void A_floor_shows_one_of_everything_it_can_yield()
    {
        var floor = new InvestigateFloor { RecipeLevel = 25, HasFire = true, HasBroc = true, Chest2Rate = 0.01f, Gold = 900, Dust = 7 };

        Assert.Equal(
            """{"Currency":{"Gold":1},"ImproveItems":{"PeculiarDust":1},"Chests":{"SuitCaseSR":1},"Recipes":{"RecipeFire25":1,"RecipeBroc25":1}}""",
            CommonUtils.Serialize(floor.PossibleYield()));
    }

    [Theory]
    [InlineData(false, 100, 300, true)]
    [InlineData(false, 200, 300, false)]
    [InlineData(false, 100, 200, false)]
    [InlineData(false, 300, 100, false)]
    [InlineData(true, 300, 100, true)]
    public void A_season_is_shown_ahead_between_its_two_starts(bool always, long softStart, long start, bool isShown) =>
        Assert.Equal(isShown, new EventFamilyClient { IsPreview = always, SoftStart = softStart, Start = start }.IsInPreview(now: 200));

    [Fact]
    public void Alchemy_goes_as_far_as_the_player_s_loyalty_and_rank()
    {
        Alchemy[] steps = [new() { Gold = 10001, GoldMultiplier = 0.5f, MinLevelToUseForGoldFormula = 3 }, new() { VIPLevel = 2 }, new() { VIPLevel = 1 }];

        Assert.Equal([1, 1, 3], new[] { 0, 1, 2 }.Select(loyalty => Alchemy.Available(steps, loyalty).Count()));
        Assert.Equal([5000, 15001], new[] { 1, 99 }.Select(steps[0].GoldAtRank));
    }

    [Fact]
    public void Shards_and_clusters_have_clocks_of_their_own()
    {
        var shards = new Dictionary<string, ShardConfig> { ["12"] = new() { DailyActivityTimeOffset = 9 } };
        var clusters = new Dictionary<string, ClusterConfig> { ["Moon"] = new() { DailyActivityTimeOffset = -6 } };

        Assert.Equal([9, -6], new[] { "12", "Moon" }.Select(instance => CommonUtils.TimeOffsetForInstance(instance, shards, clusters)));
    }
}
