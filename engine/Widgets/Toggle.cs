/*
 * Keeps an on/off state that clicks, submits and other code change through Set, which asks a
 * running group before switching off and has it switch the others off after switching on. Enabling
 * joins the group, disabling leaves it.
 */
namespace Nightlore.Engine;

/// <summary>A switch that is on or off, alone or as one choice of a group.</summary>
public sealed class Toggle : Selectable, IPointerClick, ISubmit
{
    [Authored] private bool isOn;
    [Authored] private ToggleGroup? group;
    [Authored] private SceneObject? mark;
    [Authored] private WiredEvent<bool> Changed = new();

    public WiredEvent<bool> OnValueChanged => Changed;

    public bool IsOn { get => isOn; set => Set(value, tells: true); }

    public ToggleGroup? Group
    {
        get => group;
        set
        {
            group?.Remove(this);
            group = value;
            // A toggle that isn't running joins later, in OnEnabled.
            if (IsRunning)
                group?.Add(this);
        }
    }

    public void SetIsOnWithoutNotify(bool value) => Set(value, tells: false);

    public void OnPointerClick(PointerEvent e)
    {
        if (e.Button == 0)
            OnSubmit();
    }

    public void OnSubmit()
    {
        if (IsRunning && IsInteractable)
            IsOn = !isOn;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // If this toggle is already on, joining switches the group's others off without raising
        // their events.
        group?.Add(this);
        ShowMark();
    }

    protected override void OnDisabled()
    {
        group?.Remove(this);
        base.OnDisabled();
    }

    private void Set(bool value, bool tells)
    {
        if (isOn == value || !value && group is { IsRunning: true } && !group.MaySwitchOff(this))
            return;
        // Must be stored before the group acts: when B replaces A, A may go off only because
        // MaySwitchOff already finds B on. A's event comes before B's.
        isOn = value;
        if (value && group is { IsRunning: true })
            group.SwitchOthersOff(this, tells);
        ShowMark();
        if (tells)
            Changed.Invoke(value);
    }

    private void ShowMark() => mark?.SetActive(isOn);
}
