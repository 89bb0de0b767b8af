/*
 * Shows one of two groups of scene objects and hides the other, with the navigation bar following
 * the default group. OnSwapHUD runs both groups under one cancellation source. The next swap or
 * the component's destruction cancels it, so that an old fade doesn't work against a newer one.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets a screen change between two sets of what lies around its picture; the navigation bar belongs to the first.</summary>
public sealed class SwapHUD : Component
{
    [Authored] private List<SceneObject> defaultHudElements = [];
    [Authored] private List<SceneObject> alternativeHudElements = [];
    [Authored] private float fadeIn = 0.21f;
    [Authored] private float fadeOut = 0.09f;
    [Authored] private float fadeInDelay = 0.03f;
    [Authored] private float fadeOutDelay;
    [Inject] private IPopupFactory popupFactory = null!;
    private CancellationTokenSource? fades;

    [Wired]
    public void OnSwapHUD(bool defaultMode)
    {
        Cancel();
        fades = new();
        Show(defaultHudElements, defaultMode, fades.Token);
        Show(alternativeHudElements, !defaultMode, fades.Token);
        popupFactory.SetNavBarActive(defaultMode);
    }

    public void ShowOrHideCanvas(CanvasGroup group, bool show, CancellationToken cancel)
    {
        (group.Interactable, group.BlocksRaycasts) = (show, show);
        // Starts from the alpha that the group has now, not from 0 or 1, so a swap in mid-fade
        // doesn't jump.
        Animations.FadeVisualElementAsync(group, group.Alpha, show ? 1 : 0, show ? fadeIn : fadeOut, show ? fadeInDelay : fadeOutDelay, cancel).Forget();
    }

    protected override void OnDestroyed() => Cancel();

    private void Show(List<SceneObject> elements, bool show, CancellationToken cancel)
    {
        foreach (var element in elements)
        {
            // Without a CanvasGroup there is nothing to fade: the element switches at once, and
            // the delays don't apply.
            if (element.GetComponent<CanvasGroup>() is { } group)
                ShowOrHideCanvas(group, show, cancel);
            else
                element.SetActive(show);
        }
    }

    private void Cancel()
    {
        fades?.Cancel();
        fades?.Dispose();
        fades = null;
    }
}
