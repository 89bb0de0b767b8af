using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A header that shrinks while the list below it is scrolled.</summary>
public sealed class DynamicHeader : Component
{
    private const float LeastChange = 0.01f;

    [Authored] private RectTransform m_DynamicHeader = null!;
    [Authored] private float m_DynamicHeaderMinimumHeight = 360;
    [Authored] private float m_DynamicHeaderMaxHeight = 835;
    [Authored] private bool m_AddSafeAreaToMinimumHeight = true;
    [Authored] private RectTransform? m_RootCanvas;
    [Authored] private RectTransform contentRectTransform = null!;

    private float? originalHeight;
    private IScreenConfig screen = null!;

    [Inject]
    public void Constructor(IScreenConfig config) => screen = config;

    protected override void OnLateUpdate()
    {
        originalHeight ??= m_DynamicHeader.Size.Y;
        var minimum = m_DynamicHeaderMinimumHeight + (m_AddSafeAreaToMinimumHeight ? CoveredAtTop() : 0);
        var height = Math.Max(Math.Min(originalHeight.Value - contentRectTransform.OffsetMax.Y, m_DynamicHeaderMaxHeight), minimum);
        if (MathF.Abs(height - m_DynamicHeader.Size.Y) <= LeastChange)
            return;
        m_DynamicHeader.AnchorMin = m_DynamicHeader.AnchorMin with { Y = 1 };
        m_DynamicHeader.AnchorMax = m_DynamicHeader.AnchorMax with { Y = 1 };
        m_DynamicHeader.OffsetMax = m_DynamicHeader.OffsetMax with { Y = 0 };
        m_DynamicHeader.OffsetMin = m_DynamicHeader.OffsetMin with { Y = -height };
    }

    private float CoveredAtTop()
    {
        if (m_RootCanvas == null)
            return 0;
        ScreenMapping.TryToLocal(m_RootCanvas, ScreenMapping.CameraOf(m_RootCanvas), screen.SafeArea.Max, out var corner);
        return m_RootCanvas.Rect.Max.Y - corner.Y;
    }
}
