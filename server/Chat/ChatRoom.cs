using Duskmere;

namespace Nightlore.Server;

/// <summary>The room of a message: its history, its topics, and its members if it is private.</summary>
/// <param name="Members">Names by user id; null in public rooms.</param>
/// <param name="Key">Key of a group; null elsewhere.</param>
internal sealed record ChatRoom(Room Room, IReadOnlyDictionary<string, string>? Members = null, string? Key = null)
{
    private const int Most = 200;

    public static ChatRoom Of(ChatRequest request, Call call) => request.RoomType switch
    {
        ChatRoomType.Guild => Public(ChatConstants.GuildRoomKey(HouseOf(call).Gid!)),
        ChatRoomType.GuildPrivate => NoticeBoard(call, mayWrite: request.ChatMessage is not null),
        ChatRoomType.Shard => Public(ChatConstants.ShardRoomKey(call.Player.ProfileSeen.Shard)),
        ChatRoomType.Cluster =>
            Public(ChatConstants.ClusterRoomKey(call.Content.ClusterOf(call.Player.ProfileSeen.Shard) ?? throw new Refusal(APIExceptionConstants.NOT_FOUND))),
        ChatRoomType.GroupChat => Group(request.GroupKey, call.Player.Uid, call),
        ChatRoomType.DirectChat => Direct(call.Player.Uid, request.DirectMessageTarget, call),
        _ => throw new Refusal(APIExceptionConstants.INVALID_CHAT_REQUEST),
    };

    /// <summary>A public room with a topic of its own.</summary>
    public static ChatRoom Public(string topic) => new(new Room(HistoryOf(topic), Most, ChatConstants.CHANNEL_TTL, true, topic));

    public static ChatRoom Group(string? key, string writer, Call call)
    {
        if (key is null || call.World.Find<ChatGroup>(key) is not { } group)
            throw new Refusal(APIExceptionConstants.GROUP_CHAT_DOES_NOT_EXIST);
        if (!group.Members.Contains(writer))
            throw new Refusal(APIExceptionConstants.NOT_IN_GROUP_CHAT);
        return Private(HistoryOf(key), group.Members, writer, call) with { Key = key };
    }

    /// <summary>A direct chat. Only the writer needs the other one's permission.</summary>
    public static ChatRoom Direct(string writer, string? target, Call call)
    {
        if (target is null || target == writer || call.FindPlayer(target) is null)
            throw new Refusal(APIExceptionConstants.NOT_FOUND) { Detail = APIExceptionConstants.PERSON_GONE };
        Blocks.RequireUnblocked(target, writer, call.World);
        return Private(HistoryOfTwo(writer, target), [writer, target], writer, call);
    }

    public static string HistoryOf(string room) => room + ChatConstants.MESSAGES_SUFFIX;

    public static string HistoryOfTwo(string one, string other) =>
        HistoryOf(string.CompareOrdinal(one, other) < 0 ? $"Direct-{one}-{other}" : $"Direct-{other}-{one}");

    /// <summary>A private room, heard on each member's own topic except by those who have blocked the writer.</summary>
    private static ChatRoom Private(string history, IReadOnlyCollection<string> members, string writer, Call call)
    {
        var listeners = members.Where(x => !Blocks.Of(x, call.World).Contains(writer)).Select(CacheAndStreamConstants.DirectToUserStreamKey);
        return new(new Room(history, Most, ChatConstants.CHANNEL_TTL, true, [.. listeners]), ChatGroup.NamesOf(members, call.World));
    }

    private static ChatRoom NoticeBoard(Call call, bool mayWrite)
    {
        var house = HouseOf(call);
        if (mayWrite && !house.Members![call.Player.Uid].Role.CanPrivateChat())
            throw new Refusal(APIExceptionConstants.NOT_ENOUGH_ACCESS);
        return Public(ChatConstants.GuildPrivateRoomKey(house.Gid!));
    }

    private static GuildIncidental HouseOf(Call call) => call.Player.HouseSeen ?? throw new Refusal(APIExceptionConstants.NOT_IN_GUILD);
}
