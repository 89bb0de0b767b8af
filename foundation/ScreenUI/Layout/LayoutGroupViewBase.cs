using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>The changes that request a new layout.</summary>
[Flags]
public enum LayoutRebuildOnChange
{
    Enable = 1,
    Disable = 2,
    Dimensions = 4,
    BeforeParent = 8,
    Parent = 16,
    Children = 32,
    Animation = 64,
    CanvasGroup = 128,
    CanvasHierarchy = 256,
}

public delegate void OnRebuildBeginDelegate();

public delegate void OnRebuildEndDelegate();

/// <summary>The base of all layouts whose paddings and sizes may be parts of another rectangle.</summary>
public abstract class LayoutGroupViewBase : Component, ISizeReporter, IChildPlacer
{
    [Authored] private RelativeToReference m_LayoutRelativeToReference = new();
    [Authored] private RectOffsetRel m_Padding;
    [Authored] private Align m_ChildAlignment;
    [Authored] private LayoutRebuildOnChange layoutRebuildOptions = (LayoutRebuildOnChange)(-1);
    private readonly List<RectTransform> m_RectChildren = [];
    private Vector2 m_TotalMinSize;
    private Vector2 m_TotalPreferredSize;
    private Vector2 m_TotalFlexibleSize;

    public RectOffsetRel Padding { get => m_Padding; set => SetProperty(ref m_Padding, value); }
    public Align childAlignment { get => m_ChildAlignment; set => SetProperty(ref m_ChildAlignment, value); }

    public RectTransform RectTransform => SceneObject.Rect;

    /// <summary>The rectangle to which proportions refer; for scrolled content, that is the viewport.</summary>
    public RectTransform? ViewportOrParent => m_LayoutRelativeToReference.GetReferenceTransform(RectTransform);

    public Vector2 LayoutReferenceSize => m_LayoutRelativeToReference.GetReferenceSize(RectTransform);

    public float LeftPadding => m_Padding.Left.Calculate(LayoutReferenceSize.X);
    public float RightPadding => m_Padding.Right.Calculate(LayoutReferenceSize.X);
    public float TopPadding => m_Padding.Top.Calculate(LayoutReferenceSize.Y);
    public float BottomPadding => m_Padding.Bottom.Calculate(LayoutReferenceSize.Y);
    public float HorizontalPadding => m_Padding.Horizontal(LayoutReferenceSize.X);
    public float VerticalPadding => m_Padding.Vertical(LayoutReferenceSize.Y);

    public int LayoutPriority => 0;

    protected LayoutRebuildOnChange LayoutRebuildOptions { get => layoutRebuildOptions; set => layoutRebuildOptions = value; }
    protected IReadOnlyList<RectTransform> rectChildren => m_RectChildren;
    protected CanvasScheduler Scheduler => Host.Part<CanvasScheduler>();

    public float AxisPadding(int axis) => axis == 0 ? HorizontalPadding : VerticalPadding;

    public virtual float AxisStartPadding(int axis) => axis == 0 ? LeftPadding : TopPadding;

    public LayoutSize GetSize(int axis) => new(GetTotalMinSize(axis), GetTotalPreferredSize(axis), GetTotalFlexibleSize(axis));

    /// <summary>Collects the children that take part. Layouts whose cells come from a provider don't call this.</summary>
    public virtual void CalculateLayoutInputHorizontal()
    {
        m_RectChildren.Clear();
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            if (Transform.GetChild(i) is RectTransform child && child.SceneObject.ActiveInHierarchy && TakesPart(child))
                m_RectChildren.Add(child);
        }
    }

    public abstract void CalculateLayoutInputVertical();
    public abstract void SetLayoutHorizontal();
    public abstract void SetLayoutVertical();

    protected float GetTotalMinSize(int axis) => Get(m_TotalMinSize, axis);

    protected float GetTotalPreferredSize(int axis) => Get(m_TotalPreferredSize, axis);

    protected float GetTotalFlexibleSize(int axis) => Get(m_TotalFlexibleSize, axis);

    protected void SetLayoutInputForAxis(float totalMin, float totalPreferred, float totalFlexible, int axis)
    {
        _ = Get(m_TotalMinSize, axis);
        (m_TotalMinSize[axis], m_TotalPreferredSize[axis], m_TotalFlexibleSize[axis]) = (totalMin, totalPreferred, totalFlexible);
    }

    /// <summary>Returns where content that is smaller than the parent begins, according to the alignment.</summary>
    protected virtual float GetStartOffset(RectTransform? parent, int axis, float requiredSpaceWithoutPadding)
    {
        var surplus = (parent == null ? 0 : parent.Size[axis]) - requiredSpaceWithoutPadding - AxisPadding(axis);
        return AxisStartPadding(axis) + Math.Max(surplus, 0) * GetAlignmentOnAxis(axis);
    }

    /// <summary>0 is left or upper, 1 right or lower.</summary>
    protected float GetAlignmentOnAxis(int axis) => m_ChildAlignment.On(axis);

    protected static void SetChildAlongAxis(RectTransform? rect, int axis, float pos) => SetChildAlongAxisWithScale(rect, axis, pos, 1);

    protected static void SetChildAlongAxis(RectTransform? rect, int axis, float pos, float size) => SetChildAlongAxisWithScale(rect, axis, pos, size, 1);

    protected static void SetChildAlongAxisWithScale(RectTransform? rect, int axis, float pos, float scaleFactor)
    {
        if (rect != null)
            SetChildAlongAxisWithScale(rect, axis, pos, rect.SizeDelta[axis], scaleFactor);
    }

    /// <summary>Places the child's scaled left or upper edge at a distance from that of the group.</summary>
    protected static void SetChildAlongAxisWithScale(RectTransform? rect, int axis, float pos, float size, float scaleFactor)
    {
        if (rect == null)
            return;
        var (delta, position) = (rect.SizeDelta, rect.AnchoredPosition);
        delta[axis] = size;
        position[axis] = axis == 0
            ? pos + size * rect.Pivot.X * scaleFactor
            : -pos - size * (1 - rect.Pivot.Y) * scaleFactor;
        rect.AnchorMin = rect.AnchorMax = new(0, 1);
        rect.SizeDelta = delta;
        rect.AnchoredPosition = position;
    }

    /// <summary>Anchors the child, so that it stretches with the group from then on.</summary>
    protected static void AnchorChildAlongAxis(RectTransform? rect, int axis, float pos)
    {
        if (rect != null)
            AnchorChildAlongAxis(rect, axis, pos, rect.Size[axis]);
    }

    protected static void AnchorChildAlongAxis(RectTransform? rect, int axis, float pos, float size)
    {
        if (rect != null)
            rect.AnchorInsetAndSizeFromParentEdge(axis == 0 ? Edge.Left : Edge.Top, pos, size);
    }

    protected void SetProperty<T>(ref T currentValue, T newValue)
    {
        if (EqualityComparer<T>.Default.Equals(currentValue, newValue))
            return;
        currentValue = newValue;
        SetDirty();
    }

    /// <summary>Requests a new layout for the next pass. A request during a pass waits for the one after it.</summary>
    protected void SetDirty()
    {
        if (!IsRunning)
            return;
        Scheduler.Mark(RectTransform);
        OnSetDirty();
    }

    protected virtual void OnSetDirty() { }

    protected override void OnEnabled()
    {
        if (RebuildsOn(LayoutRebuildOnChange.Enable))
            SetDirty();
    }

    protected override void OnDisabled()
    {
        if (RebuildsOn(LayoutRebuildOnChange.Disable))
            Scheduler.Mark(RectTransform);
    }

    /// <summary>Requests nothing for a group inside another one, which gets its size from there and is laid out along with it.</summary>
    protected override void OnRectChanged()
    {
        var isRoot = RectTransform.Parent is not RectTransform parent || !CanvasScheduler.HasGroup(parent);
        if (isRoot && RebuildsOn(LayoutRebuildOnChange.Dimensions))
            SetDirty();
    }

    protected override void OnChildrenChanged() => OnTransformChildrenChanged();

    protected virtual void OnTransformChildrenChanged()
    {
        if (RebuildsOn(LayoutRebuildOnChange.Children))
            SetDirty();
    }

    private bool RebuildsOn(LayoutRebuildOnChange change) => (layoutRebuildOptions & change) != 0;

    private static float Get(Vector2 pair, int axis) =>
        axis is 0 or 1 ? pair[axis] : throw new IndexOutOfRangeException("Invalid Vector2 index!");

    private static bool TakesPart(RectTransform child)
    {
        var asksToLeave = false;
        var components = child.SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not ILayoutOptOut optOut)
                continue;
            if (!optOut.IgnoreLayout)
                return true;
            asksToLeave = true;
        }
        return !asksToLeave;
    }
}
