using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>What a window's frames are painted on, and the way from there to the window.</summary>
internal abstract class WindowSurface : IDisposable
{
    /// <summary>Without a graphics card a frame gets no more pixels across than this; the rest is stretching.</summary>
    protected const int MostPixelsAcrossInSoftware = 540;

    /// <summary>Changes beside the screen are slow, so that they don't distract from the game.</summary>
    private const double FadeSeconds = 0.8;

    private readonly SKPaint fading = new();

    /// <summary>Gives way to <see cref="surroundings"/>.</summary>
    private SKImage? formerSurroundings;

    /// <summary>As large as the window; null where the screen fills it.</summary>
    private SKImage? surroundings;
    private double fadedSeconds;
    private float across = GameScreen.Width;

    public abstract string Description { get; }

    /// <summary>Null where memory is painted on.</summary>
    public virtual GRContext? Context => null;

    public virtual bool HasCard => false;

    /// <summary>The graphics card was reset or taken away; make a new surface.</summary>
    public virtual bool IsLost => false;

    /// <summary>See <see cref="WindowOptions.Surroundings"/>.</summary>
    public Action<Painter, Rect, Rect>? PaintSurroundings { get; set; }

    /// <summary>Real pixels for each unit of the screen.</summary>
    public float PixelsPerUnit => ScreenSize.Width / across;

    /// <summary>The part of the window that is painted anew in every frame.</summary>
    protected Viewport Viewport { get; private set; }
    protected int Width { get; private set; }
    protected int Height { get; private set; }

    /// <summary>Pixels of the window, and where in it the screen lies.</summary>
    /// <param name="across">Units of the screen from side to side.</param>
    public void Resize(int width, int height, Viewport viewport, float across = GameScreen.Width)
    {
        this.across = across;
        var isOther = (width, height, viewport) != (Width, Height, Viewport);
        (Width, Height, Viewport) = (width, height, viewport);
        if (isOther)
        {
            FreeSurroundings();
            surroundings = viewport.Width == width && viewport.Height == height ? null : MakeSurroundings();
        }
        OnResized();
    }

    public bool HasSurroundings => surroundings is not null;

    /// <summary>The new ones appear over the former ones while <see cref="FadeSurroundings"/> is called.</summary>
    public void RepaintSurroundings()
    {
        if (surroundings is null)
            return;
        var former = formerSurroundings is null ? surroundings : Blend();
        if (former != surroundings)
            FreeSurroundings();
        formerSurroundings = former;
        surroundings = MakeSurroundings();
        fadedSeconds = 0;
    }

    /// <summary>Returns whether they look different now.</summary>
    public bool FadeSurroundings(double seconds)
    {
        if (formerSurroundings is null)
            return false;
        fadedSeconds += seconds;
        if (fadedSeconds >= FadeSeconds)
        {
            formerSurroundings.Dispose();
            formerSurroundings = null;
        }
        return true;
    }

    /// <summary>The size of the screen in real pixels.</summary>
    public abstract SKSizeI ScreenSize { get; }

    /// <summary>Returns what holds the screen from frame to frame.</summary>
    public abstract SKSurface Begin();

    /// <summary>Brings what changed on the screen into the window's next picture, with the bars beside it.</summary>
    /// <param name="parts">In pixels of the screen; null brings everything.</param>
    public abstract void Finish(IReadOnlyList<SKRectI>? parts);

    /// <summary>The whole window as finished, before it is shown.</summary>
    public abstract Texture Read();

    public abstract void Show();

    public virtual void Dispose()
    {
        FreeSurroundings();
        fading.Dispose();
    }

    /// <summary>Leaves out what the screen covers.</summary>
    protected void DrawSurroundings(SKCanvas canvas)
    {
        if (surroundings is null)
            return;
        canvas.Save();
        canvas.ClipRect(SKRect.Create(Viewport.Left, Viewport.Top, Viewport.Width, Viewport.Height), SKClipOperation.Difference);
        canvas.DrawImage(formerSurroundings ?? surroundings, 0, 0, SKSamplingOptions.Default);
        if (formerSurroundings is not null)
        {
            fading.Color = SKColors.White.WithAlpha((byte)(255 * fadedSeconds / FadeSeconds));
            canvas.DrawImage(surroundings, 0, 0, SKSamplingOptions.Default, fading);
        }
        canvas.Restore();
    }

    protected abstract void OnResized();

    protected SKSizeI SoftwareSize
    {
        get
        {
            var scale = MathF.Min(1, MostPixelsAcrossInSoftware / GameScreen.Width * across / Viewport.Width);
            return new(Math.Max(1, (int)MathF.Round(Viewport.Width * scale)), Math.Max(1, (int)MathF.Round(Viewport.Height * scale)));
        }
    }

    private void FreeSurroundings()
    {
        formerSurroundings?.Dispose();
        formerSurroundings = null;
        surroundings?.Dispose();
        surroundings = null;
    }

    private SKSurface NewPicture() => SKSurface.Create(new SKImageInfo(Width, Height, SKColorType.Bgra8888, SKAlphaType.Premul));

    /// <summary>The picture in the middle of a change.</summary>
    private SKImage Blend()
    {
        using var picture = NewPicture();
        DrawSurroundings(picture.Canvas);
        return picture.Snapshot();
    }

    private SKImage MakeSurroundings()
    {
        using var picture = NewPicture();
        picture.Canvas.Clear(new(((VertexColor)Display.Beyond).Argb));
        // What takes a window as far as it may fades into the dark.
        if (PaintSurroundings is { } paint && across <= GameScreen.Width)
        {
            using var painter = new Painter();
            painter.Begin(picture.Canvas, new(0, 0, Width, Height), 1, HasCard);
            paint(painter, new(0, 0, Width, Height), new(Viewport.Left, Height - Viewport.Top - Viewport.Height, Viewport.Width, Viewport.Height));
            painter.End();
        }
        return picture.Snapshot();
    }
}
