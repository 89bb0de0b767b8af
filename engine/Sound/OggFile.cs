using NVorbis;

namespace Nightlore.Engine;

/// <summary>
/// Decodes Ogg Vorbis while it is heard, some seconds ahead: a piece of music takes a second of work, and most of it is never heard.
/// </summary>
internal sealed class OggFile : IThreadPoolWorkItem
{
    /// <summary>So much is there when a sound is loaded. Most sounds are not longer.</summary>
    private const int ShortSeconds = 2;
    private const int SecondsAhead = 5;
    private const int Block = 4096;

    private readonly Lock gate = new();
    private readonly string name;
    private readonly short[] samples;
    private readonly int ahead;
    private VorbisReader? reader;
    private float[] buffer;
    private volatile int ready;
    private int isAtWork;

    private OggFile(string name, VorbisReader reader)
    {
        (this.name, this.reader) = (name, reader);
        samples = new short[Math.Max(reader.TotalSamples, 0) * reader.Channels];
        buffer = new float[Block * reader.Channels];
        ahead = SecondsAhead * reader.SampleRate * reader.Channels;
    }

    /// <param name="stream">Belongs to the sound from now on.</param>
    public static AudioClip Read(string name, Stream stream)
    {
        try
        {
            var reader = new VorbisReader(stream);
            var file = new OggFile(name, reader);
            var (channels, rate) = (reader.Channels, reader.SampleRate);
            while (file.ready < Math.Min(file.samples.Length, ShortSeconds * rate * channels))
                file.DecodeBlock();
            return new(name, channels, rate, file.samples, file.reader is null ? null : file);
        }
        catch (Exception e) when (e is not InvalidDataException)
        {
            throw new InvalidDataException($"The sound '{name}' can't be decoded: {e.Message}", e);
        }
    }

    /// <summary>Returns when everything before the given value is there; what follows is made on another thread.</summary>
    public void Reach(int end)
    {
        if (ready >= samples.Length)
            return;
        while (ready < Math.Min(end, samples.Length))
            TryDecodeBlock();
        if (ready < Math.Min(end + ahead / 2, samples.Length) && Interlocked.Exchange(ref isAtWork, 1) == 0)
            ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
    }

    void IThreadPoolWorkItem.Execute()
    {
        for (var end = Math.Min(ready + ahead, samples.Length); ready < end;)
            TryDecodeBlock();
        Volatile.Write(ref isAtWork, 0);
    }

    /// <summary>Where the file turns out to be damaged, the rest is silence.</summary>
    private void TryDecodeBlock()
    {
        try
        {
            DecodeBlock();
        }
        catch (Exception e)
        {
            Log.Error($"The sound '{name}' ends after {ready * 100L / samples.Length} of 100 parts, because the rest can't be decoded: {e.Message}");
            lock (gate)
                End();
        }
    }

    private void DecodeBlock()
    {
        lock (gate)
        {
            if (reader is null)
                return;
            var start = ready;
            var read = reader.ReadSamples(buffer, 0, Math.Min(buffer.Length, samples.Length - start));
            for (var i = 0; i < read; i++)
                samples[start + i] = AudioClip.ToShort(buffer[i]);
            ready = start + read;
            if (read == 0 || ready == samples.Length)
                End();
        }
    }

    private void End()
    {
        reader?.Dispose();
        reader = null;
        buffer = [];
        ready = samples.Length;
    }
}
