/*
 * Sets the alpha and input flags of a canvas group by whether a bound list has anything in it.
 * OnCreated remembers the group's own input flags, OnValue turns each list into shown or hidden,
 * and Show applies that. Without a canvas group nothing happens.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows or hides its canvas group when a bound list is empty. Only a new list counts, not what is put into the old one.</summary>
public sealed class EmptyListShowOrHideEvent : BoundWidget<IList>
{
    [Authored] private PropertyBindingReference<IList> m_BindList = new();
    [Authored] private bool showOrHideWhenNull;
    [Authored] private bool startHidden;
    [Authored] private float showAlpha = 1;
    [Authored] private float hideAlpha;
    [Authored] private bool preserveInteractibility;
    [Authored] private bool showWhenEmpty = true;
    private CanvasGroup? canvasGroup;
    private bool blocksRaycasts;
    private bool interactable;

    protected override PropertyBindingReference<IList> Reference => m_BindList;

    protected override void OnCreated()
    {
        // Read before the first Show, which overwrites both flags; afterwards a hidden group would
        // be remembered as one that takes no input.
        canvasGroup = GetComponent<CanvasGroup>();
        (blocksRaycasts, interactable) = (canvasGroup?.BlocksRaycasts ?? false, canvasGroup?.Interactable ?? false);
        if (startHidden)
            Show(false);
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

    protected override void OnValue(IList? value)
    {
        // Null counts as empty, but is ignored unless showOrHideWhenNull is set. With
        // showWhenEmpty on, 0 entries show the group and 3 hide it; with it off, the reverse.
        if (value is not null || showOrHideWhenNull)
            Show(value is not { Count: > 0 } == showWhenEmpty);
    }
}
