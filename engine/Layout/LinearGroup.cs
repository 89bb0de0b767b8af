namespace Nightlore.Engine;

/// <summary>
/// Places children one after another. Along this axis, they get their preferred size, and flexible ones share what is left; across, they fill the group.
/// </summary>
public abstract class LinearGroup : LayoutGroup
{
    [Authored] private float gap;
    [Authored] private bool reverse;

    /// <summary>Which sizes of the children the group sets.</summary>
    [Authored] private Axes control = Axes.Both;

    /// <summary>On which axes every child counts as flexible.</summary>
    [Authored] private protected Axes expand;

    public float Gap { get => gap; set => Set(ref gap, value); }
    public bool Reverse { get => reverse; set => Set(ref reverse, value); }
    public Axes Control { get => control; set => Set(ref control, value); }
    public Axes Expand { get => expand; set => Set(ref expand, value); }

    private protected abstract int MainAxis { get; }

    /// <summary>Children that are flexible only because of <see cref="Expand"/> don't make the group itself flexible.</summary>
    protected override LayoutSize Measure(int axis) => Sum(axis, expands: false);

    private LayoutSize Sum(int axis, bool expands)
    {
        var (min, preferred, flexible) = (0f, 0f, 0f);
        foreach (var child in Placed)
        {
            var size = SizeOfChild(child, axis, expands);
            if (axis == MainAxis)
                (min, preferred, flexible) = (min + size.Min, preferred + size.Preferred, flexible + size.Flexible);
            else
                (min, preferred, flexible) = (Math.Max(min, size.Min), Math.Max(preferred, size.Preferred), Math.Max(flexible, size.Flexible));
        }

        var around = inset.Sum(axis) + (axis == MainAxis ? gap * Math.Max(0, Placed.Count - 1) : 0);
        return new(min + around, Math.Max(min, preferred) + around, flexible);
    }

    protected override void Place(int axis)
    {
        if (axis == MainAxis)
            PlaceAlong(axis);
        else
            PlaceAcross(axis);
    }

    private void PlaceAcross(int axis)
    {
        var inner = Rect.Size[axis] - inset.Sum(axis);
        var isControlled = Has(control, axis);
        foreach (var child in Placed)
        {
            var wanted = SizeOfChild(child, axis);
            var size = Math.Clamp(inner, wanted.Min, Math.Max(wanted.Min, wanted.Flexible > 0 ? inner : wanted.Preferred));
            PlaceChild(child, axis, inset.Start(axis) + (inner - size) * align.On(axis), size, isControlled);
        }
    }

    private void PlaceAlong(int axis)
    {
        var total = Sum(axis, expands: true);
        var size = Rect.Size[axis];
        var surplus = size - total.Preferred;
        var stretch = surplus > 0 && total.Flexible > 0 ? surplus / total.Flexible : 0;
        var share = total.Preferred > total.Min ? Math.Clamp((size - total.Min) / (total.Preferred - total.Min), 0, 1) : 1;
        var position = inset.Start(axis) + (surplus > 0 && total.Flexible == 0 ? surplus * align.On(axis) : 0);
        var isControlled = Has(control, axis);

        for (var i = 0; i < Placed.Count; i++)
        {
            var child = Placed[reverse ? Placed.Count - 1 - i : i];
            var wanted = SizeOfChild(child, axis);
            var length = wanted.Min + (wanted.Preferred - wanted.Min) * share + wanted.Flexible * stretch;
            PlaceChild(child, axis, isControlled ? position : position + (length - wanted.Preferred) * align.On(axis), length, isControlled);
            position += length + gap;
        }
    }

    /// <summary>Returns the size that a child asks for. If the group doesn't set its size, that is its present size.</summary>
    private LayoutSize SizeOfChild(RectTransform child, int axis, bool expands = true)
    {
        var size = Has(control, axis) ? CanvasScheduler.SizeOf(child, axis) : new(child.Size[axis], child.Size[axis], 0);
        return expands && Has(expand, axis) ? size with { Flexible = Math.Max(size.Flexible, 1) } : size;
    }

    private static bool Has(Axes axes, int axis) => ((int)axes & 1 << axis) != 0;
}

/// <summary>Children below each other, as wide as the group.</summary>
public sealed class ColumnGroup : LinearGroup
{
    public ColumnGroup() => expand = Axes.Width;

    private protected override int MainAxis => 1;
}

/// <summary>Children side by side, as high as the group.</summary>
public sealed class RowGroup : LinearGroup
{
    public RowGroup() => expand = Axes.Height;

    private protected override int MainAxis => 0;
}
