using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Sets other margins while sheets stand aside: the content above one then gets the whole height.</summary>
public sealed class MarginBeside : FitsWindow
{
    [Authored] private Insets margin;

    private (Vector2 Min, Vector2 Max)? former;

    protected override void Fit()
    {
        var rect = SceneObject.Rect;
        if (Host.Part<GameScreen>().Aside > 0)
        {
            former ??= (rect.OffsetMin, rect.OffsetMax);
            (rect.OffsetMin, rect.OffsetMax) = (new(margin.Left, margin.Bottom), new(-margin.Right, -margin.Top));
        }
        else if (former is { } own)
        {
            (rect.OffsetMin, rect.OffsetMax) = own;
            former = null;
        }
    }
}
