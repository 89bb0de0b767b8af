using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// An area around the object that walkers can't enter: a box of cells or, if a size is set, a box that is upright on the screen, as for houses.
/// </summary>
public sealed class WayObstacle : Component
{
    [Authored] private Vector2 cells = new(1, 1);
    [Authored] private Vector2 size;
    [Authored] private Vector2 offset;

    private Vector2 Place => new(Transform.Position.X, Transform.Position.Y);

    /// <summary>Returns a rect of cells that contains everything it blocks.</summary>
    public Rect CellsOn(IsometricGrid grid)
    {
        if (size != Vector2.Zero)
        {
            var reach = new Vector2(size.X / grid.CellSize.X + size.Y / grid.CellSize.Y);
            var center = grid.WorldToCell(Place + offset);
            return new(center.X - reach.X / 2, center.Y - reach.Y / 2, reach.X, reach.Y);
        }
        var middle = grid.WorldToCell(Place) + offset;
        return new(middle.X - cells.X / 2, middle.Y - cells.Y / 2, cells.X, cells.Y);
    }

    internal bool Blocks(Vector2 world)
    {
        var from = Vector2.Abs(world - Place - offset);
        return size == Vector2.Zero || from.X <= size.X / 2 && from.Y <= size.Y / 2;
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
