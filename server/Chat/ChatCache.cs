using System.Text;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Answers what the game reads of the chat: a room's messages and variables, and the player's private chats.</summary>
internal static class ChatCache
{
    public static LiveValue Read(string uid, string name, World world)
    {
        if (name == ChatConstants.GetMyChatGroupsKey(uid))
            return new() { Hit = true, Items = [.. world.Get<Talks>(uid).Groups.Select(Encoding.UTF8.GetBytes)] };
        if (GroupOf(name) is { } group)
            return new() { Hit = true, Fields = Fields(ChatGroup.NamesOf(world.Get<ChatGroup>(group).Members, world), static x => Encoding.UTF8.GetBytes(x)) };
        if (name.EndsWith(ChatConstants.VARIABLES_SUFFIX, StringComparison.Ordinal))
        {
            var variables = HistoriesOf(uid, name[..^ChatConstants.VARIABLES_SUFFIX.Length], world).SelectMany(world.All<ChatVariable>);
            return new() { Hit = true, Fields = Fields(variables, static x => CommonUtils.SerializeBinary(x)) };
        }
        return name.EndsWith(ChatConstants.MESSAGES_SUFFIX, StringComparison.Ordinal)
            ? new() { Hit = true, Items = [.. HistoriesOf(uid, name[..^ChatConstants.MESSAGES_SUFFIX.Length], world).SelectMany(world.History)] }
            : new();
    }

    /// <summary>All private chats of a player in one answer, each in its own order.</summary>
    private static IEnumerable<string> HistoriesOf(string uid, string room, World world)
    {
        if (room == ChatConstants.GroupChatMessagesKey(uid))
            return world.Get<Talks>(uid).Groups.Select(ChatRoom.HistoryOf);
        return room == ChatConstants.DirectChatMessagesKey(uid)
            ? world.Get<Talks>(uid).Direct.Select(x => ChatRoom.HistoryOfTwo(uid, x))
            : [ChatRoom.HistoryOf(room)];
    }

    private static string? GroupOf(string name)
    {
        var prefix = ChatConstants.GetGroupChatMembersKey("");
        return name.StartsWith(prefix, StringComparison.Ordinal) ? name[prefix.Length..] : null;
    }

    private static Dictionary<string, byte[]> Fields<T>(IEnumerable<KeyValuePair<string, T>> all, Func<T, byte[]> write) =>
        all.ToDictionary(x => x.Key, x => write(x.Value));
}
