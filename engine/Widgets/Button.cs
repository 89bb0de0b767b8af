namespace Nightlore.Engine;

/// <summary>A button that is clicked by pressing and releasing it, or by key.</summary>
public class Button : Selectable, IPointerClick, ISubmit
{
    [Authored] private WiredEvent Click = new();

    /// <summary>True if a press isn't reported to the <see cref="EventSystem"/>, which would play the usual sound.</summary>
    [Authored] private bool silent;

    /// <summary>Raised by a click. Code may replace the event for a while and restore it later.</summary>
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
