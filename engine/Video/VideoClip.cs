using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>A film: an animated WebP, and its sound as a clip of its own.</summary>
public sealed class VideoClip : IDisposable
{
    private readonly double[] ends;

    /// <exception cref="FormatException">The bytes are no film.</exception>
    public VideoClip(string name, ReadOnlySpan<byte> webp, AudioClip? sound = null)
    {
        Name = name;
        Sound = sound;
        Data = SKData.CreateCopy(webp);
        using var codec = Open();
        (Width, Height) = (codec.Info.Width, codec.Info.Height);

        ends = new double[Math.Max(codec.FrameCount, 1)];
        for (var i = 0; i < ends.Length; i++)
        {
            // A frame without a length would never be shown, so it gets 40 ms.
            var milliseconds = i < codec.FrameInfo.Length && codec.FrameInfo[i].Duration > 0 ? codec.FrameInfo[i].Duration : 40;
            ends[i] = (i > 0 ? ends[i - 1] : 0) + milliseconds / 1000.0;
        }
    }

    public string Name { get; }
    public int Width { get; }
    public int Height { get; }
    public int FrameCount => ends.Length;

    /// <summary>Seconds.</summary>
    public double Length => ends[^1];
    public AudioClip? Sound { get; }

    internal SKData Data { get; }

    /// <summary>The frame that is seen at a time within the clip.</summary>
    public int FrameAt(double seconds)
    {
        var at = Array.BinarySearch(ends, seconds);
        return Math.Min(at < 0 ? ~at : at + 1, ends.Length - 1);
    }

    public double StartOf(int frame) => frame > 0 ? ends[Math.Min(frame, ends.Length) - 1] : 0;

    /// <summary>Loads a film, and its sound from the .ogg file of the same name if there is one.</summary>
    internal static VideoClip Load(ResourceLocation location)
    {
        var name = Path.GetFileNameWithoutExtension(location.File);
        var sound = Path.ChangeExtension(location.File, ".ogg");
        using var stream = File.Exists(sound) ? File.OpenRead(sound) : null;
        return new(name, File.ReadAllBytes(location.File), stream is null ? null : AudioClip.Load(name, stream));
    }

    /// <summary>Makes a film out of pictures and returns its bytes. Slow: half a second for a large one.</summary>
    public static byte[] Encode(IReadOnlyList<Texture> pictures, double secondsEach, float quality = 75)
    {
        // The encoder can't read pictures in the graphics card's memory.
        var copies = pictures.Select(static x => SKImage.FromPixelCopy(x.PixelInfo, x.ReadPixels())).ToArray();
        try
        {
            var frames = copies.Select(x => new SKWebpEncoderFrame(x, TimeSpan.FromSeconds(secondsEach)));
            using var data = SKWebpEncoder.EncodeAnimated([.. frames], new SKWebpEncoderOptions(SKWebpEncoderCompression.Lossy, quality));
            return data?.ToArray() ?? throw new ArgumentException("The pictures of a film must be of one size.");
        }
        finally
        {
            foreach (var copy in copies)
                copy.Dispose();
        }
    }

    internal SKCodec Open() => SKCodec.Create(Data) ?? throw new FormatException($"The film '{Name}' is no animated WebP.");

    public void Dispose() => Data.Dispose();

    public override string ToString() => Name;
}
