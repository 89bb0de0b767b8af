using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[DefaultListElement(typeof(SpiritInstanceDetailsListElement))]
public class SpiritInstanceDetailsContentProvider : ListModelContentProvider<SpiritInstanceDetails>
{
    protected IPopupFactory PopupFactory { get; private set; } = null!;
    protected IInventoryProvider Inventory { get; private set; } = null!;

    [Inject]
    public void Initalize(IPopupFactory popups, IInventoryProvider stock) => (PopupFactory, Inventory) = (popups, stock);

    public void ShowInfo(SpiritInstanceDetails? item)
    {
        if (item is not null)
            InfoPopups.ShowSpirit(item, PopupFactory);
    }

    public long GetAmount(SpiritInstanceDetails? item) => item is null ? 0 : Inventory.GetAmount(SpiritOwnershipKey.CreateSpirit(item.Spirit!.FamilyName));

    public long GeAmountFamily(SpiritInstanceDetails? item) =>
        item is null ? 0 : Inventory.GetAmount(SpiritOwnershipKey.CreateSpiritFamily(item.Spirit!.FamilyName, item.Rarity));
}

public sealed class SpiritInstanceDetailsListElement : ListElementT<SpiritInstanceDetails>
{
    private SpiritInstanceDetailsContentProvider? Spirits => ContentProvider as SpiritInstanceDetailsContentProvider;

    /// <summary>The character already has a spirit with this stat.</summary>
    public bool ShowCannotEquip => Item is { CanEquip: false };

    /// <summary>The character would keep another spirit with this stat.</summary>
    public bool ShowCannotSwap => Item is not null && (Spirits is SwapSpiritInstanceDetailsContentProvider swap ? !swap.CanSwap(this) : ShowCannotEquip);
    public bool IsOwned => Item is not null && Spirits?.GetAmount(Item) > 0;
    public bool IsFamilyOwned => Item is not null && Spirits?.GeAmountFamily(Item) > 0;

    public override void OnUpdated()
    {
        OnPropertyChanged(nameof(ShowCannotEquip));
        OnPropertyChanged(nameof(ShowCannotSwap));
        OnPropertyChanged(nameof(IsOwned));
        OnPropertyChanged(nameof(IsFamilyOwned));
    }

    [Wired]
    public void ShowInfo() => Spirits?.ShowInfo(Item);
}
