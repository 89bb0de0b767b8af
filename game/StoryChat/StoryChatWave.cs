using Nightlore.Engine;

namespace Nightlore;

/// <summary>Draws the loudness of a voice message as a row of bars.</summary>
public static class StoryChatWave
{
    public const int Columns = 500;
    public const int Height = 100;
    private const float Factor = 100;

    /// <summary>Width of a bar with its gap, and of the bar alone.</summary>
    private const int BarPitch = 12, BarWidth = 6;

    /// <summary>Rows of the line for silence: one alone is lost in a small window.</summary>
    private const int LineHeight = 3;

    /// <summary>Height of each bar: the part's mean loudness, at least 1.</summary>
    public static float[] GetWaveform(AudioClip clip, int size = Columns)
    {
        var values = new float[clip.SampleCount * clip.Channels];
        clip.GetData(values);
        var pack = Math.Max(1, values.Length / size);
        var wave = new float[size];
        for (var i = 0; i < size; i++)
        {
            var sum = 0f;
            var part = values.AsSpan(Math.Min(i * pack, values.Length));
            foreach (var value in part[..Math.Min(pack, part.Length)])
                sum += Math.Abs(value);
            wave[i] = Math.Max(1, sum / pack * Factor);
        }
        return wave;
    }

    /// <summary>White bars, centred, on a transparent ground. Silence is a thin line.</summary>
    public static Texture Paint(float[] wave)
    {
        var pixels = new byte[wave.Length * Height * 4];
        var loudest = wave.Max();
        if (loudest <= 1)
            pixels.AsSpan((Height - LineHeight) / 2 * wave.Length * 4, LineHeight * wave.Length * 4).Fill(255);
        for (var x = 0; x < wave.Length && loudest > 1; x++)
        {
            if (x % BarPitch >= BarWidth)
                continue;
            var bar = wave.AsSpan(x / BarPitch * BarPitch, Math.Min(BarPitch, wave.Length - x / BarPitch * BarPitch));
            var mean = 0f;
            foreach (var value in bar)
                mean += value / bar.Length;
            var isEdge = x % BarPitch is 0 or BarWidth - 1;
            var half = (int)Math.Clamp(mean / loudest * Height / 2 - (isEdge ? 2 : 0), 2, Height / 2);
            for (var y = Height / 2 - half; y < Height / 2 + half; y++)
                pixels.AsSpan((y * wave.Length + x) * 4, 4).Fill(255);
        }
        return Texture.FromPixels(wave.Length, Height, pixels);
    }
}
