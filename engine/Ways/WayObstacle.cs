using System.Numerics;

namespace Nightlore.Engine;

/// <summary>A box of cells that nobody walks through, about the object's place.</summary>
public sealed class WayObstacle : Component
{
    [Authored] private Vector2 cells = new(1, 1);
    [Authored] private Vector2 offset;

    public Rect CellsOn(IsometricGrid grid)
    {
        var middle = grid.WorldToCell(new(Transform.Position.X, Transform.Position.Y)) + offset;
        return new(middle.X - cells.X / 2, middle.Y - cells.Y / 2, cells.X, cells.Y);
    }

    protected override void OnEnabled()
    {
        Host.Part<WayFinders>().Obstacles.Add(this);
        Host.Part<WayFinders>().Current?.Forget();
    }

    protected override void OnDisabled()
    {
        Host.Part<WayFinders>().Obstacles.Remove(this);
        Host.Part<WayFinders>().Current?.Forget();
    }
}
