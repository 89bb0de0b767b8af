using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Where a window is wider than the screen and taken, it stands at the right edge of all that is seen, so that it hides least of what lies in the middle.</summary>
public sealed class StandsAside : FitsWindow
{
    /// <summary>What a sheet that does so would still hide: it steps into the middle of what is left.</summary>
    [Authored] private bool givesWay;

    private float way;

    protected override void Fit()
    {
        var filled = Host.Part<GameScreen>().Filled;
        var more = (givesWay ? -MathF.Min(filled, GameScreen.Width / 2) : filled) - way;
        if (more == 0)
            return;
        way += more;
        SceneObject.Rect.AnchoredPosition += new Vector2(more, 0);
    }
}
