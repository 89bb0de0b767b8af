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

    private SKPaint? night;

    /// <summary>Real pixels for each unit of the screen.</summary>
    public float PixelsPerUnit => ScreenSize.Width / GameScreen.Width;

    protected Viewport Viewport { get; private set; }
    protected int Width { get; private set; }
    protected int Height { get; private set; }

    /// <summary>Pixels of the window, and where in it the screen lies.</summary>
    public void Resize(int width, int height, Viewport viewport)
    {
        Width = width;
        Height = height;
        Viewport = viewport;
        FreeBars();
        if (viewport.Width != width || viewport.Height != height)
        {
            using var shader = SKShader.CreateLinearGradient(new(0, 0), new(0, height), [new(0xFF0A1720), new(0xFF050D13)], SKShaderTileMode.Clamp);
            night = new() { Shader = shader, IsDither = true };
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

    public virtual void Dispose() => FreeBars();

    protected bool HasBars => night is not null;

    protected abstract void OnResized();

    /// <summary>A calm night beside an upright screen in a wide window.</summary>
    protected void PaintBars(SKCanvas canvas)
    {
        if (night is null)
            return;
        float right = Viewport.Left + Viewport.Width, bottom = Viewport.Top + Viewport.Height;
        canvas.DrawRect(0, 0, Viewport.Left, Height, night);
        canvas.DrawRect(right, 0, Width - right, Height, night);
        canvas.DrawRect(0, 0, Width, Viewport.Top, night);
        canvas.DrawRect(0, bottom, Width, Height - bottom, night);
    }

    protected SKSizeI SoftwareSize
    {
        get
        {
            var scale = MathF.Min(1, (float)MostPixelsAcrossInSoftware / Viewport.Width);
            return new(Math.Max(1, (int)MathF.Round(Viewport.Width * scale)), Math.Max(1, (int)MathF.Round(Viewport.Height * scale)));
        }
    }

    private void FreeBars()
    {
        night?.Dispose();
        night = null;
    }
}
