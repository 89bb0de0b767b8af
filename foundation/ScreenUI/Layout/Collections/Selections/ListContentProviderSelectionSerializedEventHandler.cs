using Nightlore.Engine;

namespace Brindle;

/// <summary>An item and whether it was switched on.</summary>
public readonly record struct ToggledItem(object? Item, bool Status);

/// <summary>Raises events that the template wires when rows are pressed, held or toggled. Indexes are those of the source.</summary>
public sealed class ListContentProviderSelectionSerializedEventHandler : ListSelection
{
    [Authored] private WiredEvent<int> m_SelectEvent = new();
    [Authored] private WiredEvent<int> m_HeldEvent = new();
    [Authored] private WiredEvent<ToggledItem> m_ToggleEvent = new();

    public WiredEvent<int> SelectEvent => m_SelectEvent;
    public WiredEvent<int> HeldEvent => m_HeldEvent;
    public WiredEvent<ToggledItem> ToggleEvent => m_ToggleEvent;

    public override void HandleOnToggleSelected(object? item, bool status) => m_ToggleEvent.Invoke(new(item, status));

    protected override void SendSelect(int sourceIndex) => m_SelectEvent.Invoke(sourceIndex);

    protected override void SendHeld(int sourceIndex) => m_HeldEvent.Invoke(sourceIndex);
}
