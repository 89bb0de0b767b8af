/*
 * Switches a CanvasGroup between two alphas, and between its authored input flags and none. A
 * subclass judges emptiness and calls ShowFor, which passes the outcome to Show; without a
 * CanvasGroup, Show does nothing.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows or hides its canvas group by whether something bound is empty.</summary>
public abstract class EmptinessEvent<T> : BoundWidget<T>
{
    [Authored] private float showAlpha = 1;
    [Authored] private float hideAlpha;

    /// <summary>Changes only the alpha; buttons can still be pressed.</summary>
    [Authored] private bool preserveInteractibility;
    [Authored] private bool showWhenEmpty = true;
    private CanvasGroup? canvasGroup;
    private bool blocksRaycasts;
    private bool interactable;

    protected override void OnCreated()
    {
        // Read before Show can overwrite them, so a group that was authored without input doesn't
        // gain it by being shown.
        canvasGroup = GetComponent<CanvasGroup>();
        (blocksRaycasts, interactable) = (canvasGroup?.BlocksRaycasts ?? false, canvasGroup?.Interactable ?? false);
        base.OnCreated();
    }

    public void Show(bool show)
    {
        if (canvasGroup is null)
            return;
        canvasGroup.Alpha = show ? showAlpha : hideAlpha;
        if (preserveInteractibility)
            return;
        canvasGroup.BlocksRaycasts = show && blocksRaycasts;
        canvasGroup.Interactable = show && interactable;
    }

    /// <summary>
    /// With showWhenEmpty false, an empty value compares true with false and hides the group; a
    /// filled one shows it.
    /// </summary>
    protected void ShowFor(bool isEmpty) => Show(isEmpty == showWhenEmpty);
}
