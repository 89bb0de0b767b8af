using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Nightlore.Bench;

/// <summary>The processor time of this thread, which is more accurate than a watch on a busy machine. Where it isn't available, the time of a watch.</summary>
internal static partial class ThreadClock
{
    private const int OfThisThread = 3;

    public static TimeSpan Now =>
        OperatingSystem.IsLinux() && Read(OfThisThread, out var time) == 0
            ? TimeSpan.FromSeconds(time.Seconds) + TimeSpan.FromMicroseconds(time.Nanoseconds / 1000.0) : Stopwatch.GetElapsedTime(0);

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int Read(int clock, out Time time);

    private struct Time
    {
        public long Seconds;
        public long Nanoseconds;
    }
}
