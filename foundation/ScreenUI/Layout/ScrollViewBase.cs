/*
 * Measures the content against the view and moves it by setting its anchored position. OnEnabled
 * hooks Step into the frame and registers with the scheduler, whose Rebuild takes the first
 * measurements after layout. From then on, input and code move the content, while Step adds
 * gliding and springing back, compares the result with the state it last stored, and on a
 * difference updates the scrollbars and raises the event. These paths share m_ViewBounds and
 * m_ContentBounds, which are valid only until something moves or changes size, so UpdateBounds has
 * to run before they are used.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

public enum MovementType
{
    /// <summary>
    /// There are no edges: CalculateOffset returns zero.
    /// </summary>
    Unrestricted = 0,

    /// <summary>Can be moved beyond the edges, and springs back.</summary>
    Elastic = 1,
    /// <summary>
    /// A movement that would pass an edge is cut back before the content is placed.
    /// </summary>
    Clamped = 2,
}

/// <summary>
/// Moves a content within a viewport: by finger or mouse, by the wheel, by scrollbars, by keys (see <see cref="ScrollKeys"/>) and from code.
/// The normalised position is 0 at the left and the lower end.
/// </summary>
public partial class ScrollViewBase : Component, ICanvasParticipant, ISizeReporter, IChildPlacer,
    IInitializePotentialDrag, IBeginDrag, IDrag, IEndDrag, IScroll, IKeyScrolled, IReveals, ISharedScrollHandler
{
    [Authored] private RectTransform? m_Content;
    [Authored] private bool m_Horizontal = true;
    [Authored] private bool m_Vertical = true;
    [Authored] private MovementType m_MovementType = MovementType.Elastic;
    /// <summary>
    /// Passed to SmoothDamp as its time, so a smaller value springs back faster.
    /// </summary>
    [Authored] private float m_Elasticity = 0.1f;
    [Authored] private bool m_Inertia = true;
    [Authored] private float m_DecelerationRate = 0.135f;
    [Authored] private float m_ScrollSensitivity = 1;
    [Authored] private RectTransform? m_Viewport;
    [Authored] private WiredEvent<Vector2> m_OnValueChanged = new();

    private RectTransform? m_ViewRect;
    private Rect m_ContentBounds;
    private Rect m_ViewBounds;
    /// <summary>
    /// The boxes and the position as of the last layout or the last change that Step reported. Step
    /// finds changes by comparing with them.
    /// </summary>
    private Rect m_PrevContentBounds;
    private Rect m_PrevViewBounds;
    private Vector2 m_PrevPosition;
    /// <summary>
    /// In points per second, since Glide multiplies it by the frame's time.
    /// </summary>
    private Vector2 m_Velocity;
    /// <summary>
    /// False from disabling until the next layout has finished. Until then, EnsureLayoutHasRebuilt
    /// forces a layout before positions are worked out.
    /// </summary>
    private bool m_HasRebuiltLayout;
    private IDisposable? step;

    public RectTransform? content { get => m_Content; set => m_Content = value; }
    public MovementType movementType { get => m_MovementType; set => m_MovementType = value; }
    public float elasticity { get => m_Elasticity; set => m_Elasticity = value; }
    public bool inertia { get => m_Inertia; set => m_Inertia = value; }

    /// <summary>The part of its speed that a gliding content keeps after a second.</summary>
    public float decelerationRate { get => m_DecelerationRate; set => m_DecelerationRate = value; }
    public float scrollSensitivity { get => m_ScrollSensitivity; set => m_ScrollSensitivity = value; }
    public WiredEvent<Vector2> onValueChanged => m_OnValueChanged;

    public bool horizontal
    {
        get => m_Horizontal;
        set
        {
            m_Horizontal = value;
            UpdateSharedScrollAxis();
        }
    }

    public bool vertical
    {
        get => m_Vertical;
        set
        {
            m_Vertical = value;
            UpdateSharedScrollAxis();
        }
    }

    /// <summary>If null, the scroll view's own rectangle is the viewport.</summary>
    public RectTransform? viewport
    {
        get => m_Viewport;
        set
        {
            m_Viewport = value;
            SetDirtyCaching();
        }
    }

    public Vector2 velocity { get => m_Velocity; set => m_Velocity = value; }
    public Rect ContentBounds => m_ContentBounds;
    public Rect ViewBounds => m_ViewBounds;

    public Vector2 normalizedPosition
    {
        get => new(horizontalNormalizedPosition, verticalNormalizedPosition);
        set
        {
            SetNormalizedPosition(value.X, 0);
            SetNormalizedPosition(value.Y, 1);
        }
    }

    public float horizontalNormalizedPosition { get => GetNormalizedPosition(0); set => SetNormalizedPosition(value, 0); }
    public float verticalNormalizedPosition { get => GetNormalizedPosition(1); set => SetNormalizedPosition(value, 1); }

    public int LayoutPriority => -1;

    /// <summary>The size of the visible part.</summary>
    internal Vector2 Room => viewRect.Size;

    /// <summary>
    /// Chosen on first use and kept until SetDirtyCaching clears it, so a new viewport must be set
    /// through the property, not the field.
    /// </summary>
    protected RectTransform viewRect => m_ViewRect ??= m_Viewport == null ? SceneObject.Rect : m_Viewport;

    private CanvasScheduler Scheduler => Host.Part<CanvasScheduler>();

    private bool IsActive => IsRunning && m_Content != null;

    public virtual void StopMovement() => m_Velocity = Vector2.Zero;

    /// <summary>For a list whose content is replaced, for example by that of another tab.</summary>
    [Wired]
    public void ScrollToStart()
    {
        StopMovement();
        // The vertical start is 1, because 0 is the lower end.
        normalizedPosition = new(0, 1);
    }

    /// <summary>Puts the content's start at a distance from the view's start, without updating the layout first.</summary>
    public void JumpTo(float inset)
    {
        if (m_Horizontal && m_Vertical)
            throw new InvalidOperationException("Can't determine scroll direction");
        // Only the position changes. The stored boxes are out of date until the next UpdateBounds,
        // and the velocity stays.
        if (m_Content != null)
            m_Content.AnchoredPosition = m_Horizontal ? m_Content.AnchoredPosition with { X = -inset } : m_Content.AnchoredPosition with { Y = -inset };
    }

    /// <summary>Returns the current boxes of content and view, both in the view's space.</summary>
    public void GetContentAndView(out Rect content, out Rect view)
    {
        UpdateBounds();
        (content, view) = (m_ContentBounds, m_ViewBounds);
    }

    /// <summary>
    /// Moves the content when rows before the view turn out longer or shorter than estimated, so that the visible rows stay in their places.
    /// Drags and gliding go on undisturbed.
    /// </summary>
    public void ShiftContent(Vector2 by)
    {
        if (m_Content == null)
            return;
        m_Content.AnchoredPosition += by;
        // OnDrag places the content relative to this start, so without the shift a running drag
        // would undo the correction.
        m_ContentStartPosition += by;
        // Without this, Step would take the shift for a movement of the finger: 30 points within a
        // sixtieth of a second would count as 1800 points per second.
        m_PrevPosition += by;
        UpdateBounds();
    }

    public virtual void SetNormalizedPosition(float value, int axis)
    {
        if (axis is not (0 or 1))
            throw new IndexOutOfRangeException("Invalid Vector2 index!");
        if (m_Content == null)
            return;
        // Before the first layout, the sizes measured below could still be wrong.
        EnsureLayoutHasRebuilt();
        UpdateBounds();
        var hidden = m_ContentBounds.Size[axis] - m_ViewBounds.Size[axis];
        var position = m_Content.AnchoredPosition;
        // Puts the content's lower or left end at the view's, less the given share of the hidden
        // length. For a view of 300 from 0, content of 1000 from -200, position 50 and value 0.5,
        // 700 are hidden and the target is 50 + 0 - 350 + 200 = -100, which brings the content's
        // end to -350.
        var target = position[axis] + m_ViewBounds.Min[axis] - value * hidden - m_ContentBounds.Min[axis];
        // A position that is already right also leaves the velocity alone.
        if (MathF.Abs(position[axis] - target) <= 0.01f)
            return;
        position[axis] = target;
        m_Content.AnchoredPosition = position;
        // Stops the gliding on this axis only; otherwise it would carry the content away from the
        // target.
        m_Velocity[axis] = 0;
        UpdateBounds();
    }

    /// <summary>Returns how far the content, after a movement by a delta, would have to move back to stay within its limits.</summary>
    public Vector2 CalculateOffset(Vector2 delta)
    {
        var offset = Vector2.Zero;
        if (m_MovementType == MovementType.Unrestricted)
            return offset;

        // Shifts the measured boxes instead of the content, so a movement can be checked before it
        // is made.
        var (min, max) = (m_ContentBounds.Min + delta, m_ContentBounds.Max + delta);
        if (m_Horizontal)
        {
            // If the content has come in from both sides, the left gap is closed. For a view from
            // 0 and content from -20, a delta of 50 puts the left edge at 30, and the offset is
            // -30.
            if (m_ViewBounds.X - min.X < -0.001f)
                offset.X = m_ViewBounds.X - min.X;
            else if (m_ViewBounds.XMax - max.X > 0.001f)
                offset.X = m_ViewBounds.XMax - max.X;
        }
        if (m_Vertical)
        {
            // Here the upper edge goes first, as vertical content starts at the top.
            if (m_ViewBounds.YMax - max.Y > 0.001f)
                offset.Y = m_ViewBounds.YMax - max.Y;
            else if (m_ViewBounds.Y - min.Y < -0.001f)
                offset.Y = m_ViewBounds.Y - min.Y;
        }
        return offset;
    }

    public virtual void Rebuild(CanvasStep step)
    {
        switch (step)
        {
            case CanvasStep.BeforeLayout:
                UpdateCachedData();
                break;
            case CanvasStep.AfterLayout:
                UpdateBounds();
                UpdateScrollbars(Vector2.Zero);
                // The layout's own changes become the new basis, so Step doesn't report them or
                // request yet another layout because of them.
                UpdatePrevData();
                m_HasRebuiltLayout = true;
                break;
        }
    }

    public virtual void LayoutComplete() { }

    public virtual void GraphicUpdateComplete() { }

    public virtual void CalculateLayoutInputHorizontal() { }

    public virtual void CalculateLayoutInputVertical() { }

    /// <summary>Requests no size, because scrolled content fits into a view of any size.</summary>
    public LayoutSize GetSize(int axis) => LayoutSize.Unset;

    protected override void OnEnabled()
    {
        ListenToScrollbars();
        step = Host.On(FrameStep.Scroll, Step);
        Host.Part<ScrollKeys>();
        Scheduler.Register(this);
        SetDirty();
        AttachSelfToParentScrollViewIfNeeded();
    }

    protected override void OnDisabled()
    {
        step?.Dispose();
        Scheduler.Unregister(this);
        StopListeningToScrollbars();
        // Has to precede the detaching, which clears m_ScrollViewParent, the way to the outer
        // views that follow the drag.
        StopDragging();
        (m_Scrolling, m_HasRebuiltLayout, m_Velocity) = (false, false, Vector2.Zero);
        Scheduler.Mark(SceneObject.Rect);
        DetachSelfToParentScrollViewIfNeeded();
    }

    protected override void OnRectChanged() => SetDirty();

    /// <summary>
    /// Leaves the outer view before the move, since the new place may lie in another scroll view or
    /// in none. OnParentChanged then looks for it.
    /// </summary>
    protected override void OnParentChanging() => DetachSelfToParentScrollViewIfNeeded();

    protected override void OnParentChanged()
    {
        // A view that isn't running attaches itself in OnEnabled.
        if (IsRunning)
            AttachSelfToParentScrollViewIfNeeded();
    }

    protected override void OnDestroyed() => SharedScroll?.OnDestroy();

    protected virtual void SetContentAnchoredPosition(Vector2 position)
    {
        var current = m_Content!.AnchoredPosition;
        // An axis that can't scroll keeps its value, so callers may pass a movement on both axes.
        position = new(m_Horizontal ? position.X : current.X, m_Vertical ? position.Y : current.Y);
        if ((position - current).LengthSquared() < ScrollMotion.Nothing)
            return;
        m_Content.AnchoredPosition = position;
        UpdateBounds();
    }

    protected void SetDirty()
    {
        if (IsActive)
            Scheduler.Mark(SceneObject.Rect);
    }

    protected void SetDirtyCaching()
    {
        // Cleared even while inactive, so that the next use picks the current viewport.
        m_ViewRect = null;
        if (!IsActive)
            return;
        // Registering makes Rebuild run again, which renews the cached scrollbar data. SetDirty
        // only marks the layout.
        Scheduler.Register(this);
        Scheduler.Mark(SceneObject.Rect);
    }

    private void EnsureLayoutHasRebuilt()
    {
        // During a rebuild, another one can't be started from within, so the caller works with
        // what has been laid out so far.
        if (!m_HasRebuiltLayout && !Scheduler.IsRebuilding)
            Scheduler.UpdateAllNow();
    }

    private void UpdateBounds() => (m_ViewBounds, m_ContentBounds) = ScrollMotion.Measure(viewRect, m_Content);

    private void UpdatePrevData() =>
        (m_PrevPosition, m_PrevViewBounds, m_PrevContentBounds) = (m_Content == null ? Vector2.Zero : m_Content.AnchoredPosition,
            m_ViewBounds, m_ContentBounds);

    /// <summary>Moves the content for one frame of gliding or springing back, then updates the scrollbars and raises the event.</summary>
    private void Step()
    {
        if (m_Content == null)
            return;
        EnsureLayoutHasRebuilt();
        UpdateBounds();
        // Unscaled time lets the content move on while the game's time is slowed or stopped.
        var dt = Host.Time.UnscaledDelta;
        var offset = CalculateOffset(Vector2.Zero);
        if (dt > 0)
        {
            if (!m_Dragging && (offset.LengthSquared() >= ScrollMotion.Nothing || m_Velocity.LengthSquared() >= ScrollMotion.Nothing))
                offset = Glide(offset, dt);
            // Keeps the finger's speed up to date, so that the content glides on with it after
            // release. It needs the previous position and so comes before UpdatePrevData.
            if (m_Dragging && m_Inertia)
                m_Velocity = ScrollMotion.FollowSpeed(m_Velocity, m_Content.AnchoredPosition - m_PrevPosition, dt);
        }

        if (ScrollMotion.Differs(m_ViewBounds, m_PrevViewBounds) || ScrollMotion.Differs(m_ContentBounds, m_PrevContentBounds)
            || (m_Content.AnchoredPosition - m_PrevPosition).LengthSquared() >= ScrollMotion.Nothing)
        {
            // Bars that take up space in the view may no longer be needed, or may have become necessary.
            if ((m_HSliderExpand || m_VSliderExpand) && m_ContentBounds.Size != m_PrevContentBounds.Size)
                SetDirty();
            UpdateScrollbars(offset);
            m_OnValueChanged.Invoke(normalizedPosition);
            // Stored after the event, so that a position set by a listener isn't reported again in
            // the next frame.
            UpdatePrevData();
        }
        // Outside the condition, because a bar's mode or a scroll direction can change without any
        // movement.
        UpdateScrollbarVisibility();
        // Cleared only now, because Glide reads it during this step.
        m_Scrolling = false;
    }

    /// <summary>
    /// Advances both axes by one frame and returns the offset for the scrollbars. In clamped mode
    /// this is the part of the movement that was cut off, otherwise the offset passed in.
    /// </summary>
    private Vector2 Glide(Vector2 offset, float dt)
    {
        var position = m_Content!.AnchoredPosition;
        for (var axis = 0; axis < 2; axis++)
        {
            var velocity = m_Velocity[axis];
            if (m_MovementType == MovementType.Elastic && offset[axis] != 0)
            {
                // Springs towards the edge and takes over the present speed. While the wheel
                // turns, the time is tripled, so the spring works less against it.
                position[axis] = ScrollMotion.SmoothDamp(position[axis], position[axis] + offset[axis], ref velocity, m_Elasticity * (m_Scrolling ? 3 : 1), dt);
                velocity = ScrollMotion.CutOff(velocity);
            }
            else if (m_Inertia)
            {
                // The power makes the slowing independent of the frame rate: with a rate of 0.135,
                // a speed of 1000 falls to about 367 after half a second and to 135 after a whole
                // one, however many frames that takes.
                velocity = ScrollMotion.CutOff(velocity * MathF.Pow(m_DecelerationRate, dt));
                position[axis] += velocity * dt;
            }
            else
            {
                velocity = 0;
            }
            m_Velocity[axis] = velocity;
        }

        if (m_MovementType == MovementType.Clamped)
        {
            // Checked before the content is placed, so it doesn't appear beyond the edge even for
            // one frame.
            offset = CalculateOffset(position - m_Content.AnchoredPosition);
            position += offset;
        }
        SetContentAnchoredPosition(position);
        return offset;
    }

    private float GetNormalizedPosition(int axis)
    {
        UpdateBounds();
        var hidden = m_ContentBounds.Size[axis] - m_ViewBounds.Size[axis];
        var moved = m_ViewBounds.Min[axis] - m_ContentBounds.Min[axis];
        // Reverses SetNormalizedPosition: 350 moved of 700 hidden gives 0.5. Beyond an edge, the
        // result lies outside 0 to 1. If practically nothing is hidden, there is no division, and
        // the result is 1 or 0 depending on whether the content reaches below or left of the
        // view's end.
        return hidden > 1e-6f * m_ContentBounds.Size[axis] ? moved / hidden : moved > 0 ? 1 : 0;
    }
}
