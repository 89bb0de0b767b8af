using System.Numerics;

namespace Nightlore.Engine;

/// <summary>The portrait screen of the game: always 1080 units wide and 1920 to 2340 high, whatever the window.</summary>
public sealed class GameScreen
{
    public const float Width = 1080;
    public const float LeastHeight = 1920;
    public const float MostHeight = 2340;

    private readonly Host host;

    public GameScreen(Host host) => this.host = host;

    public event Action? Resized;

    public Vector2 Size { get; private set; } = new(Width, MostHeight);

    /// <summary>Real pixels per unit of what the window shows; render textures follow it.</summary>
    public float PixelsPerUnit { get; set; } = 1;

    /// <summary>Takes the shape of a window, within what the game supports.</summary>
    public void FitTo(float width, float height)
    {
        if (width <= 0 || height <= 0)
            return;
        var size = new Vector2(Width, MathF.Round(Math.Clamp(Width * height / width, LeastHeight, MostHeight)));
        if (size == Size)
            return;
        Size = size;
        host.Part<CanvasTree>().FitAll();
        Resized.Tell("another size of the screen");
    }
}
