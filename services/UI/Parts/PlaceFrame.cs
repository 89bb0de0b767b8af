using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A part of a screen, from side to side, that shows a place. Where a window has room beside the screen, the place goes on there, and isn't dark at its sides.
/// </summary>
public sealed class PlaceFrame : Component
{
    [Authored] private Image place = null!;

    /// <summary>Panels over the place. They continue beside the screen, too.</summary>
    [Authored] private Panel[] shades = [];

    /// <summary>Shown where the place ends at the screen's sides: in a narrow window, beside a list, and inside a list.</summary>
    [Authored] private SceneObject? ends;

    public Image Place => place;
    public IReadOnlyList<Panel> Shades => shades;
    public bool IsInList => GetComponentInParent<ScrollViewBase>() is not null;

    protected override void OnLateUpdate() =>
        ends?.SetActive(Host.Part<GameScreen>().Room <= 0 || IsInList || GetComponentInParent<IVisualPopupFactoryState>() is { Aside: > 0 });
}
