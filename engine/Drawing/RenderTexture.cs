using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// A texture to draw on, in the graphics card's memory if there is a card. Its size is in units of the screen,
/// and it has as many real pixels per unit as the window.
/// </summary>
public sealed class RenderTexture : Texture
{
    private static ulong allSeries;

    private readonly Display? display;
    private readonly float ownScale;
    private readonly CanvasPainter painter = new();
    private int deviceVersion;
    private bool isDrawing;
    private bool isDisposed;
    private bool isPainted;

    /// <param name="pixelsPerUnit">A fixed resolution, instead of the window's.</param>
    public RenderTexture(float width, float height, float? pixelsPerUnit = null)
        : this(Host.CurrentOrNull?.Part<Display>(), width, height, pixelsPerUnit) { }

    internal RenderTexture(Display? display, float width, float height, float? pixelsPerUnit) : base(width, height)
    {
        if (!(width > 0 && height > 0 && float.IsFinite(width * height)))
            throw new ArgumentOutOfRangeException(nameof(width), $"A texture of {width} x {height} can't be drawn to.");
        this.display = display;
        ownScale = pixelsPerUnit ?? 0;
    }

    public bool IsCreated => Resources is not null && deviceVersion == (display?.DeviceVersion ?? 0);

    /// <summary>What a camera draws on the texture. Always the same object, because it remembers what was painted.</summary>
    internal DisplayList DisplayList => field ??= new();

    /// <summary>
    /// The number of a series of a camera's pictures, each made from the last one by painting some parts. 0 if the texture contains something else.
    /// </summary>
    internal ulong Series
    {
        get => isPainted ? field : 0;
        private set;
    }

    /// <summary>The number of the present picture in its series.</summary>
    internal int Version { get; private set; }

    /// <summary>The parts that differ from the picture before, in real pixels.</summary>
    internal List<SKRectI> LatestChanges { get; } = [];

    internal override SKSamplingOptions Sampling => Painter.Bilinear;

    internal override SKImage? Image => isDrawing || !IsCreated ? null : Resources!.Image;

    internal SKRectI Pixels => Resources!.Surface!.Canvas.DeviceClipBounds;

    private float Scale => ownScale > 0 ? ownScale : display?.PixelsPerUnit ?? 1;

    /// <summary>Allocates the memory now rather than at the first drawing. The picture is transparent at first.</summary>
    public void Create()
    {
        ObjectDisposedException.ThrowIf(isDisposed, this);
        var width = Math.Max(1, (int)MathF.Round(Width * Scale));
        var height = Math.Max(1, (int)MathF.Round(Height * Scale));
        if (IsCreated && Pixels is var now && now.Width == width && now.Height == height)
            return;

        Release();
        isPainted = false;
        var info = new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        var surface = (display?.Context is { } context ? SKSurface.Create(context, true, info) : null) ?? SKSurface.Create(info)
            ?? throw new InvalidOperationException($"There is no memory for a texture of {width} x {height} pixels.");
        surface.Canvas.Clear();
        Resources = new(null, surface);
        display?.GpuMemory.Track(this, Resources);
        deviceVersion = display?.DeviceVersion ?? 0;
    }

    /// <summary>Sets the size of the next picture.</summary>
    public void Resize(float width, float height) => (Width, Height) = (width, height);

    /// <summary>Starts a new picture. The texture can't be shown until <see cref="End"/>.</summary>
    public Painter Begin(Color? clear = null)
    {
        if (isDrawing)
            throw new InvalidOperationException($"The texture '{Name}' is being drawn already.");
        Create();
        Resources!.ReleaseImage();
        isDrawing = true;
        isPainted = false;
        var size = Pixels;
        painter.Begin(Resources.Surface!.Canvas, size, size.Width / Width, display?.HasGpu == true);
        painter.Clear(clear ?? Color.Clear);
        return painter;
    }

    /// <summary>Paints what a camera shows, but only the parts that have changed.</summary>
    internal void PaintDisplayList()
    {
        if (isDrawing)
            throw new InvalidOperationException($"The texture '{Name}' is being drawn already.");
        Create();
        isDrawing = true;
        try
        {
            var size = Pixels;
            DisplayList.FindChanges(size, size.Width / Width, !isPainted || display is { RepaintsAll: true });
            if (DisplayList.DirtyRegion.IsEmpty)
                return;
            if (!isPainted)
                Series = Interlocked.Increment(ref allSeries);
            Version++;
            LatestChanges.Clear();
            LatestChanges.AddRange(DisplayList.DirtyRegion.Rects);
            isPainted = false;
            Resources!.ReleaseImage();
            DisplayList.PaintChanges(painter, Resources.Surface!, size.Width / Width, display?.HasGpu == true);
            isPainted = true;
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

    /// <summary>Frees the memory. Objects that show the texture show nothing until the next drawing, which allocates it again.</summary>
    public void Release()
    {
        if (isDrawing)
            End();
        if (Resources is null)
            return;
        if (display is null)
            Resources.Dispose();
        else
            display.GpuMemory.Free(Resources);
        Resources = null;
    }

    /// <summary>Returns a copy in plain memory, which doesn't change with this texture.</summary>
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
