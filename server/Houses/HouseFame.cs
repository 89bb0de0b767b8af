using Duskmere;

namespace Nightlore.Server;

/// <summary>How much a shard speaks of its houses. Members earn it with what the house wins and gives.</summary>
internal static class HouseFame
{
    public static void Found(string house, int shard, long fame, long yesterday, World world)
    {
        world.Enter(Standings.In(shard, Standing.HouseFame), house, fame);
        world.Enter(Standings.In(shard, Standing.HouseFameYesterday), house, yesterday);
        world.Enter(Standings.In(shard, Standing.HouseFameMidnight), house, fame);
    }

    public static void Earn(string house, int shard, long fame, World world) =>
        world.Enter(Standings.In(shard, Standing.HouseFame), house, (world.ValueIn(Standings.In(shard, Standing.HouseFame), house) ?? 0) + fame);

    /// <summary>Yesterday's fame is what has come since the midnight before.</summary>
    /// <param name="days">That have passed since then; more than one if the server has slept.</param>
    public static void EndDay(int shard, int days, World world)
    {
        foreach (var (house, fame, _) in world.Survey(Standings.In(shard, Standing.HouseFame)))
        {
            // Older worlds begin to count tonight.
            if (world.ValueIn(Standings.In(shard, Standing.HouseFameMidnight), house) is { } before)
                world.Enter(Standings.In(shard, Standing.HouseFameYesterday), house, (fame - before) / Math.Max(1, days));
            world.Enter(Standings.In(shard, Standing.HouseFameMidnight), house, fame);
        }
    }
}
