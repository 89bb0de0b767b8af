using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Spirits to take the place of another one.</summary>
public sealed class SwapSpiritInstanceDetailsContentProvider : SpiritInstanceDetailsContentProvider
{
    /// <summary>The slot that gets another spirit; -1 for none.</summary>
    [Authored] private PropertyBindingReference<int> m_BindSlotIndex = new();
    private int slotIndex = -1;

    public bool CanSwap(SpiritInstanceDetailsListElement? cell) => cell?.Item?.CanSwap(slotIndex) == true;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_BindSlotIndex.Bind(this, OnSlotChanged);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        m_BindSlotIndex.Unbind(OnSlotChanged);
    }

    private void OnSlotChanged(int slot)
    {
        slotIndex = slot;
        // Cells that stand already were compared with the former one.
        ContentLayout?.MarkAllVisibleIndexesForUpdate();
    }
}
