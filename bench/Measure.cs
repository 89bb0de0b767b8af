using System.Diagnostics;
using System.Globalization;

namespace Nightlore.Bench;

/// <summary>Times something until the numbers are worth reading.</summary>
public static class Measure
{
    /// <summary>Prints the time and memory of one call, after warming up.</summary>
    public static void Print(string what, Action action, double seconds = 0.5)
    {
        for (var warm = Stopwatch.StartNew(); warm.Elapsed.TotalSeconds < seconds / 4;)
            action();

        var calls = 0L;
        var bytes = GC.GetAllocatedBytesForCurrentThread();
        var watch = Stopwatch.StartNew();
        while (watch.Elapsed.TotalSeconds < seconds || calls < 3)
        {
            action();
            calls++;
        }
        var each = watch.Elapsed / calls;
        bytes = (GC.GetAllocatedBytesForCurrentThread() - bytes) / calls;
        var time = each.TotalMilliseconds >= 1 ? $"{each.TotalMilliseconds,9:0.00} ms" : $"{each.TotalMicroseconds,9:0.00} µs";
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"  {what,-56} {time} {bytes,10} bytes"));
    }
}
