using System.Runtime;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Returns memory to the operating system when players can't notice it: while the window is minimised, and behind a loading screen.
/// At any other time, a full collection would be noticed; the memory of closed screens is then collected in the background, without stopping the game.
/// </summary>
public sealed partial class MemoryTrimmer
{
    /// <summary><c>M_ARENA_MAX</c> and <c>M_MMAP_THRESHOLD</c> of <c>mallopt</c>.</summary>
    private const int ArenaMax = -8, MmapThreshold = -3;

    /// <summary>
    /// The most font sizes that are kept. Texts that grow and shrink use many, and one of an Asian font takes 70 kB, which the library's own limit leaves out.
    /// </summary>
    private const int MaxFontSizes = 160;

    /// <summary>The unused memory at which a collection is started. By itself, the garbage collector waits until there is twice as much as is in use.</summary>
    private const long MaxGarbage = 24 << 20;
    private const long MaxFragmentation = 16 << 20;
    private const int MillisecondsBetween = 10_000;

    /// <summary>The time after which a collection is over, so that the memory in use can be measured.</summary>
    private const int MillisecondsToSearch = 1000;

    /// <summary>
    /// Small native objects leave 30 MB of unused memory in half an hour. Returning it takes some milliseconds, in which other threads may have to wait.
    /// </summary>
    private const int MillisecondsBetweenTrims = 60_000;

    /// <summary>Whether the program runs only one game. If it runs many, as the tests do, each game's collections would stop all others.</summary>
    private static bool isForOneGame;

    private int isAtWork;
    private long inUse;
    private bool isSearching;
    private long searchesAt = Environment.TickCount64 + MillisecondsBetween;
    private long trimsAt = Environment.TickCount64 + MillisecondsBetweenTrims;

    public MemoryTrimmer(Host host)
    {
        host.SuspendedChanged += isSuspended =>
        {
            if (isSuspended)
                GiveBack();
        };
        if (isForOneGame)
            host.On(FrameStep.Assets, CollectGarbage);
    }

    /// <summary>
    /// Call it before the first picture is read if the program runs only one game. Otherwise each thread has its own memory, with large pictures between small
    /// objects: what is freed there isn't returned to the system, which comes to more than a gigabyte after some evenings.
    /// </summary>
    public static void Begin()
    {
        isForOneGame = true;
        SKGraphics.SetFontCacheCountLimit(MaxFontSizes);
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            _ = mallopt(ArenaMax, 2);
            _ = mallopt(MmapThreshold, 256 * 1024);
        }
        catch (EntryPointNotFoundException)
        {
            // Only the usual C library has these settings, and needs them.
        }
    }

    /// <summary>Collects all unused memory and returns it to the operating system. Runs on another thread, one call at a time.</summary>
    public void GiveBack()
    {
        if (Interlocked.Exchange(ref isAtWork, 1) != 0)
            return;
        Task.Run(() =>
        {
            GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
            Trim();
            Volatile.Write(ref isAtWork, 0);
        }).Forget();
    }

    /// <summary>
    /// Frees memory behind the black screen before a story. A story reads many files, and hardly needs what the screens before it have loaded.
    /// </summary>
    public void MakeRoom()
    {
        if (isForOneGame)
            GiveBack();
    }

    /// <summary>
    /// Called when a screen opens, because a few more milliseconds aren't noticed then. Closed screens leave gaps between the objects that are in use,
    /// and nothing else closes these.
    /// </summary>
    public void CompactHeap()
    {
        if (isForOneGame && GC.GetGCMemoryInfo(GCKind.Any).FragmentedBytes > MaxFragmentation)
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: true, compacting: true);
    }

    private void CollectGarbage()
    {
        if (Environment.TickCount64 < searchesAt)
            return;
        var now = GC.GetTotalMemory(forceFullCollection: false);
        if (isSearching)
            inUse = now;
        isSearching = now > inUse + MaxGarbage;
        if (isSearching)
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        searchesAt = Environment.TickCount64 + (isSearching ? MillisecondsToSearch : MillisecondsBetween);
        if (Environment.TickCount64 < trimsAt)
            return;
        trimsAt = Environment.TickCount64 + MillisecondsBetweenTrims;
        Task.Run(Trim).Forget();
    }

    /// <summary>Returns the unused native memory of pictures and texts to the operating system. Without this call, the program keeps it.</summary>
    private static void Trim()
    {
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            _ = malloc_trim(0);
        }
        catch (EntryPointNotFoundException)
        {
            // Only the usual C library has this function.
        }
    }

    [LibraryImport("libc")]
    private static partial int malloc_trim(nuint pad);

    [LibraryImport("libc")]
    private static partial int mallopt(int setting, int value);
}
