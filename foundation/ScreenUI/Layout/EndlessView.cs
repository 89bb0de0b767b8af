using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The base of endless lists: rows are numbered from minus to plus infinity, and their providers map them to their items.
/// The content is as large as the view and moves along one axis. The view handles drags, the wheel and keys itself.
/// </summary>
public abstract class EndlessView : Component, IContentLayout, ISizeReporter, ISelfPlacer, IKeyScrolled,
    IInitializePotentialDrag, IBeginDrag, IDrag, IEndDrag, IScroll
{
    [Authored] private RectTransform m_Content = null!;
    [Authored] private bool m_Horizontal = true;

    /// <summary>The approximate number of seconds in which the content returns to a place of rest.</summary>
    [Authored] private float m_Elasticity = 0.1f;
    [Authored] private bool m_Inertia = true;
    [Authored] private float m_DecelerationRate = 0.135f;
    [Authored] private float m_ScrollSensitivity = 1;
    [Authored] private RectTransform? m_Viewport;

    private float m_Velocity;
    private float prevPosition;
    private float prevLength;
    private Vector2 pointerStart;

    /// <summary>Of several fingers, the content follows the last one that began to drag.</summary>
    private int dragPointer;
    private Camera? dragCamera;
    private bool scrolling;
    private bool rebuild = true;
    private IDisposable? frame;

    protected EndlessView() => Cells = new(this);

    public RectTransform content { get => m_Content; set => m_Content = value; }
    public bool horizontal { get => m_Horizontal; set => m_Horizontal = value; }
    public float elasticity { get => m_Elasticity; set => m_Elasticity = value; }
    public bool inertia { get => m_Inertia; set => m_Inertia = value; }
    public float decelerationRate { get => m_DecelerationRate; set => m_DecelerationRate = value; }
    public float scrollSensitivity { get => m_ScrollSensitivity; set => m_ScrollSensitivity = value; }

    public RectTransform? viewport
    {
        get => m_Viewport;
        set
        {
            m_Viewport = value;
            MarkLayout();
        }
    }

    public OnRebuildBeginDelegate? OnRebuildBegin { get; set; }
    public OnRebuildEndDelegate? OnRebuildEnd { get; set; }

    /// <summary>0 horizontal, 1 vertical.</summary>
    public int Axis => m_Horizontal ? 0 : 1;
    public bool Dragging { get; private protected set; }
    public bool Scrolling => scrolling;
    public Vector2 DragContentStartPosition { get; set; }
    public Vector2 velocity { get => AlongAxis(m_Velocity); set => m_Velocity = value[Axis]; }

    public RectTransform RectTransform => SceneObject.Rect;
    public IContentProvider? ContentProvider { get => Cells.Provider; set => Cells.Provider = value; }
    public bool IsMarkedForRebuild => rebuild;
    public int LayoutPriority => -1;

    /// <summary>The number of the provider's items.</summary>
    protected int Count { get; private set; }

    public abstract (int First, int End) ViewIndexRange { get; }

    /// <summary>How far the content has moved towards later rows.</summary>
    protected float Travel
    {
        get
        {
            var (view, content) = ScrollMotion.Measure(ViewRect, m_Content);
            return m_Horizontal ? view.X - content.X : content.YMax - view.YMax;
        }
    }

    protected float ViewLength => ViewRect.Size[Axis];

    private protected LiveCells Cells { get; }

    private RectTransform ViewRect => m_Viewport == null ? SceneObject.Rect : m_Viewport;

    protected float Position => m_Content.AnchoredPosition[Axis];

    /// <summary>Returns a remainder that is never negative. For a divisor of 0, returns the value itself.</summary>
    public static int Mod(int x, int m) => m switch
    {
        0 => x,
        -1 => 0,
        _ => x % m is < 0 and var rest ? rest + Math.Abs(m) : x % m,
    };

    /// <summary>Also returns negative rows, so -1 can't mean that there is none.</summary>
    /// The object is no live cell of this list.
    public int IndexOf(RectTransform? item) =>
        Cells.TryGetRow(item, out var row) ? row : throw new KeyNotFoundException($"{item} is no live cell of {this}.");

    public RectTransform? ElementAt(int index) => Cells.At(index);

    /// <summary>Measured from the content's left and top edges, y downwards.</summary>
    public abstract Rect RectAt(int index);

    public void MarkForRebuild() => rebuild = true;

    public void MarkVisibleIndexForUpdate(int index)
    {
        // An item may be in view several times, and callers know only the item's index.
        foreach (var row in Cells.Rows)
        {
            if (row == index || Mod(row, Count) == index)
                Cells.Mark(row);
        }
    }

    public void MarkAllVisibleIndexesForUpdate() => Cells.MarkAll();

    public virtual void StopMovement() => m_Velocity = 0;

    public virtual void OnInitializePotentialDrag(PointerEvent e)
    {
        if (e.Button == 0)
            m_Velocity = 0;
    }

    public virtual void OnBeginDrag(PointerEvent e)
    {
        if (e.Button != 0 || !TakesDrags)
            return;
        dragCamera = e.PressCamera;
        // Counts from the position of the press, because a quick swipe is half over when it is recognised.
        ScreenMapping.TryToLocal(ViewRect, dragCamera, e.PressPosition, out pointerStart);
        DragContentStartPosition = m_Content.AnchoredPosition;
        (Dragging, dragPointer) = (true, e.Pointer);
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (!Dragging || e.Pointer != dragPointer || e.Button != 0 || !ScreenMapping.TryToLocal(ViewRect, dragCamera, e.Position, out var pointer))
            return;
        var delta = pointer[Axis] - pointerStart[Axis];
        MoveTo(Hold(DragContentStartPosition[Axis] + delta));
        OnDragged(m_Horizontal ? -delta : delta);
    }

    public virtual void OnEndDrag(PointerEvent e)
    {
        if (e.Button == 0 && e.Pointer == dragPointer)
            Dragging = false;
    }

    public virtual void OnScroll(PointerEvent e)
    {
        var delta = ScrollMotion.WheelDelta(e.ScrollDelta, m_Horizontal, !m_Horizontal)[Axis] / ScrollMotion.PointsPerNotch;
        if (delta == 0)
            return;
        scrolling = true;
        OnWheel((m_Horizontal ? -delta : delta) * m_ScrollSensitivity);
    }

    public bool ScrollByKey(Key key)
    {
        var step = key switch
        {
            Key.Left when m_Horizontal => -1,
            Key.Right when m_Horizontal => 1,
            Key.Up when !m_Horizontal => -1,
            Key.Down when !m_Horizontal => 1,
            _ => 0,
        };
        if (step == 0 || Count == 0)
            return false;
        OnWheel(step);
        return true;
    }

    public void CalculateLayoutInputHorizontal() { }

    public void CalculateLayoutInputVertical() { }

    public LayoutSize GetSize(int axis) => LayoutSize.Unset;

    /// <summary>Makes the viewport fill the component's rectangle.</summary>
    public void SetLayoutHorizontal()
    {
        if (m_Viewport != null && m_Viewport != SceneObject.Rect)
            m_Viewport.Stretch();
    }

    public virtual void SetLayoutVertical()
    {
        for (var i = 0; i < Cells.Count; i++)
            PlaceCell(Cells.Cells[i], Cells.Rows[i]);
    }

    protected virtual bool TakesDrags => IsRunning;

    /// <summary>The distance that the content must move to rest; at 0, it may glide.</summary>
    protected abstract float RestOffset { get; }

    /// <summary>Called with the distance dragged since the press, towards later rows.</summary>
    protected virtual void OnDragged(float distance) { }

    /// <summary>Called with the notches of the wheel towards later rows.</summary>
    protected abstract void OnWheel(float notches);

    protected virtual void OnCounted(int former) { }

    /// <summary>Called after the content has moved and the cells are in place.</summary>
    protected virtual void OnFrame(bool hasMoved) { }

    /// <summary>Returns the position that the content may take when a finger or the wheel moves it.</summary>
    protected virtual float Hold(float position) => position;

    protected void MoveTo(float position)
    {
        var at = m_Content.AnchoredPosition;
        at[Axis] = position;
        m_Content.AnchoredPosition = at;
    }

    /// <summary>Returns the content's coordinate at which the start of the view shows a position in the list.</summary>
    protected float PositionAt(float travel) => Position + (m_Horizontal ? Travel - travel : travel - Travel);

    protected override void OnEnabled()
    {
        MarkLayout();
        Host.Part<ScrollKeys>();
        frame = Host.On(FrameStep.Lists, Step);
    }

    protected override void OnDisabled()
    {
        frame?.Dispose();
        (Dragging, scrolling, m_Velocity) = (false, false, 0);
        Host.Part<CanvasScheduler>().Mark(SceneObject.Rect);
    }

    protected override void OnRectChanged() => MarkLayout();

    protected void MarkLayout()
    {
        if (IsRunning)
            Host.Part<CanvasScheduler>().Mark(SceneObject.Rect);
    }

    private Vector2 AlongAxis(float value) => m_Horizontal ? new(value, 0) : new(0, value);

    private void Step()
    {
        if (m_Content == null)
            return;
        Host.Part<CanvasScheduler>().UpdateAllNow();
        Move(Host.Time.UnscaledDelta);
        scrolling = false;
        var hasMoved = Position != prevPosition || ViewLength != prevLength;
        (prevPosition, prevLength) = (Position, ViewLength);
        BuildElements();
        OnFrame(hasMoved);
    }

    private void Move(float dt)
    {
        if (dt <= 0)
            return;
        if (Dragging)
        {
            if (m_Inertia)
                m_Velocity = ScrollMotion.FollowSpeed(AlongAxis(m_Velocity), AlongAxis(Position - prevPosition), dt)[Axis];
            return;
        }

        var offset = RestOffset;
        if (MathF.Abs(offset) > 0.001f)
        {
            var position = ScrollMotion.SmoothDamp(Position, Position + offset, ref m_Velocity, m_Elasticity * (scrolling ? 3 : 1), dt);
            m_Velocity = ScrollMotion.CutOff(m_Velocity);
            MoveTo(position);
        }
        else if (m_Velocity != 0)
        {
            m_Velocity = m_Inertia ? ScrollMotion.CutOff(m_Velocity * MathF.Pow(m_DecelerationRate, dt)) : 0;
            MoveTo(Position + m_Velocity * dt);
        }
    }

    private void BuildElements()
    {
        if (!Cells.HasProvider)
            return;
        var isRebuild = rebuild;
        rebuild = false;
        if (isRebuild)
        {
            Cells.BeginRebuild();
            OnRebuildBegin?.Invoke();
        }

        var former = Count;
        Count = Cells.AskCount();
        OnCounted(former);
        var (first, end) = Count > 0 ? ViewIndexRange : (0, 0);
        Cells.Release(first, end, isRebuild || former != Count);
        if (former != Count)
            Cells.MarkAll();
        for (var row = first; row < end; row++)
        {
            if (Cells.Has(row) || Cells.Insert(row, m_Content) is not { } cell)
                continue;
            PlaceCell(cell, row);
            ContentLayoutUtility.SetActiveOrEnableCanvasOptimization(cell);
            Cells.Fill(row);
        }
        Cells.FillMarked();
        if (isRebuild)
            OnRebuildEnd?.Invoke();
    }

    private void PlaceCell(RectTransform cell, int row)
    {
        var rect = RectAt(row);
        cell.SetInsetAndSizeFromParentEdge(Edge.Left, rect.X, rect.Width);
        cell.SetInsetAndSizeFromParentEdge(Edge.Top, rect.Y, rect.Height);
    }
}
