using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>What a window's frames are painted on, and the way from there to the window.</summary>
internal abstract class WindowSurface : IDisposable
{
    /// <summary>Without a graphics card a frame gets no more pixels across than this; the rest is stretching.</summary>
    protected const int MostPixelsAcrossInSoftware = 540;

    public abstract string Description { get; }

    /// <summary>Null where memory is painted on.</summary>
    public virtual GRContext? Context => null;

    public virtual bool HasCard => false;

    /// <summary>The graphics card was reset or taken away; make a new surface.</summary>
    public virtual bool IsLost => false;

    /// <summary>See <see cref="WindowOptions.Surroundings"/>.</summary>
    public Action<Painter, Rect, Rect>? PaintSurroundings { get; set; }

    /// <summary>Real pixels for each unit of the screen.</summary>
    public float PixelsPerUnit => ScreenSize.Width / GameScreen.Width;

    protected Viewport Viewport { get; private set; }
    protected int Width { get; private set; }
    protected int Height { get; private set; }

    /// <summary>Pixels of the window, and where in it the screen lies.</summary>
    public void Resize(int width, int height, Viewport viewport)
    {
        var isOther = (width, height, viewport) != (Width, Height, Viewport);
        (Width, Height, Viewport) = (width, height, viewport);
        if (isOther)
        {
            Surroundings?.Dispose();
            Surroundings = viewport.Width == width && viewport.Height == height ? null : MakeSurroundings();
        }
        OnResized();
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

    public virtual void Dispose() => Surroundings?.Dispose();

    /// <summary>As large as the window; null where the screen fills it.</summary>
    protected SKImage? Surroundings { get; private set; }

    protected abstract void OnResized();

    protected SKSizeI SoftwareSize
    {
        get
        {
            var scale = MathF.Min(1, (float)MostPixelsAcrossInSoftware / Viewport.Width);
            return new(Math.Max(1, (int)MathF.Round(Viewport.Width * scale)), Math.Max(1, (int)MathF.Round(Viewport.Height * scale)));
        }
    }

    private SKImage MakeSurroundings()
    {
        using var picture = SKSurface.Create(new SKImageInfo(Width, Height, SKColorType.Bgra8888, SKAlphaType.Premul));
        picture.Canvas.Clear(new(0xFF08131B));
        if (PaintSurroundings is { } paint)
        {
            using var painter = new Painter();
            painter.Begin(picture.Canvas, new(0, 0, Width, Height), 1, HasCard);
            paint(painter, new(0, 0, Width, Height), new(Viewport.Left, Height - Viewport.Top - Viewport.Height, Viewport.Width, Viewport.Height));
            painter.End();
        }
        return picture.Snapshot();
    }
}
