using Duskmere;

namespace Nightlore.Server;

/// <summary>The latest fights of a player in one mode, oldest first. Each fight is stored once for both who fought.</summary>
public sealed class KeptReplays
{
    private const string Replays = "replays";

    /// <summary>A fight of two full teams takes some 30 KB.</summary>
    private const int Most = 10;

    public List<string> Ids { get; set; } = [];

    /// <summary>The other player of each fight, by the fight's id.</summary>
    public Dictionary<string, string> Rivals { get; set; } = [];

    /// <param name="uids">The players who find the fight in their lists. Neighbours need no list.</param>
    public static void Keep(ReplayDesc replay, World world, params ReadOnlySpan<string> uids)
    {
        var id = Player.CreateId();
        foreach (var uid in uids)
        {
            if (world.IsNeighbour(uid))
                continue;
            world.Store(Replays, replay, id);
            var kept = world.Get<KeptReplays>(uid, replay.Type.ToString());
            kept.Ids.Add(id);
            kept.Rivals[id] = OtherThan(uid, replay.Config!);
            world.Store(uid, kept, replay.Type.ToString());
            while (kept.Ids.Count > Most)
                Drop(uid, replay.Type, kept, world);
        }
    }

    /// <summary>Oldest first.</summary>
    public static List<ReplayDesc> Of(string uid, ReplayType type, World world) =>
        [.. (world.See<KeptReplays>(uid, type.ToString())?.Ids ?? []).Select(x => world.See<ReplayDesc>(Replays, x)).OfType<ReplayDesc>()];

    public static void DropAll(string uid, World world)
    {
        foreach (var type in Enum.GetValues<ReplayType>())
        {
            var kept = world.Get<KeptReplays>(uid, type.ToString());
            while (kept.Ids.Count > 0)
                Drop(uid, type, kept, world);
        }
    }

    private static void Drop(string uid, ReplayType type, KeptReplays kept, World world)
    {
        var id = kept.Ids[0];
        kept.Ids.RemoveAt(0);
        if (!kept.Rivals.Remove(id, out var other))
        {
            if (world.Find<ReplayDesc>(Replays, id)?.Config is not { } config)
                return;
            other = OtherThan(uid, config);
        }
        if (world.IsNeighbour(other) || world.See<KeptReplays>(other, type.ToString())?.Ids.Contains(id) != true)
            world.Delete<ReplayDesc>(Replays, id);
    }

    private static string OtherThan(string uid, ServerBattleConfig config) => config.P1 == uid ? config.P2 : config.P1;
}
