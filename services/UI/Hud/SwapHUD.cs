using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Changes between two sets of controls around a screen's picture. The navigation bar belongs to the first.</summary>
public sealed class SwapHUD : Component
{
    [Authored] private List<SceneObject> defaultHudElements = [];
    [Authored] private List<SceneObject> alternativeHudElements = [];
    [Authored] private float fadeIn = 0.21f;
    [Authored] private float fadeOut = 0.09f;
    [Authored] private float fadeInDelay = 0.03f;
    [Authored] private float fadeOutDelay;
    [Inject] private IPopupFactory popupFactory = null!;
    private readonly LatestTask fades = new();

    [Wired]
    public void OnSwapHUD(bool defaultMode)
    {
        var cancel = fades.Begin(default);
        Show(defaultHudElements, defaultMode, cancel);
        Show(alternativeHudElements, !defaultMode, cancel);
        popupFactory.SetNavBarActive(defaultMode);
    }

    public void ShowOrHideCanvas(CanvasGroup group, bool show, CancellationToken cancel)
    {
        (group.Interactable, group.BlocksRaycasts) = (show, show);
        Animations.FadeVisualElementAsync(group, group.Alpha, show ? 1 : 0, show ? fadeIn : fadeOut, show ? fadeInDelay : fadeOutDelay, cancel).Forget();
    }

    protected override void OnDestroyed() => fades.Cancel();

    private void Show(List<SceneObject> elements, bool show, CancellationToken cancel)
    {
        foreach (var element in elements)
        {
            if (element.GetComponent<CanvasGroup>() is { } group)
                ShowOrHideCanvas(group, show, cancel);
            else
                element.SetActive(show);
        }
    }
}
