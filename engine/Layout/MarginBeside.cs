using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Sets other margins while the window shows more than the screen: content above a sheet gets the whole height when the sheet is at the side.</summary>
public sealed class MarginBeside : FitsWindow
{
    [Authored] private Insets margin;

    private (Vector2 Min, Vector2 Max)? former;

    protected override void Fit()
    {
        var rect = SceneObject.Rect;
        if (Host.Part<GameScreen>().Filled > 0)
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
