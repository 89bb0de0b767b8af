using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>One thing, and how many the player has of it.</summary>
public abstract partial class ItemInfoViewModel(IInventoryProvider inventory) : VisualViewModelBase
{
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(Name), nameof(NameKey), nameof(DescriptionKey), nameof(FullSizeImage))]
    private PackageItemData? item;
    [ObservableProperty] private long quantity;

    /// <summary>Campus funds and inspiration aren't: their amounts are texts.</summary>
    [ObservableProperty] private bool isCounted;

    protected IInventoryProvider Inventory { get; } = inventory;

    public string? Name => Item?.ItemName;
    public string? NameKey => IsToken ? "AwkTokenName" : Item?.NameKey;
    public string? DescriptionKey => IsSpare ? "AwkTokenSpareDescription" : IsToken ? "AwkTokenDescription" : Item?.DescriptionKey;
    public string? FullSizeImage => Item?.FullSizeImage;

    protected bool IsSpare => ItemPlaces.IsSpare(Item, Inventory);

    /// <summary>It is called as the friend or postcard that it awakens.</summary>
    private bool IsToken => Item?.CollectionName == InventoryCategory.AwkTokens;

    /// <summary>Updates the amounts, since the player may come back from a place where the item can be found.</summary>
    public override void OnReturned()
    {
        base.OnReturned();
        if (Item is not null)
            Initialize(Item);
    }

    /// <summary>What has no stock keeps the quantity that it came with.</summary>
    public virtual void Initialize(PackageItemData shown)
    {
        Item = shown;
        long? stock = shown switch
        {
            { ItemName: Constants.FSTONES or Constants.PSTONES } => Inventory.GetAmount(InventoryCategory.Currencies, shown.ItemName),
            { InventoryKey: { } key } when key.IsValid() => Inventory.GetAmount(key),
            _ => null,
        };
        Quantity = stock ?? shown.Quantity;
        IsCounted = stock is not null || Quantity > 0;
    }
}

/// <summary>Something that was just won: only that counts, not what the player has.</summary>
public sealed class ItemInfoRewardViewModel(IInventoryProvider inventory) : ItemInfoViewModel(inventory)
{
    public override void Initialize(PackageItemData shown) => (Item, Quantity) = (shown, shown.Quantity);
}

/// <summary>The places where a thing can be had.</summary>
public sealed partial class FindItemViewModel(
    IModelContainerProviderEnumerable<ItemLocations> places, IPopupFactory popupFactory,
    IEnumerable<IPassingPlaces> passing, SoughtThing search) : VisualViewModelBase
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(NameKey))] private PackageItemData? item;
    [ObservableProperty] private List<ItemLocation> locations = [];

    public string? NameKey => Item?.NameKey;

    public void Initialize(PackageItemData sought)
    {
        (Item, Locations) = (sought, places.Of(sought, popupFactory, passing));
        search.LookFor(sought);
    }
}

/// <summary>Brushes that improve one postcard, whose name and picture they have here.</summary>
public sealed class MaestroBrushTokenInfoViewModel(IInventoryProvider inventory, IPopupFactory popupFactory) : ItemInfoViewModel(inventory)
{
    public override void Initialize(PackageItemData shown) => base.Initialize(
        shown is BonusItemData.MaestroBrushTokenPackageItemData { PostCard: { } card }
            ? new() { CollectionName = shown.CollectionName, ItemName = card.Name, Quantity = shown.Quantity, InventoryKey = shown.InventoryKey }
            : shown);

    public void GoToFindItem() => FindItemView.Show(Item!, popupFactory);
}

/// <summary>Marks screens during which the player can't go anywhere else yet, so that popups don't show where things can be had.</summary>
public interface IOnlyWay;

public static class ItemPlaces
{
    /// <summary>Places that this game doesn't have yet, or that aren't there now, lead nowhere and are left out.</summary>
    public static List<ItemLocation> Of(
        this IModelContainerProviderEnumerable<ItemLocations> places, PackageItemData item, IPopupFactory popupFactory, IEnumerable<IPassingPlaces> passing)
    {
        if (popupFactory.FindTopPopup<IOnlyWay>() is not null)
            return [];
        var name = NameOf(item);
        return [.. (places.AllModels().FirstOrDefault(x => x.Name == name)?.Locations ?? [])
            .Where(x => popupFactory.TryGetPopupSettingByRoute(x.Popup.Split('?')[0], out _) && !passing.Any(y => y.IsGone(x.Popup)))];
    }

    /// <summary>True for the awakening tokens of a character who is fully awake: they have no use any more.</summary>
    public static bool IsSpare(PackageItemData? item, IInventoryProvider inventory) =>
        item is { CollectionName: InventoryCategory.AwkTokens, ItemName: { } name } && IsFullyAwake(name, inventory);

    public static bool IsFullyAwake(string model, IInventoryProvider inventory) => inventory.GetAmount(InventoryCategory.Awks, model) >= Tables.MAX_AWAKENING;

    /// <summary>
    /// Where one postcard's brushes are, there are all brushes; so with tokens, with gems of all levels, with stones,
    /// and with hammers for one kind of jewellery.
    /// </summary>
    public static string? NameOf(PackageItemData item) => item.CollectionName switch
    {
        InventoryCategory.MaestroBrushTokens => nameof(ImproveItemName.MaestroBrush),
        InventoryCategory.AwkTokens => "AwkToken",
        InventoryCategory.Gems or InventoryCategory.FreeGems => item.ItemName?.TrimEnd([.. "0123456789"]),
        _ when item.ItemName == Constants.TOTAL_STONES => Constants.FSTONES,
        _ when SharedStock.IsSpecificHammer(item.ItemName) => Constants.HAMMER_SSR,
        _ => item.ItemName,
    };
}
