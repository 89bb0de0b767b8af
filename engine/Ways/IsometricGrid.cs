using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Square cells of a ground that is seen from a corner. The x axis of the cells goes up to the right, their y axis up to the left.</summary>
public sealed class IsometricGrid : Component
{
    /// <summary>Width and height of a cell as it is seen.</summary>
    [Authored] private Vector2 cellSize = new(1, 0.5f);

    public Vector2 CellSize { get => cellSize; set => cellSize = value; }

    public Vector2 CellToLocal(Vector2 cell) => new((cell.X - cell.Y) * cellSize.X / 2, (cell.X + cell.Y) * cellSize.Y / 2);

    public Vector2 LocalToCell(Vector2 local)
    {
        var (across, up) = (local.X / cellSize.X, local.Y / cellSize.Y);
        return new(up + across, up - across);
    }

    public Vector2 CellToWorld(Vector2 cell)
    {
        var world = Transform.TransformPoint(new(CellToLocal(cell), 0));
        return new(world.X, world.Y);
    }

    public Vector2 WorldToCell(Vector2 world)
    {
        var local = Transform.InverseTransformPoint(new(world, 0));
        return LocalToCell(new(local.X, local.Y));
    }
}
