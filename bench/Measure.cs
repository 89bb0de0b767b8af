using System.Diagnostics;
using System.Globalization;

namespace Nightlore.Bench;

/// <summary>Repeats something until its time can be measured reliably.</summary>
public static class Measure
{
    /// <summary>Prints the time and memory of one call, after warming up.</summary>
    public static void Print(string what, Action action, double seconds = 0.5)
    {
        for (var warm = Stopwatch.StartNew(); warm.Elapsed.TotalSeconds < seconds / 4;)
            action();

        var calls = 0L;
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        var busy = ThreadClock.Now;
        var watch = Stopwatch.StartNew();
        while (watch.Elapsed.TotalSeconds < seconds || calls < 3)
        {
            action();
            calls++;
        }
        var each = watch.Elapsed / calls;
        busy = (ThreadClock.Now - busy) / calls;
        bytes = (GC.GetAllocatedBytesForCurrentThread() - bytes) / calls;
        Console.WriteLine($"  {what,-56} {Text(each)} {Text(busy)} of this thread {bytes,10} bytes");
    }

    /// <summary>Prints the processor time of many frames: the median and the average, since most frames may have nothing to do.</summary>
    public static void PrintFrames(string what, Action frame, int count = 900)
    {
        var times = new TimeSpan[count];
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < count; i++)
        {
            var start = ThreadClock.Now;
            frame();
            times[i] = ThreadClock.Now - start;
        }
        bytes = (GC.GetAllocatedBytesForCurrentThread() - bytes) / count;
        var average = times.Aggregate(static (a, b) => a + b) / count;
        Array.Sort(times);
        Console.WriteLine($"  {what,-56} {Text(times[count / 2])} {Text(average)} on average {bytes,10} bytes");
    }

    private static string Text(TimeSpan time) => time.TotalMilliseconds >= 1
        ? string.Create(CultureInfo.InvariantCulture, $"{time.TotalMilliseconds,9:0.00} ms")
        : string.Create(CultureInfo.InvariantCulture, $"{time.TotalMicroseconds,9:0.00} µs");
}
