using System.Numerics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>A picture to draw with. Its colours are premultiplied by their opacity, and places in it are measured from the lower left corner.</summary>
public class Texture : IDisposable
{
    /// <summary>Smaller pictures aren't worth freeing and reading again.</summary>
    private const int MinBytesToUnload = 1 << 16;

    /// <summary>Shown at less than this scale, a picture looks the same as a copy of half its size.</summary>
    private const float MaxScaleForHalf = 0.7f;

    /// <summary>
    /// Shown at less than this scale, a large picture looks the same as a copy whose sides are a quarter shorter. Most windows show backgrounds so small.
    /// </summary>
    private const float MaxScaleForReduced = 0.8f;

    private const float Half = 0.5f;
    private const float Reduced = 0.75f;

    /// <summary>Pictures with fewer pixels are first read in full size, however small they are shown.</summary>
    internal const long MinPixelsToHalve = 1 << 17;
    internal const long MinPixelsOfLarge = 1 << 20;

    /// <summary>Limits the number of large pictures that are read at once. Each may take 18 MB, and a screen may show ten new ones.</summary>
    private static readonly SemaphoreSlim largeDecodes = new(3);

    private const string NoPicture = "The file is no picture that can be read; use PNG, JPEG or WebP.";
    internal const string Damaged = "The picture is damaged.";

    /// <summary>The number of pictures whose pixels aren't in memory.</summary>
    private static int unloadedCount;
    private static long bytesRead;

    /// <summary>The pixels that are being read; null once they are in memory.</summary>
    private Task<SKImage>? decoding;

    /// <summary>The file from which the picture can be read again.</summary>
    private string? source;
    private bool isUnloaded;
    private bool wasUsed = true;

    /// <summary>
    /// The fraction of its width and height that is kept in memory. Most windows don't show it larger, and half of each takes a quarter of the memory.
    /// </summary>
    private float loadedScale = 1;

    /// <summary>The largest scale at which it was shown since its pixels were last freed, or 0.</summary>
    private float largestShownScale;

    /// <summary>The picture in another size, which replaces the present one between two frames.</summary>
    private (Task<SKImage> Picture, float Size)? resized;

    private Texture(SKImage image)
    {
        Resources = new(image);
        Width = image.Width;
        Height = image.Height;
    }

    private protected Texture(float width, float height)
    {
        Width = width;
        Height = height;
    }

    public string Name { get; set; } = "";

    public float Width { get; private protected set; }
    public float Height { get; private protected set; }
    public Vector2 Size => new(Width, Height);
    public Rect Bounds => new(0, 0, Width, Height);

    /// <summary>Whether the picture is repeated beyond its edges, in meshes and effects.</summary>
    public bool Repeats { get; init; }

    /// <summary>
    /// Whether a point between two pixels is a mix of both, in meshes and effects. If not, it has the nearest one's colour, which takes a quarter of the time.
    /// </summary>
    public bool IsSmooth { get; init; } = true;

    /// <summary>False once disposed or released: nothing is drawn then.</summary>
    public bool IsValid => Image is not null;

    internal virtual SKImage? Image => Resources?.Image;

    /// <summary>The picture in full size, however small it is shown.</summary>
    internal SKImage? FullSizeImage
    {
        get
        {
            NoteScale(float.PositiveInfinity);
            while (loadedScale < 1 && !isUnloaded && source is not null)
            {
                StartResizing(1);
                FinishResizing();
            }
            return Image;
        }
    }

    /// <summary>A number that is different for every picture that the texture contains over time; 0 for none.</summary>
    internal ulong ContentId => Image is null ? 0 : Resources!.ImageId;

    /// <summary>The form in which pixels are read back.</summary>
    internal SKImageInfo PixelInfo => new(FullSizeImage?.Width ?? 0, Image?.Height ?? 0, SKColorType.Rgba8888, SKAlphaType.Premul);

    internal virtual SKSamplingOptions Sampling => IsSmooth ? Painter.Mipmapped : new(SKFilterMode.Nearest);

    private protected TextureResources? Resources
    {
        get
        {
            wasUsed = true;
            LoadPixels();
            if (decoding is not null)
                FinishDecoding();
            return field;
        }
        set;
    }

    /// <summary>The bytes that its pixels use now.</summary>
    internal long BytesLoaded => isUnloaded ? 0 : (long)(Width * Height * 4 * loadedScale * loadedScale);

    internal bool IsUnloaded => isUnloaded;

    /// <summary>The bytes of all pixels that were ever read from files.</summary>
    internal static long BytesRead => Interlocked.Read(ref bytesRead);

    /// <summary>Whether there are pictures whose pixels aren't in memory.</summary>
    internal static bool AnyUnloaded => Volatile.Read(ref unloadedCount) > 0;

    /// <summary>Starts to read the pixels on another thread if they aren't in memory. Before drawing many pictures, call this for all of them first.</summary>
    internal void LoadPixels()
    {
        if (isUnloaded)
            Interlocked.Decrement(ref unloadedCount);
        else if (decoding is not { IsFaulted: true } || source is null)
            return;
        isUnloaded = false;
        decoding = StartDecoding(loadedScale);
    }

    /// <summary>Completes when the picture can be drawn without waiting.</summary>
    /// <exception cref="FormatException">The file is damaged.</exception>
    internal Task Decoding => decoding ?? Task.CompletedTask;

    /// <summary>Returns the picture, or a smaller copy if it is shown that small.</summary>
    /// <param name="scale">Pixels of the screen for each of <see cref="Image"/>.</param>
    internal SKImage ImageFor(float scale)
    {
        NoteScale(scale);
        return Sampling.Mipmap == SKMipmapMode.None || scale > MaxScaleForHalf ? Image! : Resources!.Mipmap((int)MathF.Round(-MathF.Log2(scale)));
    }

    /// <summary>Called when the picture is shown. If that needs more pixels than are in memory, they are read on another thread.</summary>
    /// <param name="scale">Pixels of the screen for each of <see cref="Image"/>.</param>
    internal void NoteScale(float scale)
    {
        largestShownScale = Math.Max(largestShownScale, Sampling.Mipmap == SKMipmapMode.None ? 1 : scale * loadedScale);
        var size = SizeFor(largestShownScale);
        if (size <= loadedScale)
            return;
        if (isUnloaded)
            loadedScale = size;
        else
            StartResizing(size);
    }

    /// <summary>Adapts the size in memory to the size that is shown. Called only between two frames, because the former pixels may still be in use.</summary>
    internal void AdaptSize()
    {
        if (resized is { Picture.IsCompleted: true, Size: var size })
        {
            if (size > loadedScale || SizeFor(largestShownScale) <= size)
                FinishResizing();
            else
                DropResized();
        }
        else if (IsTooLarge && loadedScale == 1 && SizeFor(largestShownScale) == Half && Resources?.DropFullSize() == true)
        {
            loadedScale = Half;
        }
    }

    /// <summary>Returns a copy of what a surface shows now.</summary>
    internal static Texture Of(SKSurface surface) => new(surface.Snapshot());

    /// <summary>Reads PNG, JPEG or WebP. May run on any thread.</summary>
    /// <exception cref="FormatException">The bytes are no picture.</exception>
    public static Texture Decode(ReadOnlySpan<byte> file, bool repeats = false)
    {
        using var data = SKData.CreateCopy(file);
        return new(Decode(data)) { Repeats = repeats };
    }

    /// <summary>
    /// Reads only the size. The pixels are read when they are requested or drawn, because templates contain many pictures that are hardly ever shown.
    /// </summary>
    /// <param name="usualScale">The screen's pixels per pixel of a picture that is shown at its usual size.</param>
    /// <param name="minPixels">The least pixels of a picture that is read in a smaller size if that is enough.</param>
    /// <exception cref="FormatException">The file is no picture.</exception>
    internal static Texture Read(string path, float usualScale = 1, long minPixels = MinPixelsToHalve)
    {
        using var encoded = SKCodec.Create(path) ?? throw new FormatException(NoPicture);
        Interlocked.Increment(ref unloadedCount);
        var size = encoded.Info.Size;
        // Photographs may be stored on their side.
        if (encoded.EncodedOrigin >= SKEncodedOrigin.LeftTop)
            size = new(size.Height, size.Width);
        var texture = new Texture(size.Width, size.Height) { Name = path, source = path, isUnloaded = true };
        if ((long)size.Width * size.Height >= minPixels)
            texture.loadedScale = texture.SizeFor(usualScale);
        return texture;
    }

    /// <param name="pixels">Four bytes each, red first, premultiplied; the top row first.</param>
    public static Texture FromPixels(int width, int height, ReadOnlySpan<byte> pixels, bool repeats = false, bool isSmooth = true) =>
        new(Copy(width, height, pixels)) { Repeats = repeats, IsSmooth = isSmooth };

    /// <summary>Replaces the whole picture, as videos do.</summary>
    public void SetPixels(ReadOnlySpan<byte> pixels)
    {
        if (this is RenderTexture || Resources?.Image is not { } former)
            throw new InvalidOperationException($"The texture '{Name}' holds no picture that could be replaced.");
        var next = new TextureResources(Copy(former.Width, former.Height, pixels));
        Resources.Dispose();
        Resources = next;
    }

    /// <summary>Returns the pixels: four bytes each, red first, premultiplied; the top row first.</summary>
    public byte[] ReadPixels()
    {
        var source = FullSizeImage ?? throw new InvalidOperationException($"The texture '{Name}' holds no picture.");
        var info = PixelInfo;
        var pixels = new byte[info.BytesSize];
        unsafe
        {
            fixed (byte* start = pixels)
            {
                if (!source.ReadPixels(info, (nint)start))
                    throw new InvalidOperationException($"The texture '{Name}' could not be read back.");
            }
        }
        return pixels;
    }

    /// <summary>Returns the mean colour of the picture. This reads all of it, so keep the result.</summary>
    public unsafe Color FindMeanColor()
    {
        const int side = 8;
        Span<byte> pixels = stackalloc byte[side * side * 4];
        var (r, g, b) = (0f, 0f, 0f);
        fixed (byte* start = pixels)
        {
            using var small = new SKPixmap(new(side, side, SKColorType.Rgba8888, SKAlphaType.Premul), (nint)start);
            if (Image is not { } image || !image.ScalePixels(small, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear)))
                return Color.White;
        }
        for (var i = 0; i < pixels.Length; i += 4)
            (r, g, b) = (r + pixels[i], g + pixels[i + 1], b + pixels[i + 2]);
        const float all = side * side * 255;
        return new(r / all, g / all, b / all, 1);
    }

    public byte[] EncodePng()
    {
        using var plain = SKImage.FromPixelCopy(PixelInfo, ReadPixels());
        using var data = plain.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    public void Save(string file)
    {
        if (Path.GetDirectoryName(Path.GetFullPath(file)) is { } folder)
            Directory.CreateDirectory(folder);
        File.WriteAllBytes(file, EncodePng());
    }

    internal SKShader? UnitShader()
    {
        NoteScale(float.PositiveInfinity);
        return IsValid ? Resources!.UnitShader(Repeats, Sampling) : null;
    }

    /// <summary>Whether the picture was used since the last call.</summary>
    internal bool WasUsed()
    {
        var was = wasUsed;
        wasUsed = false;
        return was;
    }

    /// <summary>Frees the pixels if they weren't drawn since the last call. The next drawing waits until they are read again.</summary>
    internal void UnloadIfUnused()
    {
        if (!wasUsed && resized is null && CanUnload && Resources is { } idle)
        {
            idle.Dispose();
            (Resources, isUnloaded) = (null, true);
            largestShownScale = 0;
            Interlocked.Increment(ref unloadedCount);
        }
        else if (IsTooLarge)
        {
            StartResizing(SizeFor(largestShownScale));
        }
        wasUsed = false;
    }

    private bool IsTooLarge => largestShownScale > 0 && SizeFor(largestShownScale) < loadedScale && resized is null && CanUnload;

    private bool IsLarge => Width * Height >= MinPixelsOfLarge;

    /// <summary>Returns the fraction of width and height that looks the same as the full size at this scale.</summary>
    private float SizeFor(float scale) => scale <= MaxScaleForHalf ? Half : scale <= MaxScaleForReduced && IsLarge ? Reduced : 1;

    private bool CanUnload => !isUnloaded && decoding is not { IsCompletedSuccessfully: false } && source is not null && Width * Height * 4 >= MinBytesToUnload;

    private void StartResizing(float size)
    {
        if (resized is null && source is not null)
            resized = (StartDecoding(size), size);
    }

    private Task<SKImage> StartDecoding(float size)
    {
        var path = source!;
        return IsLarge ? Task.Run(DecodeInTurnAsync) : Task.Run(() => DecodePixels(path, size));

        async Task<SKImage> DecodeInTurnAsync()
        {
            await largeDecodes.WaitAsync();
            using var turn = new Release(() => largeDecodes.Release());
            return DecodePixels(path, size);
        }
    }

    private void FinishResizing()
    {
        var (picture, size) = resized!.Value;
        resized = null;
        try
        {
            var next = new TextureResources(picture.GetAwaiter().GetResult());
            Resources?.Dispose();
            (Resources, loadedScale) = (next, size);
        }
        catch (Exception e) when (e is FormatException or IOException)
        {
            Log.Error($"{Name} stays in the size that it has: {e.Message}");
            source = null;
        }
    }

    /// <summary>Disposes a picture that isn't wanted any more as soon as it has been read.</summary>
    private static void Drop(Task<SKImage> reading) =>
        reading.ContinueWith(static x => x.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion | TaskContinuationOptions.ExecuteSynchronously);

    private void DropResized()
    {
        if (resized is { } other)
            Drop(other.Picture);
        resized = null;
    }

    public virtual void Dispose()
    {
        DropResized();
        if (decoding is { } reading)
            Drop(reading);
        decoding = null;
        if (isUnloaded)
            Interlocked.Decrement(ref unloadedCount);
        else
            Resources?.Dispose();
        (Resources, isUnloaded, source) = (null, false, null);
    }

    private static SKImage DecodePixels(string path, float size)
    {
        using var rows = size < 1 ? PngReader.Open(path) : null;
        var picture = rows is null ? DecodePixels(path) : TextureResources.Downscale(rows, size);
        Interlocked.Add(ref bytesRead, picture.Info.BytesSize64);
        if (rows is not null || size == 1)
            return picture;
        using (picture)
            return TextureResources.Downscale(picture, size);
    }

    /// <summary>Reads the file into native memory, because the collector is slow to return large arrays.</summary>
    private static unsafe SKImage DecodePixels(string path)
    {
        using var file = File.OpenHandle(path);
        using var data = SKData.Create(RandomAccess.GetLength(file));
        var bytes = new Span<byte>((void*)data.Data, (int)data.Size);
        for (var done = 0; done < bytes.Length;)
        {
            var read = RandomAccess.Read(file, bytes[done..], done);
            if (read == 0)
                throw new EndOfStreamException($"{path} got shorter while it was read.");
            done += read;
        }
        return Decode(data);
    }

    /// <summary>Decodes the pixels directly, because the graphics library's simple method takes three times as long.</summary>
    private static SKImage Decode(SKData file)
    {
        using var codec = SKCodec.Create(file) ?? throw new FormatException(NoPicture);
        if (codec.EncodedOrigin != SKEncodedOrigin.TopLeft)
        {
            using var encoded = SKImage.FromEncodedData(file);
            return encoded.ToRasterImage(true);
        }
        var (size, isOpaque) = (codec.Info.Size, codec.Info.AlphaType == SKAlphaType.Opaque);
        var info = new SKImageInfo(size.Width, size.Height, SKImageInfo.PlatformColorType, isOpaque ? SKAlphaType.Opaque : SKAlphaType.Premul);
        using var pixels = SKData.Create(info.BytesSize64);
        return codec.GetPixels(info, pixels.Data) == SKCodecResult.Success ? SKImage.FromPixels(info, pixels) : throw new FormatException(Damaged);
    }

    private void FinishDecoding()
    {
        var pixels = decoding!;
        try
        {
            Resources = new(pixels.GetAwaiter().GetResult());
        }
        catch (Exception e) when (e is FormatException or IOException)
        {
            Log.Error($"{Name} isn't shown: {e.Message}");
        }
        decoding = null;
    }

    private static unsafe SKImage Copy(int width, int height, ReadOnlySpan<byte> pixels)
    {
        if (width <= 0 || height <= 0 || pixels.Length != width * height * 4)
            throw new ArgumentException($"A picture of {width} x {height} has {width * height * 4} bytes, not {pixels.Length}.", nameof(pixels));

        // The screen's order of colours: without a graphics card, pictures in any other order take ten times as long to draw.
        var info = new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        using var data = SKData.Create(info.BytesSize64);
        fixed (byte* start = pixels)
        {
            using var given = new SKPixmap(info.WithColorType(SKColorType.Rgba8888), (nint)start);
            if (!given.ReadPixels(info, data.Data, info.RowBytes))
                throw new InvalidOperationException($"A picture of {width} x {height} could not be copied.");
        }
        return SKImage.FromPixels(info, data);
    }
}
