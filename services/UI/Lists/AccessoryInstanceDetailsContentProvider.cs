using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[DefaultListElement(typeof(AccessoryInstanceDetailsListElement))]
public sealed class AccessoryInstanceDetailsContentProvider : ListModelContentProvider<AccessoryInstanceDetails>
{
    /// <summary>Its popup offers to sell the piece.</summary>
    [Authored] private bool canSellAccessories;

    private IPopupFactory popupFactory = null!;
    private IInventoryProvider inventory = null!;

    [Inject]
    public void Initalize(IPopupFactory popups, IInventoryProvider stock) => (popupFactory, inventory) = (popups, stock);

    public void ShowInfo(AccessoryInstanceDetails? item)
    {
        if (item is not null)
            InfoPopups.ShowAccessory(item, canSellAccessories, popupFactory);
    }

    public long GetAmount(AccessoryInstanceDetails? item) => item switch
    {
        MainAccessoryInstanceDetails main => inventory.GetAmount(InventoryOwnershipKey.CreateAccessory(main.Name, main.IsCommon)),
        SubAccessoryInstanceDetails sub => inventory.GetAmount(InventoryOwnershipKey.CreateSubAccessory(sub.Name, sub.IsCommon)),
        _ => 0,
    };

    public bool IsWorn(AccessoryInstanceDetails item) => inventory is INLInventoryProvider owned
        && owned.GetMonsters().Any(x => x.MainAccessory?.ModelType == item.Name || x.SubAccessories?.Any(y => y?.ModelType == item.Name) == true);
}

public sealed class AccessoryInstanceDetailsListElement : ListElementT<AccessoryInstanceDetails>
{
    private AccessoryInstanceDetailsContentProvider? Accessories => ContentProvider as AccessoryInstanceDetailsContentProvider;

    public bool IsOwned => Item is not null && Accessories?.GetAmount(Item) > 0;

    public bool IsOwnedOrWorn => IsOwned || (Item is not null && Accessories?.IsWorn(Item) == true);

    public override void OnUpdated()
    {
        OnPropertyChanged(nameof(IsOwned));
        OnPropertyChanged(nameof(IsOwnedOrWorn));
    }

    [Wired]
    public void ShowAccessory() => Accessories?.ShowInfo(Item);
}
