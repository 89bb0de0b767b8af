using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Shows a new list row by row: the layout hears of one more row at a time, the view glides there, the row enters.
/// Without <c>autoScroll</c> it is a list like any other.
/// </summary>
public abstract class AutoScrollListContentProvider<T> : ListModelContentProvider<T>
{
    private const float LongestFinalScroll = 3;

    [Authored] private bool autoScroll;

    /// <summary>Seconds between two rows.</summary>
    [Authored] private float delay = 0.5f;

    /// <summary>Seconds for the way to each row.</summary>
    [Authored] private float scrollTime = 1;
    [Authored] private WiredEvent<float> m_OnScroll = new();
    [Authored] private WiredEvent m_OnScrollFinished = new();

    private ScrollViewBase? scrollViewBase;
    private int customCount;
    private int leftOverCount;
    private int reveals;
    private bool isRevealing;
    private bool scrollFinished;
    private bool cancelAutoScroll;

    /// <summary>How much is shown, from 0 to 1.</summary>
    public WiredEvent<float> Scrolled => m_OnScroll;
    public WiredEvent ScrollFinished => m_OnScrollFinished;

    public bool BlockDrag
    {
        get => scrollViewBase != null && scrollViewBase.BlockDrag;
        set
        {
            if (scrollViewBase != null)
                scrollViewBase.BlockDrag = value;
        }
    }

    protected bool AutoScroll => autoScroll;

    public override int OnCount(IContentLayout layout) => autoScroll ? Math.Min(customCount, Count) : base.OnCount(layout);

    /// <summary>Ends a running reveal before its next row; the rest then shows at once.</summary>
    [Wired]
    public void ScrollToEnd() => cancelAutoScroll = true;

    /// <summary>A reveal that runs gives way to the new one.</summary>
    public async Task AutoScrollSync()
    {
        var reveal = ++reveals;
        var total = Count;
        BlockDrag = true;
        if (total == 0)
            return;
        (cancelAutoScroll, isRevealing) = (false, true);
        m_OnScroll.Invoke(0);
        customCount = 0;
        for (var row = 0; row < total && !cancelAutoScroll; row++)
        {
            await ShowRowAsync(row);
            if (IsDestroyed || reveal != reveals)
                return;
            m_OnScroll.Invoke(customCount / (float)total);
        }
        isRevealing = false;
        await OnScrollFinishedAsync();
    }

    /// <summary>Shows what is still hidden and goes to the end.</summary>
    protected virtual async Task OnScrollFinishedAsync()
    {
        if (IsDestroyed)
            return;
        var reveal = reveals;
        initialAnimationsDone = true;
        m_OnScroll.Invoke(1);
        m_OnScrollFinished.Invoke();
        (leftOverCount, customCount) = (Count - customCount, Count);
        ContentLayout?.MarkForRebuild();
        await Scroll();
        if (IsDestroyed || reveal != reveals)
            return;
        scrollFinished = true;
        BlockDrag = false;
    }

    protected async Task Scroll()
    {
        if (ContentLayout is not IContentLayoutScrollerAsync scroller)
            return;
        await Wait.NextFrame();
        if (IsDestroyed)
            return;
        var time = leftOverCount <= 1 ? scrollTime : Math.Min(scrollTime * leftOverCount, LongestFinalScroll);
        await scroller.ScrollToAsync(customCount, 1, 1, time, Maths.Easing.InOutExpo);
    }

    protected void DoAnimationOnScroll(RectTransform? cell, int row)
    {
        if (cell?.GetComponent<IListElementT<T>>() is { } element)
            base.DoAnimationOnElement(element, row);
        initialAnimationsDone = false;
    }

    protected override void OnCreated()
    {
        if (autoScroll)
            scrollViewBase = GetComponentInParent<ScrollViewBase>();
        base.OnCreated();
    }

    protected override void OnListChanged()
    {
        base.OnListChanged();
        if (!autoScroll)
            return;
        if (scrollViewBase == null)
            Logger?.LogWarning("AutoScrollListContentProvider", "No scroll view parent for AutoScroll");
        AutoScrollSync().Forget();
    }

    protected override void PrepareAnimationOnElement(IListElementT<T>? element, int rowAt)
    {
        if (!autoScroll || !scrollFinished)
            base.PrepareAnimationOnElement(element, rowAt);
    }

    /// <summary>During a reveal a row enters when the view has reached it.</summary>
    protected override void DoAnimationOnElement(IListElementT<T>? element, int rowAt)
    {
        if (!autoScroll || scrollFinished || !isRevealing)
            base.DoAnimationOnElement(element, rowAt);
        else
            initialAnimationsDone = false;
    }

    private async Task ShowRowAsync(int row)
    {
        initialAnimationsDone = false;
        customCount++;
        if (ContentLayout is not { } layout)
            return;
        layout.MarkVisibleIndexForUpdate(row);
        Host.Part<CanvasScheduler>().Mark(layout.RectTransform);
        await Wait.NextFrame();
        if (IsDestroyed)
            return;
        if (row > 0 && layout is IContentLayoutScrollerAsync scroller)
            await scroller.ScrollToAsync(row, 1, 1, scrollTime, Maths.Easing.EaseOutExpo, DestroyToken);
        await Wait.NextFrame();
        if (IsDestroyed)
            return;
        DoAnimationOnScroll(layout.ElementAt(row), row);
        await Wait.Seconds((int)(delay * 1000) / 1000.0);
    }
}
