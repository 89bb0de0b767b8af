using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Explains an accessory, and offers to sell it where that is possible.</summary>
public sealed partial class AccessoryInfoViewModel(
    INLInventoryProvider inventory, IPopupFactory popupFactory, IModelContainerProviderEnumerable<ItemLocations> places, IEnumerable<IPassingPlaces> passing) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(CanFind))] private AccessoryInstanceDetails? details;
    [ObservableProperty] private long quantity = 1;
    [ObservableProperty] private bool isSellable;

    public bool CanFind => Sought is { } sought && places.Of(sought, popupFactory, passing).Count > 0;

    private PackageItemData? Sought => Details is null ? null : new() { CollectionName = InventoryCategory.Accessories, ItemName = Details.Name, Quantity = Quantity };

    public void Initialize(AccessoryInstanceDetails of, bool sellable)
    {
        Details = of;
        Quantity = inventory.GetAmount(of is MainAccessoryInstanceDetails ? InventoryOwnershipKey.CreateAccessory(of.Name, of.IsCommon) : InventoryOwnershipKey.CreateSubAccessory(of.Name, of.IsCommon));
        IsSellable = sellable;
    }

    public void GoToFindItem()
    {
        if (Sought is { } sought)
            FindItemView.Show(sought, popupFactory);
    }

    public void Sell()
    {
        if (IsSellable)
            SellAccessoryView.Show(Details!, popupFactory);
    }
}

/// <remarks>User objects: the accessory, and whether it can be sold.</remarks>
public sealed class AccessoryInfoView : UICanvasComponentView<AccessoryInfoViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    public static void Show(AccessoryInstanceDetails details, IPopupFactory popupFactory, bool sellable) => popupFactory.ShowPopupOnTopAsync<AccessoryInfoView>(details, sellable).Forget();

    [Wired]
    public void OnSell() => ViewModel.Sell();

    [Wired]
    public void GoToFindItem() => ViewModel.GoToFindItem();

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        if (TryGetUserObject<AccessoryInstanceDetails>(userObjects, 0, out var details))
            ViewModel.Initialize(details, GetUserObjectOrDefault<bool>(userObjects, 1));
    }
}
