namespace Nightlore.Engine;

/// <summary>Pressed and released on the same place, or entered by key, it clicks.</summary>
public class Button : Selectable, IPointerClick, ISubmit
{
    [Authored] private WiredEvent Click = new();

    /// <summary>Its press isn't heard, unless something beside it plays a sound.</summary>
    [Authored] private bool silent;

    public bool IsSilent => silent;

    /// <summary>Code may put another event in its place and give this one back.</summary>
    public WiredEvent OnClick { get => Click; set => Click = value; }

    public void OnPointerClick(PointerEvent e)
    {
        if (e.Button == 0)
            OnSubmit();
    }

    public void OnSubmit()
    {
        if (!IsRunning || !IsInteractable)
            return;
        Click.Invoke();
        if (!silent)
            Host.Part<EventSystem>().TellPressed(this);
    }
}
