namespace Nightlore.Studio;

/// <summary>A filter for one range of tones, which imitates a box, a throat or a room.</summary>
public sealed class Resonance
{
    private readonly double damping;
    private readonly double gain;
    private double step, low, band;

    public Resonance(double frequency, double sharpness, double level)
    {
        damping = 1 / sharpness;
        gain = level / sharpness;
        Frequency = frequency;
    }

    public double Frequency
    {
        set => step = 2 * Math.Sin(Math.PI * Math.Min(value, Sound.Rate / 6.5) / Sound.Rate);
    }

    public double Next(double value)
    {
        low += step * band;
        band += step * (value - low - (band * damping));
        return band * gain;
    }
}
