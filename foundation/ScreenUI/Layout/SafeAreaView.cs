using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

public interface IScreenConfig
{
    /// <summary>The part of the screen that nothing covers, in the engine's screen units from the lower left.</summary>
    Rect SafeArea { get; }
}

/// <summary>Keeps a panel out of what the device or the navigation bar covers.</summary>
public sealed class SafeAreaView : Component, ISelfPlacer
{
    [Authored] private bool m_Left;
    [Authored] private bool m_Right;
    [Authored] private bool m_Top;
    [Authored] private bool m_Bottom;

    /// <summary>Left, top, right, bottom: the space to leave free in any case.</summary>
    [Authored] private Insets m_MininumMargin;

    private IScreenConfig? screen;
    private Canvas? rootCanvas;
    private float? overrideBottomMinimumMargin;

    public bool Left
    {
        get => m_Left;
        set
        {
            if (m_Left == value)
                return;
            m_Left = value;
            MarkForRebuild();
        }
    }

    public bool Right { get => m_Right; set => m_Right = value; }
    public bool Top { get => m_Top; set => m_Top = value; }
    public bool Bottom { get => m_Bottom; set => m_Bottom = value; }
    public Insets MininumMargin { get => m_MininumMargin; set => m_MininumMargin = value; }

    [Inject]
    public void Constructor(IScreenConfig screen) => this.screen = screen;

    /// <summary>Replaces the lower margin, for example by the navigation bar's height.</summary>
    public void SetBottomMinimumMarginOverride(float rectOffset)
    {
        if (overrideBottomMinimumMargin == rectOffset)
            return;
        overrideBottomMinimumMargin = rectOffset;
        MarkForRebuild();
    }

    public void ClearOverrideMinimumMargin()
    {
        overrideBottomMinimumMargin = null;
        MarkForRebuild();
    }

    /// <summary>Left and right.</summary>
    public (float Left, float Right) GetHorizontalMargins()
    {
        if (!IsReady())
            return default;
        var (start, end) = GetSafeAreaScreenMinMax(0, m_Left, m_Right);
        return (Math.Max(m_MininumMargin.Left, start), Math.Max(m_MininumMargin.Right, end));
    }

    /// <summary>Bottom and top.</summary>
    public (float Bottom, float Top) GetVerticalMargins()
    {
        if (!IsReady())
            return default;
        var (start, end) = GetSafeAreaScreenMinMax(1, m_Bottom, m_Top);
        return (Math.Max(overrideBottomMinimumMargin ?? m_MininumMargin.Bottom, start), Math.Max(m_MininumMargin.Top, end));
    }

    public float GetLeftMargin() => GetHorizontalMargins().Left;

    public float GetRightMargin() => GetHorizontalMargins().Right;

    public float GetTopMargin() => GetVerticalMargins().Top;

    public float GetBottomMargin() => GetVerticalMargins().Bottom;

    public void SetLayoutHorizontal()
    {
        if (IsReady())
            ApplySafeArea(0, GetHorizontalMargins());
    }

    public void SetLayoutVertical()
    {
        if (IsReady())
            ApplySafeArea(1, GetVerticalMargins());
    }

    protected override void OnCreated() => CacheRootCanvas();

    protected override void OnEnabled() => MarkForRebuild();

    protected override void OnDisabled() => MarkForRebuild();

    protected override void OnRectChanged() => MarkForRebuild();

    protected override void OnCanvasChanged() => CacheRootCanvas();

    private void MarkForRebuild() => Host.Part<CanvasScheduler>().Mark(SceneObject.Rect);

    private bool IsReady()
    {
        CacheRootCanvas();
        return rootCanvas != null && !screen.IsNullEngineObj();
    }

    private void CacheRootCanvas()
    {
        if (rootCanvas == null || !rootCanvas.IsRoot)
            rootCanvas = Transform.TryGetInSelfOrAncestor<Canvas>(out var canvas) ? canvas.Root : null;
    }

    private (float Start, float End) GetSafeAreaScreenMinMax(int axis, bool useMin, bool useMax)
    {
        var (safe, root) = (screen!.SafeArea, rootCanvas!.SceneObject.Rect);
        return (useMin ? ToRoot(safe.Min)[axis] - root.Rect.Min[axis] : 0, useMax ? root.Rect.Max[axis] - ToRoot(safe.Max)[axis] : 0);
    }

    private Vector2 ToRoot(Vector2 corner)
    {
        ScreenMapping.TryToLocal(rootCanvas!.Transform, ScreenMapping.CameraOf(rootCanvas.Transform), corner, out var point);
        return point;
    }

    /// <summary>Sets the margins. Values that stay the same request no new layout, so a panel isn't laid out again for nothing.</summary>
    private void ApplySafeArea(int axis, (float Start, float End) margins)
    {
        var rect = SceneObject.Rect;
        var (min, max, from, to) = (rect.AnchorMin, rect.AnchorMax, rect.OffsetMin, rect.OffsetMax);
        (min[axis], max[axis], from[axis], to[axis]) = (0, 1, margins.Start, -margins.End);
        rect.AnchorMin = min;
        rect.AnchorMax = max;
        if (rect.OffsetMin != from)
            rect.OffsetMin = from;
        if (rect.OffsetMax != to)
            rect.OffsetMax = to;
    }
}
