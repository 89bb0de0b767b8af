using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Sets its size to the size that a rectangle requests, its own or another, with a padding and within limits.</summary>
public sealed class ContentSizeFlexFitter : Component, ISelfPlacer
{
    [Authored] private RectTransform? m_SourceContent;
    [Authored] private Fit m_HorizontalFit;
    [Authored] private int m_HorizontalMin = -1;
    [Authored] private int m_HorizontalMax = -1;
    [Authored] private Fit m_VerticalFit;
    [Authored] private int m_VerticalMin = -1;
    [Authored] private int m_VerticalMax = -1;
    [Authored] private Insets m_Padding;

    private Vector2 lastAsked;

    public Fit horizontalFit { get => m_HorizontalFit; set => Set(ref m_HorizontalFit, value); }
    public Fit verticalFit { get => m_VerticalFit; set => Set(ref m_VerticalFit, value); }
    public int HorizontalMin { get => m_HorizontalMin; set => Set(ref m_HorizontalMin, value); }
    public int HorizontalMax { get => m_HorizontalMax; set => Set(ref m_HorizontalMax, value); }
    public int VerticalMin { get => m_VerticalMin; set => Set(ref m_VerticalMin, value); }
    public int VerticalMax { get => m_VerticalMax; set => Set(ref m_VerticalMax, value); }

    public RectTransform GetSourceRect() => m_SourceContent == null ? SceneObject.Rect : m_SourceContent;

    public void SetDirty()
    {
        if (!IsRunning)
            return;
        Host.Part<CanvasScheduler>().Mark(GetSourceRect());
        Host.Part<CanvasScheduler>().Mark(SceneObject.Rect);
    }

    public void SetLayoutHorizontal() => FitAxis(0, m_HorizontalFit, m_HorizontalMin, m_HorizontalMax);

    public void SetLayoutVertical() => FitAxis(1, m_VerticalFit, m_VerticalMin, m_VerticalMax);

    protected override void OnEnabled() => SetDirty();

    protected override void OnDisabled() => Host.Part<CanvasScheduler>().Mark(SceneObject.Rect);

    protected override void OnRectChanged() => SetDirty();

    /// <summary>Checks in every frame, because there is no event when another rectangle requests a new size.</summary>
    protected override void OnLateUpdate()
    {
        if (m_SourceContent == null)
            return;
        var asked = new Vector2(CanvasScheduler.SizeOf(m_SourceContent, 0).Preferred, CanvasScheduler.SizeOf(m_SourceContent, 1).Preferred);
        if (asked == lastAsked)
            return;
        lastAsked = asked;
        SetDirty();
    }

    protected override void OnChildrenChanged() => SetDirty();

    /// <summary>If the limits contradict each other, the upper limit applies.</summary>
    private void FitAxis(int axis, Fit fit, int min, int max)
    {
        if (fit == Fit.Unconstrained)
            return;
        var wanted = CanvasScheduler.SizeOf(GetSourceRect(), axis);
        var size = (fit == Fit.Min ? wanted.Min : wanted.Preferred) + m_Padding.Sum(axis);
        if (min >= 0)
            size = Math.Max(size, min);
        if (max >= 0)
            size = Math.Min(size, max);
        SceneObject.Rect.SetSizeWithCurrentAnchors(axis, size);
    }

    private void Set<T>(ref T field, T value) where T : struct
    {
        if (SetPropertyUtility.SetStruct(ref field, value))
            SetDirty();
    }
}
