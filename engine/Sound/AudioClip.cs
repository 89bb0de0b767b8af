namespace Nightlore.Engine;

/// <summary>Decoded sound, kept as 16-bit samples: half the memory of floats.</summary>
public sealed class AudioClip
{
    /// <summary>Samples per channel in each part but the last.</summary>
    internal const int PartLength = 1 << 14;

    private readonly short[]?[] parts;
    private readonly OggFile? file;

    /// <param name="interleaved">Sample by sample, one value per channel, from -1 to 1.</param>
    public AudioClip(string name, int channels, int sampleRate, ReadOnlySpan<float> interleaved)
        : this(name, channels, sampleRate, ToShorts(interleaved)) { }

    internal AudioClip(string name, int channels, int sampleRate, short[] samples)
        : this(name, channels, sampleRate, channels < 1 ? 0 : samples.Length / channels, channels < 1 ? [] : [.. samples.Chunk(PartLength * channels)]) { }

    /// <param name="file">Decodes missing parts, and drops those that aren't played.</param>
    internal AudioClip(string name, int channels, int sampleRate, int count, short[]?[] parts, OggFile? file = null)
    {
        if (channels < 1 || sampleRate < 1)
            throw new ArgumentException($"The sound '{name}' has {channels} channels at {sampleRate} samples per second.");
        (Name, Channels, SampleRate, SampleCount, this.parts, this.file) = (name, channels, sampleRate, count, parts, file);
    }

    public string Name { get; }
    public int Channels { get; }
    public int SampleRate { get; }

    /// <summary>Samples per channel.</summary>
    public int SampleCount { get; }

    /// <summary>Seconds.</summary>
    public double Length => (double)SampleCount / SampleRate;

    /// <summary>Reads interleaved samples, beginning with the given one; beyond the clip there is silence.</summary>
    public void GetData(Span<float> into, int firstSample = 0)
    {
        into.Clear();
        var sample = Math.Max(firstSample, 0);
        for (var at = (sample - firstSample) * Channels; at < into.Length && sample < SampleCount; sample = (sample / PartLength + 1) * PartLength)
        {
            var source = From(sample);
            foreach (var value in source[..Math.Min(source.Length, into.Length - at)])
                into[at++] = value * ToFloat;
        }
    }

    /// <summary>Returns when both samples, and all between them, can be read.</summary>
    internal void EnsureDecoded(long from, long to) => file?.EnsureDecoded(from, to);

    /// <summary>Drops all but the beginning from memory, while the sound isn't playing.</summary>
    internal void DropDecoded() => file?.DropDecoded();

    /// <summary>Returns one sample; silence beyond the clip and in parts that were never requested.</summary>
    internal short At(int sample, int channel) =>
        (uint)sample < (uint)SampleCount && Volatile.Read(ref parts[sample / PartLength]) is { } part
            ? part[sample % PartLength * Channels + channel] : (short)0;

    /// <summary>Returns interleaved samples up to the end of a part; call again for more.</summary>
    internal ReadOnlySpan<short> From(int sample) =>
        (Volatile.Read(ref parts[sample / PartLength]) ?? file!.GetPart(sample / PartLength)).AsSpan(sample % PartLength * Channels);

    /// <summary>Loads a file. Its samples may be dropped while it isn't playing, because the file can be read again.</summary>
    /// <exception cref="InvalidDataException">Names the sound and what is wrong with it.</exception>
    internal static AudioClip Load(string path)
    {
        var (name, bytes) = (Path.GetFileNameWithoutExtension(path), File.ReadAllBytes(path));
        return bytes.AsSpan().StartsWith("OggS"u8) ? OggFile.Read(name, bytes, path) : Load(name, new MemoryStream(bytes));
    }

    /// <summary>Reads Ogg Vorbis or WAV, distinguished by their first bytes.</summary>
    /// <exception cref="InvalidDataException">Names the sound and what is wrong with it.</exception>
    public static AudioClip Load(string name, Stream stream)
    {
        var bytes = new MemoryStream();
        stream.CopyTo(bytes);
        bytes.Position = 0;
        var start = bytes.GetBuffer().AsSpan(0, (int)Math.Min(bytes.Length, 4));
        if (start.SequenceEqual("OggS"u8))
            return OggFile.Read(name, bytes.ToArray());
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
