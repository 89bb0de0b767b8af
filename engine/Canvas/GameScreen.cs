using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// The portrait screen of the game: always 1080 units wide and 1920 to 2340 high, in a window of any shape.
/// Objects that use the whole of a wider window, as stories do, are also drawn on both sides of the screen.
/// </summary>
public sealed class GameScreen
{
    public const float Width = 1080;
    public const float MinHeight = 1920;
    public const float MaxHeight = 2340;

    /// <summary>The most that is shown on each side of the screen: as much as a 21:9 desktop has. In wider windows, places would be shown too large.</summary>
    public const float MaxBeside = 1760;

    private const float MinAside = 400;

    private readonly Host host;
    private readonly List<TakesWindow> takers = [];

    public GameScreen(Host host) => this.host = host;

    /// <summary>Raised when the size of the screen, or of what is shown beside it, has changed.</summary>
    public event Action? Resized;

    public Vector2 Size { get; private set; } = new(Width, MaxHeight);

    /// <summary>The window's real pixels per unit; render textures use the same resolution.</summary>
    public float PixelsPerUnit { get; set; } = 1;

    /// <summary>The width that the window has on each side of the screen, whether it is used or not.</summary>
    public float Room { get; private set; }

    /// <summary>Whether the window is wider than the game can fill.</summary>
    internal bool IsCut { get; private set; }

    /// <summary>How much is shown on each side of the screen: 0 unless an object uses the whole window.</summary>
    public float Beside { get; private set; }

    /// <summary>
    /// How far the content of the screen continues on each side. 0 while a box only dims the window: the sides then still show what was painted there before.
    /// </summary>
    public float Filled { get; private set; }

    /// <summary>How far a sheet moves to the side. 0 in a window that is hardly wider than the screen, where it would cover what it stands beside.</summary>
    internal float Aside => Filled < MinAside ? 0 : Filled;

    /// <summary>The whole area that is shown, in units of the screen.</summary>
    public Rect Area => new(-Beside, 0, Width + 2 * Beside, Size.Y);

    /// <summary>Whether the window must be fitted again, because objects have started or stopped using the whole of it.</summary>
    internal bool IsOutgrown => (Beside, Filled) != Reach;

    private (float Beside, float Filled) Reach => (takers.Count > 0 ? Room : 0, takers.Exists(static x => !x.OnlyDims) ? Room : 0);

    /// <summary>
    /// Whether an object uses the whole window, but doesn't cover all of it: it is still fading in, or fading out, or only dims the window.
    /// What is usually beside the screen is then drawn below it.
    /// </summary>
    public bool SidesShineThrough => Beside > 0 && !takers.Exists(static x => x.CoversAll);

    /// <summary>Adapts the screen to the shape of a window, within the sizes that the game supports.</summary>
    /// <param name="room">The units that the window has on each side of the screen.</param>
    public void FitTo(float width, float height, float room = 0)
    {
        if (width <= 0 || height <= 0)
            return;
        var formerRoom = Room;
        (Room, IsCut) = (Math.Clamp(room, 0, MaxBeside), room > MaxBeside);
        var size = new Vector2(Width, MathF.Round(Math.Clamp(Width * height / width, MinHeight, MaxHeight)));
        if (size == Size && Room == formerRoom && !IsOutgrown)
            return;
        (Size, (Beside, Filled)) = (size, Reach);
        host.Part<CanvasTree>().FitAll();
        Resized.Tell("another size of the screen");
    }

    internal void Add(TakesWindow taker) => takers.Add(taker);

    internal void Remove(TakesWindow taker) => takers.Remove(taker);
}
