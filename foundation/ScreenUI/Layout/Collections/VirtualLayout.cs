using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The base of the layouts on the content of a scroll view that keep cells only for the rows in view.
/// They work after the scroll views have moved and before the canvas is laid out, so that no edge is ever empty.
/// </summary>
public abstract partial class VirtualLayout : LayoutGroupViewBase, IContentLayout, IKeyScrolled, IPassedByTab
{
    private const int PassesUntilMistake = 60;

    [Authored] private LayoutAxis m_Direction = LayoutAxis.Vertical;
    private bool rebuild = true;
    private bool isInPass;
    private int passesWithoutRoom;
    private IDisposable? pass;

    protected VirtualLayout() => Cells = new(this);

    /// <summary>The axis along which the rows follow each other.</summary>
    public LayoutAxis Direction { get => m_Direction; set => SetProperty(ref m_Direction, value); }

    public OnRebuildBeginDelegate? OnRebuildBegin { get; set; }
    public OnRebuildEndDelegate? OnRebuildEnd { get; set; }

    public IContentProvider? ContentProvider
    {
        get => Cells.Provider;
        set
        {
            Cells.Provider = value;
            rebuild = true;
            SetDirty();
        }
    }

    public bool IsMarkedForRebuild => rebuild;

    /// <summary>Number of live cells.</summary>
    public int VisibleCount => Cells.Count;

    public abstract (int First, int End) ViewIndexRange { get; }

    private protected LiveCells Cells { get; }

    private protected int Main => (int)m_Direction;

    private protected int Cross => 1 - (int)m_Direction;

    private protected virtual string NoScrollView => "No scroll view parent";

    public int IndexOf(RectTransform? item) => Cells.RowOf(item);

    public RectTransform? ElementAt(int index) => Cells.At(index);

    public abstract Rect RectAt(int index);

    public void MarkForRebuild() => rebuild = true;

    public void MarkVisibleIndexForUpdate(int index) => Cells.Mark(index);

    public void MarkAllVisibleIndexesForUpdate() => Cells.MarkAll();

    /// <summary>
    /// One element pass: counts, gives back what left the view, fills the gaps, refreshes what was marked.
    /// What a cell asks for while it is filled waits for the next one.
    /// </summary>
    private protected void RunPass()
    {
        if (isInPass || !Cells.HasProvider)
            return;
        isInPass = true;
        try
        {
            // What changed in this frame is laid out first, so that cells are measured as they are now.
            Scheduler.UpdateAllNow();
            var isRebuild = rebuild;
            rebuild = false;
            if (isRebuild)
            {
                Cells.BeginRebuild();
                OnRebuildBegin?.Invoke();
            }
            BuildElements(isRebuild);
            NoteMissingRoom();
            if (isRebuild)
                OnRebuildEnd?.Invoke();
        }
        finally
        {
            isInPass = false;
        }
    }

    /// <summary>Brings the cells of what is in view now, without waiting for the frame's own pass.</summary>
    internal void ShowCells() => RunPass();

    private protected abstract void BuildElements(bool isRebuild);

    /// <summary>A list may be folded for a moment. One that stays without room is a mistake that looks like an empty list.</summary>
    private void NoteMissingRoom()
    {
        if (!Transform.TryGetAncestor<ScrollViewBase>(out var scroll) || scroll.Room[Main] >= 1 || Cells.AskCount() == 0)
            passesWithoutRoom = 0;
        else if (++passesWithoutRoom == PassesUntilMistake)
            Host.Part<TemplateMistakes>().Tell(scroll, $"has rows and no {(Main == 0 ? "width" : "height")} to show one in: give it a size, or in a {(Main == 0 ? "row flexibleWidth" : "column flexibleHeight")}=\"1\" in its LayoutElement");
    }

    /// <summary>Cells may have another size afterwards, so this comes before the rows in view are looked for.</summary>
    private protected int FillMarked()
    {
        var filled = Cells.FillMarked();
        if (filled > 0)
            Scheduler.UpdateAllNow();
        return filled;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        pass = Host.On(FrameStep.Lists, RunPass);
    }

    protected override void OnDisabled()
    {
        pass?.Dispose();
        base.OnDisabled();
    }

    /// <summary>Inside a rebuild the sweep comes by anyway.</summary>
    protected override void OnRectChanged()
    {
        if (!Scheduler.IsRebuilding)
            base.OnRectChanged();
    }

    /// <summary>Cells come and go by the layout's own doing; it asks for a new layout itself.</summary>
    protected override void OnTransformChildrenChanged() { }

    private protected ScrollViewBase FindScrollView() =>
        Transform.TryGetAncestor<ScrollViewBase>(out var view) ? view : throw new InvalidOperationException(NoScrollView);

    /// <summary>The anchored coordinate at which a part of the scroll range lies before the view: 0 is the start (left, top), 1 the end.</summary>
    private protected float AnchoredPositionOf(float part, Rect content, Rect view)
    {
        var range = content.Size[Main] - view.Size[Main];
        var fromMin = Main == 0 ? part : 1 - part;
        return RectTransform.AnchoredPosition[Main] + view.Min[Main] - fromMin * range - content.Min[Main];
    }

    private protected void MoveTo(ScrollViewBase view, float target)
    {
        if (MathF.Abs(RectTransform.AnchoredPosition[Main] - target) <= 0.01f)
            return;
        SetPosition(target);
        StopAlongMain(view);
    }

    private protected void SetPosition(float value)
    {
        var position = RectTransform.AnchoredPosition;
        position[Main] = value;
        RectTransform.AnchoredPosition = position;
    }

    private protected void StopAlongMain(ScrollViewBase view)
    {
        var velocity = view.velocity;
        velocity[Main] = 0;
        view.velocity = velocity;
    }
}
