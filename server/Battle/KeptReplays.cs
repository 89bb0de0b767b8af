using Duskmere;

namespace Nightlore.Server;

/// <summary>The latest fights of a player in one mode, oldest first. Each fight is stored once for both who fought.</summary>
public sealed class KeptReplays
{
    private const string Replays = "replays";

    /// <summary>A fight of two full teams takes some 30 KB.</summary>
    private const int Most = 10;

    public List<string> Ids { get; set; } = [];

    /// <summary>Who else fought, by the fight's id.</summary>
    public Dictionary<string, string> Rivals { get; set; } = [];

    /// <param name="uids">Those in whose lists it is kept. Neighbours never look.</param>
    public static void Keep(ReplayDesc replay, World world, params ReadOnlySpan<string> uids)
    {
        var id = Player.CreateId();
        world.Store(Replays, replay, id);
        foreach (var uid in uids)
        {
            if (world.See<Neighbour>(uid) is not null)
                continue;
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
        [.. (world.Find<KeptReplays>(uid, type.ToString())?.Ids ?? []).Select(x => world.Find<ReplayDesc>(Replays, x)).OfType<ReplayDesc>()];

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
        if (world.See<Neighbour>(other) is not null || world.See<KeptReplays>(other, type.ToString())?.Ids.Contains(id) != true)
            world.Delete<ReplayDesc>(Replays, id);
    }

    private static string OtherThan(string uid, ServerBattleConfig config) => config.P1 == uid ? config.P2 : config.P1;
}
