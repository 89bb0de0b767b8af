using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// On a layer of the place where a fight is: a little wider than what the screen shows of the stage,
/// which is more in a lower window. So the camera goes as far in each.
/// </summary>
public sealed class RoomToPan : FitsWindow
{
    /// <summary>How far the layer reaches beyond the view on each side, in units of the stage.</summary>
    [Authored] private float way;

    /// <summary>The layer becomes higher, too: its picture ends where the upright screen does.</summary>
    [Authored] private bool keepsShape;

    protected override void Fit()
    {
        var (rect, seen) = (SceneObject.Rect, GameScreen.Width * GameScreen.MaxHeight / Host.Part<GameScreen>().Size.Y);
        var (size, width) = (rect.SizeDelta, seen + 2 * way);
        rect.SizeDelta = new(width, keepsShape ? size.Y * width / size.X : size.Y);
    }
}
