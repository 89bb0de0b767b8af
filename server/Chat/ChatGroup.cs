using Duskmere;

namespace Nightlore.Server;

/// <summary>A group chat, stored under its key.</summary>
public sealed class ChatGroup
{
    private const int MostStrangersPerDay = 50;
    private const int MostFoundedPerDay = 20;

    public HashSet<string> Members { get; set; } = [];

    public static Dictionary<string, string> NamesOf(IEnumerable<string> uids, World world) =>
        uids.Order(StringComparer.Ordinal).ToDictionary(x => x, x => world.Find<UserDataIncidental>(x)?.CustomName ?? "");

    /// <returns>The new group's key.</returns>
    public static string Found(IEnumerable<string> others, Call call)
    {
        call.Player.Use("groups founded", MostFoundedPerDay, Period.Day);
        var key = WorldKey.CreateCode(16);
        var group = new ChatGroup();
        group.Add(call.Player.Uid, key, call.World);
        group.Invite(others, key, call);
        return key;
    }

    public void Invite(IEnumerable<string> uids, string key, Call call)
    {
        var invited = uids.Where(x => x != call.Player.Uid).ToArray();
        if (invited.Length == 0)
            throw new Refusal(APIExceptionConstants.INVALID_CHAT_REQUEST);
        if (invited.Any(Members.Contains))
            throw new Refusal(APIExceptionConstants.GROUP_MEMBERS_ALREADY_EXIST);
        if (Members.Count + invited.Length > ChatConstants.MAX_GROUP_SIZE)
            throw new Refusal(APIExceptionConstants.CHAT_GROUP_WOULD_BE_TO_BIG);
        var friends = call.Player.Friendships;
        call.Player.Use("strangers in groups", MostStrangersPerDay, Period.Day, invited.Count(x => !friends.Includes(x)));
        foreach (var uid in invited)
        {
            if (call.FindPlayer(uid) is not { } guest)
                throw new Refusal(APIExceptionConstants.NOT_FOUND) { Detail = APIExceptionConstants.PERSON_GONE };
            if (Blocks.StandBetween(uid, call.Player.Uid, call.World))
                throw new Refusal(APIExceptionConstants.TARGET_BLOCKED_YOU, guest.Profile.CustomName ?? "")
                {
                    Detail = APIExceptionConstants.CHAT_GROUP_WITHOUT
                };
            Add(uid, key, call.World);
        }
    }

    /// <summary>Removes a member; the last one's departure deletes the group with its messages.</summary>
    public void Remove(string uid, string key, World world)
    {
        if (!Members.Remove(uid))
            throw new Refusal(APIExceptionConstants.TARGET_NOT_IN_GROUP_CHAT);
        var talks = world.Get<Talks>(uid);
        talks.Groups.Remove(key);
        world.Store(uid, talks);
        if (Members.Count > 0)
        {
            world.Store(key, this);
            return;
        }
        world.Delete<ChatGroup>(key);
        world.ForgetHistory(ChatRoom.HistoryOf(key));
    }

    private void Add(string uid, string key, World world)
    {
        Members.Add(uid);
        world.Store(key, this);
        var talks = world.Get<Talks>(uid);
        talks.Groups.Add(key);
        world.Store(uid, talks);
    }
}

/// <summary>A player's private chats.</summary>
public sealed class Talks
{
    public HashSet<string> Groups { get; set; } = [];

    /// <summary>User ids of the other players in direct chats.</summary>
    public HashSet<string> Direct { get; set; } = [];

    public static void Begin(string one, string other, World world)
    {
        foreach (var (uid, with) in new[] { (one, other), (other, one) })
        {
            var talks = world.Get<Talks>(uid);
            if (talks.Direct.Add(with))
                world.Store(uid, talks);
        }
    }

    public static void LeaveGroups(string uid, World world)
    {
        foreach (var key in world.Get<Talks>(uid).Groups.ToArray())
            world.Find<ChatGroup>(key)?.Remove(uid, key, world);
    }
}
