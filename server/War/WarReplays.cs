using Duskmere;

namespace Nightlore.Server;

/// <summary>Tonight's last fights over each castle, oldest first, where the game looks for them.</summary>
internal static class WarReplays
{
    private const int Most = 10;

    /// <returns>How many there are now.</returns>
    public static int Keep(ReplayDesc replay, string instance, string castle, World world)
    {
        var items = Of(instance, castle, world);
        items.Add(CommonUtils.SerializeBinary(replay));
        return Store(items.TakeLast(Most), instance, castle, world);
    }

    public static void Drop(string instance, string castle, World world) => world.Delete<LiveValue>(Constants.GAME_CACHE_NAME, KeyOf(instance, castle));

    public static int DropThoseOf(string uid, string instance, string castle, World world) =>
        Store(Of(instance, castle, world).Where(x => CommonUtils.DeserializeBinary<ReplayDesc>(x)?.Config is { } config && config.P1 != uid && config.P2 != uid), instance, castle, world);

    private static List<byte[]> Of(string instance, string castle, World world) => world.Find<LiveValue>(Constants.GAME_CACHE_NAME, KeyOf(instance, castle))?.Items ?? [];

    private static int Store(IEnumerable<byte[]> items, string instance, string castle, World world)
    {
        var value = new LiveValue { Hit = true, Items = [.. items] };
        world.Store(Constants.GAME_CACHE_NAME, value, KeyOf(instance, castle));
        return value.Items.Count;
    }

    private static string KeyOf(string instance, string castle) => CacheAndStreamConstants.GuildWarReplayStreamKey(instance, castle);
}
