using System.Runtime;
using System.Runtime.InteropServices;

namespace Nightlore.Engine;

/// <summary>
/// Gives memory back to the machine while nobody looks: when the window has been put away, and behind a loading screen.
/// A full collection would be felt at any other time.
/// </summary>
public sealed partial class MemoryCare
{
    private int isAtWork;

    public MemoryCare(Host host) => host.SuspendedChanged += isSuspended =>
    {
        if (isSuspended)
            GiveBack();
    };

    /// <summary>On another thread, and once at a time.</summary>
    public void GiveBack()
    {
        if (Interlocked.Exchange(ref isAtWork, 1) != 0)
            return;
        Task.Run(() =>
        {
            GCSettings.LargeObjectHeapCompactionMode = GCLargeObjectHeapCompactionMode.CompactOnce;
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
            // What pictures took lies outside of the collector's memory, and stays with the program unless it is asked for.
            if (OperatingSystem.IsLinux())
                Trim();
            Volatile.Write(ref isAtWork, 0);
        }).Forget();
    }

    private static void Trim()
    {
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
}
