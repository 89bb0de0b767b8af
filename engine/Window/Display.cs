using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// The screen as the game knows it: 1080 units wide, 1920 to 2340 high, (0, 0) at its lower left corner.
/// It is there without a window too; then nothing is drawn until somebody asks for a picture.
/// </summary>
public sealed class Display : IDisposable
{
    private readonly Painter painter = new();
    private SKCanvas? target;
    private SKRect targetPart;

    public Display(Host host)
    {
        host.On(FrameStep.Draw, DrawFrame);
        host.On(FrameStep.Assets, CardMemory.FreeForgotten);
    }

    public float Width => Viewport.UnitsAcross;
    public float Height { get; private set; } = Viewport.MostUnitsUp;
    public Rect Bounds => new(0, 0, Width, Height);

    /// <summary>Real pixels for each unit, in the window as it is now.</summary>
    public float PixelsPerUnit { get; private set; } = 0.5f;

    /// <summary>Frames in each second, 60 or 30.</summary>
    public int FrameRate { get; set; } = 60;

    /// <summary>False while the player works in another window; the game goes on.</summary>
    public bool HasFocus { get; private set; } = true;

    public event Action? Resized;
    public event Action<bool>? FocusChanged;

    /// <summary>Raised whenever the screen is to be drawn, with a painter that measures in its units.</summary>
    public event Action<Painter>? Drawing;

    /// <summary>The graphics card's context, or null where memory is drawn to.</summary>
    internal GRContext? Context { get; private set; }

    /// <summary>Changes when all that lay on the graphics card is lost.</summary>
    internal int DeviceVersion { get; private set; }

    internal CardMemory CardMemory { get; } = new();

    /// <summary>Draws the screen now, at the window's resolution or a given one, and returns the picture.</summary>
    public Texture Capture(float? pixelsPerUnit = null)
    {
        using var texture = new RenderTexture(this, Width, Height, pixelsPerUnit ?? PixelsPerUnit);
        try
        {
            Drawing?.Invoke(texture.Begin(Color.Black));
        }
        finally
        {
            texture.End();
        }
        return texture.ReadBack();
    }

    /// <summary>A test may choose the screen's height and resolution; a window sets them itself.</summary>
    public void Resize(float height, float pixelsPerUnit)
    {
        height = Math.Clamp(height, Viewport.LeastUnitsUp, Viewport.MostUnitsUp);
        if (height == Height && pixelsPerUnit == PixelsPerUnit)
            return;
        Height = height;
        PixelsPerUnit = pixelsPerUnit;
        Resized?.Invoke();
    }

    /// <summary>Takes a window's canvas to draw on, and where on it the screen lies; null draws nothing.</summary>
    internal void DrawOn(SKCanvas? canvas, SKRect part = default)
    {
        target = canvas;
        targetPart = part;
    }

    internal void DrawFrame()
    {
        if (target is not { } canvas)
            return;
        painter.Begin(canvas, targetPart, targetPart.Width / Width);
        try
        {
            Drawing?.Invoke(painter);
        }
        finally
        {
            painter.End();
        }
    }

    internal void SetContext(GRContext? context)
    {
        CardMemory.Dispose();
        Context = context;
        DeviceVersion++;
    }

    internal void SetFocus(bool hasFocus)
    {
        if (HasFocus == hasFocus)
            return;
        HasFocus = hasFocus;
        FocusChanged?.Invoke(hasFocus);
    }

    public void Dispose()
    {
        target = null;
        CardMemory.Dispose();
        painter.Dispose();
    }
}
