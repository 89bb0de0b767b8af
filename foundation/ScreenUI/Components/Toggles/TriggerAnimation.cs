/*
 * Passes boolean states to animator parameters. TriggerAnimation remembers its state and raises
 * onToggle, while AnimatorBooleanParameterTrigger keeps no state and only forwards the calls wired
 * to it.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Switches one parameter of an animator.</summary>
public class TriggerAnimation : Component
{
    [Authored] private string parameterName = "IsExpanded";
    [Authored] private Animator toggleAnimator = null!;

    [field: Authored] public bool IsOn { get; private set; }
    [field: Authored] public WiredEvent<bool> onToggle { get; private set; } = new();

    [Wired]
    public void Toggle() => Toggle(!IsOn);

    /// <summary>
    /// Sets the parameter and raises onToggle even if the state is the same as before. ToggleOn and
    /// ToggleOff check first, so a repeated call to them raises nothing.
    /// </summary>
    public void Toggle(bool on)
    {
        IsOn = on;
        Animate();
        onToggle.Invoke(on);
    }

    [Wired]
    public void ToggleOn()
    {
        if (!IsOn)
            Toggle(true);
    }

    [Wired]
    public void ToggleOff()
    {
        if (IsOn)
            Toggle(false);
    }

    public void Animate()
    {
        // The animator may be disabled while idle, so it is enabled before the parameter is set.
        toggleAnimator.Enabled = true;
        toggleAnimator.SetBool(parameterName, IsOn);
    }
}

/// <summary>Sets a parameter of an animator from events that a template wires.</summary>
public sealed class AnimatorBooleanParameterTrigger : Component
{
    [Authored] private Animator m_Animator = null!;
    [Authored] private string m_ParameterName = "";

    /// <summary>
    /// The configured name is used only when the event passes null; any other argument replaces it.
    /// </summary>
    [Wired]
    public void EnableBoolByName(string? name) => m_Animator.SetBool(name ?? m_ParameterName, true);

    [Wired]
    public void DisableBoolByName(string? name) => m_Animator.SetBool(name ?? m_ParameterName, false);

    [Wired]
    public void SetBool(bool value) => m_Animator.SetBool(m_ParameterName, value);

    [Wired]
    public void EnableBool() => SetBool(true);

    [Wired]
    public void DisableBool() => SetBool(false);
}
