using System.Globalization;

namespace Nightlore.Server;

/// <summary>The copy of a world that lies beside it, no older than the last day on which somebody played.</summary>
internal static class WorldBackup
{
    private static readonly TimeSpan day = TimeSpan.FromDays(1);

    public static string PathFor(string world) => world + ".backup";

    /// <summary>One from the future was made by a clock that was ahead.</summary>
    public static bool IsDue(string world) => (DateTime.UtcNow - File.GetLastWriteTimeUtc(PathFor(world))).Duration() >= day;

    /// <summary>The copy takes the damaged world's place, which is kept under the first free name.</summary>
    public static void PutBack(string world)
    {
        var number = 1;
        while (File.Exists($"{world}.damaged{number}"))
            number++;
        File.Copy(PathFor(world), world + ".new", overwrite: true);
        // The journal goes first: without its file it would be taken for that of the copy.
        foreach (var part in new[] { "-wal", "-shm", "" }.Where(x => File.Exists(world + x)))
            File.Move(world + part, $"{world}.damaged{number}{part}");
        File.Move(world + ".new", world);
    }

    /// <summary>What to tell whoever wants to open a world that is damaged.</summary>
    public static string Advise(string world) => File.Exists(PathFor(world))
        ? string.Create(CultureInfo.InvariantCulture, $"{world} is damaged. There is a copy of {File.GetLastWriteTime(PathFor(world)):yyyy-MM-dd HH:mm}: start once with --repair to go on from there. The damaged file is kept.")
        : $"{world} is damaged, and there is no copy of it yet. Keep the file, and begin another world with --data FOLDER.";
}

/// <summary>Says what to do.</summary>
public sealed class DamagedWorldException(string message) : IOException(message);
