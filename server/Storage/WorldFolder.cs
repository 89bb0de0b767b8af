using System.Globalization;

namespace Nightlore.Server;

/// <summary>
/// A world's files, which are worth nothing without each other: what is stored, its journal while the world is open, and its key. A new world begins where
/// none was: one of which something is missing was here, and isn't replaced without a word.
/// </summary>
internal static class WorldFolder
{
    /// <exception cref="DamagedWorldException">Nothing was changed.</exception>
    public static (WorldFile File, WorldKey Key) Open(ServerOptions options)
    {
        var (path, key) = (PathOf(options), KeyPathOf(options));
        RequireJournal(path, options);
        var file = Repaired(path, () => OpenFile(path, key, options), WorldFile.IsSound, options);
        try
        {
            // Whoever ends the world takes the note away before the journal goes.
            PrivateFile.Create(NoteOf(path)).Dispose();
            file.Ending = () => File.Delete(NoteOf(path));
            return (file, Repaired(key, () => OpenKey(key, file), x => Fits(x, file), options));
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

    /// <summary>Lies there while the world is open, and after an end that came too suddenly.</summary>
    private static string NoteOf(string path) => Path.ChangeExtension(path, ".open");

    /// <summary>What was played last may stand in the journal alone, and without it the file looks as sound as ever.</summary>
    private static void RequireJournal(string path, ServerOptions options)
    {
        if (File.Exists(NoteOf(path)) && !File.Exists(path + "-wal") && File.Exists(path) && WorldFile.IsSound(path))
            DoWithoutJournal(path, options);
        // Looking for damage may already bring home what the journal has.
        File.Delete(NoteOf(path));
    }

    /// <summary>Of the file and its copies, the world goes on from the one that knows most.</summary>
    private static void DoWithoutJournal(string path, ServerOptions options)
    {
        var best = WorldBackup.CopiesOf(path).Where(WorldFile.IsSound).Prepend(path).MaxBy(WorldFile.CountChanges)!;
        if (!options.Repairs)
            throw Damaged(path + "-wal", "is missing, and what was played last stood in it", WorldFile.CountChanges(best) > 0 ? best : null);
        if (best != path)
            WorldBackup.PutBack(best, path);
        options.LogFault!($"{path}-wal is missing. The world goes on as it was at {File.GetLastWriteTime(path):yyyy-MM-dd HH:mm}.");
    }

    private static T Repaired<T>(string path, Func<T> open, Func<string, bool> isSound, ServerOptions options)
    {
        try
        {
            return open();
        }
        catch (DamagedWorldException) when (options.Repairs && FindCopy(path, isSound) is not null)
        {
            WorldBackup.PutBack(FindCopy(path, isSound)!, path);
            options.LogFault!($"{path} was damaged. The world goes on from its copy.");
            return open();
        }
    }

    /// <summary>The key is made after the first commit, so no key without a world is left by a start that was cut off.</summary>
    private static WorldFile OpenFile(string path, string key, ServerOptions options)
    {
        var isMissing = !File.Exists(path);
        if (isMissing || new FileInfo(path).Length == 0)
        {
            if (File.Exists(key) || WorldBackup.HasAny(path))
                throw Damaged(path, isMissing ? "is missing" : "is empty", FindCopy(path, WorldFile.IsSound));
        }
        else if (!WorldFile.IsSound(path))
        {
            throw Damaged(path, "is damaged", FindCopy(path, WorldFile.IsSound));
        }
        return new(path, options.MaxBytes, options.LogFault, isForMany: options.Invitation is null);
    }

    private static WorldKey OpenKey(string path, WorldFile file)
    {
        var fault = (Exists: File.Exists(path), IsNeeded: file.HasAccounts()) switch
        {
            (false, true) => "is missing, and without it nobody gets into the world",
            (true, _) when !WorldKey.IsWhole(path) => "is damaged, and without it nobody gets into the world",
            (true, true) when !Fits(path, file) => "belongs to another world, and lets nobody into this one",
            _ => null,
        };
        return fault is null ? WorldKey.Open(path) : throw Damaged(path, fault, FindCopy(path, x => Fits(x, file)));
    }

    private static bool Fits(string key, WorldFile file) => WorldKey.IsWhole(key) && file.IsOpenedBy(WorldKey.Open(key));

    private static DamagedWorldException Damaged(string path, string how, string? copy) => copy is not null
        ? new(string.Create(CultureInfo.InvariantCulture, $"{path} {how}. There is a copy of {File.GetLastWriteTime(copy):yyyy-MM-dd HH:mm}: start once with --repair to go on from there. What is damaged is kept."), File.GetLastWriteTime(copy))
        : new($"{path} {how}. There is no copy of it: put the file back if you have it, or begin another world with --data FOLDER.", null);

    private static string? FindCopy(string path, Func<string, bool> isSound) => WorldBackup.CopiesOf(path).FirstOrDefault(isSound);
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
