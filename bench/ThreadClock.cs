using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Nightlore.Bench;

/// <summary>The processor time that this thread took: on a busy machine it tells more than a watch. Where it can't be had, the watch must do.</summary>
internal static partial class ThreadClock
{
    private const int OfThisThread = 3;

    public static TimeSpan Now =>
        OperatingSystem.IsLinux() && Read(OfThisThread, out var time) == 0 ? TimeSpan.FromSeconds(time.Seconds) + TimeSpan.FromMicroseconds(time.Nanoseconds / 1000.0) : Stopwatch.GetElapsedTime(0);

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int Read(int clock, out Time time);

    private struct Time
    {
        public long Seconds;
        public long Nanoseconds;
    }
}
