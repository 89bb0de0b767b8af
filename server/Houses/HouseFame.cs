namespace Nightlore.Server;

/// <summary>The fame of houses, which their members earn with raids, gifts and castles.</summary>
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

    /// <summary>Computes yesterday's fame as the difference since the last midnight.</summary>
    /// <param name="days">Days since then; more than one when the server was off.</param>
    public static void EndDay(int shard, int days, World world)
    {
        foreach (var (house, fame, _) in world.Survey(Standings.In(shard, Standing.HouseFame)))
        {
            // Worlds from before this record start counting now.
            if (world.ValueIn(Standings.In(shard, Standing.HouseFameMidnight), house) is { } before)
                world.Enter(Standings.In(shard, Standing.HouseFameYesterday), house, (fame - before) / Math.Max(1, days));
            world.Enter(Standings.In(shard, Standing.HouseFameMidnight), house, fame);
        }
    }
}
