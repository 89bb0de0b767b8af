namespace Nightlore.Studio;

/// <summary>Lets one region of tones through, as a box, a throat or a room does.</summary>
public sealed class Resonance(double frequency, double sharpness, double level)
{
    private double low, band;

    public double Frequency { get; set; } = frequency;

    public double Next(double value)
    {
        var step = 2 * Math.Sin(Math.PI * Math.Min(Frequency, Sound.Rate / 6.5) / Sound.Rate);
        low += step * band;
        var high = value - low - (band / sharpness);
        band += step * high;
        return band / sharpness * level;
    }
}
