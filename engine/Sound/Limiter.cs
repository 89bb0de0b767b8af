namespace Nightlore.Engine;

/// <summary>
/// Keeps the mixed sound below a ceiling, above which loudspeakers would crackle. It lowers the volume before a peak and raises it slowly afterwards;
/// sound below the ceiling stays unchanged.
/// </summary>
internal sealed class Limiter
{
    /// <summary>-1 dB, because the sound that is made from the samples rises a little higher between them.</summary>
    public const float Ceiling = 0.891f;

    private const int BlockLength = 32;

    /// <summary>The most by which the volume falls per step before a peak, so that lowering it takes some thousandths of a second.</summary>
    private const float Attack = 0.1f;

    /// <summary>Recovers from half to full volume in a fifth of a second.</summary>
    private const float Release = 2.5f * BlockLength / Mixer.SampleRate;

    private float[] gains = new float[128];
    private float last = 1;

    public void Limit(Span<float> stereo)
    {
        var steps = (stereo.Length / 2 + BlockLength - 1) / BlockLength;
        if (gains.Length <= steps)
            gains = new float[steps * 2];
        if (!FindGains(stereo, steps) && last == 1)
            return;

        var from = last;
        for (var i = 0; i < steps; i++)
        {
            var to = Math.Min(Math.Min(gains[i], gains[i + 1]), from + Release);
            var part = Slice(stereo, i);
            for (var at = 0; at < part.Length; at++)
                part[at] = Math.Clamp(part[at] * (from + (to - from) * (at / 2 + 1) / BlockLength), -Ceiling, Ceiling);
            from = to;
        }
        last = from;
    }

    /// <summary>Calculates the highest volume allowed for each step. Returns false if no step exceeds the ceiling.</summary>
    private bool FindGains(Span<float> stereo, int steps)
    {
        var isNeeded = false;
        gains[steps] = 1;
        for (var i = steps - 1; i >= 0; i--)
        {
            var peak = 0f;
            foreach (var sample in Slice(stereo, i))
                peak = Math.Max(peak, Math.Abs(sample));
            isNeeded |= peak > Ceiling;
            gains[i] = Math.Min(peak > Ceiling ? Ceiling / peak : 1, gains[i + 1] + Attack);
        }
        return isNeeded;
    }

    private static Span<float> Slice(Span<float> stereo, int step) => stereo[(step * BlockLength * 2)..Math.Min((step + 1) * BlockLength * 2, stereo.Length)];
}
