using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Children in rows of equal cells, from the top left.</summary>
public sealed class GridGroup : LayoutGroup
{
    [Authored] private Vector2 cell = new(100);
    [Authored] private Vector2 gap;

    /// <summary>0 takes as many as fit.</summary>
    [Authored] private int columns;

    /// <summary>Widens the cells until the columns fill the group; their height keeps its proportion.</summary>
    [Authored] private bool stretch;

    public Vector2 Cell { get => cell; set => Set(ref cell, value); }
    public Vector2 Gap { get => gap; set => Set(ref gap, value); }
    public int Columns { get => columns; set => Set(ref columns, value); }

    private int CurrentColumns => columns > 0
        ? columns
        : Math.Max(1, (int)MathF.Floor((Rect.Width - inset.Horizontal + gap.X + 0.001f) / Math.Max(1, cell.X + gap.X)));

    private Vector2 CurrentCell
    {
        get
        {
            if (!stretch || cell.X <= 0)
                return cell;
            var width = (Rect.Width - inset.Horizontal - gap.X * (CurrentColumns - 1)) / CurrentColumns;
            return new(width, cell.Y * width / cell.X);
        }
    }

    protected override LayoutSize Measure(int axis)
    {
        if (axis == 0)
        {
            var preferred = columns > 0 ? columns : (int)MathF.Ceiling(MathF.Sqrt(Placed.Count));
            var least = stretch ? 0 : columns > 0 ? columns : 1;
            return new(WidthOf(least), WidthOf(preferred), -1);
        }

        var rows = (Placed.Count + CurrentColumns - 1) / CurrentColumns;
        var height = inset.Vertical + Math.Max(0, rows * (CurrentCell.Y + gap.Y) - gap.Y);
        return new(height, height, -1);
    }

    protected override void Place(int axis)
    {
        var size = CurrentCell;
        var count = CurrentColumns;
        var lines = axis == 0 ? Math.Min(count, Placed.Count) : (Placed.Count + count - 1) / count;
        var used = Math.Max(0, lines * (size[axis] + gap[axis]) - gap[axis]);
        var start = inset.Start(axis) + Math.Max(0, Rect.Size[axis] - inset.Sum(axis) - used) * align.On(axis);
        for (var i = 0; i < Placed.Count; i++)
        {
            var line = axis == 0 ? i % count : i / count;
            PlaceChild(Placed[i], axis, start + line * (size[axis] + gap[axis]), size[axis], setsSize: true);
        }
    }

    private float WidthOf(int count) => inset.Horizontal + Math.Max(0, count * (cell.X + gap.X) - gap.X);
}
