using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

public enum NestedScrollType
{
    /// <summary>Drags move only the inner view.</summary>
    None = 0,

    /// <summary>Every drag moves the outer view too.</summary>
    Freeform = 1,

    /// <summary>A drag is locked to the axis on which it began, and moves the view that scrolls on that axis.</summary>
    LockedByAxis = 2,
}

public partial class ScrollViewBase
{
    [Authored] private bool m_AttachAsNestedScroll;
    [Authored] private NestedScrollType m_NestedScrollType;

    private ScrollViewBase? m_ScrollViewParent;
    private List<ScrollViewBase> m_ScrollChildren = [];
    private int nestedScrollLockedAxis = -1;
    private Vector2 accumulatedScrollDelta;

    public ScrollViewBase? ScrollViewParent { get => m_ScrollViewParent; set => m_ScrollViewParent = value; }
    public List<ScrollViewBase> ScrollChildren { get => m_ScrollChildren; set => m_ScrollChildren = value; }
    public ISharedScroll? SharedScroll { get; set; }

    public bool CanScrollParent => m_ScrollViewParent != null && m_NestedScrollType is (NestedScrollType.Freeform or NestedScrollType.LockedByAxis);

    private bool IsLockedToAxis =>
        m_AttachAsNestedScroll && m_ScrollViewParent != null && m_NestedScrollType == NestedScrollType.LockedByAxis && nestedScrollLockedAxis >= 0;

    public static bool IsParentLockedByAxis(ScrollViewBase scrollView, int lockedAxis) =>
        lockedAxis == 1 && scrollView.m_Vertical || lockedAxis == 0 && scrollView.m_Horizontal;

    /// <summary>Lets the outer view move along the locked axis only.</summary>
    public bool UpdateParentScrollLocalCursorIfUsingLockedAxisScrollType(PointerEvent eventData)
    {
        if (!IsLockedToAxis || m_ScrollViewParent!.FollowsOther(eventData)
            || !ScreenMapping.TryToLocal(m_ScrollViewParent!.viewRect, m_DragCamera, eventData.Position, out var pointer))
        {
            return false;
        }
        var other = 1 - nestedScrollLockedAxis;
        m_ScrollViewParent.m_PointerStartLocalCursor[other] = pointer[other];
        return true;
    }

    public void InitializeSharedScroll() => SharedScroll ??= new SharedScroll(this);

    public void AttachSelfToParentScrollViewIfNeeded()
    {
        if (!m_AttachAsNestedScroll)
            return;
        InitializeSharedScroll();
        SharedScroll!.Enable();
        m_ScrollViewParent.Live()?.RemoveChildScroll(this);
        if (Transform.TryGetAncestor<ScrollViewBase>(out var outer))
        {
            m_ScrollViewParent = outer;
            outer.m_ScrollChildren.Add(this);
        }
    }

    public void DetachSelfToParentScrollViewIfNeeded()
    {
        SharedScroll?.Disable();
        m_ScrollViewParent.Live()?.RemoveChildScroll(this);
    }

    /// <summary>Scrolls everything inside a cell back to its start, because the cell will show another row.</summary>
    internal void RewindWithin(Transform cell)
    {
        foreach (var inner in m_ScrollChildren)
        {
            if (!inner.m_HasRebuiltLayout || !inner.Transform.IsChildOf(cell))
                continue;
            inner.StopMovement();
            if (inner.m_Horizontal)
                inner.SetNormalizedPosition(0, 0);
            if (inner.m_Vertical)
                inner.SetNormalizedPosition(1, 1);
        }
    }

    public void RemoveChildScroll(ScrollViewBase scrollView)
    {
        m_ScrollChildren.Remove(scrollView);
        scrollView.m_ScrollViewParent = null;
    }

    /// <summary>Returns whether the wheel belongs to the outer view: rows that scroll sideways must not block the wheel for the list around them.</summary>
    private bool LeavesWheelToParent(Vector2 notches) =>
        m_NestedScrollType == NestedScrollType.LockedByAxis && !m_Vertical && MathF.Abs(notches.Y) >= MathF.Abs(notches.X)
        && m_ScrollViewParent is { m_Vertical: true, VScrollingNeeded: true };

    private void HandDragUp(PointerEvent e)
    {
        if (m_ScrollViewParent == null)
            return;
        var position = e.Position;
        if (m_NestedScrollType == NestedScrollType.LockedByAxis)
        {
            if (nestedScrollLockedAxis >= 0)
                UpdateParentScrollLocalCursorIfUsingLockedAxisScrollType(e);
            else
                DecideAxis(e.Delta);
        }
        if (m_NestedScrollType == NestedScrollType.Freeform
            || m_NestedScrollType == NestedScrollType.LockedByAxis && IsParentLockedByAxis(m_ScrollViewParent, nestedScrollLockedAxis))
            m_ScrollViewParent.OnDrag(e);
        e.Position = position;
    }

    private void DecideAxis(Vector2 delta)
    {
        accumulatedScrollDelta += delta;
        var threshold = Host.Part<EventSystem>().DragThreshold;
        if (accumulatedScrollDelta.LengthSquared() > threshold * threshold)
            nestedScrollLockedAxis = MathF.Abs(accumulatedScrollDelta.X) > MathF.Abs(accumulatedScrollDelta.Y) ? 0 : 1;
    }

    /// <summary>On the other axis, the finger counts as resting, so that the content doesn't move there.</summary>
    private void KeepCursor(Vector2 pointer)
    {
        var other = 1 - nestedScrollLockedAxis;
        m_PointerStartLocalCursor[other] = pointer[other];
    }

    private void UpdateSharedScrollAxis()
    {
        InitializeSharedScroll();
        SharedScroll!.Axis = !m_Horizontal && m_Vertical ? 1 : 0;
    }
}
