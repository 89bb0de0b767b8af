namespace Nightlore.Studio;

/// <summary>Stereo samples with the studio's sample rate. In a ring, sounds beyond the end continue at the start, which makes loops without a gap.</summary>
public sealed class Sound(int length, bool ring = false)
{
    public const int Rate = 48000;

    public float[] Left { get; } = new float[length];
    public float[] Right { get; } = new float[length];
    public int Length => Left.Length;
    public double Seconds => (double)Length / Rate;

    public static int Samples(double seconds) => (int)Math.Round(seconds * Rate);

    public void Add(Sound other, int count, int at, float left, float right)
    {
        if (ring)
        {
            at = ((at % Length) + Length) % Length;
            for (var i = 0; i < count; i++, at++)
            {
                if (at == Length) at = 0;
                Left[at] += other.Left[i] * left;
                Right[at] += other.Right[i] * right;
            }
            return;
        }
        for (var i = Math.Max(0, -at); i < count && at + i < Length; i++)
        {
            Left[at + i] += other.Left[i] * left;
            Right[at + i] += other.Right[i] * right;
        }
    }

    public void Clear(int count)
    {
        Array.Clear(Left, 0, count);
        Array.Clear(Right, 0, count);
    }

    public float Peak()
    {
        var peak = 0f;
        for (var i = 0; i < Length; i++)
            peak = Math.Max(peak, Math.Max(Math.Abs(Left[i]), Math.Abs(Right[i])));
        return peak;
    }

    /// <summary>
    /// Returns the mean power of the louder half of all 400 ms stretches, so that rests don't count. The lowest tones count little, as they are hard to hear.
    /// </summary>
    public double Loudness()
    {
        const double deaf = 0.026;
        var window = Math.Min(Length, Samples(0.4));
        var powers = new List<double>();
        var (left, right) = (0.0, 0.0);
        for (var start = 0; start + window <= Length; start += window)
        {
            var sum = 0.0;
            for (var i = start; i < start + window; i++)
            {
                left += deaf * (Left[i] - left);
                right += deaf * (Right[i] - right);
                sum += ((Left[i] - left) * (Left[i] - left)) + ((Right[i] - right) * (Right[i] - right));
            }
            powers.Add(sum / (2 * window));
        }
        powers.Sort();
        return 10 * Math.Log10(powers.Skip(powers.Count / 2).Average() + 1e-12);
    }
}
