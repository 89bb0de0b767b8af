using Nightlore.Engine;

namespace Brindle;

/// <summary>A member of a group in which one object at a time is active.</summary>
public sealed class UIActiveToggle : Component
{
    [Authored] private UIActiveToggleGroup? m_Group;

    public UIActiveToggleGroup? group { get => m_Group; set => SetToggleGroup(value, true); }

    public void SetToggleGroup(UIActiveToggleGroup? newGroup, bool setMemberValue)
    {
        var oldGroup = m_Group;
        if (oldGroup != null)
            oldGroup.UnregisterToggle(this);
        if (setMemberValue)
            m_Group = newGroup;
        if (newGroup == null || !IsActiveAndEnabled)
            return;
        newGroup.RegisterToggle(this);
        if (newGroup != oldGroup)
            newGroup.NotifyToggleOn(this);
    }

    [Wired]
    public void SetActive(bool active) => SceneObject.SetActive(active);

    protected override void OnEnabled()
    {
        SetToggleGroup(m_Group, false);
        if (m_Group != null)
            m_Group.NotifyToggleOn(this);
    }
}

public sealed class UIActiveToggleGroup : Component
{
    [Authored] private bool m_AllowSwitchOff;
    [Authored] private List<UIActiveToggle> toggles = [];

    public bool allowSwitchOff { get => m_AllowSwitchOff; set => m_AllowSwitchOff = value; }
    public IEnumerable<UIActiveToggle> ActiveToggles => toggles.Where(static x => x != null && x.SceneObject.ActiveSelf);

    public void NotifyToggleOn(UIActiveToggle toggle)
    {
        ValidateToggleIsInGroup(toggle);
        foreach (var other in toggles.ToArray())
        {
            if (other != toggle && other != null)
                other.SceneObject.SetActive(false);
        }
    }

    public void RegisterToggle(UIActiveToggle toggle)
    {
        if (!toggles.Contains(toggle))
            toggles.Add(toggle);
    }

    public void UnregisterToggle(UIActiveToggle toggle) => toggles.Remove(toggle);

    public void ValidateToggleIsInGroup(UIActiveToggle? toggle)
    {
        if (toggle == null || !toggles.Contains(toggle))
            throw new ArgumentException($"UIActiveToggle {toggle} is not part of UIActiveToggleGroup {this}");
    }

    public bool AnyTogglesOn() => ActiveToggles.Any();

    public void SetAllTogglesOff()
    {
        foreach (var toggle in toggles.ToArray())
        {
            if (toggle != null)
                toggle.SceneObject.SetActive(false);
        }
    }
}
