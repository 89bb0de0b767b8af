using Xunit;

namespace Nightlore.Tests;

public sealed class ShardClockTests : IDisposable
{
    private readonly NetworkRig rig = new();

    public ShardClockTests()
    {
        rig.World.Files["Shards.json"] = """{"1":{"DailyActivityTimeOffset":9,"Name":"Lantern Row","Lang":"ja"},"2":{"DailyActivityTimeOffset":-5}}""";
        rig.Await(rig.Shards.InitializeOnEntryAsync(default));
    }

    public void Dispose() => rig.Dispose();

    [Theory]
    [InlineData(1, "2026-03-02 15:00:00", DayOfWeek.Tuesday, 86400, false)]
    [InlineData(1, "2026-03-02 14:59:59", DayOfWeek.Monday, 1, false)]
    [InlineData(2, "2026-03-02 01:00:00", DayOfWeek.Sunday, 4 * 3600, false)]
    [InlineData(1, "2026-03-02 11:59:59", DayOfWeek.Monday, 3 * 3600 + 1, false)]
    [InlineData(1, "2026-03-02 12:00:00", DayOfWeek.Monday, 3 * 3600, true)]
    [InlineData(1, "2026-03-02 12:05:00", DayOfWeek.Monday, 3 * 3600 - 300, true)]
    [InlineData(1, "2026-03-02 12:05:01", DayOfWeek.Monday, 3 * 3600 - 301, false)]
    public void Each_shard_has_a_day_of_its_own(int shard, string utc, DayOfWeek day, long untilReset, bool isHandout)
    {
        rig.Clock.Set(DateTime.Parse(utc));
        Assert.Equal(day, rig.Shards.DayOnShard(shard));
        Assert.Equal(day, rig.Shards.DayOfWeekForTimestamp(rig.Clock.Seconds, shard));
        Assert.Equal(untilReset, rig.Shards.SecondsUntilShardReset(shard));
        Assert.Equal(untilReset + 86400, rig.Shards.SecondsUntilShardReset(shard, 1));
        Assert.Equal(rig.Clock.Seconds + untilReset, rig.Shards.UtxOfNextShardReset(shard));
        Assert.Equal(isHandout, rig.Shards.ShardIsInClusterArenaHandoutPeriod(shard));
    }

    [Fact]
    public void A_moment_ago_may_have_been_yesterday_and_unknown_shards_have_no_time()
    {
        rig.Clock.Set(new(2026, 3, 2, 15, 30, 0));
        Assert.Equal(1800, rig.Shards.SecondsUntilShardResetSecondsAgo(1, 3600));
        Assert.Equal(DayOfWeek.Monday, rig.Shards.DayOnShardSecondsAgo(1, 3600));
        Assert.Equal(("Lantern Row", "", ""), (rig.Shards.ShardName(1), rig.Shards.ShardName(2), rig.Shards.ShardName(9)));
        Assert.Contains("9", Assert.Throws<KeyNotFoundException>(() => rig.Shards.TimeOnShard(9)).Message);
    }
}
