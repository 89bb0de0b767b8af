using System.Numerics;

namespace Nightlore.Engine;

public enum AspectMode
{
    None,
    WidthControlsHeight,
    HeightControlsWidth,
    FitInParent,
    EnvelopeParent,
}

/// <summary>Keeps its rect at one proportion of width to height.</summary>
public sealed class AspectFitter : LayoutBehaviour, ISelfPlacer
{
    [Authored] private AspectMode mode;
    [Authored] private float ratio = 1;

    public AspectMode Mode { get => mode; set { Set(ref mode, value); Apply(); } }
    public float Ratio { get => ratio; set { Set(ref ratio, value); Apply(); } }

    public void SetLayoutHorizontal() => Apply();

    public void SetLayoutVertical() => Apply();

    protected override void OnStarted() => Apply();

    protected override void OnRectChanged() => Apply();

    protected override void OnParentChanged() => Apply();

    private void Apply()
    {
        if (!IsRunning || ratio <= 0 || !float.IsFinite(ratio))
            return;
        switch (mode)
        {
            case AspectMode.WidthControlsHeight:
                Rect.SetSizeWithCurrentAnchors(1, Rect.Width / ratio);
                break;
            case AspectMode.HeightControlsWidth:
                Rect.SetSizeWithCurrentAnchors(0, Rect.Height * ratio);
                break;
            case AspectMode.FitInParent or AspectMode.EnvelopeParent when Rect.Parent is RectTransform parent:
                var isWide = parent.Height * ratio > parent.Width;
                var fillsWidth = mode == AspectMode.FitInParent == isWide;
                // Anchored to the whole parent, so that changes of the parent's size are noticed.
                Rect.AnchorMin = Vector2.Zero;
                Rect.AnchorMax = Vector2.One;
                Rect.SizeDelta = (fillsWidth ? new(parent.Width, parent.Width / ratio) : new Vector2(parent.Height * ratio, parent.Height)) - parent.Size;
                Rect.AnchoredPosition = Rect.SizeDelta * (Rect.Pivot - new Vector2(0.5f));
                break;
        }
    }
}
