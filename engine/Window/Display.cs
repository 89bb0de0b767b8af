using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// The screen as the game knows it: 1080 units wide, 1920 to 2340 high, (0, 0) at its lower left corner.
/// It is there without a window too; then nothing is drawn until somebody asks for a picture.
/// </summary>
public sealed class Display : IDisposable
{
    private readonly Painter painter = new();

    public Display(Host host) => host.On(FrameStep.Draw, DrawFrame);

    public float Width => Viewport.UnitsAcross;
    public float Height { get; private set; } = Viewport.MostUnitsUp;
    public Rect Bounds => new(0, 0, Width, Height);

    /// <summary>Real pixels for each unit, in the window as it is now.</summary>
    public float PixelsPerUnit { get; private set; } = 0.5f;

    public event Action? Resized;

    /// <summary>Raised whenever the screen is to be drawn, with a painter that measures in its units.</summary>
    public event Action<Painter>? Drawing;

    /// <summary>The graphics card's context, or null where memory is drawn to.</summary>
    internal GRContext? Context { get; private set; }

    /// <summary>Changes when all that lay on the graphics card is lost.</summary>
    internal int DeviceVersion { get; private set; }

    /// <summary>What the frame's drawing step draws on; null draws nothing.</summary>
    internal SKCanvas? Target { get; set; }

    /// <summary>Where on the target the screen lies.</summary>
    internal SKRect TargetPart { get; set; }

    /// <summary>Draws the screen now, at the window's resolution or a given one, and returns the picture.</summary>
    public Texture Capture(float? pixelsPerUnit = null)
    {
        using var texture = new RenderTexture(Width, Height, pixelsPerUnit ?? PixelsPerUnit);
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

    internal void SetContext(GRContext? context)
    {
        Context = context;
        DeviceVersion++;
    }

    private void DrawFrame()
    {
        if (Target is not { } canvas)
            return;
        painter.Begin(canvas, TargetPart, PixelsPerUnit);
        try
        {
            Drawing?.Invoke(painter);
        }
        finally
        {
            painter.End();
        }
    }

    public void Dispose()
    {
        Target = null;
        painter.Dispose();
    }
}
