using Nightlore.Engine;

namespace Brindle;

/// <summary>The layers of a view, for content that comes from outside it.</summary>
public sealed class UICanvasFragmentLocations : Component
{
    [Authored] private RectTransform? m_BackgroundLayout;
    [Authored] private RectTransform? m_MidgroundLayout;
    [Authored] private RectTransform? m_ForegroundLayout;
    [Authored] private RectTransform? m_OverlayLayout;

    public RectTransform? BackgroundLayout => m_BackgroundLayout;
    public RectTransform? MidgroundLayout => m_MidgroundLayout;
    public RectTransform? ForegroundLayout => m_ForegroundLayout;
    public RectTransform? OverlayLayout => m_OverlayLayout;

    public void AttachToBackgroundLayout(RectTransform? rect)
    {
        if (rect != null && m_BackgroundLayout != null)
            rect!.SetParent(m_BackgroundLayout, worldPositionStays: false);
    }
}
