using System.Runtime;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Gives memory back to the machine when it can't be noticed: while the window is minimised, and behind a loading screen.
/// A full collection would be felt at any other time; what closed screens leave is found beside the game, without stopping it.
/// </summary>
public sealed partial class MemoryCare
{
    /// <summary><c>M_ARENA_MAX</c> and <c>M_MMAP_THRESHOLD</c> of <c>mallopt</c>.</summary>
    private const int MostArenas = -8, LeastApart = -3;

    /// <summary>Texts that grow and shrink leave many. One of an Asian font takes 70 kB, which the library doesn't count among what it may keep.</summary>
    private const int MostFontSizes = 160;

    /// <summary>The collector by itself waits until there is twice as much of it as of what is in use.</summary>
    private const long MostLeft = 24 << 20;
    private const long MostGaps = 16 << 20;
    private const int MillisecondsBetween = 10_000;

    /// <summary>A search is over by then, and little has been left since.</summary>
    private const int MillisecondsToSearch = 1000;

    /// <summary>What small things leave outside of the collector's memory comes to 30 MB in half an hour. To give it back takes some milliseconds, in which others may wait.</summary>
    private const int MillisecondsBetweenTrims = 60_000;

    /// <summary>A program may run many games, as the tests do: each would stop all others for its own sake.</summary>
    private static bool isForOneGame;

    private int isAtWork;
    private long inUse;
    private bool isSearching;
    private long searchesAt = Environment.TickCount64 + MillisecondsBetween;
    private long trimsAt = Environment.TickCount64 + MillisecondsBetweenTrims;

    public MemoryCare(Host host)
    {
        host.SuspendedChanged += isSuspended =>
        {
            if (isSuspended)
                GiveBack();
        };
        if (isForOneGame)
            host.On(FrameStep.Assets, FindLeftovers);
    }

    /// <summary>
    /// Where the program is one game's, before the first picture is read. Each thread would otherwise have memory of its own, and large pictures would lie among small things there:
    /// what is given back is then kept for good, more than a gigabyte after some evenings.
    /// </summary>
    public static void Begin()
    {
        isForOneGame = true;
        SKGraphics.SetFontCacheCountLimit(MostFontSizes);
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            _ = mallopt(MostArenas, 2);
            _ = mallopt(LeastApart, 256 * 1024);
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries than the usual one have no such habit.
        }
    }

    /// <summary>Runs on another thread, one at a time.</summary>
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

    /// <summary>Behind the black in which a story begins. It reads much, and what the screens before it took is hardly needed.</summary>
    public void MakeRoom()
    {
        if (isForOneGame)
            GiveBack();
    }

    /// <summary>
    /// For the moment in which a screen opens, when a few more milliseconds aren't noticed. What closed screens left lies scattered among what is in use,
    /// and nothing else brings that together.
    /// </summary>
    public void CloseGaps()
    {
        if (isForOneGame && GC.GetGCMemoryInfo(GCKind.Any).FragmentedBytes > MostGaps)
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: true, compacting: true);
    }

    private void FindLeftovers()
    {
        if (Environment.TickCount64 < searchesAt)
            return;
        var now = GC.GetTotalMemory(forceFullCollection: false);
        if (isSearching)
            inUse = now;
        isSearching = now > inUse + MostLeft;
        if (isSearching)
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        searchesAt = Environment.TickCount64 + (isSearching ? MillisecondsToSearch : MillisecondsBetween);
        if (Environment.TickCount64 < trimsAt)
            return;
        trimsAt = Environment.TickCount64 + MillisecondsBetweenTrims;
        Task.Run(Trim).Forget();
    }

    /// <summary>What pictures and texts took lies outside of the collector's memory, and stays with the program unless it is asked for.</summary>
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
            // Other C libraries than the usual one don't know it.
        }
    }

    [LibraryImport("libc")]
    private static partial int malloc_trim(nuint pad);

    [LibraryImport("libc")]
    private static partial int mallopt(int setting, int value);
}
