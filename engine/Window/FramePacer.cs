using System.Diagnostics;

namespace Nightlore.Engine;

/// <summary>Spreads frames evenly over time and measures how long each took.</summary>
internal sealed class FramePacer(Action<TimeSpan> sleep)
{
    /// <summary>Frames come slightly faster than requested: at a rate just below the display's own, one of its pictures would be missed now and then.</summary>
    private const double Haste = 1.02;

    private readonly Stopwatch clock = Stopwatch.StartNew();
    private TimeSpan due;
    private TimeSpan last;

    /// <summary>Waits until the next frame is due and returns the seconds since the last one.</summary>
    public double Next(int framesPerSecond)
    {
        var wait = due - clock.Elapsed;
        if (wait > TimeSpan.Zero)
            sleep(wait);

        var now = clock.Elapsed;
        var length = TimeSpan.FromSeconds(1 / (framesPerSecond * Haste));
        due = due + length < now ? now : due + length;
        var seconds = (now - last).TotalSeconds;
        last = now;
        return seconds;
    }
}
