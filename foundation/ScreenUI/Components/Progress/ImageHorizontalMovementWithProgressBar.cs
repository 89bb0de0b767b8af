using Nightlore.Engine;

namespace Brindle;

/// <summary>Keeps an icon at the end of a horizontal fill.</summary>
public sealed class ImageHorizontalMovementWithProgressBar : Component
{
    [Authored] private Image? progressBar;

    protected override void OnUpdate()
    {
        if (progressBar == null || Transform is not RectTransform icon)
            return;
        var place = icon.AnchorMin with { X = progressBar.FillAmount };
        (icon.AnchorMin, icon.AnchorMax) = (place, place);
        icon.AnchoredPosition = icon.AnchoredPosition with { X = 0 };
    }
}
