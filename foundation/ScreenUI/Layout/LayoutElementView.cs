using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Reports sizes to the parent's layout, in points or as parts of another rectangle; -1 means that a size isn't set.</summary>
public sealed class LayoutElementView : Component, ISizeReporter, ILayoutOptOut
{
    [Authored] private RectTransform? sourceLayout;
    [Authored] private bool m_IgnoreLayout;
    [Authored] private FloatRel m_MinWidth = -1;
    [Authored] private FloatRel m_MinHeight = -1;
    [Authored] private FloatRel m_PreferredWidth = -1;
    [Authored] private FloatRel m_PreferredHeight = -1;
    [Authored] private float m_FlexibleWidth = -1;
    [Authored] private float m_FlexibleHeight = -1;
    [Authored] private int m_LayoutPriority = 1;

    private Vector2 lastSourceSize;

    public RectTransform? SourceLayout { get => sourceLayout; set => sourceLayout = value; }

    /// <summary>The rectangle to which proportions refer.</summary>
    public RectTransform? SourceLayoutDefault => sourceLayout == null ? Transform.Parent as RectTransform : sourceLayout;

    public FloatRel minWidthRel { get => m_MinWidth; set => Set(ref m_MinWidth, value); }
    public FloatRel minHeightRel { get => m_MinHeight; set => Set(ref m_MinHeight, value); }
    public FloatRel preferredWidthRel { get => m_PreferredWidth; set => Set(ref m_PreferredWidth, value); }
    public FloatRel preferredHeightRel { get => m_PreferredHeight; set => Set(ref m_PreferredHeight, value); }
    public float flexibleWidth { get => m_FlexibleWidth; set => Set(ref m_FlexibleWidth, value); }
    public float flexibleHeight { get => m_FlexibleHeight; set => Set(ref m_FlexibleHeight, value); }
    public int LayoutPriority { get => m_LayoutPriority; set => Set(ref m_LayoutPriority, value); }
    public bool IgnoreLayout { get => m_IgnoreLayout; set => Set(ref m_IgnoreLayout, value); }

    public void CalculateLayoutInputHorizontal() { }

    public void CalculateLayoutInputVertical() { }

    public LayoutSize GetSize(int axis) => axis == 0
        ? new(Resolve(m_MinWidth, 0), Resolve(m_PreferredWidth, 0), m_FlexibleWidth)
        : new(Resolve(m_MinHeight, 1), Resolve(m_PreferredHeight, 1), m_FlexibleHeight);

    public void SetDirty()
    {
        if (IsRunning)
            Host.Part<CanvasScheduler>().Mark(SceneObject.Rect);
    }

    protected override void OnEnabled() => SetDirty();

    protected override void OnDisabled() => Host.Part<CanvasScheduler>().Mark(SceneObject.Rect);

    /// <summary>Checks in every frame, because there is no event when another rectangle changes its size.</summary>
    protected override void OnLateUpdate()
    {
        if (sourceLayout == null || sourceLayout.Size == lastSourceSize)
            return;
        lastSourceSize = sourceLayout.Size;
        SetDirty();
    }

    protected override void OnParentChanging() => SetDirty();

    protected override void OnParentChanged() => SetDirty();

    private void Set<T>(ref T field, T value) where T : struct
    {
        if (SetPropertyUtility.SetStruct(ref field, value))
            SetDirty();
    }

    private float Resolve(FloatRel size, int axis) =>
        !(size.Value >= 0) ? -1 : size.Calculate(SourceLayoutDefault is { } source ? source.Size[axis] : 0);
}
