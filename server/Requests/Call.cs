using Duskmere;

namespace Nightlore.Server;

/// <summary>Everything that a handler uses to answer a request.</summary>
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

    /// <summary>The player who is logged in. Not available in requests that come before the login.</summary>
    public Player Player => player ??= Uid is null ? throw new InvalidOperationException("Nobody is logged in.") : PlayerOf(Uid);

    /// <summary>When the player's shard begins its next day.</summary>
    public long NextDay => Content.NextDayOn(Player.ProfileSeen.Shard, Now);

    internal string? Uid { get; private set; }

    /// <summary>For players who certainly exist.</summary>
    public Player PlayerOf(string uid) => new(uid, World, Content, Now);

    /// <summary>Null if there is no such player, or no longer.</summary>
    public Player? FindPlayer(string? uid) => uid is not null && World.See<UserDataIncidental>(uid) is not null ? PlayerOf(uid) : null;

    /// <summary>Those who still exist. Lists may name others for a while.</summary>
    public IEnumerable<Player> FindPlayers(IEnumerable<string> uids) => uids.Select(FindPlayer).OfType<Player>();

    /// <summary>Gives the player the content of a package.</summary>
    public PackagePayout Give(string package)
    {
        var payout = Content.Payout(package);
        Player.Receive(payout);
        return payout;
    }

    /// <summary>Sent after the call's changes are stored, and not at all if it fails.</summary>
    public void Publish(string topic, StreamPacket packet) => World.Publish(topic, packet);

    /// <summary>Sends a packet to the games of these players. Players who are offline never get it.</summary>
    public void Tell(IEnumerable<string> uids, StreamPacket packet)
    {
        foreach (var uid in uids)
            Publish(CacheAndStreamConstants.DirectToUserStreamKey(uid), packet);
    }

    /// <summary>Sends an entry to everybody in the room, and stores it for those who come later. Any number of calls may do so at once.</summary>
    /// <param name="key">Records stored under <see cref="Room.History"/> with this key are deleted with the entry.</param>
    public void Post(Room room, object entry, StreamPacket packet, string key = "")
    {
        World.AddToHistory(room.History, key, room.Write(entry), room.Most, Now, room.Seconds);
        foreach (var topic in room.Topics)
            Publish(topic, packet);
    }

    /// <summary>Logs a player in for the rest of the call.</summary>
    internal void Enter(string uid) => (Uid, player) = (uid, null);
}
