using Duskmere;

namespace Nightlore.Server;

/// <summary>Who may listen where: what is public, what is one's own, the rooms of one's own house, and wherever one was let in.</summary>
internal static class Hearing
{
    private const string Lists = "Hearing ";

    public static string ListOf(string topic) => Lists + topic;

    public static bool IsAllowed(string uid, string name, World world)
    {
        if (name.StartsWith(CacheAndStreamConstants.GetPersonalCacheKey(uid, ""), StringComparison.Ordinal) || world.ValueIn(ListOf(name), uid) is not null)
            return true;
        if (name.StartsWith(CacheAndStreamConstants.PUBLIC_PREFIX, StringComparison.Ordinal))
            return world.CountIn(ListOf(name)) == 0;
        return world.Find<UserDataIncidental>(uid)?.Gid is { } house
            && new[] { ChatConstants.GuildRoomKey(house), ChatConstants.GuildPrivateRoomKey(house) }.Any(
                x => name == x || name == x + ChatConstants.MESSAGES_SUFFIX || name == x + ChatConstants.VARIABLES_SUFFIX);
    }

    /// <summary>Whose rights may have ended with these changes.</summary>
    public static IEnumerable<string> Concerned(WorldChanges changes) =>
        changes.Things.Where(static x => x.Kind == nameof(UserDataIncidental)).Select(static x => x.Owner)
            .Concat(changes.Lists.Where(static x => x.List?.StartsWith(Lists, StringComparison.Ordinal) != false).Select(static x => x.Member));
}
