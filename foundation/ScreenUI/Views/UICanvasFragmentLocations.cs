using Nightlore.Engine;

namespace Brindle;

/// <summary>The layers of a view, for content that comes from outside it.</summary>
public sealed class UICanvasFragmentLocations : Component
{
    [field: Authored] public RectTransform? BackgroundLayout { get; private set; }
    [field: Authored] public RectTransform? MidgroundLayout { get; private set; }
    [field: Authored] public RectTransform? ForegroundLayout { get; private set; }
    [field: Authored] public RectTransform? OverlayLayout { get; private set; }

    /// <summary>Puts content in front of the view's own. If the view has no layers, the content is above everything in it.</summary>
    public static void AttachToForeground(Transform content, SceneObject view) =>
        content.SetParent(view.GetComponent<UICanvasFragmentLocations>()?.ForegroundLayout ?? view.Transform, worldPositionStays: false);

    public void AttachToBackgroundLayout(RectTransform? rect)
    {
        if (rect != null && BackgroundLayout != null)
            rect!.SetParent(BackgroundLayout, worldPositionStays: false);
    }
}
