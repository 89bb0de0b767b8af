/*
 * Holds an on/off state and shows it through an animator or, without one, by switching objects. A
 * press goes through OnSubmit to Toggle, which flips IsOn, starts the animation and raises
 * onToggle. SetToggleStart sets the state from code without the event and skips the slide. The two
 * lists of extra objects follow IsOn in both cases.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>A switch that slides between off and on.</summary>
public sealed class SwitchToggle : Component, IPointerClick, ISubmit
{
    public const string ToggleAnimationName = "ToggleAnimation";
    public const string ToggleAnimationReverseName = "ToggleAnimationReverse";

    [Authored] private Animator? toggleAnimator;
    [Authored] private SceneObject? toggleOff;
    [Authored] private SceneObject? switchOff;
    [Authored] private SceneObject? toggleOn;
    [Authored] private SceneObject? switchOn;
    /// <summary>
    /// These objects follow the state even when an animator moves the switch itself.
    /// </summary>
    [Authored] private List<SceneObject>? enableWhenOn;
    [Authored] private List<SceneObject>? enableWhenOff;

    [field: Authored] public bool IsOn { get; private set; }
    [field: Authored] public WiredEvent<bool> onToggle { get; private set; } = new();

    public void OnPointerClick(PointerEvent e)
    {
        if (e.Button == 0)
            OnSubmit();
    }

    public void OnSubmit()
    {
        // A Selectable on the same object decides whether the press counts; without one, the
        // canvas groups around it do.
        if (GetComponent<Selectable>()?.IsInteractable ?? CanvasGroup.AllowsInteraction(Transform))
            Toggle();
    }

    /// <summary>Changes the state when the player taps the switch.</summary>
    [Wired]
    public void Toggle()
    {
        IsOn = !IsOn;
        Animate();
        // Listeners see the new IsOn, but run before the lists are switched.
        onToggle.Invoke(IsOn);
        SetLists();
        // With an animator, the four switch objects are left to the animation.
        if (toggleAnimator == null)
            SetObjects();
    }

    /// <summary>Shows a state at once, without raising an event.</summary>
    public void SetToggleStart(bool on)
    {
        // An equal state changes nothing, so the animator's Started parameter isn't set either.
        if (IsOn == on)
            return;
        IsOn = on;
        SetObjects();
        InstantStateChange();
        if (toggleAnimator != null)
            toggleAnimator.SetBool("Started", true);
    }

    public void SetObjects()
    {
        Show(toggleOff, !IsOn);
        Show(switchOff, !IsOn);
        Show(toggleOn, IsOn);
        Show(switchOn, IsOn);
        SetLists();
    }

    public void InstantStateChange()
    {
        if (toggleAnimator == null)
            return;
        toggleAnimator.SetBool("Reverse", !IsOn);
        // Plays the clip of the present state directly, whereas Animate only sets parameters and
        // leaves the transition to the animator.
        toggleAnimator.Play(IsOn ? ToggleAnimationName : ToggleAnimationReverseName, 0, 1);
    }

    public void Animate()
    {
        if (toggleAnimator == null)
            return;
        // The animator may be disabled, so it is enabled before it gets the parameters.
        toggleAnimator.Enabled = true;
        toggleAnimator.SetBool("Started", true);
        toggleAnimator.SetBool("Reverse", !IsOn);
    }

    protected override void OnCreated() => SetObjects();

    /// <summary>Sets the state again, because the animator loses it while it is off.</summary>
    protected override void OnEnabled() => InstantStateChange();

    private void SetLists()
    {
        enableWhenOn?.ForEach(x => Show(x, IsOn));
        enableWhenOff?.ForEach(x => Show(x, !IsOn));
    }

    /// <summary>
    /// Accepts null, so unassigned fields and empty list entries are skipped.
    /// </summary>
    private static void Show(SceneObject? item, bool active)
    {
        if (item != null)
            item.SetActive(active);
    }
}
