using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The cell of a reward.</summary>
public sealed class PackageItemDataListElement : ListElementT<PackageItemData>
{
    private PackageItemDataContentProvider? Rewards => ContentProvider as PackageItemDataContentProvider;

    /// <summary>The amount as often as the payout is given.</summary>
    public long QuantityScaled => (Rewards?.QuantityScalor ?? 1) * (Item?.Quantity ?? 0);
    public bool NotificationBubbleStatus => Item is not null && Rewards?.NotificationBubbleStatus(Item) == true;

    /// <summary>The text's key. People are called by their names, whatever they wear.</summary>
    public string? NameKey => Item is ModelPackageItemData { Model: Monster { CharacterName.Length: > 0 } monster } ? monster.CharacterNameKey : Item?.NameKey;

    public override void OnUpdated()
    {
        OnPropertyChanged(nameof(QuantityScaled));
        OnPropertyChanged(nameof(NotificationBubbleStatus));
        OnPropertyChanged(nameof(NameKey));
    }

    [Wired]
    public void ShowInfo() => Rewards?.ShowInfo(Item);

    [Wired]
    public void ShowRewardInfo() => Rewards?.ShowRewardInfo(Item);

    [Wired]
    public void ShowUseChest() => Rewards?.ShowUseChest(Item);

    [Wired]
    public void ShowViewOnlyChest() => Rewards?.ShowChestViewOnly(Item);

    [Wired]
    public void OnToggleSelection(bool isSelected) =>
        (ContentProvider as Component)?.GetComponent<IListContentProviderSelectionHandler>()?.HandleOnToggleSelected(Item, isSelected);
}

/// <summary>Beside a cell, for templates that show the player's stock.</summary>
public sealed class PackageItemDataInventoryElement : ObservableComponent
{
    public long InventoryQuantity => 0;
}
