using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Moves its object to the right edge of a window that shows more than the screen, so that it covers less of the middle.</summary>
public sealed class StandsAside : FitsWindow
{
    /// <summary>For content that such an object would still cover: moves it to the left, into the middle of the remaining area.</summary>
    [Authored] private bool givesWay;

    private float way;

    protected override void Fit()
    {
        var aside = Host.Part<GameScreen>().Aside;
        var more = (givesWay ? -MathF.Min(aside, GameScreen.Width / 2) : aside) - way;
        if (more == 0)
            return;
        way += more;
        SceneObject.Rect.AnchoredPosition += new Vector2(more, 0);
    }
}
