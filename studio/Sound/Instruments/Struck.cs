namespace Nightlore.Studio;

/// <summary>Bars, bells, drums, wood and piano strings: a knock, and a few tones that fade at different speeds.</summary>
public sealed record Struck : Instrument
{
    /// <summary>For each tone: multiple of the pitch, level, and seconds until it is silent (at middle A; higher notes are shorter).</summary>
    public double[][] Tones { get; init; } = [];

    /// <summary>The pitch in Hertz of instruments without different notes, such as a drum.</summary>
    public double Fixed { get; init; }

    /// <summary>How much shorter high notes are: 0 not at all, 1 in proportion to their pitch.</summary>
    public double Fade { get; init; } = 0.5;
    public double Knock { get; init; }
    public double KnockSeconds { get; init; } = 0.006;
    public double Attack { get; init; } = 0.0015;

    /// <summary>Seconds in which the sound fades after the end of the note. With 0, it continues.</summary>
    public double Damp { get; init; }

    /// <summary>The part by which the pitch falls after the stroke, as on a drum.</summary>
    public double Fall { get; init; }
    public double FallSeconds { get; init; } = 0.05;

    public override double Sounding(double frequency, double seconds)
    {
        var ring = Tones.Max(tone => tone[2]) * Stretch(frequency);
        return Damp > 0 ? Math.Min(ring, seconds + Damp) : ring;
    }

    public override void Play(double frequency, double seconds, double force, Sound sound, int count, Random chance)
    {
        if (Fixed > 0) frequency = Fixed;
        var stretch = Stretch(frequency);
        for (var i = 0; i < Tones.Length; i++)
        {
            var pitch = frequency * Tones[i][0];
            if (pitch > 19000) continue;
            // With a soft stroke, the upper tones are weaker.
            var level = Tones[i][1] * Math.Pow(force, 1 + (0.35 * i));
            var side = i == 0 ? 0 : 0.25 * (i % 2 == 0 ? 1 : -1);
            Ring(pitch, level, Tones[i][2] * stretch, side, sound, count);
        }
        if (Knock > 0) Strike(force, sound, count, chance);
        Shape(seconds, sound, count);
    }

    private double Stretch(double frequency) => Fixed > 0 ? 1 : Math.Pow(440 / frequency, Fade);

    private void Ring(double pitch, double level, double seconds, double side, Sound sound, int count)
    {
        var decay = Math.Exp(-6.9 / (seconds * Sound.Rate));
        var left = (float)(level * (1 - side));
        var right = (float)(level * (1 + side));
        if (Fall > 0)
        {
            var (phase, size, fall) = (0.0, 1.0, Fall);
            var settle = Math.Exp(-1 / (FallSeconds * Sound.Rate));
            for (var i = 0; i < count; i++)
            {
                var value = (float)(Math.Sin(phase) * size);
                sound.Left[i] += value * left;
                sound.Right[i] += value * right;
                phase += Math.Tau * pitch * (1 + fall) / Sound.Rate;
                size *= decay;
                fall *= settle;
            }
            return;
        }
        var step = Math.Tau * pitch / Sound.Rate;
        var (turn, shrink) = (2 * decay * Math.Cos(step), decay * decay);
        var (now, before) = (0.0, -Math.Sin(step) / decay);
        var end = Math.Min(count, Sound.Samples(seconds));
        for (var i = 0; i < end; i++)
        {
            var value = (float)now;
            sound.Left[i] += value * left;
            sound.Right[i] += value * right;
            (now, before) = ((turn * now) - (shrink * before), now);
        }
    }

    private void Strike(double force, Sound sound, int count, Random chance)
    {
        var decay = Math.Exp(-6.9 / (KnockSeconds * Sound.Rate));
        var (size, smooth) = (Knock * force, 0.0);
        for (var i = 0; i < Math.Min(count, Sound.Samples(KnockSeconds)); i++)
        {
            smooth += 0.35 * ((chance.NextDouble() * 2) - 1 - smooth);
            sound.Left[i] += (float)(smooth * size);
            sound.Right[i] += (float)(smooth * size);
            size *= decay;
        }
    }

    private void Shape(double seconds, Sound sound, int count)
    {
        var attack = Math.Min(count, Sound.Samples(Attack));
        for (var i = 0; i < attack; i++)
        {
            var level = (float)i / attack;
            sound.Left[i] *= level;
            sound.Right[i] *= level;
        }
        var release = Damp > 0 ? Sound.Samples(seconds) : count - Sound.Samples(0.01);
        var length = count - release;
        for (var i = Math.Max(0, release); i < count; i++)
        {
            var level = (float)(count - i) / length;
            sound.Left[i] *= level * level;
            sound.Right[i] *= level * level;
        }
    }
}
