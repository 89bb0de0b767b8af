/*
 * Deactivates the other members when one reports that it became active. Members register when they
 * are enabled and can also be listed in the template; they stay in the list while inactive, unlike
 * the tabs of a TabsGroup.
 */
using Nightlore.Engine;

namespace Brindle;

public sealed class UIActiveToggleGroup : Component
{
    [Authored] private bool m_AllowSwitchOff;
    [Authored] private List<UIActiveToggle> toggles = [];

    public bool allowSwitchOff { get => m_AllowSwitchOff; set => m_AllowSwitchOff = value; }
    /// <summary>
    /// Tests the object's own flag, so a member under a hidden parent still counts. The query runs
    /// anew at each enumeration.
    /// </summary>
    public IEnumerable<UIActiveToggle> ActiveToggles => toggles.Where(static x => x != null && x.SceneObject.ActiveSelf);

    public void NotifyToggleOn(UIActiveToggle toggle)
    {
        // Throws for an unregistered member, so RegisterToggle has to come first.
        ValidateToggleIsInGroup(toggle);
        // Works on a copy, since deactivating an object can run code that changes the list. Null
        // entries are skipped.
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
