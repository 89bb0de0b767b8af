using Duskmere;

namespace Nightlore.Server;

/// <summary>Whom a player doesn't want to hear from. Whoever brings somebody's words or invitations to somebody else asks here.</summary>
public sealed class Blocks
{
    private const int Most = 500;

    public HashSet<string> Uids { get; set; } = [];

    public static IReadOnlySet<string> Of(string uid, World world) => world.Get<Blocks>(uid).Uids;

    /// <summary>Whoever of the two has shut the door: neither hears from the other.</summary>
    public static bool StandBetween(string one, string other, World world) => Of(one, world).Contains(other) || Of(other, world).Contains(one);

    /// <summary>Refuses what would reach somebody behind a shut door.</summary>
    public static void RequireOpenDoor(string target, Call call)
    {
        if (StandBetween(target, call.Player.Uid, call.World))
            throw new Refusal(APIExceptionConstants.TARGET_BLOCKED_YOU);
    }

    public static void Add(string uid, Call call)
    {
        RequireOther(uid, call);
        var blocks = call.World.Get<Blocks>(call.Player.Uid);
        if (!blocks.Uids.Contains(uid) && blocks.Uids.Count >= Most)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        blocks.Uids.Add(uid);
        call.World.Store(call.Player.Uid, blocks);
    }

    /// <summary>Also of somebody who has left the world meanwhile.</summary>
    public static void Remove(string uid, Call call)
    {
        var blocks = call.World.Get<Blocks>(call.Player.Uid);
        if (blocks.Uids.Remove(uid))
            call.World.Store(call.Player.Uid, blocks);
    }

    internal static void RequireOther(string uid, Call call)
    {
        if (uid == call.Player.Uid)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        if (call.World.Find<UserDataIncidental>(uid) is null)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
    }
}

/// <summary>Who has reported a player, and when they last did. It waits for whoever looks after the world.</summary>
public sealed class Reports
{
    public Dictionary<string, long> By { get; set; } = [];

    public static void Add(string uid, Call call)
    {
        Blocks.RequireOther(uid, call);
        var reports = call.World.Get<Reports>(uid);
        reports.By[call.Player.Uid] = call.Now;
        call.World.Store(uid, reports);
    }
}
