using Duskmere;

namespace Nightlore.Server;

/// <summary>Who may listen where: what is public, what is one's own, the rooms of one's own house, and wherever one was let in.</summary>
internal static class Hearing
{
    private const string Lists = "Hearing ";

    public static string ListOf(string topic) => Lists + topic;

    public static bool IsAllowed(string uid, string name, World world)
    {
        if (name.StartsWith(CacheAndStreamConstants.GetPersonalCacheKey(uid, ""), StringComparison.Ordinal))
            return true;
        var topic = TopicOf(name);
        if (world.ValueIn(ListOf(topic), uid) is not null)
            return true;
        if (topic.StartsWith(CacheAndStreamConstants.PUBLIC_PREFIX, StringComparison.Ordinal))
            return world.CountIn(ListOf(topic)) == 0;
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
        changes.Things.Where(static x => x.Kind == nameof(UserDataIncidental)).Select(static x => x.Owner)
            .Concat(changes.Lists.Where(static x => x.List?.StartsWith(Lists, StringComparison.Ordinal) != false).Select(static x => x.Member));
}
