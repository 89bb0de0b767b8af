namespace Nightlore.Studio;

/// <summary>A plucked string: the wave runs to and fro and becomes softer.</summary>
public sealed record Plucked : Instrument
{
    /// <summary>Seconds until a note at middle A is silent.</summary>
    public double Ring { get; init; } = 3;

    /// <summary>The part of the string's length at which it is plucked. Small values sound thin and bright.</summary>
    public double Place { get; init; } = 0.3;

    /// <summary>The softness of the finger, from 0 to 1.</summary>
    public double Soft { get; init; } = 0.5;

    /// <summary>How fast the high tones fade, from 0 to 0.5.</summary>
    public double Dull { get; init; } = 0.3;
    public double Damp { get; init; }

    public override double Sounding(double frequency, double seconds)
    {
        var ring = RingSeconds(frequency);
        return Damp > 0 ? Math.Min(ring, seconds + Damp) : ring;
    }

    public override void Play(double frequency, double seconds, double force, Sound sound, int count, Random chance)
    {
        // The averaging below causes a delay of Dull samples. The rest of the period consists of whole samples and a fraction.
        var period = (Sound.Rate / frequency) - Dull;
        var whole = (int)(period - 0.1);
        var fraction = period - whole;
        var tune = (1 - fraction) / (1 + fraction);
        var loss = Math.Exp(-6.9 / (RingSeconds(frequency) * frequency));

        var wave = Displaced(whole, Math.Clamp(Soft + (0.3 * (1 - force)), 0, 0.98), chance);
        double averaged = 0, heldIn = 0, heldOut = 0;
        var body = 0.0;
        var at = 0;
        var gain = force * 0.9;
        for (var i = 0; i < count; i++)
        {
            var value = wave[at];
            var smooth = ((1 - Dull) * value) + (Dull * averaged);
            averaged = value;
            var tuned = (tune * smooth) + heldIn - (tune * heldOut);
            (heldIn, heldOut) = (smooth, tuned);
            wave[at] = tuned * loss;
            if (++at == whole) at = 0;
            // The body of the instrument makes both channels sound slightly different.
            body += 0.12 * (value - body);
            sound.Left[i] = (float)(gain * ((0.8 * value) + (0.35 * body)));
            sound.Right[i] = (float)(gain * ((0.6 * value) + (0.7 * body)));
        }
        var leave = Math.Min(count, Sound.Samples(0.001));
        for (var i = 0; i < leave; i++)
        {
            sound.Left[i] *= (float)i / leave;
            sound.Right[i] *= (float)i / leave;
        }
        var release = Damp > 0 ? Math.Max(0, Sound.Samples(seconds)) : count - Sound.Samples(0.05);
        for (var i = Math.Max(0, release); i < count; i++)
        {
            var level = (float)(count - i) / (count - release);
            sound.Left[i] *= level * level;
            sound.Right[i] *= level * level;
        }
    }

    private double RingSeconds(double frequency) => Math.Clamp(Ring * Math.Pow(440 / frequency, 0.6), 0.3, 9);

    private double[] Displaced(int length, double soft, Random chance)
    {
        var wave = new double[length];
        var place = Math.Clamp(Place, 0.05, 0.95);
        for (var i = 0; i < length; i++)
            wave[i] = ((double)i / length < place ? 1 - place : -place) + (0.05 * ((chance.NextDouble() * 2) - 1));
        // The wave is rounded, because a finger is wide. Two passes are needed so that its end meets its start.
        var follow = 1 - Math.Exp(-1 / ((0.002 + (0.035 * soft)) * length));
        for (var pass = 0; pass < 2; pass++)
        {
            var value = 0.0;
            for (var i = 0; i < length; i++) value += follow * (wave[i] - value);
            for (var i = 0; i < length; i++) wave[i] = value += follow * (wave[i] - value);
        }
        var mean = wave.Average();
        for (var i = 0; i < length; i++) wave[i] -= mean;
        var peak = wave.Max(Math.Abs);
        for (var i = 0; i < length; i++) wave[i] *= 0.6 / peak;
        return wave;
    }
}
