/*
 * Keeps a master toggle and a list of toggles in step in both directions. A change in the list
 * recomputes the master silently; a change of the master is written to the whole list. The partial
 * mark appears when the active toggles are mixed.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>A toggle that shows whether all toggles of a list are on, and switches all of them. Inactive ones don't count.</summary>
public sealed class ToggleController : Component
{
    [Authored] private List<Toggle> toggles = [];
    [Authored] private Toggle masterToggle = null!;
    [Authored] private SceneObject? partialCheckmark;

    /// <summary>
    /// An inactive toggle passes both this test and the next. With A on, B off and C inactive, both
    /// are false and the partial mark shows; with no active toggle, both are true and it is hidden.
    /// </summary>
    public bool AllToggleActive => toggles.TrueForAll(static x => !x.SceneObject.ActiveInHierarchy || x.IsOn);
    public bool NoToggleActive => toggles.TrueForAll(static x => !x.SceneObject.ActiveInHierarchy || !x.IsOn);

    public void UpdateMasterStatus(bool isOn)
    {
        // Set without notification, or switching off one toggle would turn the master off, and
        // that would switch off all the others.
        masterToggle.SetIsOnWithoutNotify(isOn);
        UpdateIntermediateCheckmark();
    }

    public void UpdateIntermediateCheckmark()
    {
        if (partialCheckmark != null)
            partialCheckmark.SetActive(!AllToggleActive && !NoToggleActive);
    }

    public void OnMasterToggleValueChanged(bool isOn)
    {
        // Inactive toggles are set too, although they don't count for the master's state.
        foreach (var toggle in toggles)
            toggle.IsOn = isOn;
        UpdateIntermediateCheckmark();
    }

    public void OnToggleValueChanged(Toggle toggle, bool isOn) => UpdateMasterStatus(AllToggleActive);

    protected override void OnStarted()
    {
        // Done before the listener is added, so that this reset doesn't reach the list.
        masterToggle.IsOn = false;
        masterToggle.OnValueChanged.AddListener(OnMasterToggleValueChanged);
        foreach (var toggle in toggles)
            toggle.OnValueChanged.AddListener(x => OnToggleValueChanged(toggle, x));
        UpdateMasterStatus(AllToggleActive);
    }
}
