using System.Diagnostics;

namespace Nightlore.Engine;

/// <summary>
/// Calculates which sample is heard now. The device asks for blocks in bursts; the clock runs evenly between them and never goes back.
/// </summary>
internal sealed class SoundClock(int rate)
{
    private const double Smoothing = 0.05;
    private double offset = double.NaN;
    private double latest;

    /// <summary>Called when the device takes the block that begins at this sample.</summary>
    public void Observe(long firstSample, double now)
    {
        var observed = firstSample - now * rate;
        if (double.IsNaN(offset) || Math.Abs(observed - offset) > rate / 5.0)
            offset = observed;
        else
            offset += (observed - offset) * Smoothing;
    }

    /// <param name="mixed">The first sample that the device hasn't taken yet: nothing beyond it can be heard.</param>
    public double Read(long mixed, double now)
    {
        if (!double.IsNaN(offset))
            latest = Math.Max(latest, Math.Min(mixed, now * rate + offset));
        return latest;
    }

    /// <summary>Without a device, all mixed samples count as heard.</summary>
    public double HearAll(long mixed) => latest = mixed;

    /// <summary>Called when sound pauses or resumes, so that the time without sound isn't counted.</summary>
    public void Reset() => offset = double.NaN;

    public static double Now => (double)Stopwatch.GetTimestamp() / Stopwatch.Frequency;
}
