using Nightlore.Engine;

namespace Brindle;

/// <summary>A section that folds to its required items and unfolds to all of its children. Panels below it move along.</summary>
public sealed class AccordianLayoutAnimation : Component, ISizeReporter, ISelfPlacer, ICanvasParticipant
{
    private const float Duration = 0.5f;

    /// <summary>The items that stay visible when the section is folded.</summary>
    [Authored] private List<RectTransform> m_RequiredItems = [];
    [Authored] private float m_MinPadding = 20;
    [Authored] private RectTransform? m_Viewport;
    [Authored] private RectTransform? m_Content;

    private float minlength;
    private float maxlength;
    private bool? shown;
    private Tween? unfolding;
    private float m_AccordianOverhang;
    private bool m_HasRebuiltLayout;

    public RectTransform? Viewport
    {
        get => m_Viewport;
        set
        {
            m_Viewport = value;
            SetDirty();
        }
    }

    public RectTransform? Content
    {
        get => m_Content;
        set
        {
            m_Content = value;
            SetDirty();
        }
    }

    public float CurrentSize => SceneObject.Rect.Height;
    public bool IsShown => shown == true;

    /// <summary>Takes precedence over the column on the same object, which would request the whole height.</summary>
    public int LayoutPriority => 1;

    private CanvasScheduler Scheduler => Host.Part<CanvasScheduler>();

    [Wired]
    public void Toggle() => SetShow(!(shown ?? false), immediate: false, expandIntoView: true);

    [Wired]
    public void Show() => SetShow(true, immediate: false, expandIntoView: false);

    [Wired]
    public void Hide() => SetShow(false, immediate: false, expandIntoView: false);

    [Wired]
    public void SetShowAuto(bool value) => SetShow(value, immediate: false, expandIntoView: false);

    /// <param name="expandIntoView">If true, scrolls so that the section reaches no further out of the view than it does now.</param>
    public void SetShow(bool showValue, bool immediate, bool expandIntoView)
    {
        if (shown == showValue)
            return;
        if (!m_HasRebuiltLayout && !Scheduler.IsRebuilding)
            Scheduler.UpdateAllNow();
        shown = showValue;
        unfolding?.Cancel();
        UpdateLengths();
        m_AccordianOverhang = Overhang(0);
        var to = showValue ? maxlength : minlength;
        if (immediate)
            UpdateAccordianSize(to, expandIntoView);
        else
            unfolding = Tween.Value(SceneObject, CurrentSize, to, Duration, x => UpdateAccordianSize(x, expandIntoView)).Ease(Maths.Easing.InOutSine);
    }

    public LayoutSize GetSize(int axis) => axis == 1 ? new(CurrentSize, CurrentSize, -1) : LayoutSize.Unset;

    public void CalculateLayoutInputHorizontal() { }

    public void CalculateLayoutInputVertical() => KeepWithinLengths();

    public void SetLayoutHorizontal() { }

    public void SetLayoutVertical() => KeepWithinLengths();

    public void Rebuild(CanvasStep step) => m_HasRebuiltLayout |= step == CanvasStep.AfterLayout;

    public void LayoutComplete() { }

    public void GraphicUpdateComplete() { }

    protected override void OnEnabled()
    {
        SetDirty();
        Scheduler.Register(this);
    }

    protected override void OnDisabled()
    {
        m_HasRebuiltLayout = false;
        Scheduler.Unregister(this);
        Scheduler.Mark(SceneObject.Rect);
    }

    protected override void OnRectChanged() => SetDirty();

    protected override void OnChildrenChanged() => SetDirty();

    private void SetDirty()
    {
        if (IsRunning)
            Scheduler.Mark(SceneObject.Rect);
    }

    private void UpdateLengths()
    {
        (minlength, maxlength) = (m_MinPadding, 0);
        foreach (var item in m_RequiredItems)
            minlength += item == null ? 0 : item.Height;
        for (var i = 0; i < Transform.ChildCount; i++)
        {
            if (Transform.GetChild(i) is RectTransform child)
                maxlength += CanvasScheduler.SizeOf(child, 1).Preferred;
        }
    }

    /// <summary>Adapts the height to the children, so that an open section grows with them, for example in another language.</summary>
    private void KeepWithinLengths()
    {
        UpdateLengths();
        var open = Math.Max(minlength, maxlength);
        var isFree = shown is null || unfolding is { IsRunning: true };
        var height = isFree ? Math.Clamp(CurrentSize, minlength, open) : IsShown ? open : minlength;
        if (height != CurrentSize)
            SceneObject.Rect.SetSizeWithCurrentAnchors(1, height);
    }

    private void UpdateAccordianSize(float size, bool expandIntoView)
    {
        SceneObject.Rect.SetSizeWithCurrentAnchors(1, size);
        Scheduler.Mark(SceneObject.Rect);
        var off = Overhang(m_AccordianOverhang);
        if (expandIntoView && off != 0 && m_Content != null)
            m_Content.AnchoredPosition -= new System.Numerics.Vector2(0, off);
    }

    /// <summary>Returns how far the section reaches out of the view, above (positive) or below (negative), beyond the distance that is allowed.</summary>
    private float Overhang(float allowed)
    {
        if (m_Viewport == null || m_Content == null)
            return 0;
        var (view, own) = (m_Viewport.Rect, ContentLayoutUtility.CalculateBounds(SceneObject.Rect, m_Viewport));
        var (top, bottom) = (own.YMax - view.YMax - allowed, own.Y - view.Y - allowed);
        return top > 0.001f ? top : bottom < -0.001f ? bottom : 0;
    }
}
