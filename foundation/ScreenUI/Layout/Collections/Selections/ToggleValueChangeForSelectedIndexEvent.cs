/*
 * Turns a bound index into on and off events for a list of targets, remembering the last index so
 * that only the former and the new target are told of a change.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Switches on the one target whose number is selected.</summary>
public sealed class ToggleValueChangeForSelectedIndexEvent : Component
{
    [Authored] private PropertyBindingReference<int?> m_SelectedIndex = new();
    [Authored] private List<WiredEvent<bool>> m_ToggledItem = [];

    /// <summary>If true, every target is off at the start.</summary>
    [Authored] private bool m_ToggleAllItemsAtStart = true;
    private int selectedItem = -1;

    protected override void OnCreated()
    {
        if (m_ToggleAllItemsAtStart)
        {
            // Sent before binding, so that no off event can follow the on event of a selection.
            foreach (var item in m_ToggledItem)
                item.Invoke(false);
        }
        m_SelectedIndex.Bind(this, Select);
    }

    protected override void OnDestroyed() => m_SelectedIndex.Unbind(Select);

    private void Select(int? index)
    {
        Switch(selectedItem, false);
        selectedItem = index ?? -1;
        Switch(selectedItem, true);
    }

    private void Switch(int index, bool isOn)
    {
        // Ignores -1, which stands for no selection, and numbers past the list.
        if (index >= 0 && index < m_ToggledItem.Count)
            m_ToggledItem[index].Invoke(isOn);
    }
}
