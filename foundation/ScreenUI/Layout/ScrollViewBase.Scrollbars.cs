/*
 * Links two optional scrollbars to the content and divides the room between them and the view. In
 * a layout pass, SetLayoutHorizontal sizes the view and SetLayoutVertical then fits the bars'
 * lengths to the result, both relying on the flags and sizes that UpdateCachedData stores. Between
 * layouts, Step hands the content's position to the bars and shows or hides them. A bar moved by
 * the user answers through the listeners, which lead to SetNormalizedPosition. Whether a bar is
 * needed is read from m_ContentBounds and m_ViewBounds, so these must be measured again after a
 * change of size.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

public enum ScrollbarVisibility
{
    Permanent = 0,

    /// <summary>Hidden while the whole content fits into the view.</summary>
    AutoHide = 1,

    /// <summary>Takes up space in the view only while it is shown. View and scrollbars must be children of the scroll view.</summary>
    AutoHideAndExpandViewport = 2,
}

public partial class ScrollViewBase
{
    [Authored] private Scrollbar? m_HorizontalScrollbar;
    [Authored] private Scrollbar? m_VerticalScrollbar;
    [Authored] private ScrollbarVisibility m_HorizontalScrollbarVisibility;
    [Authored] private ScrollbarVisibility m_VerticalScrollbarVisibility;
    [Authored] private float m_HorizontalScrollbarSpacing;
    [Authored] private float m_VerticalScrollbarSpacing;

    /// <summary>
    /// True only while the bar exists, its mode is AutoHideAndExpandViewport, and the view and the
    /// existing bars are direct children of the scroll view.
    /// </summary>
    private bool m_HSliderExpand;
    private bool m_VSliderExpand;
    private float m_HSliderHeight;
    private float m_VSliderWidth;

    public Scrollbar? horizontalScrollbar { get => m_HorizontalScrollbar; set => Replace(ref m_HorizontalScrollbar, value); }
    public Scrollbar? verticalScrollbar { get => m_VerticalScrollbar; set => Replace(ref m_VerticalScrollbar, value); }

    public ScrollbarVisibility horizontalScrollbarVisibility
    {
        get => m_HorizontalScrollbarVisibility;
        set
        {
            m_HorizontalScrollbarVisibility = value;
            SetDirtyCaching();
        }
    }

    public ScrollbarVisibility verticalScrollbarVisibility
    {
        get => m_VerticalScrollbarVisibility;
        set
        {
            m_VerticalScrollbarVisibility = value;
            SetDirtyCaching();
        }
    }

    public float horizontalScrollbarSpacing
    {
        get => m_HorizontalScrollbarSpacing;
        set
        {
            m_HorizontalScrollbarSpacing = value;
            SetDirty();
        }
    }

    public float verticalScrollbarSpacing
    {
        get => m_VerticalScrollbarSpacing;
        set
        {
            m_VerticalScrollbarSpacing = value;
            SetDirty();
        }
    }

    /// <summary>
    /// Compares the boxes last measured by UpdateBounds. The tolerance keeps rounding from calling
    /// up a bar: content of 300.005 in a view of 300 still fits.
    /// </summary>
    private bool HScrollingNeeded => m_ContentBounds.Width > m_ViewBounds.Width + 0.01f;
    private bool VScrollingNeeded => m_ContentBounds.Height > m_ViewBounds.Height + 0.01f;

    /// <summary>Gives the view the space that the scrollbars don't need. One bar may take up so much that it makes the other one necessary.</summary>
    public virtual void SetLayoutHorizontal()
    {
        UpdateCachedData();
        if (m_HSliderExpand || m_VSliderExpand)
        {
            // The view first fills the whole scroll view, so that the checks below start from the
            // room there is without bars.
            viewRect.AnchorMin = Vector2.Zero;
            viewRect.AnchorMax = Vector2.One;
            SetViewSize(Vector2.Zero);
        }
        // SetViewSize measures again, so the next check already sees the narrower view. With a
        // view of 300 by 300, content of 290 by 500 and a bar 20 wide, the width falls to 280, and
        // the horizontal bar becomes necessary too.
        if (m_VSliderExpand && VScrollingNeeded)
            SetViewSize(viewRect.SizeDelta with { X = -(m_VSliderWidth + m_VerticalScrollbarSpacing) });
        if (m_HSliderExpand && HScrollingNeeded)
            SetViewSize(viewRect.SizeDelta with { Y = -(m_HSliderHeight + m_HorizontalScrollbarSpacing) });
        // Covers the opposite case: the horizontal bar took height, and only that made the
        // vertical one necessary. X is still 0 then, because the first check gave no room to the
        // vertical bar.
        if (m_VSliderExpand && VScrollingNeeded && viewRect.SizeDelta is { X: 0, Y: < 0 })
            SetViewSize(viewRect.SizeDelta with { X = -(m_VSliderWidth + m_VerticalScrollbarSpacing) });
    }

    public virtual void SetLayoutVertical()
    {
        // The horizontal bar stops short of the vertical one and its spacing, or runs the full
        // width while no vertical scrolling is needed.
        if (m_VSliderExpand && m_HorizontalScrollbar != null)
            Stretch(m_HorizontalScrollbar.SceneObject.Rect, 0, VScrollingNeeded ? m_VerticalScrollbarSpacing + m_VSliderWidth : 0);
        if (m_HSliderExpand && m_VerticalScrollbar != null)
            Stretch(m_VerticalScrollbar.SceneObject.Rect, 1, HScrollingNeeded ? m_HorizontalScrollbarSpacing + m_HSliderHeight : 0);
        UpdateBounds();
    }

    [Wired]
    public void SetHorizontalNormalizedPosition(float value) => SetNormalizedPosition(value, 0);

    [Wired]
    public void SetVerticalNormalizedPosition(float value) => SetNormalizedPosition(value, 1);

    /// <summary>
    /// Rebuilds the content at once, because its size can depend on the view's, and then measures,
    /// so that the caller's next check doesn't use old boxes.
    /// </summary>
    private void SetViewSize(Vector2 delta)
    {
        // The anchored position keeps the view at the scroll view's upper left, whatever room the bars take below and to the right.
        var pivot = viewRect.Pivot;
        viewRect.SizeDelta = delta;
        // With a delta of -20 and a pivot of 0.5 on both axes, the position becomes (-10, 10): the
        // left and upper edges stay, and the right and lower ones move in by 20.
        viewRect.AnchoredPosition = new(delta.X * pivot.X, -delta.Y * (1 - pivot.Y));
        if (m_Content != null)
            Scheduler.RebuildNow(m_Content);
        UpdateBounds();
    }

    /// <summary>
    /// Spans the bar over its parent along one axis, less the room, which is left free at the right
    /// or the lower end. The other axis keeps its values.
    /// </summary>
    private static void Stretch(RectTransform bar, int axis, float room)
    {
        var (min, max, delta, position) = (bar.AnchorMin, bar.AnchorMax, bar.SizeDelta, bar.AnchoredPosition);
        (min[axis], max[axis], delta[axis]) = (0, 1, -room);
        position[axis] = axis == 0 ? -room * bar.Pivot.X : room * (1 - bar.Pivot.Y);
        (bar.AnchorMin, bar.AnchorMax, bar.SizeDelta, bar.AnchoredPosition) = (min, max, delta, position);
    }

    private void UpdateCachedData()
    {
        // A missing bar counts as a child. If the scroll view's own rectangle is the view, the
        // test fails, so SetLayoutHorizontal doesn't resize the scroll view itself.
        var areAllChildren = IsChild(viewRect) && IsChild(m_HorizontalScrollbar) && IsChild(m_VerticalScrollbar);
        m_HSliderExpand = areAllChildren && m_HorizontalScrollbar != null && m_HorizontalScrollbarVisibility == ScrollbarVisibility.AutoHideAndExpandViewport;
        m_VSliderExpand = areAllChildren && m_VerticalScrollbar != null && m_VerticalScrollbarVisibility == ScrollbarVisibility.AutoHideAndExpandViewport;
        m_HSliderHeight = m_HorizontalScrollbar == null ? 0 : m_HorizontalScrollbar.SceneObject.Rect.Height;
        m_VSliderWidth = m_VerticalScrollbar == null ? 0 : m_VerticalScrollbar.SceneObject.Rect.Width;
    }

    private bool IsChild(Component? part) => part == null || ReferenceEquals(part.Transform.Parent, Transform);

    private void UpdateScrollbars(Vector2 offset)
    {
        Update(m_HorizontalScrollbar, 0, offset);
        Update(m_VerticalScrollbar, 1, offset);
    }

    private void Update(Scrollbar? bar, int axis, Vector2 offset)
    {
        if (bar == null)
            return;
        var length = m_ContentBounds.Size[axis];
        // The handle shows the visible share and shrinks while the content is pulled past an edge:
        // a view of 300 over content of 1000 gives 0.3, and 0.2 when pulled 100 too far. Content
        // without length gives a full handle.
        bar.Size = length > 0 ? Math.Clamp((m_ViewBounds.Size[axis] - MathF.Abs(offset[axis])) / length, 0, 1) : 1;
        // Raising the bar's event here would lead back through the listeners into
        // SetNormalizedPosition, which can stop the gliding.
        bar.SetValueWithoutNotify(GetNormalizedPosition(axis));
    }

    private void UpdateScrollbarVisibility()
    {
        Show(m_HorizontalScrollbar, m_HorizontalScrollbarVisibility == ScrollbarVisibility.Permanent ? m_Horizontal : HScrollingNeeded);
        Show(m_VerticalScrollbar, m_VerticalScrollbarVisibility == ScrollbarVisibility.Permanent ? m_Vertical : VScrollingNeeded);
    }

    private static void Show(Scrollbar? bar, bool isShown)
    {
        if (bar != null)
            bar.SceneObject.SetActive(isShown);
    }

    private void Replace(ref Scrollbar? bar, Scrollbar? value)
    {
        // Must come before the assignment, because afterwards the old bar can't be reached and
        // would go on moving the content. Both bars are released and connected again, so neither
        // gets a second listener.
        StopListeningToScrollbars();
        bar = value;
        // A view that isn't running connects its bars in OnEnabled.
        if (IsRunning)
            ListenToScrollbars();
        SetDirtyCaching();
    }

    private void ListenToScrollbars()
    {
        if (m_HorizontalScrollbar != null)
            m_HorizontalScrollbar.OnValueChanged.AddListener(SetHorizontalNormalizedPosition);
        if (m_VerticalScrollbar != null)
            m_VerticalScrollbar.OnValueChanged.AddListener(SetVerticalNormalizedPosition);
    }

    private void StopListeningToScrollbars()
    {
        if (m_HorizontalScrollbar != null)
            m_HorizontalScrollbar.OnValueChanged.RemoveListener(SetHorizontalNormalizedPosition);
        if (m_VerticalScrollbar != null)
            m_VerticalScrollbar.OnValueChanged.RemoveListener(SetVerticalNormalizedPosition);
    }
}
