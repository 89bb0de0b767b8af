namespace Nightlore.Engine;

public enum SelectionState
{
    Normal,
    Highlighted,
    Pressed,
    Selected,
    Disabled,
}

/// <summary>Shows the state of a selectable; panels and icons of the theme do.</summary>
public interface ISelectionDisplay
{
    void ShowState(SelectionState state, bool isInstant);
}

/// <summary>Something that can be pointed at, pressed and selected, unless it or a group above is switched off.</summary>
public abstract class Selectable : Component, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, ISelect, IDeselect
{
    [Authored] private bool interactable = true;
    private bool isHovered;
    private bool isPressed;
    private bool isSelected;
    private SelectionState? shown;

    [Wired]
    public bool Interactable
    {
        get => interactable;
        set
        {
            if (interactable == value)
                return;
            interactable = value;
            Host.Part<CanvasTree>().NoteReach();
            Refresh();
        }
    }

    public bool IsInteractable => interactable && CanvasGroup.AllowsInteraction(Transform);

    public virtual SelectionState State =>
        !IsInteractable ? SelectionState.Disabled
        : isPressed ? SelectionState.Pressed
        : isHovered ? SelectionState.Highlighted
        : isSelected ? SelectionState.Selected
        : SelectionState.Normal;

    public virtual void OnPointerEnter(PointerEvent e) => Refresh(hovered: true);

    public virtual void OnPointerExit(PointerEvent e) => Refresh(hovered: false);

    public virtual void OnPointerDown(PointerEvent e)
    {
        if (e.Button == 0 && IsInteractable)
            Host.Part<EventSystem>().SelectPressed(SceneObject);
        Refresh(pressed: true);
    }

    public virtual void OnPointerUp(PointerEvent e) => Refresh(pressed: false);

    public virtual void OnSelect() => Refresh(selected: true);

    public virtual void OnDeselect() => Refresh(selected: false);

    protected override void OnEnabled() => Refresh();

    protected override void OnDisabled() => (isHovered, isPressed, isSelected, shown) = (false, false, false, null);

    protected override void OnCanvasChanged() => Refresh();

    private void Refresh(bool? hovered = null, bool? pressed = null, bool? selected = null)
    {
        (isHovered, isPressed, isSelected) = (hovered ?? isHovered, pressed ?? isPressed, selected ?? isSelected);
        if (!IsRunning || State == shown)
            return;
        var isInstant = shown is null;
        shown = State;
        OnStateChanged(State);
        ShowState(Transform, State, isInstant);
    }

    protected virtual void OnStateChanged(SelectionState state) { }

    private void ShowState(Transform at, SelectionState state, bool isInstant)
    {
        var components = at.SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
            (components[i] as ISelectionDisplay)?.ShowState(state, isInstant);
        for (var i = 0; i < at.ChildCount; i++)
        {
            if (at.GetChild(i).SceneObject.GetComponent<Selectable>() is null)
                ShowState(at.GetChild(i), state, isInstant);
        }
    }
}
