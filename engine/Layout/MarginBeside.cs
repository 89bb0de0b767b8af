using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Other margins while more is seen than the screen: what keeps clear of a sheet below it has the whole height where the sheet stands aside.</summary>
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
