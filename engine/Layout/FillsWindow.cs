using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Reaches over all that is seen beside the screen, too. For what is as wide as the screen, and for cameras that draw to it.</summary>
public sealed class FillsWindow : FitsWindow
{
    /// <summary>Dims what lies beside the screen, wherever in the window its box is.</summary>
    [Authored] private bool dims;
    private float reach;

    protected override void Fit()
    {
        var screen = Host.Part<GameScreen>();
        // A box beside a list may stand at the other edge of the window.
        var beside = !dims ? screen.Filled : screen.Beside > 0 ? 2 * screen.Beside + GameScreen.Width : 0;
        if (GetComponent<Camera>() is { } camera)
        {
            camera.Viewport = new(-beside / GameScreen.Width, 0, 1 + 2 * beside / GameScreen.Width, 1);
            return;
        }
        var more = beside - reach;
        if (more == 0)
            return;
        reach += more;
        var rect = SceneObject.Rect;
        (rect.OffsetMin, rect.OffsetMax) = (rect.OffsetMin - new Vector2(more, 0), rect.OffsetMax + new Vector2(more, 0));
    }
}
