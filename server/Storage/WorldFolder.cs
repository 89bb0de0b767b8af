using System.Globalization;

namespace Nightlore.Server;

/// <summary>
/// A world's two files, which are worth nothing without each other. A new world begins where neither was: one of which something is missing was here,
/// and isn't replaced without a word.
/// </summary>
internal static class WorldFolder
{
    /// <exception cref="DamagedWorldException">Nothing was changed.</exception>
    public static (WorldFile File, WorldKey Key) Open(ServerOptions options)
    {
        var (path, key) = (PathOf(options), KeyPathOf(options));
        var file = Repaired(path, () => OpenFile(path, key, options), options);
        try
        {
            return (file, Repaired(key, () => OpenKey(key, file), options));
        }
        catch
        {
            file.Dispose();
            throw;
        }
    }

    /// <summary>Beside all that goes on in the world.</summary>
    public static void BackUp(WorldFile file, ServerOptions options)
    {
        if (WorldBackup.IsDue(PathOf(options)))
            file.BackUp();
        WorldBackup.TakeKey(KeyPathOf(options));
    }

    private static string PathOf(ServerOptions options) => Path.Combine(options.Data, "world.db");

    private static string KeyPathOf(ServerOptions options) => Path.Combine(options.Data, "world.key");

    private static T Repaired<T>(string path, Func<T> open, ServerOptions options)
    {
        try
        {
            return open();
        }
        catch (DamagedWorldException) when (options.Repairs && FindCopy(path) is not null)
        {
            WorldBackup.PutBack(FindCopy(path)!, path);
            options.LogFault!($"{path} was damaged. The world goes on from its copy.");
            return open();
        }
    }

    /// <summary>The key is made after the first commit, so no key without a world is left by a start that was cut off.</summary>
    private static WorldFile OpenFile(string path, string key, ServerOptions options)
    {
        var isMissing = !File.Exists(path);
        if ((isMissing || new FileInfo(path).Length == 0) && (File.Exists(key) || WorldBackup.HasAny(path)))
            throw Damaged(path, isMissing ? "is missing" : "is empty");
        return WorldFile.IsSound(path) ? new(path, options.MaxBytes, options.LogFault, isForMany: options.Invitation is null) : throw Damaged(path, "is damaged");
    }

    private static WorldKey OpenKey(string path, WorldFile file)
    {
        if (!File.Exists(path) && file.HasAccounts())
            throw Damaged(path, "is missing, and without it nobody gets into the world");
        if (File.Exists(path) && !WorldKey.IsWhole(path))
            throw Damaged(path, "is damaged, and without it nobody gets into the world");
        return WorldKey.Open(path);
    }

    private static DamagedWorldException Damaged(string path, string how) => FindCopy(path) is { } copy
        ? new(string.Create(CultureInfo.InvariantCulture, $"{path} {how}. There is a copy of {File.GetLastWriteTime(copy):yyyy-MM-dd HH:mm}: start once with --repair to go on from there. What is damaged is kept."), File.GetLastWriteTime(copy))
        : new($"{path} {how}, and there is no copy of it. Put the file back if you have it, or begin another world with --data FOLDER.", null);

    private static string? FindCopy(string path) => WorldBackup.CopiesOf(path).FirstOrDefault(path.EndsWith(".key", StringComparison.Ordinal) ? WorldKey.IsWhole : WorldFile.IsSound);
}

/// <summary>Says what to do.</summary>
/// <param name="copyOf">When the copy was made from which a repair would go on, if there is one.</param>
public sealed class DamagedWorldException(string message, DateTime? copyOf) : IOException(message)
{
    public DateTime? CopyOf => copyOf;
}

/// <summary>A newer game has played in this world, and keeps things there that this one would lose.</summary>
public sealed class NewerWorldException(string path)
    : IOException($"{path} belongs to a newer Nightlore: open it with that one, or begin another world with --data FOLDER.");
