using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows or hides an element by its opacity. A hidden element takes no touches, unless set otherwise.</summary>
public sealed class ShowOrHideElementEvent : BoundWidget<bool>
{
    [Authored] private PropertyBindingReference<bool> m_ShowBinding = new();
    [Authored] private bool hideWhenTrue;
    [Authored] private float showAlpha = 1;
    [Authored] private float hideAlpha;
    [Authored] private bool preserveInteractibility;
    private bool blocksRaycasts = true;
    private bool interactable = true;
    private CanvasGroup? canvasGroup;

    protected override PropertyBindingReference<bool> Reference => m_ShowBinding;

    public void Show(bool isShown)
    {
        if (canvasGroup == null)
            return;
        canvasGroup.Alpha = isShown ? showAlpha : hideAlpha;
        if (!preserveInteractibility)
            (canvasGroup.BlocksRaycasts, canvasGroup.Interactable) = (isShown && blocksRaycasts, isShown && interactable);
    }

    protected override void OnCreated()
    {
        canvasGroup = GetComponent<CanvasGroup>();
        if (canvasGroup is not null)
            (blocksRaycasts, interactable) = (canvasGroup.BlocksRaycasts, canvasGroup.Interactable);
        base.OnCreated();
    }

    protected override void OnValue(bool value)
    {
        if (IsRunning)
            Show(value != hideWhenTrue);
    }
}
