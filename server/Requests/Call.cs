using Duskmere;

namespace Nightlore.Server;

/// <summary>What a handler has at hand while it answers.</summary>
public sealed class Call
{
    private Player? player;

    internal Call(World world, WorldContent content, WorldKey key, Chance chance, string? uid)
    {
        (World, Content, Key, Chance, Uid) = (world, content, key, chance, uid);
        Now = CommonUtils.UnixTimeSeconds();
    }

    public World World { get; }
    public WorldContent Content { get; }
    public WorldKey Key { get; }
    public Chance Chance { get; }

    /// <summary>In Unix seconds, the same for the whole call.</summary>
    public long Now { get; }

    /// <summary>Whoever is logged in; nobody yet while an account is made, found or entered.</summary>
    public Player Player => player ??= Uid is null ? throw new InvalidOperationException("Nobody is logged in.") : PlayerOf(Uid);

    /// <summary>When the player's shard begins its next day.</summary>
    public long NextDay => Content.NextDayOn(Player.ProfileSeen.Shard, Now);

    internal string? Uid { get; private set; }

    /// <summary>Somebody who is surely there.</summary>
    public Player PlayerOf(string uid) => new(uid, World, Content, Now);

    /// <summary>Nobody where there is no such player, or no longer.</summary>
    public Player? FindPlayer(string? uid) => uid is not null && World.See<UserDataIncidental>(uid) is not null ? PlayerOf(uid) : null;

    /// <summary>Those of them who are still there. Lists may name others for a while.</summary>
    public IEnumerable<Player> FindPlayers(IEnumerable<string> uids) => uids.Select(FindPlayer).OfType<Player>();

    /// <summary>Gives the player what the package holds.</summary>
    public PackagePayout Give(string package)
    {
        var payout = Content.Payout(package);
        Player.Receive(payout);
        return payout;
    }

    /// <summary>Goes out when the call's changes are stored, and not at all if it fails.</summary>
    public void Publish(string topic, StreamPacket packet) => World.Publish(topic, packet);

    /// <summary>To the games of these players, wherever they are in it. Who isn't there never hears it.</summary>
    public void Tell(IEnumerable<string> uids, StreamPacket packet)
    {
        foreach (var uid in uids)
            Publish(CacheAndStreamConstants.DirectToUserStreamKey(uid), packet);
    }

    /// <summary>Everybody in the room hears it at once, and whoever comes later finds it there. Any number of calls may do so at a time.</summary>
    /// <param name="key">What is stored under <see cref="Room.History"/> with this key goes with the entry.</param>
    public void Post(Room room, object entry, StreamPacket packet, string key = "")
    {
        World.AddToHistory(room.History, key, room.Write(entry), room.Most, Now, room.Seconds);
        foreach (var topic in room.Topics)
            Publish(topic, packet);
    }

    /// <summary>From here on the call is this player's.</summary>
    internal void Enter(string uid) => (Uid, player) = (uid, null);
}
