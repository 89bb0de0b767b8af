using Duskmere;

namespace Nightlore.Server;

/// <summary>A player's friends and open requests. Both friends have each other in their list.</summary>
public sealed class Friendships
{
    public List<FriendEntry> Friends { get; set; } = [];

    /// <summary>Requests from others.</summary>
    public List<FriendEntry> Requests { get; set; } = [];

    /// <summary>Players whom this one has asked and who haven't answered yet.</summary>
    public HashSet<string> Asked { get; set; } = [];

    public static Friendships Of(string uid, World world) => world.Get<Friendships>(uid);

    public bool Includes(string uid) => Friends.Exists(x => x.Uid == uid);

    /// <summary>Whether that player has asked.</summary>
    public bool Knows(string uid) => Requests.Exists(x => x.Uid == uid);

    /// <summary>Adds a request unless there is one, or the two are friends.</summary>
    public static void Ask(string from, string to, World world, long now)
    {
        var (asking, asked) = (Of(from, world), Of(to, world));
        if (asking.Includes(to) || !asking.Asked.Add(to))
            return;
        asked.Requests.Add(new() { Uid = from, Utx = now });
        Save(from, asking, to, asked, world);
    }

    /// <summary>Makes two players friends, whoever has asked.</summary>
    public static void Join(string one, string other, World world, long now)
    {
        var (first, second) = (Of(one, world), Of(other, world));
        Forget(one, first, other, second);
        first.Friends.Add(new() { Uid = other, Utx = now });
        second.Friends.Add(new() { Uid = one, Utx = now });
        Save(one, first, other, second, world);
    }

    /// <summary>Ends the friendship and all requests between two players.</summary>
    public static void End(string one, string other, World world)
    {
        var (first, second) = (Of(one, world), Of(other, world));
        Forget(one, first, other, second);
        Save(one, first, other, second, world);
    }

    public static void EndAll(string uid, World world)
    {
        var mine = Of(uid, world);
        foreach (var other in mine.Friends.Concat(mine.Requests).Select(static x => x.Uid).Concat(mine.Asked).Distinct().ToArray())
            End(uid, other, world);
    }

    private static void Forget(string one, Friendships first, string other, Friendships second)
    {
        first.Forget(other);
        second.Forget(one);
    }

    private void Forget(string uid)
    {
        Friends.RemoveAll(x => x.Uid == uid);
        Requests.RemoveAll(x => x.Uid == uid);
        Asked.Remove(uid);
    }

    private static void Save(string one, Friendships first, string other, Friendships second, World world)
    {
        world.Store(one, first);
        world.Store(other, second);
    }
}
