using System.Buffers;
using NVorbis;

namespace Nightlore.Engine;

/// <summary>
/// Decodes Ogg Vorbis while it is heard, one to two seconds ahead: a piece of music takes a second of work and twenty megabytes, and most of it is never heard.
/// Of a long one, only what lies around the place that is heard stays in memory.
/// </summary>
internal sealed class OggFile : IThreadPoolWorkItem
{
    /// <summary>The sound is kept in parts of a third of a second. So many are there when it is loaded, and stay: music comes back there.</summary>
    private const int First = 2;

    /// <summary>Sounds up to this length always stay in memory.</summary>
    private const int Short = 3;
    private const int Ahead = 6;

    /// <summary>What isn't longer is decoded once. Of longer ones, two who play them at different places share half of it.</summary>
    private const int MostWhole = 40;
    private const int MostKept = 20;

    /// <summary>Music goes on unheard below a screen that plays it, too. Each has a reader, or most of it would be decoded again and again.</summary>
    private const int MostReaders = 3;
    private const int MostAtOnce = 4096;

    private readonly Lock gate = new();
    private readonly string name;
    private readonly int channels;
    private readonly long length;
    private readonly short[]?[] parts;

    /// <summary>When each part was last asked for, in questions.</summary>
    private readonly long[] asked;

    /// <summary>The file to read again what has rested.</summary>
    private readonly string? path;
    private byte[]? bytes;

    /// <summary>Only while there is something to decode; the last one was used last.</summary>
    private readonly List<Reader> readers = [];

    /// <summary>The array of a part that was only decoded in passing, to be filled again. Those of dropped parts may still be read.</summary>
    private short[]? spare;

    /// <summary>The first part that turned out to be damaged.</summary>
    private int end = int.MaxValue;

    private readonly bool keepsAll;
    private volatile bool isWhole;
    private long questions;
    private int kept;
    private int wanted;
    private int isAtWork;

    private OggFile(string name, byte[] bytes, string? path, VorbisReader reader)
    {
        (this.name, this.bytes, this.path, channels) = (name, bytes, path, reader.Channels);
        readers.Add(new(reader));
        length = Math.Max(reader.TotalSamples, 0);
        parts = new short[]?[(length + AudioClip.PartLength - 1) / AudioClip.PartLength];
        asked = new long[parts.Length];
        keepsAll = parts.Length <= MostWhole;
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
            // A reader takes half a megabyte, and most sounds that a story brings along are never heard.
            file.Leave();
            return new(name, file.channels, sampleRate, (int)file.length, file.parts, file);
        }
        catch (Exception e) when (e is not InvalidDataException)
        {
            throw new InvalidDataException($"The sound '{name}' can't be decoded: {e.Message}", e);
        }
    }

    /// <summary>Returns when both samples, and all between them, are there; what follows is made on another thread.</summary>
    public void Reach(long from, long to)
    {
        if (isWhole || parts.Length == 0)
            return;
        var last = PartOf(to);
        for (var i = PartOf(from); i <= last; i++)
        {
            Volatile.Write(ref asked[i], Interlocked.Increment(ref questions));
            if (Volatile.Read(ref parts[i]) is null)
                Take(i);
        }
        if (Volatile.Read(ref parts[Math.Min(last + Ahead / 2, parts.Length - 1)]) is null && Interlocked.Exchange(ref isAtWork, 1) == 0)
        {
            wanted = last + 1;
            ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
        }
    }

    /// <summary>Drops all but the beginning. The rest is decoded again when the sound is played.</summary>
    public void Rest()
    {
        lock (gate)
        {
            if (parts.Length > Short)
            {
                Array.Clear(parts, First, parts.Length - First);
                (kept, isWhole) = (First, false);
            }
            Leave();
            LeaveFile();
        }
    }

    void IThreadPoolWorkItem.Execute()
    {
        for (var (i, end) = (wanted, Math.Min(wanted + Ahead, parts.Length)); i < end; i++)
            Take(i);
        Volatile.Write(ref isAtWork, 0);
    }

    private int PartOf(long sample) => (int)(Math.Clamp(sample, 0, length - 1) / AudioClip.PartLength);

    /// <summary>Decodes a part, unless another thread just did. Where the file turns out to be damaged, the rest is silence.</summary>
    public short[] Take(int part)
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
                Leave();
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

    /// <summary>The one with the shortest way to a part, or a new one.</summary>
    private Reader ReaderBefore(int part)
    {
        var reader = readers.Where(x => x.Place <= part).MaxBy(static x => x.Place);
        if (reader is null)
        {
            if (readers.Count == MostReaders)
                Leave(readers[0]);
            reader = new(new(new MemoryStream(bytes ??= File.ReadAllBytes(path!))));
        }
        readers.Remove(reader);
        readers.Add(reader);
        return reader;
    }

    private void Read(VorbisReader reader, short[] samples)
    {
        var buffer = ArrayPool<float>.Shared.Rent(MostAtOnce * channels);
        var done = 0;
        for (; done < samples.Length && reader.ReadSamples(buffer, 0, Math.Min(samples.Length - done, MostAtOnce * channels)) is > 0 and var read; done += read)
        {
            for (var i = 0; i < read; i++)
                samples[done + i] = AudioClip.ToShort(buffer[i]);
        }
        samples.AsSpan(done).Clear();
        ArrayPool<float>.Shared.Return(buffer);
    }

    private void Keep(int part, short[] samples)
    {
        Volatile.Write(ref asked[part], questions);
        Volatile.Write(ref parts[part], samples);
        if (++kept == parts.Length)
        {
            isWhole = true;
            Leave();
            LeaveFile();
        }
        else if (kept > MostKept && !keepsAll)
            Drop();
    }

    /// <summary>Drops the part that wasn't used for longest.</summary>
    private void Drop()
    {
        var oldest = -1;
        for (var i = First; i < parts.Length; i++)
        {
            if (parts[i] is not null && (oldest < 0 || asked[i] < asked[oldest]))
                oldest = i;
        }
        Volatile.Write(ref parts[oldest], null);
        kept--;
    }

    private void Leave()
    {
        while (readers.Count > 0)
            Leave(readers[0]);
        spare = null;
    }

    private void LeaveFile() => bytes = path is null ? bytes : null;

    private void Leave(Reader reader)
    {
        reader.Source.Dispose();
        readers.Remove(reader);
    }

    /// <summary>It only goes on, as its own way to look for a place doesn't always find one.</summary>
    private sealed class Reader(VorbisReader source)
    {
        public VorbisReader Source => source;

        /// <summary>The part that it comes to next.</summary>
        public int Place { get; set; }
    }
}
