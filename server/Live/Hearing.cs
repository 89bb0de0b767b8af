using Duskmere;

namespace Nightlore.Server;

/// <summary>Who may listen where: what is public, what is one's own, and the rooms of one's own house.</summary>
internal static class Hearing
{
    public static bool IsAllowed(string uid, string name, World world)
    {
        if (name.StartsWith(CacheAndStreamConstants.GetPersonalCacheKey(uid, ""), StringComparison.Ordinal))
            return true;
        var topic = TopicOf(name);
        if (topic.StartsWith(CacheAndStreamConstants.PUBLIC_PREFIX, StringComparison.Ordinal))
            return true;
        return world.Find<UserDataIncidental>(uid)?.Gid is { } house && (topic == ChatConstants.GuildRoomKey(house) || topic == ChatConstants.GuildPrivateRoomKey(house));
    }

    /// <summary>Whoever may listen may read what was said, too.</summary>
    private static string TopicOf(string name)
    {
        foreach (var suffix in new[] { ChatConstants.MESSAGES_SUFFIX, ChatConstants.VARIABLES_SUFFIX })
        {
            if (name.EndsWith(suffix, StringComparison.Ordinal))
                return name[..^suffix.Length];
        }
        return name;
    }

    /// <summary>Whose rights may have ended with these changes.</summary>
    public static IEnumerable<string> Concerned(WorldChanges changes) =>
        changes.Things.Where(static x => x.Kind == nameof(UserDataIncidental)).Select(static x => x.Owner);
}
