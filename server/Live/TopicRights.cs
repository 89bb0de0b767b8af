using Duskmere;

namespace Nightlore.Server;

/// <summary>Decides which topics a player may hear: public ones, the player's own, and the rooms of the player's house.</summary>
internal static class TopicRights
{
    public static bool IsAllowed(string uid, string name, World world)
    {
        if (name.StartsWith(CacheAndStreamConstants.GetPersonalCacheKey(uid, ""), StringComparison.Ordinal))
            return true;
        var topic = TopicOf(name);
        if (topic.StartsWith(CacheAndStreamConstants.PUBLIC_PREFIX, StringComparison.Ordinal))
            return true;
        return world.Find<UserDataIncidental>(uid)?.Gid is { } house
            && (topic == ChatConstants.GuildRoomKey(house) || topic == ChatConstants.GuildPrivateRoomKey(house));
    }

    /// <summary>The topic of a history. Players who may hear a topic may also read its history.</summary>
    private static string TopicOf(string name)
    {
        foreach (var suffix in new[] { ChatConstants.MESSAGES_SUFFIX, ChatConstants.VARIABLES_SUFFIX })
        {
            if (name.EndsWith(suffix, StringComparison.Ordinal))
                return name[..^suffix.Length];
        }
        return name;
    }

    /// <summary>Players whose rights may have ended with these changes.</summary>
    public static IEnumerable<string> Concerned(WorldChanges changes) =>
        changes.Records.Where(static x => x.Kind is nameof(UserDataIncidental) or nameof(Access)).Select(static x => x.Owner);
}
