namespace Nightlore.Engine;

/// <summary>Places its active children and reports the size that they need together.</summary>
public abstract class LayoutGroup : LayoutBehaviour, ISizeReporter, IChildPlacer, ITellsLayoutChanges
{
    [Authored] private protected Insets inset;
    [Authored] private protected Align align;

    private readonly List<RectTransform> placed = [];
    private LayoutSize horizontal = LayoutSize.Unset;
    private LayoutSize vertical = LayoutSize.Unset;

    public Insets Inset { get => inset; set => Set(ref inset, value); }
    public Align Align { get => align; set => Set(ref align, value); }
    public int LayoutPriority => 0;

    /// <summary>The children that are placed, in their order.</summary>
    protected List<RectTransform> Placed => placed;

    public LayoutSize GetSize(int axis) => axis == 0 ? horizontal : vertical;

    public virtual void CalculateLayoutInputHorizontal()
    {
        Collect();
        horizontal = Measure(0);
    }

    public virtual void CalculateLayoutInputVertical() => vertical = Measure(1);

    public void SetLayoutHorizontal() => Place(0);

    public void SetLayoutVertical() => Place(1);

    protected abstract LayoutSize Measure(int axis);

    protected abstract void Place(int axis);

    protected override void OnRectChanged()
    {
        // During a rebuild, the group is placed anyway.
        if (!Layout.IsRebuilding)
            MarkForLayout();
    }

    /// <summary>Anchors a child to the top left corner on one axis, and sets its size if requested. The child's scale doesn't affect its place.</summary>
    protected static void PlaceChild(RectTransform child, int axis, float position, float size, bool setsSize)
    {
        var (min, max, delta, at) = (child.AnchorMin, child.AnchorMax, child.SizeDelta, child.AnchoredPosition);
        var length = setsSize ? size : child.Size[axis];
        min[axis] = max[axis] = axis == 0 ? 0 : 1;
        delta[axis] = length;
        at[axis] = axis == 0
            ? position + length * child.Pivot.X
            : -position - length * (1 - child.Pivot.Y);

        child.AnchorMin = min;
        child.AnchorMax = max;
        child.SizeDelta = delta;
        child.AnchoredPosition = at;
    }

    private void Collect()
    {
        placed.Clear();
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            if (Transform.GetChild(i) is RectTransform child && child.SceneObject.ActiveInHierarchy && !IsLeftOut(child))
                placed.Add(child);
        }
    }

    private static bool IsLeftOut(RectTransform child)
    {
        var components = child.SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is ILayoutOptOut { IgnoreLayout: true } && components[i].IsActiveAndEnabled)
                return true;
        }
        return false;
    }
}
