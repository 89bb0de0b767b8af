using Duskmere;

namespace Nightlore.Server;

/// <summary>Keeps the last recorded fights over each castle, oldest first.</summary>
internal static class WarReplays
{
    private const int Most = 10;

    /// <returns>Number of fights kept.</returns>
    public static int Keep(ReplayDesc replay, string instance, WarCastleInstanceClient castle, Call call)
    {
        call.Post(RoomOf(instance, castle), replay, new());
        return Math.Min(castle.NumReplays + 1, Most);
    }

    public static void Drop(string instance, WarCastleInstanceClient castle, Call call) => call.World.ForgetHistory(RoomOf(instance, castle).History);

    /// <returns>Number of fights left.</returns>
    public static int DropThoseOf(string uid, string instance, WarCastleInstanceClient castle, Call call)
    {
        var room = RoomOf(instance, castle);
        var others = call.World.History(room.History).Select(x => CommonUtils.DeserializeBinary<ReplayDesc>(x)!)
            .Where(x => x.Config?.P1 != uid && x.Config?.P2 != uid).ToArray();
        call.World.ForgetHistory(room.History);
        foreach (var replay in others)
            call.Post(room, replay, new());
        return others.Length;
    }

    private static Room RoomOf(string instance, WarCastleInstanceClient castle) =>
        new(CacheAndStreamConstants.GuildWarReplayStreamKey(instance, castle.Name), Most, Constants.SECONDS_IN_DAY, IsCompressed: true);
}
