using System.Collections;
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Keeps a rectangle's aspect ratio within the area that its anchors span. The anchors don't change.</summary>
public sealed class AnchoredAspectRatioFitter : Component, ISelfPlacer
{
    [Authored] private AspectMode m_AspectMode;

    /// <summary>The aspect ratio: width divided by height.</summary>
    [Authored] private float m_AspectRatio = 1;

    public AspectMode aspectMode { get => m_AspectMode; set => Set(ref m_AspectMode, value); }
    public float aspectRatio { get => m_AspectRatio; set => Set(ref m_AspectRatio, value); }

    private Vector2 AnchoredSize
    {
        get
        {
            var rect = SceneObject.Rect;
            return rect.Parent is RectTransform parent ? parent.Size * (rect.AnchorMax - rect.AnchorMin) : Vector2.Zero;
        }
    }

    public void SetDirty(bool delayUpdate)
    {
        if (delayUpdate)
            StartRoutine(UpdateLater());
        else
            UpdateRect();
    }

    public void SetLayoutHorizontal() { }

    public void SetLayoutVertical() { }

    protected override void OnEnabled() => SetDirty(delayUpdate: true);

    protected override void OnDisabled() => Host.Part<CanvasScheduler>().Mark(SceneObject.Rect);

    protected override void OnRectChanged() => UpdateRect();

    private IEnumerator UpdateLater()
    {
        yield return null;
        UpdateRect();
    }

    private void UpdateRect()
    {
        if (!IsRunning || m_AspectMode == AspectMode.None || !(m_AspectRatio > 0))
            return;
        var (rect, area) = (SceneObject.Rect, AnchoredSize);
        switch (m_AspectMode)
        {
            case AspectMode.WidthControlsHeight:
                rect.SetSizeWithCurrentAnchors(1, area.X / m_AspectRatio);
                break;
            case AspectMode.HeightControlsWidth:
                rect.SetSizeWithCurrentAnchors(0, area.Y * m_AspectRatio);
                break;
            default:
                var isNarrow = area.Y * m_AspectRatio < area.X;
                rect.AnchoredPosition = Vector2.Zero;
                rect.SizeDelta = isNarrow != (m_AspectMode == AspectMode.FitInParent)
                    ? new(0, area.X / m_AspectRatio - area.Y)
                    : new(area.Y * m_AspectRatio - area.X, 0);
                break;
        }
    }

    private void Set<T>(ref T field, T value) where T : struct
    {
        if (SetPropertyUtility.SetStruct(ref field, value))
            UpdateRect();
    }
}
