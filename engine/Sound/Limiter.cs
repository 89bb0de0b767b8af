namespace Nightlore.Engine;

/// <summary>
/// Keeps what is added up below the ceiling, where a loudspeaker would crackle. It is turned down before a peak and comes back slowly;
/// what stays below passes unchanged.
/// </summary>
internal sealed class Limiter
{
    /// <summary>-1 dB: what turns samples into sound swings a little higher between them.</summary>
    public const float Ceiling = 0.891f;

    private const int Step = 32;

    /// <summary>Each step back from a peak: the way down takes some thousandths of a second.</summary>
    private const float Down = 0.1f;

    /// <summary>Recovers from half to full volume in a fifth of a second.</summary>
    private const float Up = 2.5f * Step / Mixer.SampleRate;

    private float[] gains = new float[128];
    private float last = 1;

    public void Limit(Span<float> stereo)
    {
        var steps = (stereo.Length / 2 + Step - 1) / Step;
        if (gains.Length <= steps)
            gains = new float[steps * 2];
        if (!Plan(stereo, steps) && last == 1)
            return;

        var from = last;
        for (var i = 0; i < steps; i++)
        {
            var to = Math.Min(Math.Min(gains[i], gains[i + 1]), from + Up);
            var part = Slice(stereo, i);
            for (var at = 0; at < part.Length; at++)
                part[at] = Math.Clamp(part[at] * (from + (to - from) * (at / 2 + 1) / Step), -Ceiling, Ceiling);
            from = to;
        }
        last = from;
    }

    /// <summary>How much each step may keep at most. False when that is everything.</summary>
    private bool Plan(Span<float> stereo, int steps)
    {
        var isNeeded = false;
        gains[steps] = 1;
        for (var i = steps - 1; i >= 0; i--)
        {
            var peak = 0f;
            foreach (var sample in Slice(stereo, i))
                peak = Math.Max(peak, Math.Abs(sample));
            isNeeded |= peak > Ceiling;
            gains[i] = Math.Min(peak > Ceiling ? Ceiling / peak : 1, gains[i + 1] + Down);
        }
        return isNeeded;
    }

    private static Span<float> Slice(Span<float> stereo, int step) => stereo[(step * Step * 2)..Math.Min((step + 1) * Step * 2, stereo.Length)];
}
