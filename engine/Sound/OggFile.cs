using System.Buffers;
using NVorbis;

namespace Nightlore.Engine;

/// <summary>
/// Decodes Ogg Vorbis during playback, one to two seconds ahead. A whole piece of music would take a second and twenty megabytes, and most is never heard.
/// Of a long sound, only the parts around the current position stay in memory.
/// </summary>
internal sealed class OggFile : IThreadPoolWorkItem
{
    /// <summary>The number of parts, each a third of a second, that are decoded on loading and always kept, because music returns to its beginning.</summary>
    private const int First = 2;

    /// <summary>Sounds of up to this many parts always stay in memory.</summary>
    private const int Short = 3;
    private const int Ahead = 6;

    /// <summary>
    /// Sounds of up to this many parts are decoded once and kept whole. Of longer ones, <see cref="MaxKeptParts"/> parts are kept for all that play them.
    /// </summary>
    private const int MaxWholeParts = 40;
    private const int MaxKeptParts = 20;

    /// <summary>
    /// The same music may play silently below another screen that plays it, too. Without a reader for each, most of it would be decoded repeatedly.
    /// </summary>
    private const int MaxReaders = 3;
    private const int MaxSamplesAtOnce = 4096;

    private readonly Lock gate = new();
    private readonly string name;
    private readonly int channels;
    private readonly long length;
    private readonly short[]?[] parts;

    /// <summary>For each part, the number of the last request for it.</summary>
    private readonly long[] lastRequests;

    /// <summary>The file from which dropped parts are read again.</summary>
    private readonly string? path;
    private byte[]? bytes;

    /// <summary>Exist only while there is something to decode. The one used most recently is last.</summary>
    private readonly List<Reader> readers = [];

    /// <summary>
    /// An array to use again: its part was decoded only on the way to another. Arrays of dropped parts can't be used again, as they may still be read.
    /// </summary>
    private short[]? spare;

    /// <summary>The first part that turned out to be damaged.</summary>
    private int end = int.MaxValue;

    private readonly bool keepsAll;
    private volatile bool isWhole;
    private long requestCount;
    private int kept;
    private int nextPart;
    private int isDecodingAhead;

    private OggFile(string name, byte[] bytes, string? path, VorbisReader reader)
    {
        (this.name, this.bytes, this.path, channels) = (name, bytes, path, reader.Channels);
        readers.Add(new(reader));
        length = Math.Max(reader.TotalSamples, 0);
        parts = new short[]?[(length + AudioClip.PartLength - 1) / AudioClip.PartLength];
        lastRequests = new long[parts.Length];
        keepsAll = parts.Length <= MaxWholeParts;
    }

    public static AudioClip Read(string name, byte[] bytes, string? path = null)
    {
        try
        {
            var reader = new VorbisReader(new MemoryStream(bytes));
            var sampleRate = reader.SampleRate;
            var file = new OggFile(name, bytes, path, reader);
            for (var i = 0; i < Math.Min(First, file.parts.Length); i++)
                file.Decode(i);
            // A reader takes half a megabyte, and most sounds that a story loads are never played.
            file.CloseReaders();
            return new(name, file.channels, sampleRate, (int)file.length, file.parts, file);
        }
        catch (Exception e) when (e is not InvalidDataException)
        {
            throw new InvalidDataException($"The sound '{name}' can't be decoded: {e.Message}", e);
        }
    }

    /// <summary>Returns when both samples and all between them are decoded. The following parts are decoded on another thread.</summary>
    public void EnsureDecoded(long from, long to)
    {
        if (isWhole || parts.Length == 0)
            return;
        var last = PartOf(to);
        for (var i = PartOf(from); i <= last; i++)
        {
            Volatile.Write(ref lastRequests[i], Interlocked.Increment(ref requestCount));
            if (Volatile.Read(ref parts[i]) is null)
                GetPart(i);
        }
        if (Volatile.Read(ref parts[Math.Min(last + Ahead / 2, parts.Length - 1)]) is null && Interlocked.Exchange(ref isDecodingAhead, 1) == 0)
        {
            nextPart = last + 1;
            ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
        }
    }

    /// <summary>Drops all but the beginning. The rest is decoded again when the sound is played.</summary>
    public void DropDecoded()
    {
        lock (gate)
        {
            if (parts.Length > Short)
            {
                Array.Clear(parts, First, parts.Length - First);
                (kept, isWhole) = (First, false);
            }
            CloseReaders();
            ReleaseFile();
        }
    }

    void IThreadPoolWorkItem.Execute()
    {
        for (var (i, end) = (nextPart, Math.Min(nextPart + Ahead, parts.Length)); i < end; i++)
            GetPart(i);
        Volatile.Write(ref isDecodingAhead, 0);
    }

    private int PartOf(long sample) => (int)(Math.Clamp(sample, 0, length - 1) / AudioClip.PartLength);

    /// <summary>Decodes a part, unless another thread just did. Where the file turns out to be damaged, the rest is silence.</summary>
    public short[] GetPart(int part)
    {
        lock (gate)
        {
            try
            {
                return parts[part] ?? (part < end ? Decode(part) : parts[part] = new short[LengthOf(part)]);
            }
            catch (Exception e)
            {
                if (end == int.MaxValue)
                    Log.Error($"The sound '{name}' ends after {part * 100L / parts.Length} of 100 parts, because the rest can't be decoded: {e.Message}");
                end = readers is [.., var last] ? last.Place : part;
                CloseReaders();
                return parts[part] = new short[LengthOf(part)];
            }
        }
    }

    private int LengthOf(int part) => (int)Math.Min(length - (long)part * AudioClip.PartLength, AudioClip.PartLength) * channels;

    private short[] Decode(int part)
    {
        var reader = ReaderBefore(part);
        while (true)
        {
            var at = reader.Place;
            var samples = spare?.Length == LengthOf(at) ? spare : new short[LengthOf(at)];
            spare = null;
            Read(reader.Source, samples);
            reader.Place++;
            if (at == part || keepsAll && parts[at] is null)
                Keep(at, samples);
            else
                spare = samples;
            if (at == part)
                return samples;
        }
    }

    /// <summary>Returns the reader that is nearest before a part, or a new one.</summary>
    private Reader ReaderBefore(int part)
    {
        var reader = readers.Where(x => x.Place <= part).MaxBy(static x => x.Place);
        if (reader is null)
        {
            if (readers.Count == MaxReaders)
                CloseReader(readers[0]);
            reader = new(new(new MemoryStream(bytes ??= File.ReadAllBytes(path!))));
        }
        readers.Remove(reader);
        readers.Add(reader);
        return reader;
    }

    private void Read(VorbisReader reader, short[] samples)
    {
        var buffer = ArrayPool<float>.Shared.Rent(MaxSamplesAtOnce * channels);
        var done = 0;
        for (; done < samples.Length
            && reader.ReadSamples(buffer, 0, Math.Min(samples.Length - done, MaxSamplesAtOnce * channels)) is > 0 and var read; done += read)
        {
            for (var i = 0; i < read; i++)
                samples[done + i] = AudioClip.ToShort(buffer[i]);
        }
        samples.AsSpan(done).Clear();
        ArrayPool<float>.Shared.Return(buffer);
    }

    private void Keep(int part, short[] samples)
    {
        Volatile.Write(ref lastRequests[part], requestCount);
        Volatile.Write(ref parts[part], samples);
        if (++kept == parts.Length)
        {
            isWhole = true;
            CloseReaders();
            ReleaseFile();
        }
        else if (kept > MaxKeptParts && !keepsAll)
            EvictOldest();
    }

    /// <summary>Drops the part that hasn't been used for the longest time.</summary>
    private void EvictOldest()
    {
        var oldest = -1;
        for (var i = First; i < parts.Length; i++)
        {
            if (parts[i] is not null && (oldest < 0 || lastRequests[i] < lastRequests[oldest]))
                oldest = i;
        }
        Volatile.Write(ref parts[oldest], null);
        kept--;
    }

    private void CloseReaders()
    {
        while (readers.Count > 0)
            CloseReader(readers[0]);
        spare = null;
    }

    private void ReleaseFile() => bytes = path is null ? bytes : null;

    private void CloseReader(Reader reader)
    {
        reader.Source.Dispose();
        readers.Remove(reader);
    }

    /// <summary>Reads only forwards, because the seeking of the decoder isn't reliable.</summary>
    private sealed class Reader(VorbisReader source)
    {
        public VorbisReader Source => source;

        /// <summary>The part that it reads next.</summary>
        public int Place { get; set; }
    }
}
