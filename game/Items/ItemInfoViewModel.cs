using Brindle;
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

    public string? Name => Item?.ItemName;
    public string? NameKey => Item?.NameKey;
    public string? DescriptionKey => Item?.DescriptionKey;
    public string? FullSizeImage => Item?.FullSizeImage;

    /// <summary>What has no stock keeps the quantity that it came with.</summary>
    public void Initialize(PackageItemData shown)
    {
        Item = shown;
        Quantity = shown switch
        {
            { ItemName: Constants.FSTONES or Constants.PSTONES } => inventory.GetAmount(InventoryCategory.Currencies, shown.ItemName),
            { InventoryKey: { } key } when key.IsValid() => inventory.GetAmount(key),
            _ => shown.Quantity,
        };
    }
}

public sealed class ItemInfoSimpleViewModel(IInventoryProvider inventory) : ItemInfoViewModel(inventory);

/// <summary>Brushes that improve one postcard.</summary>
public sealed class MaestroBrushTokenInfoViewModel(IInventoryProvider inventory) : ItemInfoViewModel(inventory);
