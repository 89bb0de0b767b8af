using System.Diagnostics;

namespace Nightlore.Tests;

/// <summary>Tests begin at noon of a Monday, whenever they are run: time passes, but no day ends meanwhile.</summary>
internal class NoonClock : TimeProvider
{
    private static readonly DateTimeOffset noon = new(2026, 3, 2, 12, 0, 0, TimeSpan.Zero);
    private static readonly long began = Stopwatch.GetTimestamp();

    public override DateTimeOffset GetUtcNow() => noon + Stopwatch.GetElapsedTime(began);
}
