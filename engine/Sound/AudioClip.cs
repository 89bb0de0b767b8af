namespace Nightlore.Engine;

/// <summary>Decoded sound, kept as 16-bit samples: half the memory of floats, and music is long.</summary>
public sealed class AudioClip
{
    private readonly short[] samples;
    private readonly OggFile? rest;

    /// <param name="interleaved">Sample by sample, one value per channel, from -1 to 1.</param>
    public AudioClip(string name, int channels, int sampleRate, ReadOnlySpan<float> interleaved)
        : this(name, channels, sampleRate, ToShorts(interleaved)) { }

    /// <param name="rest">Fills in the samples that aren't decoded yet.</param>
    internal AudioClip(string name, int channels, int sampleRate, short[] samples, OggFile? rest = null)
    {
        if (channels < 1 || sampleRate < 1)
            throw new ArgumentException($"The sound '{name}' has {channels} channels at {sampleRate} samples per second.");
        (Name, Channels, SampleRate, this.samples, this.rest) = (name, channels, sampleRate, samples, rest);
        SampleCount = samples.Length / channels;
    }

    public string Name { get; }
    public int Channels { get; }
    public int SampleRate { get; }

    /// <summary>Samples per channel.</summary>
    public int SampleCount { get; }

    /// <summary>Seconds.</summary>
    public double Length => (double)SampleCount / SampleRate;

    /// <summary>To be read up to where <see cref="Reach"/> was asked for.</summary>
    internal ReadOnlySpan<short> Samples => samples;

    /// <summary>Reads interleaved samples from the given one on; what lies beyond the clip is silence.</summary>
    public void GetData(Span<float> into, int firstSample = 0)
    {
        Reach(firstSample + into.Length / Channels + 1L);
        for (var i = 0; i < into.Length; i++)
        {
            var at = (long)firstSample * Channels + i;
            into[i] = at >= 0 && at < samples.Length ? samples[at] * ToFloat : 0;
        }
    }

    /// <summary>Returns when all samples before this one are there.</summary>
    internal void Reach(long sample) => rest?.Reach((int)(Math.Clamp(sample, 0, SampleCount) * Channels));

    /// <summary>Reads Ogg Vorbis or WAV, told apart by their first bytes.</summary>
    /// <exception cref="InvalidDataException">Names the sound and what is wrong with it.</exception>
    public static AudioClip Load(string name, Stream stream)
    {
        var bytes = new MemoryStream();
        stream.CopyTo(bytes);
        bytes.Position = 0;
        var start = bytes.GetBuffer().AsSpan(0, (int)Math.Min(bytes.Length, 4));
        if (start.SequenceEqual("OggS"u8))
            return OggFile.Read(name, bytes);
        if (start.SequenceEqual("RIFF"u8))
            return WavFile.Read(name, bytes.GetBuffer().AsSpan(0, (int)bytes.Length));
        throw new InvalidDataException($"The sound '{name}' is neither Ogg Vorbis nor WAV.");
    }

    internal const float ToFloat = 1 / 32768f;

    internal static short ToShort(float sample) => (short)Math.Clamp(MathF.Round(sample * 32768), short.MinValue, short.MaxValue);

    private static short[] ToShorts(ReadOnlySpan<float> interleaved)
    {
        var samples = new short[interleaved.Length];
        for (var i = 0; i < samples.Length; i++)
            samples[i] = ToShort(interleaved[i]);
        return samples;
    }

    public override string ToString() => Name;
}
