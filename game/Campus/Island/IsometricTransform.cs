using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The ground that a thing covers, as a box of cells. From it follows whether a figure stands in front of the thing, in it or behind it.</summary>
public sealed class IsometricTransform : Component
{
    private const double Level = 0.00001;

    [Authored] private IsometricGrid? m_NavigationGrid;

    /// <summary>The way from the object's place to the middle of the box, in cells.</summary>
    [Authored] private Vector3 m_LocalOffset;

    /// <summary>Size of the box in cells; z is the height.</summary>
    [Authored] private Vector3 m_CellSize = new(3, 3, 0);

    private int? sortOrder;

    public IsometricGrid? NavigationGrid { get => m_NavigationGrid; set => m_NavigationGrid = value; }
    public Vector3 CellSize { get => m_CellSize; set => m_CellSize = value; }

    /// <summary>The drawing order, at first that of the renderer on the same object.</summary>
    public int SortingOrder => sortOrder ??= GetComponent<WorldRenderer>()?.SortingOrder ?? 0;

    public (Vector3 Center, Vector3 Half) GetCellBounds() =>
        (new Vector3(m_NavigationGrid!.WorldToCell(new(Transform.Position.X, Transform.Position.Y)), 0) + m_LocalOffset, m_CellSize / 2);

    /// <summary>The left, top, right and bottom corners as seen on the screen.</summary>
    public void GetCellCorners(Span<Vector3> corners)
    {
        var (c, half) = GetCellBounds();
        corners[0] = new(c.X - half.X, c.Y - half.Y, c.Z);
        corners[1] = new(c.X - half.X, c.Y + half.Y, c.Z);
        corners[2] = new(c.X + half.X, c.Y + half.Y, c.Z);
        corners[3] = new(c.X + half.X, c.Y - half.Y, c.Z);
    }

    /// <param name="corners">In world coordinates.</param>
    /// <param name="normalizedHeight">0 for the ground, 1 for the top.</param>
    public void GetWorldCornersFromCellCorners(Span<Vector3> corners, float normalizedHeight)
    {
        GetCellCorners(corners);
        var grid = m_NavigationGrid!;
        var height = m_CellSize.Z * normalizedHeight * grid.CellSize.Y;
        foreach (ref var corner in corners)
            corner = grid.Transform.TransformPoint(new(grid.CellToLocal(new(corner.X, corner.Y)) + new Vector2(0, height), 0));
    }

    /// <summary>How much higher on the screen a place is than the nearest covered place.</summary>
    public float DistanceTest(Vector2 world, out Vector2 closestPoint)
    {
        var grid = m_NavigationGrid!;
        var cell = grid.WorldToCell(world);
        var (center, half) = GetCellBounds();
        var (c, h) = (new Vector2(center.X, center.Y), new Vector2(half.X, half.Y));
        closestPoint = grid.CellToWorld(Vector2.Clamp(cell, c - h, c + h));
        return world.Y - closestPoint.Y;
    }

    /// <summary>-1 in front of the thing, 1 behind it, 0 inside or beside it.</summary>
    public int RelativePosition(Vector2 world)
    {
        double distance = DistanceTest(world, out _);
        return distance < -Level ? -1 : distance > Level ? 1 : 0;
    }

    /// <summary>A random place on the covered ground.</summary>
    public Vector2 RandomPointInside()
    {
        var (c, half) = GetCellBounds();
        var x = float.Lerp(c.X - half.X, c.X + half.X, Host.Random.NextSingle());
        var y = float.Lerp(c.Y - half.Y, c.Y + half.Y, Host.Random.NextSingle());
        return m_NavigationGrid!.CellToWorld(new(x, y));
    }
}

/// <summary>
/// Sorts things on the island: what is lower on the screen is drawn later. The orders are far enough apart for figures to fit between two things. The
/// parts of a building add to its order.
/// </summary>
public sealed class IsometricSortingGroup : Component
{
    private const float Top = 36;
    private const int Step = 8;
    private const float Row = 0.05f;

    /// <summary>The order, counted from the group above if there is one.</summary>
    [Authored] private int within;

    private int Order => Transform.Parent?.SceneObject.GetComponentInParent<IsometricSortingGroup>() is { } above && within != 0
        ? above.Order + within
        : Step * (int)MathF.Round((Top - Transform.Position.Y) / Row);

    protected override void OnCreated()
    {
        Transform.Position = Transform.Position with { Z = Transform.Position.Y };
        if (GetComponent<WorldRenderer>() is { } renderer)
            renderer.SortingOrder = Order;
        if (GetComponent<Canvas>() is { } canvas)
            canvas.SortingOrder = Order;
    }
}
