using Duskmere;

namespace Nightlore.Server;

/// <summary>Changes that others have made to a player's things. The player's next answer contains them.</summary>
public sealed class News
{
    /// <summary>Kinds and keys of what has changed.</summary>
    public HashSet<string> Things { get; set; } = [];

    /// <summary>Houses that have changed, or that the player has left.</summary>
    public HashSet<string> Houses { get; set; } = [];

    /// <summary>Called first. Notes changed houses for all their members.</summary>
    internal static void MentionShared(World world)
    {
        foreach (var house in world.Changes.Select(static x => x.Value).OfType<GuildIncidental>().ToArray())
        {
            foreach (var uid in house.Members?.Keys ?? Enumerable.Empty<string>())
                world.MentionHouse(uid, house.Gid!);
        }
    }

    /// <summary>Called before the changes are stored. Notes them for the other players: the caller gets them with the answer.</summary>
    internal static void KeepForOthers(World world, string? caller)
    {
        foreach (var (owner, kind, key, _) in world.Changes.ToArray())
        {
            // The game asks for its campus by itself.
            if (owner == caller || kind == nameof(ClientCampus) || !SideEffects.Kinds.ContainsKey(kind) || !IsPlayer(owner, world))
                continue;
            var news = world.Get<News>(owner);
            if (news.Things.Add($"{kind} {key}"))
                world.Store(owner, news);
            if (kind == nameof(Friendships))
                Call(owner, new() { FriendsChanged = true }, world);
        }
        foreach (var (uid, house) in world.HousesMentioned)
        {
            if (uid == caller || !IsPlayer(uid, world))
                continue;
            var news = world.Get<News>(uid);
            if (news.Houses.Add(house))
                world.Store(uid, news);
            Call(uid, new() { GuildChanged = true }, world);
        }
    }

    /// <summary>Tells a player's game at once that there is news, so that it asks for it.</summary>
    private static void Call(string uid, StreamPacket packet, World world) => world.Publish(CacheAndStreamConstants.DirectToUserStreamKey(uid), packet);

    /// <summary>Stores the noted records once more, because everything that a call stores is sent with its answer.</summary>
    internal static void Tell(World world, string uid)
    {
        if (world.Find<News>(uid) is not { } news)
            return;
        foreach (var thing in news.Things)
        {
            var (kind, key) = thing.Split(' ', 2) is [var first, var second] ? (first, second) : (thing, "");
            SideEffects.Kinds[kind].StoreAgain(world, uid, key);
        }
        foreach (var house in news.Houses)
            world.MentionHouse(uid, house);
        world.Delete<News>(uid);
    }

    /// <summary>Neighbours need no news.</summary>
    private static bool IsPlayer(string uid, World world) => world.See<UserDataIncidental>(uid) is not null && !world.IsNeighbour(uid);
}
