using Nightlore.Engine;

namespace Brindle;

/// <summary>A switch that slides between off and on.</summary>
public sealed class SwitchToggle : Component, IPointerClick, ISubmit
{
    public const string ToggleAnimationName = "ToggleAnimation";
    public const string ToggleAnimationReverseName = "ToggleAnimationReverse";

    [Authored] private bool m_IsOn;
    [Authored] private WiredEvent<bool> OnToggle = new();
    [Authored] private Animator? toggleAnimator;
    [Authored] private SceneObject? toggleOff;
    [Authored] private SceneObject? switchOff;
    [Authored] private SceneObject? toggleOn;
    [Authored] private SceneObject? switchOn;
    [Authored] private List<SceneObject>? enableWhenOn;
    [Authored] private List<SceneObject>? enableWhenOff;

    public bool IsOn => m_IsOn;
    public WiredEvent<bool> onToggle => OnToggle;

    public void OnPointerClick(PointerEvent e)
    {
        if (e.Button == 0)
            OnSubmit();
    }

    public void OnSubmit()
    {
        if (GetComponent<Selectable>()?.IsInteractable ?? CanvasGroup.AllowsInteraction(Transform))
            Toggle();
    }

    /// <summary>The player's tap.</summary>
    [Wired]
    public void Toggle()
    {
        m_IsOn = !m_IsOn;
        Animate();
        OnToggle.Invoke(m_IsOn);
        SetLists();
        if (toggleAnimator == null)
            SetObjects();
    }

    /// <summary>Shows a state at once and tells nobody.</summary>
    public void SetToggleStart(bool on)
    {
        if (m_IsOn == on)
            return;
        m_IsOn = on;
        SetObjects();
        InstantStateChange();
        if (toggleAnimator != null)
            toggleAnimator.SetBool("Started", true);
    }

    public void SetObjects()
    {
        Show(toggleOff, !m_IsOn);
        Show(switchOff, !m_IsOn);
        Show(toggleOn, m_IsOn);
        Show(switchOn, m_IsOn);
        SetLists();
    }

    public void InstantStateChange()
    {
        if (toggleAnimator == null)
            return;
        toggleAnimator.SetBool("Reverse", !m_IsOn);
        toggleAnimator.Play(m_IsOn ? ToggleAnimationName : ToggleAnimationReverseName, 0, 1);
    }

    public void Animate()
    {
        if (toggleAnimator == null)
            return;
        toggleAnimator.Enabled = true;
        toggleAnimator.SetBool("Started", true);
        toggleAnimator.SetBool("Reverse", !m_IsOn);
    }

    protected override void OnCreated() => SetObjects();

    /// <summary>The animator forgets where it was while it is off.</summary>
    protected override void OnEnabled() => InstantStateChange();

    private void SetLists()
    {
        enableWhenOn?.ForEach(x => Show(x, m_IsOn));
        enableWhenOff?.ForEach(x => Show(x, !m_IsOn));
    }

    private static void Show(SceneObject? item, bool active)
    {
        if (item != null)
            item.SetActive(active);
    }
}
