/*
 * Holds the accessory on display, how many the player owns and whether it may be sold. Initialize
 * fills these in, and the find and sell actions then open further views from them.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>Explains an accessory, and offers to sell it where that is possible.</summary>
public sealed partial class AccessoryInfoViewModel(
    INLInventoryProvider inventory, IPopupFactory popupFactory, IModelContainerProviderEnumerable<ItemLocations> places,
    IEnumerable<IPassingPlaces> passing) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanFind))] private AccessoryInstanceDetails? details;
    [ObservableProperty] private long quantity = 1;
    [ObservableProperty] private bool isSellable;

    public bool CanFind => Sought is { } sought && places.Of(sought, popupFactory, passing).Count > 0;

    /// <summary>
    /// Describes the accessory as a package item, the form that the search for places and
    /// FindItemView take; null until Initialize has run.
    /// </summary>
    private PackageItemData? Sought =>
        Details is null ? null : new() { CollectionName = InventoryCategory.Accessories, ItemName = Details.Name, Quantity = Quantity };

    public void Initialize(AccessoryInstanceDetails of, bool sellable)
    {
        Details = of;
        // Main and sub accessories are counted under different inventory keys, so the runtime type
        // picks the key.
        Quantity = inventory.GetAmount(of is MainAccessoryInstanceDetails
            ? InventoryOwnershipKey.CreateAccessory(of.Name, of.IsCommon)
            : InventoryOwnershipKey.CreateSubAccessory(of.Name, of.IsCommon));
        IsSellable = sellable;
    }

    public void GoToFindItem()
    {
        if (Sought is { } sought)
            FindItemView.Show(sought, popupFactory);
    }

    public void Sell()
    {
        // IsSellable is set only in Initialize, after Details, so Details is present once this
        // check passes.
        if (IsSellable)
            SellAccessoryView.Show(Details!, popupFactory);
    }
}
