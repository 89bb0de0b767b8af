namespace Nightlore.Studio;

/// <summary>Wind, rain, paper, brushes and cymbals: noise between a lowest and a highest frequency, which changes and fades.</summary>
public sealed record Rustled : Instrument
{
    public double Low { get; init; } = 300;
    public double High { get; init; } = 4000;

    /// <summary>The factor by which both frequencies have changed at the end of the note.</summary>
    public double Sweep { get; init; } = 1;
    public double Attack { get; init; } = 0.01;
    public double Release { get; init; } = 0.1;

    /// <summary>Seconds in which the noise fades by itself. With 0, it is held.</summary>
    public double Fade { get; init; }

    /// <summary>Gusts: how strongly loudness and colour vary, and how many seconds a gust takes.</summary>
    public double Gust { get; init; }
    public double GustSeconds { get; init; } = 5;
    public double Level { get; init; } = 1;

    public override double Sounding(double frequency, double seconds) => seconds + Release;

    public override void Play(double frequency, double seconds, double force, Sound sound, int count, Random chance)
    {
        Side(sound.Left, new Gusts(GustSeconds, new Random(chance.Next())), seconds, force, count, new Random(chance.Next()));
        Side(sound.Right, new Gusts(GustSeconds, new Random(chance.Next())), seconds, force, count, new Random(chance.Next()));
    }

    private void Side(float[] samples, Gusts gusts, double seconds, double force, int count, Random chance)
    {
        double one = 0, two = 0, base1 = 0, base2 = 0, open = 0, close = 0, sway = 1;
        for (var i = 0; i < count; i++)
        {
            var time = (double)i / Sound.Rate;
            if ((i & 63) == 0)
            {
                sway = 1 + (Gust * gusts.At(time));
                var edge = Math.Pow(Sweep, Math.Min(1, time / seconds)) * sway;
                open = 1 - Math.Exp(-Math.Tau * Math.Clamp(High * edge, 30, 20000) / Sound.Rate);
                close = 1 - Math.Exp(-Math.Tau * Math.Clamp(Low * edge, 10, 18000) / Sound.Rate);
            }
            // The noise fades in with a sine and out with a cosine, so that the loudness is constant where the end of a loop overlaps its start.
            var level = time < Attack ? Math.Sin(Math.PI / 2 * time / Attack) : 1;
            if (time > seconds) level *= Math.Cos(Math.PI / 2 * Math.Min(1, (time - seconds) / Release));
            if (Fade > 0) level *= Math.Exp(-3 * time / Fade);
            var noise = (chance.NextDouble() * 2) - 1;
            one += open * (noise - one);
            two += open * (one - two);
            base1 += close * (two - base1);
            base2 += close * (base1 - base2);
            samples[i] = (float)((two - base2) * level * force * Level * sway);
        }
    }

    /// <summary>A random value between -1 and 1 that changes slowly.</summary>
    private sealed class Gusts(double seconds, Random chance)
    {
        private double from, to, start;

        public double At(double time)
        {
            while (time > start + seconds) (start, from, to) = (start + seconds, to, (chance.NextDouble() * 2) - 1);
            var part = (time - start) / seconds;
            return from + ((to - from) * (0.5 - (0.5 * Math.Cos(Math.PI * part))));
        }
    }
}
