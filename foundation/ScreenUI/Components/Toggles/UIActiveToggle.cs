/*
 * Makes activation of an object the way to select it within a group. When the object is enabled,
 * it registers with its group and NotifyToggleOn deactivates the other members.
 */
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
        // On enabling, old and new group are the same and this is skipped, so OnEnabled notifies
        // the group itself.
        if (newGroup != oldGroup)
            newGroup.NotifyToggleOn(this);
    }

    /// <summary>
    /// Activating leads through OnEnabled to the group; deactivating only hides this object and
    /// selects no other.
    /// </summary>
    [Wired]
    public void SetActive(bool active) => SceneObject.SetActive(active);

    protected override void OnEnabled()
    {
        SetToggleGroup(m_Group, false);
        if (m_Group != null)
            m_Group.NotifyToggleOn(this);
    }
}
