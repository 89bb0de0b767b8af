using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// The portrait screen of the game: always 1080 units wide and 1920 to 2340 high, whatever the window.
/// What takes the whole of a wider window, as stories do, is seen on both sides of it, too.
/// </summary>
public sealed class GameScreen
{
    public const float Width = 1080;
    public const float LeastHeight = 1920;
    public const float MostHeight = 2340;

    /// <summary>The width of a 21:9 desktop. In wider windows, places would be shown too large.</summary>
    public const float MostBeside = 1760;

    private readonly Host host;
    private readonly List<TakesWindow> takers = [];

    public GameScreen(Host host) => this.host = host;

    /// <summary>The screen, or what is seen beside it, has another size.</summary>
    public event Action? Resized;

    public Vector2 Size { get; private set; } = new(Width, MostHeight);

    /// <summary>Real pixels per unit of what the window shows; render textures follow it.</summary>
    public float PixelsPerUnit { get; set; } = 1;

    /// <summary>The width that the window has on each side of the screen, whether it is used or not.</summary>
    public float Room { get; private set; }

    /// <summary>The window is wider than anything that takes it.</summary>
    internal bool IsCut { get; private set; }

    /// <summary>How much is seen on each side of the screen: nothing, unless something takes the whole window.</summary>
    public float Beside { get; private set; }

    /// <summary>
    /// How far whatever lies on the screen goes on beside it. Nothing while a box only dims the window: what was painted beside the screen still lies there.
    /// </summary>
    public float Filled { get; private set; }

    /// <summary>All that is seen, in units of the screen.</summary>
    public Rect Area => new(-Beside, 0, Width + 2 * Beside, Size.Y);

    /// <summary>The window still has to fit itself to who takes it now.</summary>
    internal bool IsOutgrown => (Beside, Filled) != Reach;

    private (float Beside, float Filled) Reach => (takers.Count > 0 ? Room : 0, takers.Exists(static x => !x.OnlyDims) ? Room : 0);

    /// <summary>What took the window isn't fully there yet, or going: below it, one sees what lies beside the screen otherwise.</summary>
    internal bool ShowsSurroundings => Beside > 0 && !takers.Exists(static x => x.CoversAll);

    /// <summary>Takes the shape of a window, within what the game supports.</summary>
    /// <param name="room">In units, on each side.</param>
    public void FitTo(float width, float height, float room = 0)
    {
        if (width <= 0 || height <= 0)
            return;
        var formerRoom = Room;
        (Room, IsCut) = (Math.Clamp(room, 0, MostBeside), room > MostBeside);
        var size = new Vector2(Width, MathF.Round(Math.Clamp(Width * height / width, LeastHeight, MostHeight)));
        if (size == Size && Room == formerRoom && !IsOutgrown)
            return;
        (Size, (Beside, Filled)) = (size, Reach);
        host.Part<CanvasTree>().FitAll();
        Resized.Tell("another size of the screen");
    }

    internal void Add(TakesWindow taker) => takers.Add(taker);

    internal void Remove(TakesWindow taker) => takers.Remove(taker);
}
