using System.Numerics;

namespace Brindle;

/// <summary>The corner where the first item is.</summary>
public enum StartCorner
{
    UpperLeft = 0,
    UpperRight = 1,
    LowerLeft = 2,
    LowerRight = 3,
}

/// <summary>The geometry of a grid for a number of items. Positions are measured from the content's left and top edges, y downwards.</summary>
public readonly record struct GridLayouter
{
    public LayoutAxis Direction { get; init; }
    public int Count { get; init; }
    public Vector2 CellSize { get; init; }
    public Vector2 Spacer { get; init; }

    /// <summary>The distance from the content's corner to the first cell.</summary>
    public Vector2 StartOffset { get; init; }

    /// <summary>The content's size.</summary>
    public Vector2 TotalSize { get; init; }

    /// <summary>The number of cells side by side across the scrolling axis.</summary>
    public int CrossCellCapacity { get; init; }

    /// <summary>The number of lines along the scrolling axis.</summary>
    public int MainCellCapacity { get; init; }

    /// <summary>The number of cells that the items take on each axis, at least one.</summary>
    public (int X, int Y) ActualCellCount { get; init; }
    public StartCorner Corner { get; init; }

    /// <summary>How many cells fit into a length; never less than one.</summary>
    public static int CountFitting(float cellSize, float space, float length) =>
        Math.Max(1, (int)MathF.Floor((length + space + 0.001f) / MathF.Max(cellSize + space, 0.1f)));

    /// <summary>How many lines the items need.</summary>
    public static int CountLines(int count, int crossCellCount) => (count + crossCellCount - 1) / crossCellCount;

    public Vector2 GetPosition(int index)
    {
        if (CrossCellCapacity == 0)
            return Vector2.Zero;
        return GetPosition(index / CrossCellCapacity, index % CrossCellCapacity);
    }

    /// <summary>Returns the position of a line, whose number may have a fraction.</summary>
    public float GetLinePosition(float line) => GetPosition(line, 0)[(int)Direction];

    /// <summary>Returns the lines that a part of the content touches: the first one, and the one after the last.</summary>
    public (int First, int End) GetLines(float from, float to)
    {
        var main = (int)Direction;
        var (pitch, start) = (CellSize[main] + Spacer[main], StartOffset[main]);
        if (CrossCellCapacity == 0 || pitch <= 0)
            return (0, 0);
        var lines = CountLines(Count, CrossCellCapacity);
        var first = (int)MathF.Floor((from - start) / pitch);
        var last = (int)MathF.Floor((to - start) / pitch);
        if (IsMirrored(main))
            (first, last) = (LinesTaken(main) - 1 - last, LinesTaken(main) - 1 - first);
        return (Math.Clamp(first, 0, lines), Math.Clamp(last + 1, 0, lines));
    }

    private Vector2 GetPosition(float along, float across)
    {
        var (x, y) = Direction == LayoutAxis.Vertical ? (across, along) : (along, across);
        if (IsMirrored(0))
            x = ActualCellCount.X - 1 - x;
        if (IsMirrored(1))
            y = ActualCellCount.Y - 1 - y;
        return StartOffset + new Vector2(x, y) * (CellSize + Spacer);
    }

    private int LinesTaken(int axis) => axis == 0 ? ActualCellCount.X : ActualCellCount.Y;

    private bool IsMirrored(int axis) => ((int)Corner >> axis & 1) != 0;
}
