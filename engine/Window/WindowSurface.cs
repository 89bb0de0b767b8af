using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>The surface on which a window's frames are painted, and from which they are copied to the window.</summary>
internal abstract class WindowSurface : IDisposable
{
    /// <summary>The greatest width in pixels at which the screen is painted without a graphics card. Larger windows show it enlarged.</summary>
    protected const int MaxSoftwareWidth = 540;

    /// <summary>Changes beside the screen are slow, so that they don't distract from the game.</summary>
    private const double FadeSeconds = 0.8;

    /// <summary>A screen that takes the whole window has buttons at its sides, for which the player shouldn't wait.</summary>
    private const double LeaveSeconds = 0.4;

    private readonly SKPaint fading = new();

    /// <summary>The former picture, over which <see cref="surroundings"/> fades in.</summary>
    private SKImage? formerSurroundings;

    /// <summary>The picture beside the screen, as large as the window; null if the screen fills the window.</summary>
    private SKImage? surroundings;
    private double fadedSeconds;

    /// <summary>What was beside the screen before it took the whole window; it fades out over the screen's own sides.</summary>
    private SKImage? leaving;
    private Viewport leavingAround;
    private float across = GameScreen.Width;

    public abstract string Description { get; }

    /// <summary>OpenGL's context, or null if the game paints in memory.</summary>
    public virtual GRContext? Context => null;

    public virtual bool HasGpu => false;

    /// <summary>True if the graphics card was reset or removed, so that a new surface is needed.</summary>
    public virtual bool IsLost => false;

    /// <summary>See <see cref="WindowOptions.Surroundings"/>.</summary>
    public Action<Painter, Rect, Rect>? PaintSurroundings { get; set; }

    /// <summary>Real pixels for each unit of the screen.</summary>
    public float PixelsPerUnit => ScreenSize.Width / across;

    /// <summary>The part of the window that is painted anew in every frame.</summary>
    protected Viewport Viewport { get; private set; }
    protected int Width { get; private set; }
    protected int Height { get; private set; }

    /// <summary>Sets the window's size in pixels, and where in it the screen is.</summary>
    /// <param name="across">The width that is painted in every frame, in units of the screen.</param>
    /// <param name="coversSides">Whether the screen itself shows something else at the sides from now on.</param>
    public void Resize(int width, int height, Viewport viewport, float across = GameScreen.Width, bool coversSides = false)
    {
        this.across = across;
        var isOther = (width, height, viewport) != (Width, Height, Viewport);
        // In a window of the same size, the sides go over softly from one screen's to the next one's.
        var former = isOther && (width, height) == (Width, Height) ? TakeSides() : null;
        var formerViewport = Viewport;
        (Width, Height, Viewport) = (width, height, viewport);
        if (isOther)
        {
            FreeSurroundings();
            fadedSeconds = 0;
            if (viewport.Width != width || viewport.Height != height)
                (surroundings, formerSurroundings) = (MakeSurroundings(), former);
            else if (coversSides)
                (leaving, leavingAround) = (former, formerViewport);
            else
                former?.Dispose();
        }
        OnResized();
    }

    /// <summary>Returns a picture as large as the window that shows what is beside the screen now.</summary>
    private SKImage? TakeSides()
    {
        using var whole = surroundings is null ? CopyScreen() : null;
        if (whole is null && surroundings is null)
            return null;
        using var picture = NewPicture();
        if (whole is not null)
            picture.Canvas.DrawImage(whole, SKRect.Create(0, 0, Width, Height), Painter.Bilinear);
        else
            DrawSurroundings(picture.Canvas);
        return picture.Snapshot();
    }

    public bool HasSurroundings => surroundings is not null;

    /// <summary>Paints the picture beside the screen again. It fades in while <see cref="FadeSurroundings"/> is called.</summary>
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

    /// <summary>Goes on fading in the new picture beside the screen. Returns true if it looks different now.</summary>
    public bool FadeSurroundings(double seconds)
    {
        if (formerSurroundings is null && leaving is null)
            return false;
        fadedSeconds += seconds;
        if (fadedSeconds >= (leaving is null ? FadeSeconds : LeaveSeconds))
        {
            formerSurroundings?.Dispose();
            leaving?.Dispose();
            formerSurroundings = leaving = null;
        }
        return true;
    }

    /// <summary>The size of the screen in real pixels.</summary>
    public abstract SKSizeI ScreenSize { get; }

    /// <summary>Returns the surface that keeps the screen's picture from frame to frame.</summary>
    public abstract SKSurface Begin();

    /// <summary>Copies the changed parts of the screen into the window's next picture, with what is beside the screen.</summary>
    /// <param name="parts">In pixels of the screen; null copies everything.</param>
    public abstract void Finish(IReadOnlyList<SKRectI>? parts);

    /// <summary>Returns the picture of the whole window, after <see cref="Finish"/> and before <see cref="Show"/>.</summary>
    public abstract Texture Read();

    public abstract void Show();

    public virtual void Dispose()
    {
        FreeSurroundings();
        fading.Dispose();
    }

    /// <summary>Draws what is beside the screen, without the part that the screen covers.</summary>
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

    /// <summary>Draws what is fading out beside the screen over the picture of the whole window.</summary>
    protected void DrawLeaving(SKCanvas canvas)
    {
        if (leaving is null)
            return;
        canvas.Save();
        canvas.ClipRect(SKRect.Create(leavingAround.Left, leavingAround.Top, leavingAround.Width, leavingAround.Height), SKClipOperation.Difference);
        fading.Color = SKColors.White.WithAlpha((byte)(255 * (1 - fadedSeconds / LeaveSeconds)));
        canvas.DrawImage(leaving, 0, 0, SKSamplingOptions.Default, fading);
        canvas.Restore();
    }

    protected bool IsLeaving => leaving is not null;

    /// <summary>Returns the screen's last picture in plain memory, or null if there is none.</summary>
    protected abstract SKImage? CopyScreen();

    protected abstract void OnResized();

    protected SKSizeI SoftwareSize
    {
        get
        {
            var scale = MathF.Min(1, MaxSoftwareWidth / GameScreen.Width * across / Viewport.Width);
            return new(Math.Max(1, (int)MathF.Round(Viewport.Width * scale)), Math.Max(1, (int)MathF.Round(Viewport.Height * scale)));
        }
    }

    private void FreeSurroundings()
    {
        formerSurroundings?.Dispose();
        formerSurroundings = null;
        surroundings?.Dispose();
        surroundings = null;
        leaving?.Dispose();
        leaving = null;
    }

    private SKSurface NewPicture() => SKSurface.Create(new SKImageInfo(Width, Height, SKColorType.Bgra8888, SKAlphaType.Premul));

    /// <summary>Returns the current mixture of the former and the new picture, in the middle of a change.</summary>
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
        // Screens that take up the whole window fade into this dark colour at the sides.
        if (PaintSurroundings is { } paint && across <= GameScreen.Width)
        {
            using var painter = new CanvasPainter();
            painter.Begin(picture.Canvas, new(0, 0, Width, Height), 1, HasGpu);
            paint(painter, new(0, 0, Width, Height), new(Viewport.Left, Height - Viewport.Top - Viewport.Height, Viewport.Width, Viewport.Height));
            painter.End();
        }
        return picture.Snapshot();
    }
}
