using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The cell of a reward.</summary>
public sealed class PackageItemDataListElement : ListElementT<PackageItemData>
{
    private PackageItemDataContentProvider? Rewards => ContentProvider as PackageItemDataContentProvider;

    /// <summary>The amount as often as the payout is given.</summary>
    public long QuantityScaled => (Rewards?.QuantityScalor ?? 1) * (Item?.Quantity ?? 0);
    public bool IsMany => QuantityScaled > 1;
    public bool NotificationBubbleStatus => Item is not null && Rewards?.NotificationBubbleStatus(Item) == true;

    public bool IsSpare => Rewards?.IsSpare(Item) == true;

    /// <summary>The text's key. People are called by their names, whatever they wear.</summary>
    public string? NameKey => Item is ModelPackageItemData { Model: Monster { CharacterName.Length: > 0 } monster } ? monster.CharacterNameKey : Item?.NameKey;

    /// <summary>The element of characters that can wear a postcard.</summary>
    public Element CardElement => Item is ModelPackageItemData { Model: PostCard card } ? card.Element : default;

    /// <summary>The postcard for which brushes are.</summary>
    public string? PostCardIcon => (Item as BonusItemData.MaestroBrushTokenPackageItemData)?.PostCardIcon;
    public bool IsForPostCard => PostCardIcon is not null;
    public MonsterRarity Rarity => Item is RarityPackageItemData guest ? guest.Rarity : default;

    public override void OnUpdated()
    {
        OnPropertyChanged(nameof(CardElement));
        OnPropertyChanged(nameof(PostCardIcon));
        OnPropertyChanged(nameof(IsForPostCard));
        OnPropertyChanged(nameof(Rarity));
        OnPropertyChanged(nameof(QuantityScaled));
        OnPropertyChanged(nameof(IsMany));
        OnPropertyChanged(nameof(NotificationBubbleStatus));
        OnPropertyChanged(nameof(NameKey));
        OnPropertyChanged(nameof(IsSpare));
        GetComponent<PackageItemDataInventoryElement>()?.OnUpdated();
    }

    [Wired]
    public void ShowInfo() => Rewards?.ShowInfo(Item);

    [Wired]
    public void ShowItem() => Rewards?.ShowItem(Item);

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

/// <summary>For a cell that shows how many of its items the player owns.</summary>
public sealed class PackageItemDataInventoryElement : ObservableComponent
{
    [Inject] private IInventoryProvider inventory = null!;

    /// <summary>A further copy becomes an awakening, or a token for one.</summary>
    private IInventoryKey? Key => GetComponent<PackageItemDataListElement>()?.Item?.InventoryKey switch
    {
        InventoryOwnershipKey copies => copies with { IncludeAwakenings = true, IncludeAwkTokens = true },
        var key => key,
    };

    /// <summary>Some things are counted one by one, and have no stock.</summary>
    public bool HasStock => Key?.IsValid() == true;
    public long InventoryQuantity => HasStock ? inventory.GetAmount(Key!) : 0;

    public void OnUpdated()
    {
        OnPropertyChanged(nameof(HasStock));
        OnPropertyChanged(nameof(InventoryQuantity));
    }
}
