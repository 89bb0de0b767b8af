using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Decodes a film some frames ahead, on a thread of its own, and begins again after the end. The count of frames goes on through all repetitions.
/// Frames are in unmanaged memory, because the garbage collector would keep the space of three films long after the last one.
/// </summary>
internal sealed class VideoDecoder : IDisposable
{
    private const int Ahead = 4;

    private readonly VideoClip clip;
    private readonly object gate = new();
    private readonly Queue<(long Count, SKData Pixels)> ready = new();
    private readonly Stack<SKData> free = new();
    private long next;
    private int seeks;
    private bool isDecoding;
    private bool isOver;

    public VideoDecoder(VideoClip clip, int firstFrame)
    {
        this.clip = clip;
        next = firstFrame;
        new Thread(Work) { IsBackground = true, Name = $"Film {clip.Name}" }.Start();
    }

    /// <summary>The error that ended the decoding, or null.</summary>
    public Exception? Failure { get; private set; }

    public bool HasFrame
    {
        get
        {
            lock (gate)
                return ready.Count > 0;
        }
    }

    public void Seek(int frame)
    {
        lock (gate)
        {
            while (ready.TryDequeue(out var dropped))
                free.Push(dropped.Pixels);
            next = frame;
            seeks++;
            Monitor.PulseAll(gate);
        }
    }

    /// <summary>The newest decoded frame up to the wanted one, or null when there is nothing new. Give it back after use.</summary>
    /// <param name="waits">True to wait until the wanted frame is decoded, for tests and tools that set the time themselves.</param>
    public SKData? Take(long wanted, bool waits)
    {
        SKData? taken = null;
        lock (gate)
        {
            while (Failure is null)
            {
                if (!ready.TryPeek(out var first))
                {
                    if (!waits || next > wanted && !isDecoding)
                        break;
                    Monitor.Wait(gate);
                    continue;
                }
                if (first.Count > wanted)
                    break;
                if (taken is not null)
                    free.Push(taken);
                taken = ready.Dequeue().Pixels;
                Monitor.PulseAll(gate);
                if (first.Count == wanted)
                    break;
            }
        }
        return taken;
    }

    public void GiveBack(SKData pixels)
    {
        lock (gate)
        {
            if (isOver)
                pixels.Dispose();
            else
                free.Push(pixels);
        }
    }

    private void Work()
    {
        try
        {
            using var codec = clip.Open();
            var info = new SKImageInfo(clip.Width, clip.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
            using var picture = SKData.Create(info.BytesSize64);
            var shown = -1;
            while (Begin() is var (count, seek))
            {
                var frame = (int)(count % clip.FrameCount);
                Decode(codec, info, picture, frame, shown);
                shown = frame;
                Enqueue(count, seek, picture);
            }
        }
        catch (Exception e)
        {
            lock (gate)
            {
                Failure = e;
                Monitor.PulseAll(gate);
            }
        }
    }

    private (long Count, int Jump)? Begin()
    {
        lock (gate)
        {
            while (!isOver && ready.Count >= Ahead)
                Monitor.Wait(gate);
            if (isOver)
                return null;
            isDecoding = true;
            return (next++, seeks);
        }
    }

    private static void Decode(SKCodec codec, SKImageInfo info, SKData picture, int frame, int shown)
    {
        var options = codec.FrameCount > 1 ? new SKCodecOptions(frame, frame > 0 && shown == frame - 1 ? shown : -1) : SKCodecOptions.Default;
        var result = codec.GetPixels(info, picture.Data, info.RowBytes, options);
        if (result is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
            throw new InvalidDataException($"Frame {frame} can't be decoded: {result}.");
    }

    private unsafe void Enqueue(long count, int seek, SKData picture)
    {
        lock (gate)
        {
            isDecoding = false;
            if (seek == seeks && !isOver)
            {
                var pixels = free.TryPop(out var spare) ? spare : SKData.Create(picture.Size);
                picture.AsSpan().CopyTo(new((void*)pixels.Data, (int)pixels.Size));
                ready.Enqueue((count, pixels));
            }
            Monitor.PulseAll(gate);
        }
    }

    public void Dispose()
    {
        lock (gate)
        {
            isOver = true;
            while (ready.TryDequeue(out var dropped))
                dropped.Pixels.Dispose();
            while (free.TryPop(out var spare))
                spare.Dispose();
            Monitor.PulseAll(gate);
        }
    }
}
