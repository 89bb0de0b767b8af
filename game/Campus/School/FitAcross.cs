using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Makes a row of cells smaller when more stand in it than fit side by side.</summary>
public sealed class FitAcross : Component
{
    protected override void OnLateUpdate()
    {
        if (GetComponent<GridView>() is not { CurrentCount: > 0 } grid)
            return;
        var rect = SceneObject.Rect;
        var across = grid.CurrentCount * (grid.CellSize.X + grid.Spacing.X) - grid.Spacing.X;
        var scale = Math.Min(1, rect.Width / across);
        if (rect.LocalScale.X != scale)
            rect.LocalScale = new Vector3(scale);
    }
}
