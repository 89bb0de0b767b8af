namespace Nightlore.Studio;

/// <summary>A section of strings, or of voices: several players with slightly different pitches.</summary>
public sealed record Bowed : Instrument
{
    private const int TableSize = 2048;
    private static readonly float[][] tables = [.. Enumerable.Range(0, 10).Select(octave => Saw(Math.Max(1, (int)(20000 / (27.5 * Math.Pow(2, octave + 1))))))];

    public int Players { get; init; } = 6;

    /// <summary>The greatest difference between the players, in hundredths of a semitone.</summary>
    public double Apart { get; init; } = 9;
    public double Attack { get; init; } = 0.3;
    public double Release { get; init; } = 0.5;

    /// <summary>The highest tones heard at full force, in Hertz.</summary>
    public double Bright { get; init; } = 2600;
    public double Vibrato { get; init; } = 12;

    /// <summary>Seconds in which a short stroke fades by itself. With 0, the note is held.</summary>
    public double Fade { get; init; }

    /// <summary>Resonances that colour the sound: Hertz, sharpness, level.</summary>
    public double[][] Body { get; init; } = [];

    public override double Sounding(double frequency, double seconds) => seconds + Release;

    public override void Play(double frequency, double seconds, double force, Sound sound, int count, Random chance)
    {
        for (var player = 0; player < Players; player++) Join(frequency, player, sound, count, chance);
        Colour(sound.Left, frequency, seconds, force, count);
        Colour(sound.Right, frequency, seconds, force, count);
    }

    private void Join(double frequency, int player, Sound sound, int count, Random chance)
    {
        var table = tables[Math.Clamp((int)Math.Log2(frequency / 27.5), 0, tables.Length - 1)];
        var place = Players == 1 ? 0 : (2.0 * player / (Players - 1)) - 1;
        var cents = (Apart * place) + (3 * ((chance.NextDouble() * 2) - 1));
        var step = frequency * Math.Pow(2, cents / 1200) / Sound.Rate * TableSize;
        var phase = chance.NextDouble() * TableSize;
        var (rate, swing) = (4.6 + (chance.NextDouble() * 1.2), chance.NextDouble() * Math.Tau);
        var side = player % 2 == 0 ? place : -place;
        var (left, right) = ((float)((1 - (0.7 * side)) / Players), (float)((1 + (0.7 * side)) / Players));
        var bend = 1.0;
        for (var i = 0; i < count; i++)
        {
            if ((i & 63) == 0)
            {
                var time = (double)i / Sound.Rate;
                var depth = Vibrato * Math.Min(1, time / 0.8);
                bend = 1 + (depth * 0.000578 * Math.Sin((Math.Tau * rate * time) + swing));
            }
            var whole = (int)phase;
            var value = table[whole] + ((float)(phase - whole) * (table[whole + 1] - table[whole]));
            sound.Left[i] += value * left;
            sound.Right[i] += value * right;
            phase += step * bend;
            if (phase >= TableSize) phase -= TableSize;
        }
    }

    private void Colour(float[] samples, double frequency, double seconds, double force, int count)
    {
        var body = Body.Select(peak => new Resonance(peak[0], peak[1], peak[2])).ToArray();
        var attack = Math.Min(Attack, seconds * 0.7);
        double one = 0, two = 0, open = 0, level = 0, rise = 0;
        for (var i = 0; i < count; i++)
        {
            if ((i & 31) == 0)
            {
                var next = Level((i + 32.0) / Sound.Rate, seconds, attack);
                rise = (next - level) / 32;
                var cutoff = Math.Min(16000, (frequency * 1.2) + (Bright * force * (0.4 + (0.6 * next))));
                open = 1 - Math.Exp(-Math.Tau * cutoff / Sound.Rate);
            }
            level += rise;
            one += open * (samples[i] - one);
            two += open * (one - two);
            var value = two;
            foreach (var peak in body) value += peak.Next(two);
            samples[i] = (float)(value * level * force);
        }
    }

    private double Level(double time, double seconds, double attack)
    {
        var level = time < attack ? 0.5 - (0.5 * Math.Cos(Math.PI * time / attack)) : 1;
        if (Fade > 0) level *= Math.Exp(-3 * time / Fade);
        if (time > seconds) level *= 0.5 + (0.5 * Math.Cos(Math.PI * Math.Min(1, (time - seconds) / Release)));
        return level;
    }

    private static float[] Saw(int harmonics)
    {
        var table = new float[TableSize + 1];
        for (var n = 1; n <= harmonics; n++)
        {
            var level = 0.55 / n * (0.5 + (0.5 * Math.Cos(Math.PI * n / (harmonics + 1))));
            for (var i = 0; i <= TableSize; i++) table[i] += (float)(level * Math.Sin(Math.Tau * n * i / TableSize));
        }
        return table;
    }
}
