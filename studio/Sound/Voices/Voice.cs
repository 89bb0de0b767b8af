namespace Nightlore.Studio;

/// <summary>A character's voice: its pitch, the size of the throat, its speed and its tremor.</summary>
public sealed record Voice(double Pitch, double Throat, double Pace, double Tremor)
{
    private static readonly double[][] vowels =
    [
        [850, 1250, 2800], // a
        [560, 1850, 2650], // e
        [330, 2300, 3000], // i
        [520, 930, 2600],  // o
        [360, 820, 2500],  // u
    ];

    private static readonly double[] lips = [260, 1000, 2200];

    /// <summary>Returns the voice of a character. Age, build and the description decide most of it, and the name adds small differences.</summary>
    public static Voice Of(Character who)
    {
        var chance = new Random(who.Short.Aggregate(7, (seed, letter) => unchecked((seed * 31) + letter)));
        var low = Math.Clamp(who.Square, 0, 1);
        var young = Math.Clamp((16 - who.Age) / 8.0, 0, 1);
        var old = Math.Clamp((who.Age - 55) / 30.0, 0, 1);
        var pitch = (225 * Math.Pow(0.53, low) * (1 + (0.35 * young)) * (1 - (0.12 * old))) * Math.Pow(2, who.Voice / 12);
        var throat = (1.12 - (0.2 * low) + (0.14 * young)) * (0.95 + (0.1 * chance.NextDouble()));
        return new Voice(pitch, throat, (0.86 + (0.28 * chance.NextDouble())) * (1 + (0.3 * old)), 0.1 + (0.5 * old));
    }

    public Sound Say(Mood mood, int seed)
    {
        var chance = new Random(seed);
        var count = chance.Next(mood.Syllables[0], mood.Syllables[1] + 1);
        var syllable = mood.Pace * Pace;
        var sound = new Sound(Sound.Samples((count * syllable) + 0.12));
        var throat = new[] { new Resonance(500, 7, 1), new Resonance(1500, 9, 0.55), new Resonance(2700, 10, 0.28) };
        var shape = mood.Hummed ? [.. lips] : (double[])[.. vowels[chance.Next(5)]];
        var next = vowels[chance.Next(5)];
        var (phase, last, soft, level, spoken) = (0.0, 0.0, 0.0, 0.0, -1);
        var closed = false;
        for (var i = 0; i < sound.Length; i++)
        {
            var time = (double)i / Sound.Rate;
            var at = time / syllable;
            if ((int)at != spoken && at < count)
            {
                spoken = (int)at;
                next = mood.Hummed ? lips : vowels[chance.Next(5)];
                closed = !mood.Hummed && chance.Next(3) > 0;
            }
            var part = at - spoken;
            // During a consonant, the mouth is nearly closed.
            var opening = at >= count ? 0 : closed && part < 0.22 ? 0.12 : Math.Sin(Math.PI * Math.Clamp((part * 0.8) + 0.18, 0, 1));
            level += 0.004 * (opening - level);
            if ((i & 31) == 0)
                for (var n = 0; n < 3; n++)
                {
                    var aim = closed && part < 0.22 ? lips[n] : next[n];
                    shape[n] += 0.045 * (aim - shape[n]);
                    throat[n].Frequency = shape[n] * Throat;
                }

            var semitones = Tune(mood.Tune, Math.Min(1, at / count)) + (Tremor * Math.Sin(Math.Tau * 5.3 * time));
            phase += Pitch * Math.Pow(2, semitones / 12) / Sound.Rate;
            phase -= Math.Floor(phase);
            var pulse = phase < 0.42 ? 0.5 - (0.5 * Math.Cos(Math.PI * phase / 0.42)) : phase < 0.6 ? Math.Cos(Math.PI / 2 * (phase - 0.42) / 0.18) : 0;
            var air = ((chance.NextDouble() * 2) - 1) * (0.015 + (mood.Breath * 0.12));
            var source = ((pulse - last) * 9) + (pulse * 0.08) + air;
            last = pulse;
            var value = 0.0;
            foreach (var formant in throat) value += formant.Next(source);
            // High tones are removed, so that the voice is a murmur without words.
            soft += 0.4 * ((value * level * mood.Force) - soft);
            sound.Left[i] = sound.Right[i] = (float)soft;
        }
        Even(sound, 0.2 + (0.17 * mood.Force));
        return sound;
    }

    private static double Tune(double[] tune, double part)
    {
        var at = part * (tune.Length - 1);
        var from = (int)Math.Min(at, tune.Length - 1);
        var to = Math.Min(from + 1, tune.Length - 1);
        return tune[from] + ((tune[to] - tune[from]) * (at - from));
    }

    private static void Even(Sound sound, double peak)
    {
        var gain = (float)(peak / Math.Max(1e-6, sound.Peak()));
        var fade = Sound.Samples(0.02);
        for (var i = 0; i < sound.Length; i++)
        {
            var edge = gain * Math.Min(1, (float)(sound.Length - 1 - i) / fade);
            sound.Left[i] *= edge;
            sound.Right[i] *= edge;
        }
    }
}
