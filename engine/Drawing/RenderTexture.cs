using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// A texture that is drawn to, on the graphics card where there is one. It measures in the units of the screen
/// and gets as many real pixels as the window shows of it.
/// </summary>
public sealed class RenderTexture : Texture
{
    private static ulong allSeries;

    private readonly Display? display;
    private readonly float ownScale;
    private readonly Painter painter = new();
    private int deviceVersion;
    private bool isDrawing;
    private bool isDisposed;
    private bool holdsPicture;

    /// <param name="pixelsPerUnit">A resolution of its own, whatever the window's.</param>
    public RenderTexture(float width, float height, float? pixelsPerUnit = null)
        : this(Host.CurrentOrNull?.Part<Display>(), width, height, pixelsPerUnit) { }

    internal RenderTexture(Display? display, float width, float height, float? pixelsPerUnit) : base(width, height)
    {
        if (!(width > 0 && height > 0 && float.IsFinite(width * height)))
            throw new ArgumentOutOfRangeException(nameof(width), $"A texture of {width} x {height} can't be drawn to.");
        this.display = display;
        ownScale = pixelsPerUnit ?? 0;
    }

    public bool IsCreated => Memory is not null && deviceVersion == (display?.DeviceVersion ?? 0);

    /// <summary>What a camera shows on it. Always the same one, as it remembers what was painted.</summary>
    internal ScenePicture Picture => field ??= new();

    /// <summary>Pictures of a camera that followed each other, each made of the last one by painting some parts. 0 when it holds something else.</summary>
    internal ulong Series
    {
        get => holdsPicture ? field : 0;
        private set;
    }

    /// <summary>The number of the present picture in its series.</summary>
    internal int Version { get; private set; }

    /// <summary>The parts that differ from the picture before, in real pixels.</summary>
    internal List<SKRectI> Latest { get; } = [];

    internal override SKSamplingOptions Sampling => Painter.Plain;

    internal override SKImage? Image => isDrawing || !IsCreated ? null : Memory!.Image;

    internal SKRectI Pixels => Memory!.Surface!.Canvas.DeviceClipBounds;

    private float Scale => ownScale > 0 ? ownScale : display?.PixelsPerUnit ?? 1;

    /// <summary>Takes the memory now rather than at the first drawing. The picture starts clear.</summary>
    public void Create()
    {
        ObjectDisposedException.ThrowIf(isDisposed, this);
        var width = Math.Max(1, (int)MathF.Round(Width * Scale));
        var height = Math.Max(1, (int)MathF.Round(Height * Scale));
        if (IsCreated && Pixels is var now && now.Width == width && now.Height == height)
            return;

        Release();
        holdsPicture = false;
        var info = new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        var surface = (display?.Context is { } context ? SKSurface.Create(context, true, info) : null) ?? SKSurface.Create(info)
            ?? throw new InvalidOperationException($"There is no memory for a texture of {width} x {height} pixels.");
        surface.Canvas.Clear();
        Memory = new(null, surface);
        display?.CardMemory.Hold(this, Memory);
        deviceVersion = display?.DeviceVersion ?? 0;
    }

    /// <summary>Its next picture has another size.</summary>
    public void Resize(float width, float height) => (Width, Height) = (width, height);

    /// <summary>Starts a new picture. Nothing can show the texture until <see cref="End"/>.</summary>
    public Painter Begin(Color? clear = null)
    {
        if (isDrawing)
            throw new InvalidOperationException($"The texture '{Name}' is being drawn already.");
        Create();
        Memory!.ForgetImage();
        isDrawing = true;
        holdsPicture = false;
        var size = Pixels;
        painter.Begin(Memory.Surface!.Canvas, size, size.Width / Width, display?.HasCard == true);
        painter.Clear(clear ?? Color.Clear);
        return painter;
    }

    /// <summary>Brings what a camera shows up to date: only what changed is painted.</summary>
    internal void PaintPicture()
    {
        if (isDrawing)
            throw new InvalidOperationException($"The texture '{Name}' is being drawn already.");
        Create();
        isDrawing = true;
        try
        {
            var size = Pixels;
            Picture.FindChanges(size, size.Width / Width, !holdsPicture || display is { RepaintsAll: true });
            if (Picture.Changes.IsEmpty)
                return;
            if (!holdsPicture)
                Series = Interlocked.Increment(ref allSeries);
            Version++;
            Latest.Clear();
            Latest.AddRange(Picture.Changes.Parts);
            holdsPicture = false;
            Memory!.ForgetImage();
            Picture.PaintChanges(painter, Memory.Surface!, size.Width / Width, display?.HasCard == true);
            holdsPicture = true;
        }
        finally
        {
            End();
        }
    }

    public void End()
    {
        painter.End();
        isDrawing = false;
    }

    /// <summary>Gives the memory back. What still shows the texture shows nothing; the next drawing creates it again.</summary>
    public void Release()
    {
        if (isDrawing)
            End();
        if (Memory is null)
            return;
        if (display is null)
            Memory.Dispose();
        else
            display.CardMemory.Free(Memory);
        Memory = null;
    }

    /// <summary>A copy that stays as it is now, in plain memory.</summary>
    public Texture ReadBack()
    {
        var pixels = ReadPixels();
        return FromPixels(Image!.Width, Image.Height, pixels);
    }

    public override void Dispose()
    {
        if (isDisposed)
            return;
        isDisposed = true;
        Release();
        painter.Dispose();
    }
}
