namespace Nightlore.Studio;

/// <summary>Flutes and horns: a few harmonics, a breath before them, and a vibrato that begins late.</summary>
public sealed record Blown : Instrument
{
    /// <summary>The levels of the harmonics, beginning with the fundamental tone.</summary>
    public double[] Tones { get; init; } = [1];
    public double Attack { get; init; } = 0.08;
    public double Release { get; init; } = 0.15;
    public double Breath { get; init; } = 0.05;
    public double Vibrato { get; init; } = 14;

    /// <summary>How far below its pitch a note begins, in semitones.</summary>
    public double Scoop { get; init; } = 0.3;

    public override double Sounding(double frequency, double seconds) => seconds + Release;

    public override void Play(double frequency, double seconds, double force, Sound sound, int count, Random chance)
    {
        var air = new Resonance(frequency, 3, 1);
        var rate = 4.8 + (chance.NextDouble() * 0.6);
        var attack = Math.Min(Attack, seconds * 0.6);
        var phase = 0.0;
        var step = 0.0;
        var sway = 0.0;
        for (var i = 0; i < count; i++)
        {
            var time = (double)i / Sound.Rate;
            if ((i & 15) == 0)
            {
                sway = Math.Sin(Math.Tau * rate * time) * Math.Clamp((time - 0.25) / 0.6, 0, 1);
                var semitones = (Vibrato / 100 * sway) - (Scoop * Math.Exp(-time / 0.03));
                step = Math.Tau * frequency * Math.Pow(2, semitones / 12) / Sound.Rate;
            }
            phase += step;
            if (phase > Math.Tau) phase -= Math.Tau;
            var level = time < attack ? Math.Sin(Math.PI / 2 * time / attack) : 1;
            if (time > seconds) level *= 0.5 + (0.5 * Math.Cos(Math.PI * Math.Min(1, (time - seconds) / Release)));

            var (sine, cosine) = Math.SinCos(phase);
            // Each harmonic is computed from the two before it, which saves a sine.
            var (tone, last, now, open) = (0.0, 0.0, sine, 1.0);
            for (var n = 0; n < Tones.Length; n++)
            {
                tone += Tones[n] * now * open;
                (now, last) = ((2 * cosine * now) - last, now);
                open *= 0.35 + (0.65 * force * level);
            }
            var noise = air.Next((chance.NextDouble() * 2) - 1) * Breath * (1 + (3 * Math.Exp(-time / 0.04)));
            var value = (float)(((tone * (1 + (0.08 * sway))) + noise) * level * force * 0.45);
            sound.Left[i] = value;
            sound.Right[i] = value;
        }
    }
}
