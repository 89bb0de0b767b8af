/*
 * Shows one of two authored sets of scene objects and hides the other, then shows the navigation
 * bar with the first set. Objects with a canvas group fade and stay active; the rest are switched
 * on or off at once. The fades of one swap share a token from LatestTask, which is cancelled when
 * this component is destroyed.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Changes between two sets of things around a screen. The navigation bar belongs to the first.</summary>
public sealed class SwapHUD : Component
{
    [Authored] private SceneObject[] defaultHudElements = [];
    [Authored] private SceneObject[] alternativeHudElements = [];
    [Authored] private float fadeIn = 0.21f;
    [Authored] private float fadeOut = 0.09f;
    [Authored] private float fadeInDelay = 0.03f;
    [Authored] private float fadeOutDelay;
    private readonly LatestTask fades = new();
    private PopupFactory popupFactory = null!;

    [Inject]
    public void Construct(PopupFactory popups) => popupFactory = popups;

    [Wired]
    public void OnSwapHUD(bool defaultMode)
    {
        var token = fades.Begin(DestroyToken);
        foreach (var element in defaultHudElements)
            Show(element, defaultMode, token);
        foreach (var element in alternativeHudElements)
            Show(element, !defaultMode, token);
        popupFactory.SetNavBarActive(defaultMode);
    }

    public void ShowOrHideCanvas(CanvasGroup group, bool show, CancellationToken token)
    {
        // Input changes at once, while the alpha still fades. The fade starts from the present
        // alpha, so a swap made halfway through another goes on from there without a jump.
        group.Interactable = group.BlocksRaycasts = show;
        Animations.FadeVisualElementAsync(group, group.Alpha, show ? 1 : 0, show ? fadeIn : fadeOut, show ? fadeInDelay : fadeOutDelay, token).Forget();
    }

    protected override void OnDestroyed() => fades.Cancel();

    private void Show(SceneObject element, bool show, CancellationToken token)
    {
        if (element.GetComponent<CanvasGroup>() is { } group)
            ShowOrHideCanvas(group, show, token);
        else
            element.SetActive(show);
    }
}
