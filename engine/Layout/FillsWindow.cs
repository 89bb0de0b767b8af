using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Extends its object, or the view of its camera, over everything that the window shows beside the screen.</summary>
public sealed class FillsWindow : FitsWindow
{
    /// <summary>Whether the object dims the window behind a box, wherever in the window the box is.</summary>
    [Authored] private bool dims;
    private float reach;

    protected override void Fit()
    {
        var screen = Host.Part<GameScreen>();
        // A box beside a list may be at the other edge of the window, so the dimmed area must extend across all of it.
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
