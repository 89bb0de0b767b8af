using System.Numerics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Shows the <see cref="GameScreen"/>: in a window in every frame; without one nothing is drawn until a picture is requested.
/// </summary>
public sealed class Display : IDisposable
{
    private const double DissolveSeconds = 0.15;

    /// <summary>The colour where nothing is drawn: before the first screen, and between two. The middle of their backgrounds has the same colour.</summary>
    private static readonly Color night = new(0.05f, 0.115f, 0.145f);

    /// <summary>The dark colour into which pictures fade at the sides, in a window that is wider than any of them.</summary>
    internal static readonly Color Beyond = new(8 / 255f, 19 / 255f, 27 / 255f);
    private const float FadeWidth = 360;

    private readonly CanvasPainter painter = new();
    private readonly GameScreen screen;
    private readonly SceneRenderer renderer;
    private readonly DisplayList displayList = new();
    private readonly Action<Painter> drawOnTop;
    private readonly Action<Painter> drawSurroundings;
    private readonly Action<Painter> drawEnds;
    private readonly Action<Painter> drawFormerPicture;
    private readonly GameTime time;
    private SKSurface? target;
    private SKRectI targetSize;
    private bool holdsPicture;
    private int keepers;
    private long playedIn = -1;

    /// <summary>The former picture, which fades out above the current one.</summary>
    private Texture? formerPicture;
    private double dissolvesUntil;
    private bool wantsFade;

    public Display(Host host)
    {
        time = host.Time;
        drawFormerPicture = DrawFormerPicture;
        screen = host.Part<GameScreen>();
        renderer = host.Part<SceneRenderer>();
        drawOnTop = x => Drawing?.Invoke(x);
        drawSurroundings = DrawSurroundings;
        drawEnds = DrawEnds;
        host.On(FrameStep.Draw, DrawFrame);
        host.On(FrameStep.Assets, GpuMemory.FreeOrphaned);
    }

    /// <summary>False while the player works in another window; the game goes on.</summary>
    public bool HasFocus { get; private set; } = true;

    public event Action<bool>? FocusChanged;

    /// <summary>True if the game has asked to end; the window closes after this frame.</summary>
    public bool IsClosing { get; private set; }

    /// <summary>True if the window fills the desktop; F11 and the settings change this.</summary>
    public bool IsFullScreen
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            FullScreenChanged.Tell(value, "the window's size");
        }
    }

    public event Action<bool>? FullScreenChanged;

    /// <summary>Keeps the screen from going dark while the player only watches.</summary>
    public bool StaysAwake { get; set; }

    /// <summary>True while something goes on without the player. It keeps its speed also when nobody sees the window.</summary>
    public bool PlaysByItself => StaysAwake || playedIn == time.Frame;

    /// <summary>Whatever plays by itself calls this in each frame, unless it keeps the screen awake.</summary>
    public void TellPlaying() => playedIn = time.Frame;

    /// <summary>Paints the whole screen in every frame instead of what changed, to compare and to look for faults.</summary>
    public bool RepaintsAll { get; set; }

    /// <summary>Raised after the cameras and canvases are drawn, to draw something on top of them.</summary>
    public event Action<Painter>? Drawing;

    /// <summary>See <see cref="WindowOptions.Surroundings"/>.</summary>
    internal Action<Painter, Rect, Rect>? Surroundings { get; set; }

    /// <summary>OpenGL's context, or null if the game paints in memory.</summary>
    internal GRContext? Context { get; private set; }

    /// <summary>The greatest width and height of a texture, in pixels.</summary>
    public int MaxTextureSize => Context?.MaxTextureSize ?? short.MaxValue;

    /// <summary>False where the processor does the painting, with or without OpenGL.</summary>
    internal bool HasGpu { get; private set; }

    /// <summary>Changes when everything in the graphics card's memory is lost.</summary>
    internal int DeviceVersion { get; private set; }

    internal float PixelsPerUnit => screen.PixelsPerUnit;

    internal GpuMemory GpuMemory { get; } = new();

    /// <summary>Draws the screen now, at the window's resolution or a given one, and returns the picture.</summary>
    public Texture Capture(float? pixelsPerUnit = null)
    {
        using var texture = new RenderTexture(this, screen.Size.X, screen.Size.Y, pixelsPerUnit ?? screen.PixelsPerUnit);
        try
        {
            var to = texture.Begin(Color.Black);
            renderer.DrawFrame(to);
            drawOnTop(to);
        }
        finally
        {
            texture.End();
        }
        return texture.ReadBack();
    }

    /// <summary>
    /// Makes the window go on showing its current picture until the result is disposed.
    /// Of several screens that open and close meanwhile, the player sees only the last.
    /// </summary>
    public IDisposable Keep()
    {
        keepers++;
        return new Release(() => wantsFade = --keepers == 0);
    }

    /// <summary>Lets the current picture dissolve into the next one.</summary>
    public void Dissolve() => Keep().Dispose();

    /// <summary>The parts that were painted again since <see cref="DrawOn"/>, in pixels of the surface.</summary>
    internal DirtyRegion DirtyRegion => displayList.DirtyRegion;

    /// <summary>Sets the surface to draw on, which keeps the screen's picture from frame to frame. With null, nothing is drawn.</summary>
    /// <param name="isNew">True if the surface doesn't contain what was drawn before.</param>
    internal void DrawOn(SKSurface? surface, SKSizeI size = default, bool isNew = false)
    {
        target = surface;
        targetSize = SKRectI.Create(size);
        holdsPicture &= !isNew;
        if (surface is not null)
            DirtyRegion.Clear(targetSize);
    }

    internal void DrawFrame()
    {
        if (target is not { } surface || keepers > 0 && holdsPicture)
            return;
        if (wantsFade && holdsPicture)
        {
            formerPicture?.Dispose();
            (formerPicture, dissolvesUntil) = (Texture.Of(surface), time.UnscaledSeconds + DissolveSeconds);
        }
        wantsFade = false;
        if (formerPicture is not null && time.UnscaledSeconds >= dissolvesUntil)
        {
            formerPicture.Dispose();
            formerPicture = null;
        }
        displayList.Start();
        displayList.AddView(null, Matrix4x4.Identity, default);
        displayList.AddBackground(night);
        if (screen.SidesShineThrough)
            displayList.Add(drawSurroundings);
        renderer.List(displayList);
        if (formerPicture is not null)
            displayList.Add(drawFormerPicture);
        displayList.Add(drawOnTop);
        if (screen is { IsCut: true, Beside: > 0 })
            displayList.Add(drawEnds);

        var pixelsPerUnit = targetSize.Width / screen.Area.Width;
        displayList.Left = screen.Area.X;
        displayList.FindChanges(targetSize, pixelsPerUnit, !holdsPicture || RepaintsAll);
        holdsPicture = false;
        displayList.PaintChanges(painter, surface, pixelsPerUnit, HasGpu);
        holdsPicture = true;
    }

    private void DrawFormerPicture(Painter to) =>
        to.DrawTexture(formerPicture!, screen.Area, Color.White.WithAlpha((float)((dissolvesUntil - time.UnscaledSeconds) / DissolveSeconds)));

    private void DrawEnds(Painter to)
    {
        var (area, clear) = (screen.Area, Beyond.WithAlpha(0));
        to.FillRect(new(area.X, area.Y, FadeWidth, area.Height), Gradient.Horizontal(Beyond, clear));
        to.FillRect(new(area.XMax - FadeWidth, area.Y, FadeWidth, area.Height), Gradient.Horizontal(clear, Beyond));
    }

    private void DrawSurroundings(Painter to)
    {
        var area = screen.Area;
        to.Save();
        to.Translate(area.Min);
        Surroundings?.Invoke(to, new(0, 0, area.Width, area.Height), new(-area.X, 0, GameScreen.Width, area.Height));
        to.Restore();
    }

    internal void SetContext(GRContext? context, bool hasGpu = false)
    {
        HasGpu = hasGpu;
        GpuMemory.Dispose();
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

    public void Close() => IsClosing = true;

    public void Dispose()
    {
        target = null;
        formerPicture?.Dispose();
        GpuMemory.Dispose();
        painter.Dispose();
    }
}
