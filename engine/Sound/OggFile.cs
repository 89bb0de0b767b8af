using System.Buffers;
using NVorbis;

namespace Nightlore.Engine;

/// <summary>
/// Decodes Ogg Vorbis while it is heard, some seconds ahead: a piece of music takes a second of work and twenty megabytes, and most of it is never heard.
/// Of a long one, only what lies around the place that is heard stays in memory.
/// </summary>
internal sealed class OggFile : IThreadPoolWorkItem
{
    /// <summary>The sound is kept in parts of a third of a second. So many are there when it is loaded, and stay: music comes back there.</summary>
    private const int First = 2;

    /// <summary>What isn't longer is no burden, and stays.</summary>
    private const int Short = 3;
    private const int Ahead = 16;

    /// <summary>Two who play the same music at different places share them.</summary>
    private const int MostKept = 40;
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

    /// <summary>Only while there is something to decode.</summary>
    private VorbisReader? reader;

    /// <summary>The first part that turned out to be damaged.</summary>
    private int end = int.MaxValue;

    /// <summary>The part that the reader comes to next.</summary>
    private int place;
    private bool keepsAll;
    private volatile bool isWhole;
    private long questions;
    private int kept;
    private int wanted;
    private int isAtWork;

    private OggFile(string name, byte[] bytes, string? path, VorbisReader reader)
    {
        (this.name, this.bytes, this.path, this.reader, channels) = (name, bytes, path, reader, reader.Channels);
        length = Math.Max(reader.TotalSamples, 0);
        parts = new short[]?[(length + AudioClip.PartLength - 1) / AudioClip.PartLength];
        asked = new long[parts.Length];
        keepsAll = parts.Length <= MostKept;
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

    /// <summary>Lets go of all but the beginning. Whoever hears the sound later has the rest decoded again.</summary>
    public void Rest()
    {
        lock (gate)
        {
            if (parts.Length <= Short)
                return;
            Array.Clear(parts, First, parts.Length - First);
            (kept, keepsAll, isWhole) = (First, parts.Length <= MostKept, false);
            Leave();
            if (path is not null)
                bytes = null;
        }
    }

    void IThreadPoolWorkItem.Execute()
    {
        for (var (i, end) = (wanted, Math.Min(wanted + Ahead, parts.Length)); i < end; i++)
            Take(i);
        Volatile.Write(ref isAtWork, 0);
    }

    private int PartOf(long sample) => (int)(Math.Clamp(sample, 0, length - 1) / AudioClip.PartLength);

    /// <summary>Decodes a part, unless somebody else just did. Where the file turns out to be damaged, the rest is silence.</summary>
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
                end = place;
                Leave();
                return parts[part] = new short[LengthOf(part)];
            }
        }
    }

    private int LengthOf(int part) => (int)Math.Min(length - (long)part * AudioClip.PartLength, AudioClip.PartLength) * channels;

    /// <summary>The reader only goes on, as its own way to look for a place doesn't always find one.</summary>
    private short[] Decode(int part)
    {
        if (place > part)
        {
            // Music that begins anew costs nothing. Two who play the same at different places would have most of it decoded again and again.
            keepsAll |= part > MostKept;
            Leave();
        }
        reader ??= new(new MemoryStream(bytes ??= File.ReadAllBytes(path!)));
        short[]? passed = null;
        while (true)
        {
            var samples = passed?.Length == LengthOf(place) ? passed : new short[LengthOf(place)];
            Read(samples);
            var at = place++;
            var isKept = at == part || keepsAll && parts[at] is null;
            if (isKept)
                Keep(at, samples);
            passed = isKept ? null : samples;
            if (at == part)
                return samples;
        }
    }

    private void Read(short[] samples)
    {
        var buffer = ArrayPool<float>.Shared.Rent(MostAtOnce * channels);
        for (var done = 0; done < samples.Length && reader!.ReadSamples(buffer, 0, Math.Min(samples.Length - done, MostAtOnce * channels)) is > 0 and var read; done += read)
        {
            for (var i = 0; i < read; i++)
                samples[done + i] = AudioClip.ToShort(buffer[i]);
        }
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
        }
        else if (kept > MostKept && !keepsAll)
            Drop();
    }

    /// <summary>What nobody has asked for longest.</summary>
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

    /// <summary>The next reader begins anew.</summary>
    private void Leave()
    {
        place = 0;
        reader?.Dispose();
        reader = null;
    }
}
