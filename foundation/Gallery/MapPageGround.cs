/*
 * Builds one mesh at the start and draws it unchanged from then on. OnStarted adds every second
 * cell of a square grid, then the walls, and Add turns each cell area into a quad in the grid's
 * local space.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Draws the cells of a grid, and the walls that block them.</summary>
public sealed class MapPageGround : WorldRenderer
{
    [Authored] private IsometricGrid grid = null!;
    [Authored] private int cells = 16;
    [Authored] private List<WayObstacle> walls = [];

    private readonly Mesh mesh = new();

    protected override Rect Bounds => new(-cells * grid.CellSize.X / 2, -cells * grid.CellSize.Y / 2, cells * grid.CellSize.X, cells * grid.CellSize.Y);

    protected override void OnStarted()
    {
        var theme = Host.Part<Theme>();
        for (var i = 0; i < cells * cells; i++)
        {
            // Row plus column is even on alternate cells. With 16 cells, i = 17 is row 1, column
            // 1, and is added at (-7, -7).
            if ((i / cells + i % cells) % 2 == 0)
                Add(new(i % cells - cells / 2, i / cells - cells / 2, 1, 1), theme.ColorOf("night800"));
        }
        foreach (var wall in walls)
            Add(wall.CellsOn(grid), theme.ColorOf("night600"));
    }

    protected override void Draw(Painter painter) => painter.DrawMesh(mesh);

    private void Add(Rect area, Color color)
    {
        // The corners go around the area, so both triangles share the diagonal from first to first
        // + 2.
        var first = mesh.AddVertex(grid.CellToLocal(area.Min), default, color);
        mesh.AddVertex(grid.CellToLocal(new(area.XMax, area.Y)), default, color);
        mesh.AddVertex(grid.CellToLocal(area.Max), default, color);
        mesh.AddVertex(grid.CellToLocal(new(area.X, area.YMax)), default, color);
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first, first + 2, first + 3);
    }
}
