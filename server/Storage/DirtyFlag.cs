using System.Globalization;
using System.Text;

namespace Nightlore.Server;

/// <summary>A file that exists while the world is open, and after a crash. It has the number of the last change that was on the disk.</summary>
internal sealed class DirtyFlag : IDisposable
{
    private readonly string world;
    private readonly FileStream file;

    /// <param name="world">The path of the world's database.</param>
    public DirtyFlag(string world, long last)
    {
        this.world = world;
        file = PrivateFile.Create(PathOf(world));
        Write(last);
    }

    /// <summary>Isn't flushed to the disk by itself: a power cut may leave a lower number, but never a higher one.</summary>
    public void Write(long last) => RandomAccess.Write(file.SafeFileHandle, Encoding.ASCII.GetBytes(last.ToString("D19", CultureInfo.InvariantCulture)), 0);

    /// <summary>Called when the world is closed. If its journal had to stay, so does the flag.</summary>
    public void Dispose()
    {
        file.Dispose();
        if (!File.Exists(world + "-wal"))
            Delete(world);
    }

    public static void Delete(string world) => File.Delete(PathOf(world));

    /// <returns>Null if there is none. One without a number, as older versions wrote it, expects more than any database has.</returns>
    public static long? Read(string world)
    {
        if (!File.Exists(PathOf(world)))
            return null;
        return long.TryParse(File.ReadAllText(PathOf(world)), CultureInfo.InvariantCulture, out var last) ? last : long.MaxValue;
    }

    private static string PathOf(string world) => Path.ChangeExtension(world, ".open");
}
