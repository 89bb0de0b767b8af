using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Shows the <see cref="GameScreen"/>: in a window in every frame; without one nothing is drawn until somebody asks for a picture.
/// </summary>
public sealed class Display : IDisposable
{
    /// <summary>Seen where nothing is drawn, as before the first screen.</summary>
    private static readonly Color night = new(0.02f, 0.05f, 0.075f);

    private readonly Painter painter = new();
    private readonly GameScreen screen;
    private readonly SceneRenderer renderer;
    private SKCanvas? target;
    private SKRect targetPart;

    public Display(Host host)
    {
        screen = host.Part<GameScreen>();
        renderer = host.Part<SceneRenderer>();
        host.On(FrameStep.Draw, DrawFrame);
        host.On(FrameStep.Assets, CardMemory.FreeForgotten);
    }

    /// <summary>False while the player works in another window; the game goes on.</summary>
    public bool HasFocus { get; private set; } = true;

    public event Action<bool>? FocusChanged;

    /// <summary>The game asked for its own end: the window closes after this frame.</summary>
    public bool IsClosing { get; private set; }

    /// <summary>Keeps the screen from going dark while the player only watches.</summary>
    public bool StaysAwake { get; set; }

    /// <summary>Raised when the cameras and canvases are drawn, for what lies on top of them all.</summary>
    public event Action<Painter>? Drawing;

    /// <summary>OpenGL's context, or null where memory is drawn to.</summary>
    internal GRContext? Context { get; private set; }

    /// <summary>Pixels of a side, at most.</summary>
    public int MaxTextureSize => Context?.MaxTextureSize ?? short.MaxValue;

    /// <summary>False where the processor does the painting, with or without OpenGL.</summary>
    internal bool HasCard { get; private set; }

    /// <summary>Changes when all that lay on the graphics card is lost.</summary>
    internal int DeviceVersion { get; private set; }

    internal float PixelsPerUnit => screen.PixelsPerUnit;

    internal CardMemory CardMemory { get; } = new();

    /// <summary>Draws the screen now, at the window's resolution or a given one, and returns the picture.</summary>
    public Texture Capture(float? pixelsPerUnit = null)
    {
        using var texture = new RenderTexture(this, screen.Size.X, screen.Size.Y, pixelsPerUnit ?? screen.PixelsPerUnit);
        try
        {
            Draw(texture.Begin(Color.Black));
        }
        finally
        {
            texture.End();
        }
        return texture.ReadBack();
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
        painter.Begin(canvas, targetPart, targetPart.Width / GameScreen.Width, HasCard);
        try
        {
            painter.Clear(night);
            Draw(painter);
        }
        finally
        {
            painter.End();
        }
    }

    internal void SetContext(GRContext? context, bool hasCard = false)
    {
        HasCard = hasCard;
        CardMemory.Dispose();
        Context = context;
        DeviceVersion++;
    }

    internal void SetFocus(bool hasFocus)
    {
        if (HasFocus == hasFocus)
            return;
        HasFocus = hasFocus;
        FocusChanged.Tell(hasFocus, "the window's focus");
    }

    private void Draw(Painter on)
    {
        renderer.DrawFrame(on);
        Drawing?.Invoke(on);
    }

    public void Close() => IsClosing = true;

    public void Dispose()
    {
        target = null;
        CardMemory.Dispose();
        painter.Dispose();
    }
}
