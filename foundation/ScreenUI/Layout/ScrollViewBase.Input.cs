using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

public partial class ScrollViewBase
{
    /// <summary>The speed, in points per second, from which a press only stops the content.</summary>
    private const float CatchSpeed = 200;

    /// <summary>Points kept visible beyond an item that was scrolled into view for the keyboard.</summary>
    private const float Outlook = 40;

    private bool m_Dragging;

    /// <summary>Of several fingers, the content follows the last one that began to drag.</summary>
    private int dragPointer;
    private bool m_Scrolling;
    private Vector2 m_PointerStartLocalCursor;
    private Vector2 m_ContentStartPosition;
    private Camera? m_DragCamera;
    private bool blockDrag;

    public bool Dragging => m_Dragging;

    /// <summary>True when the wheel turned during this frame.</summary>
    public bool Scrolling => m_Scrolling;

    public Vector2 DragContentStartPosition { get => m_ContentStartPosition; set => m_ContentStartPosition = value; }

    /// <summary>If true, fingers can't move the content. A running drag ends, so that the content comes to rest by itself.</summary>
    public bool BlockDrag
    {
        get => blockDrag;
        set
        {
            blockDrag = value;
            if (value)
                StopDragging();
        }
    }

    public virtual void OnScroll(PointerEvent e)
    {
        if (!IsActive)
            return;
        if (LeavesWheelToParent(e.ScrollDelta))
        {
            m_ScrollViewParent!.OnScroll(e);
            return;
        }
        EnsureLayoutHasRebuilt();
        UpdateBounds();
        m_Scrolling |= e.ScrollDelta != Vector2.Zero;
        MoveBy(ScrollMotion.WheelDelta(e.ScrollDelta, m_Horizontal, m_Vertical) * m_ScrollSensitivity);
    }

    public virtual void OnInitializePotentialDrag(PointerEvent e)
    {
        if (CanScrollParent)
            m_ScrollViewParent!.OnInitializePotentialDrag(e);
        if (e.Button != 0)
            return;
        // A press that stops a quickly moving list selects nothing in it. A list that springs back from its edge can be pressed, as it is almost in its place.
        if (m_Velocity.Length() > CatchSpeed && CalculateOffset(Vector2.Zero) == Vector2.Zero)
            e.EligibleForClick = false;
        m_Velocity = Vector2.Zero;
    }

    public virtual void OnBeginDrag(PointerEvent e)
    {
        if (blockDrag)
            return;
        if (CanScrollParent)
            m_ScrollViewParent!.OnBeginDrag(e);
        if (e.Button != 0 || !IsActive)
            return;

        UpdateBounds();
        m_DragCamera = e.PressCamera;
        ScreenMapping.TryToLocal(viewRect, m_DragCamera, e.Position, out m_PointerStartLocalCursor);
        m_ContentStartPosition = m_Content!.AnchoredPosition;
        EndDrag();
        (m_Dragging, dragPointer) = (true, e.Pointer);
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (blockDrag || FollowsOther(e))
            return;
        HandDragUp(e);
        if (!m_Dragging || e.Button != 0 || !IsActive || !ScreenMapping.TryToLocal(viewRect, m_DragCamera, e.Position, out var pointer))
            return;

        UpdateBounds();
        if (IsLockedToAxis)
            KeepCursor(pointer);
        var position = m_ContentStartPosition + pointer - m_PointerStartLocalCursor;
        var offset = CalculateOffset(position - m_Content!.AnchoredPosition);
        SetContentAnchoredPosition(position + (m_MovementType == MovementType.Elastic ? Stretch(offset) : offset));
    }

    /// <summary>Lets an elastic view be pulled beyond its edge, less and less with the distance.</summary>
    private Vector2 Stretch(Vector2 offset) => offset - new Vector2(
        offset.X == 0 ? 0 : ScrollMotion.RubberDelta(offset.X, m_ViewBounds.Width),
        offset.Y == 0 ? 0 : ScrollMotion.RubberDelta(offset.Y, m_ViewBounds.Height));

    /// <summary>Handled even while drags are blocked, because otherwise the view would never release its finger.</summary>
    public virtual void OnEndDrag(PointerEvent e)
    {
        m_ScrollViewParent.Live()?.OnEndDrag(e);
        if (e.Button == 0 && !FollowsOther(e))
            EndDrag();
    }

    RectTransform IReveals.View => viewRect;

    /// <summary>Arrows scroll by a notch, page keys by most of a view, Home and End to the ends. Returns false when the view can't move any further.</summary>
    public bool ScrollByKey(Key key)
    {
        if (!IsScrolledBy(key))
            return false;
        var axis = AxisOf(key);
        if (key is Key.Home or Key.End)
        {
            SetNormalizedPosition(key == Key.End == (axis == 0) ? 1 : 0, axis);
            return true;
        }

        var isLater = key is Key.Right or Key.Down or Key.PageDown;
        var length = key is Key.PageUp or Key.PageDown ? m_ViewBounds.Size[axis] * 0.9f : ScrollMotion.PointsPerNotch;
        var delta = Vector2.Zero;
        delta[axis] = isLater == (axis == 1) ? length : -length;
        UpdateBounds();
        var before = m_Content!.AnchoredPosition;
        SetContentAnchoredPosition(before + delta + CalculateOffset(delta));
        // A last bit that was out of sight doesn't count as a step.
        return Vector2.Distance(m_Content.AnchoredPosition, before) > ScrollMotion.PointsPerNotch / 4;
    }

    public bool IsScrolledBy(Key key) => IsActive && (AxisOf(key) == 0 ? m_Horizontal && HScrollingNeeded : m_Vertical && VScrollingNeeded);

    private int AxisOf(Key key) => key is Key.Left or Key.Right || key is not (Key.Up or Key.Down) && !m_Vertical ? 0 : 1;

    /// <summary>
    /// Returns whether scrolling can bring an item into view. False for lists that create rows on demand, so that Tab leaves them: they may have hundreds.
    /// </summary>
    public bool CanBring(RectTransform item)
    {
        if (m_Content == null || m_Content.GetComponent<VirtualLayout>() is not null)
            return false;
        UpdateBounds();
        var (box, view, isAway) = (ContentLayoutUtility.CalculateBounds(item, viewRect), viewRect.Rect, false);
        for (var axis = 0; axis < 2; axis++)
        {
            var middle = box.Center[axis];
            if (middle >= view.Min[axis] && middle <= view.Max[axis])
                continue;
            isAway = axis == 0 ? m_Horizontal : m_Vertical;
            if (!isAway || middle < m_ContentBounds.Min[axis] || middle > m_ContentBounds.Max[axis])
                return false;
        }
        return isAway;
    }

    /// <summary>Scrolls just far enough to show an item completely.</summary>
    public void Reveal(RectTransform item)
    {
        UpdateBounds();
        var (box, view, delta) = (ContentLayoutUtility.CalculateBounds(item, viewRect), viewRect.Rect, Vector2.Zero);
        for (var axis = 0; axis < 2; axis++)
        {
            if (axis == 0 ? m_Horizontal : m_Vertical)
            {
                var outlook = Math.Clamp((view.Size[axis] - box.Size[axis]) / 2, 0, Outlook);
                delta[axis] = Math.Min(view.Max[axis] - box.Max[axis] - outlook, 0) + Math.Max(view.Min[axis] - box.Min[axis] + outlook, 0);
            }
        }
        SetContentAnchoredPosition(m_Content!.AnchoredPosition + delta + CalculateOffset(delta));
    }

    /// <summary>Moves the content as far as its edges allow. Elastic content can pass them and springs back.</summary>
    internal void MoveBy(Vector2 delta)
    {
        var position = m_Content!.AnchoredPosition + delta;
        if (m_MovementType == MovementType.Clamped)
            position += CalculateOffset(delta);
        else if (m_MovementType == MovementType.Elastic)
            position += Stretch(CalculateOffset(delta));
        SetContentAnchoredPosition(position);
    }

    private bool FollowsOther(PointerEvent e) => m_Dragging && e.Pointer != dragPointer;

    private void EndDrag() => (m_Dragging, nestedScrollLockedAxis, accumulatedScrollDelta) = (false, -1, Vector2.Zero);

    /// <summary>Ends a drag for which no end event will come, also in the outer views that follow it.</summary>
    private void StopDragging()
    {
        if (!m_Dragging)
            return;
        EndDrag();
        if (CanScrollParent)
            m_ScrollViewParent!.StopDragging();
    }
}
