using Nightlore.Engine;

namespace Brindle;

public abstract partial class ListContentProviderAsync<T>
{
    /// <summary>The margin around placeholders, so that rows without a gap can be distinguished.</summary>
    private const float ShapeMargin = 6;

    [Authored] private bool m_OnlyShowLoadingSkeletonFirstTime = true;

    /// <summary>Seconds of game time before placeholders appear.</summary>
    [Authored] private float m_DelayedLoadingIndicatorTime = 0.3f;

    /// <summary>Pulses per second.</summary>
    [Authored] private float loadingSpeed = 0.2f;
    [Authored] private float loadingCrossfadeOutTime = 0.5f;

    /// <summary>Seconds by which each row pulses later than the one above.</summary>
    [Authored] private float loadingStaggerTime = 0.3f;
    [Authored] private float fadeInElementTime = 0.3f;
    [Authored] private float fadeInElementStaggerTime = 0.1f;

    /// <summary>The greatest number of placeholder rows; 0 for as many as fit.</summary>
    [Authored] private int loadingSkeletonMaxElements;

    private readonly SortedList<int, ListElementSkeletonLoading> trackedLoadingSkeletons = [];

    /// <summary>The placeholders for cells whose template has none of its own.</summary>
    private readonly HashSet<RectTransform> shapes = [];
    private double? m_LoadingStartedTime;
    private double? m_LoadingCompletedTime;

    private bool MayShowPlaceholders => !m_OnlyShowLoadingSkeletonFirstTime || counter == 0;

    private bool IsAnimating => m_LoadingStartedTime is not null;

    private double Now => Host.Time.Seconds;

    protected virtual int OnCountDuringLoading(IContentLayout layout)
    {
        var fitting = layout is IContentLayoutMetrics metrics ? metrics.VisibleElementsEstimate : 1;
        // Such a list knows the length of rows only once it has rows, so the template's length is used.
        if (layout is ListLayoutGroup { MinSize: 0 } list && m_ItemTemplate.SizeDelta[(int)list.DirectionAxis] is > 0 and var length)
            fitting = (int)MathF.Ceiling((list.ViewMax - list.ViewMin) / (length + list.Spacing));
        return loadingSkeletonMaxElements >= 1 ? Math.Min(fitting, loadingSkeletonMaxElements) : fitting;
    }

    /// <summary>Called when the list has arrived: from now on, the placeholders fade out and the rows fade in.</summary>
    protected virtual void OnUpdateLoadingCompleteTime()
    {
        if (IsAnimating)
            m_LoadingCompletedTime = Now;
    }

    /// <summary>Shows the content without the placeholder.</summary>
    protected static void ResetSkeletonLoading(ListElementSkeletonLoading? part)
    {
        if (part == null)
            return;
        part.SetAlpha(root: 1, content: 1, loading: 0);
        part.SetLoadingInteractionAndBlocking(false);
    }

    protected void OnFirstTimeSetupSkeletonCanvasGroups(ListElementSkeletonLoading part, ListContentProviderLoadingState state)
    {
        if (state == ListContentProviderLoadingState.Complete)
        {
            ResetSkeletonLoading(part);
            return;
        }
        part.SetAllAlpha(0);
        part.SetLoadingInteractionAndBlocking(true);
    }

    protected override void OnUpdate()
    {
        if (m_LoadingCompletedTime is not null)
            ProcessLoadingCompletionAnimation();
        else if (IsAnimating)
            ProcessLoadingAnimation();
    }

    protected virtual void ProcessLoadingAnimation() => ShowAll();

    protected virtual void ProcessLoadingCompletionAnimation()
    {
        ShowAll();
        var rows = Math.Min(lastCount, ContentLayout is IContentLayoutMetrics metrics ? 2 * metrics.VisibleElementsEstimate : 200);
        if (Now > m_LoadingCompletedTime + Math.Max(loadingCrossfadeOutTime, fadeInElementTime + fadeInElementStaggerTime * rows))
            EndPlaceholders();
    }

    /// <summary>Brings a cell that comes into view to the same point of the animation as the others.</summary>
    protected virtual void ProcessAnimationForNewSkeleton(ListElementSkeletonLoading? part, int rowAt)
    {
        if (part != null)
            Show(part, rowAt - (trackedLoadingSkeletons.Count > 0 ? trackedLoadingSkeletons.Keys[0] : 0));
    }

    /// <summary>Shows the placeholders after a delay, unless the list or that of a later load has arrived by then.</summary>
    private async Task StartLoadedIndicatorAsync(int load, CancellationToken token)
    {
        await Animations.Delay(m_DelayedLoadingIndicatorTime, token);
        if (token.IsCancellationRequested || IsAnimating || load < appliedLoad)
            return;
        LoadingState = ListContentProviderLoadingState.Running;
        m_LoadingStartedTime = Now;
        ContentLayout?.MarkForRebuild();
    }

    private RectTransform MakeShape(RectTransform template)
    {
        var cell = new SceneObject(template.Name, ContentLayoutTransform);
        cell.Rect.SizeDelta = template.SizeDelta;
        var part = cell.AddComponent<ListElementSkeletonLoading>();
        part.LoadingCanvasGroup = cell.AddComponent<CanvasGroup>();
        part.LoadingAlpha = 0;
        var shape = new SceneObject("Shape", cell.Transform);
        shape.Rect.Stretch(ShapeMargin, ShapeMargin, ShapeMargin, ShapeMargin);
        shape.AddComponent<Panel>().Style = "skeleton-cell";
        shapes.Add(cell.Rect);
        return cell.Rect;
    }

    /// <summary>
    /// Lets a cell that replaces a shape fade in, like a cell with a placeholder of its own. Cells that control their own opacity are left alone.
    /// </summary>
    private ListElementSkeletonLoading? MakeFading(RectTransform cell)
    {
        if (m_LoadingCompletedTime is null || cell.GetComponent<CanvasGroup>() is not null)
            return null;
        var part = cell.SceneObject.AddComponent<ListElementSkeletonLoading>();
        part.ContentCanvasGroup = cell.SceneObject.AddComponent<CanvasGroup>();
        return part;
    }

    /// <summary>Fades out a placeholder while the row itself appears above it.</summary>
    private void FadeOut(RectTransform shape)
    {
        if (m_LoadingCompletedTime is null)
        {
            shape.SceneObject.Destroy();
            return;
        }
        var group = shape.GetComponent<CanvasGroup>()!;
        group.BlocksRaycasts = false;
        shape.SceneObject.GetOrAddComponent<LayoutElement>().IgnoreLayout = true;
        Tween.Alpha(group, 0, loadingCrossfadeOutTime).Then(shape.SceneObject.Destroy);
    }

    private void InitSkeletonLoadingState()
    {
        LoadingState = ListContentProviderLoadingState.NotLoading;
        (m_LoadingStartedTime, m_LoadingCompletedTime) = (null, null);
    }

    private void EndPlaceholders()
    {
        (m_LoadingStartedTime, m_LoadingCompletedTime) = (null, null);
        foreach (var part in trackedLoadingSkeletons.Values)
            ResetSkeletonLoading(part);
    }

    private void Track(int row, ListElementSkeletonLoading? part)
    {
        if (part == null)
            trackedLoadingSkeletons.Remove(row);
        else
            trackedLoadingSkeletons[row] = part;
    }

    private void ShowAll()
    {
        for (var i = 0; i < trackedLoadingSkeletons.Count; i++)
        {
            if (trackedLoadingSkeletons.Values[i] is { IsDestroyed: false } part)
                Show(part, i);
        }
    }

    private void Show(ListElementSkeletonLoading part, int place)
    {
        if (m_LoadingStartedTime is not { } started)
            return;
        var pulse = Maths.Easing.PunchSine01((float)(loadingSpeed * (Now - started - loadingStaggerTime * place)));
        var root = Part(Now - started, loadingCrossfadeOutTime);
        if (m_LoadingCompletedTime is { } completed)
            part.SetAlpha(root, Part(Now - completed - fadeInElementStaggerTime * place, fadeInElementTime),
                pulse * (1 - Part(Now - completed, loadingCrossfadeOutTime)));
        else
            part.SetAlpha(root, 0, pulse);
    }

    private static float Part(double elapsed, float time) => time > 0 ? (float)Math.Clamp(elapsed / time, 0, 1) : 1;
}
