using NVorbis;

namespace Nightlore.Engine;

/// <summary>
/// Decodes Ogg Vorbis while it is heard, some seconds ahead: a piece of music takes a second of work and twenty megabytes, and most of it is never heard.
/// Of a long one, only what lies around the place that is heard stays in memory.
/// </summary>
internal sealed class OggFile : IThreadPoolWorkItem
{
    /// <summary>The sound is kept in parts of two thirds of a second. So many are there when it is loaded, and stay: most sounds are not longer, and music comes back there.</summary>
    private const int First = 3;
    private const int Ahead = 8;

    /// <summary>Two who play the same music at different places share them.</summary>
    private const int MostKept = 32;

    private readonly Lock gate = new();
    private readonly string name;
    private readonly int channels;
    private readonly long length;
    private readonly short[]?[] parts;

    /// <summary>When each part was last asked for, in questions.</summary>
    private readonly long[] asked;
    private readonly float[] buffer;
    private readonly byte[] bytes;
    private VorbisReader? reader;

    /// <summary>The part that the reader comes to next.</summary>
    private int place;

    /// <summary>Parts decoded since the reader began anew.</summary>
    private int sinceStart;
    private bool keepsAll;
    private long questions;
    private int kept;
    private int wanted;
    private int isAtWork;

    private OggFile(string name, byte[] bytes, VorbisReader reader)
    {
        (this.name, this.bytes, this.reader, channels) = (name, bytes, reader, reader.Channels);
        length = Math.Max(reader.TotalSamples, 0);
        parts = new short[]?[(length + AudioClip.PartLength - 1) / AudioClip.PartLength];
        asked = new long[parts.Length];
        buffer = new float[Math.Min(length, AudioClip.PartLength) * channels];
        keepsAll = parts.Length <= MostKept;
    }

    public static AudioClip Read(string name, byte[] bytes)
    {
        try
        {
            var reader = new VorbisReader(new MemoryStream(bytes));
            var file = new OggFile(name, bytes, reader);
            for (var i = 0; i < Math.Min(First, file.parts.Length); i++)
                file.Decode(i);
            return new(name, reader.Channels, reader.SampleRate, (int)file.length, file.parts, file);
        }
        catch (Exception e) when (e is not InvalidDataException)
        {
            throw new InvalidDataException($"The sound '{name}' can't be decoded: {e.Message}", e);
        }
    }

    /// <summary>Returns when both samples, and all between them, are there; what follows is made on another thread.</summary>
    public void Reach(long from, long to)
    {
        if (reader is null || parts.Length == 0)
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
                return parts[part] ?? Decode(part);
            }
            catch (Exception e)
            {
                if (reader is not null)
                    Log.Error($"The sound '{name}' ends after {part * 100L / parts.Length} of 100 parts, because the rest can't be decoded: {e.Message}");
                End();
                return parts[part] = new short[LengthOf(part)];
            }
        }
    }

    private int LengthOf(int part) => (int)Math.Min(length - (long)part * AudioClip.PartLength, AudioClip.PartLength) * channels;

    /// <summary>The reader only goes on, as its own way to look for a place doesn't always find one. Music that begins anew costs nothing that way.</summary>
    private short[] Decode(int part)
    {
        if (place > part)
            Return();
        short[]? passed = null;
        while (true)
        {
            var samples = passed?.Length == LengthOf(place) ? passed : new short[LengthOf(place)];
            for (var done = 0; done < samples.Length && reader!.ReadSamples(buffer, 0, samples.Length - done) is > 0 and var read; done += read)
            {
                for (var i = 0; i < read; i++)
                    samples[done + i] = AudioClip.ToShort(buffer[i]);
            }
            sinceStart++;
            var isKept = place == part || keepsAll && parts[place] is null;
            if (isKept)
                Keep(place, samples);
            passed = isKept ? null : samples;
            if (place++ == part)
                return samples;
        }
    }

    private void Keep(int part, short[] samples)
    {
        Volatile.Write(ref asked[part], questions);
        Volatile.Write(ref parts[part], samples);
        if (++kept == parts.Length)
            End();
        else if (kept > MostKept && !keepsAll)
            Drop();
    }

    /// <summary>Who returns again and again, as two do who play the same music at different places, would have most of it decoded each time.</summary>
    private void Return()
    {
        keepsAll |= sinceStart < parts.Length / 2;
        sinceStart = place = 0;
        reader!.Dispose();
        reader = new(new MemoryStream(bytes));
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

    private void End()
    {
        reader?.Dispose();
        reader = null;
    }
}
