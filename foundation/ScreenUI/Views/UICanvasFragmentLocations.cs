using Nightlore.Engine;

namespace Brindle;

/// <summary>The layers of a view, for content that comes from outside it.</summary>
public sealed class UICanvasFragmentLocations : Component
{
    [field: Authored] public RectTransform? BackgroundLayout { get; private set; }
    [field: Authored] public RectTransform? MidgroundLayout { get; private set; }
    [field: Authored] public RectTransform? ForegroundLayout { get; private set; }
    [field: Authored] public RectTransform? OverlayLayout { get; private set; }

    public void AttachToBackgroundLayout(RectTransform? rect)
    {
        if (rect != null && BackgroundLayout != null)
            rect!.SetParent(BackgroundLayout, worldPositionStays: false);
    }
}
