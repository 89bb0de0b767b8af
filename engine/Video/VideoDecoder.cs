using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Decodes a film some frames ahead, on a thread of its own, round and round. Frames are counted on through all rounds.
/// </summary>
internal sealed class VideoDecoder : IDisposable
{
    private const int Ahead = 8;

    private readonly VideoClip clip;
    private readonly object gate = new();
    private readonly Queue<(long Count, byte[] Pixels)> ready = new();
    private readonly Stack<byte[]> free = new();
    private long next;
    private int jumps;
    private bool isDecoding;
    private bool isOver;

    public VideoDecoder(VideoClip clip, int firstFrame)
    {
        this.clip = clip;
        next = firstFrame;
        new Thread(Work) { IsBackground = true, Name = $"Film {clip.Name}" }.Start();
    }

    /// <summary>What went wrong; the film stands still then.</summary>
    public Exception? Failure { get; private set; }

    public bool HasFrame
    {
        get
        {
            lock (gate)
                return ready.Count > 0;
        }
    }

    public void Jump(int frame)
    {
        lock (gate)
        {
            while (ready.TryDequeue(out var dropped))
                free.Push(dropped.Pixels);
            next = frame;
            jumps++;
            Monitor.PulseAll(gate);
        }
    }

    /// <summary>The newest decoded frame up to the wanted one, or null when there is nothing new. Give it back after use.</summary>
    /// <param name="waits">For time that is stepped by hand: then no frame is ever late.</param>
    public byte[]? Take(long wanted, bool waits)
    {
        byte[]? taken = null;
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

    public void GiveBack(byte[] pixels)
    {
        lock (gate)
            free.Push(pixels);
    }

    private void Work()
    {
        try
        {
            using var codec = clip.Open();
            var info = new SKImageInfo(clip.Width, clip.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
            var picture = new byte[info.BytesSize];
            var shown = -1;
            while (Begin() is var (count, jump))
            {
                var frame = (int)(count % clip.FrameCount);
                Decode(codec, info, picture, frame, shown);
                shown = frame;
                Hand(count, jump, picture);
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
            return (next++, jumps);
        }
    }

    private static unsafe void Decode(SKCodec codec, SKImageInfo info, byte[] picture, int frame, int shown)
    {
        var options = codec.FrameCount > 1 ? new SKCodecOptions(frame, frame > 0 && shown == frame - 1 ? shown : -1) : SKCodecOptions.Default;
        fixed (byte* pixels = picture)
        {
            var result = codec.GetPixels(info, (nint)pixels, info.RowBytes, options);
            if (result is not (SKCodecResult.Success or SKCodecResult.IncompleteInput))
                throw new InvalidDataException($"Frame {frame} can't be decoded: {result}.");
        }
    }

    private void Hand(long count, int jump, byte[] picture)
    {
        lock (gate)
        {
            isDecoding = false;
            if (jump == jumps)
            {
                var pixels = free.TryPop(out var spare) ? spare : new byte[picture.Length];
                picture.CopyTo(pixels, 0);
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
            Monitor.PulseAll(gate);
        }
    }
}
