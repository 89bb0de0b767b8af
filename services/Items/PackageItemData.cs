using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>One thing as every screen shows it: a reward, a price, an entry of a list of odds.</summary>
public partial class PackageItemData : ObservableObject
{
    /// <summary>Address of the small picture.</summary>
    [ObservableProperty] private string? icon;

    /// <summary>Names the thing and starts the keys of its texts.</summary>
    [ObservableProperty] private string? itemName;
    [ObservableProperty] private long quantity;

    /// <summary>Shown instead of the number where an amount is a text.</summary>
    [ObservableProperty] private string? quantityString;
    [ObservableProperty] private int level;

    /// <summary>One of <see cref="InventoryCategory"/>, or "Capital"; none for likes.</summary>
    [ObservableProperty] private string? collectionName;
    [ObservableProperty] private string? background;

    /// <summary>Where the player's stock is counted; none for things that have no stock.</summary>
    [ObservableProperty] private IInventoryKey? inventoryKey;
    private string? fullSizeImage;

    public string? FullSizeImage
    {
        get => fullSizeImage ?? "FS" + ItemName;
        set => SetProperty(ref fullSizeImage, value);
    }

    public string? NameKey => Of(ItemName, "", "Name");
    public string? DescriptionKey => Of(ItemName, "", "Description");
    public string? MicroIcon => Of(ItemName, "Micro", "");
    public bool IsPaid => ItemName == Constants.PSTONES;

    private static string? Of(string? name, string before, string after) => name is null ? null : before + name + after;
}

/// <summary>A row with its record of the catalogue.</summary>
public partial class ModelPackageItemData : PackageItemData
{
    [ObservableProperty] private Model? model;
}

/// <summary>A character or a postcard.</summary>
public partial class RarityPackageItemData : ModelPackageItemData
{
    [ObservableProperty] private MonsterRarity rarity;

    /// <summary>Just won, and the player had none before.</summary>
    public bool IsNew { get; set; }

    public RarityPackageItemData() { }

    public RarityPackageItemData(Monster monster, string collectionName, long quantity) : this(monster, monster.Rarity, collectionName, quantity) { }

    public RarityPackageItemData(PostCard postCard, string collectionName, long quantity) : this(postCard, postCard.Rarity, collectionName, quantity) { }

    private RarityPackageItemData(Model model, MonsterRarity rarity, string collectionName, long quantity)
    {
        Icon = model.SpriteThumbnailAddress();
        CollectionName = collectionName;
        ItemName = model.Name;
        Model = model;
        Quantity = quantity;
        Rarity = rarity;
        FullSizeImage = model.SpriteFullSizeAddress();
    }
}

public partial class SpiritRarityPackageItemData : ModelPackageItemData
{
    [ObservableProperty] private SpiritRarity rarity;

    public SpiritRarityPackageItemData(Spirit spirit, string collectionName, long quantity)
    {
        CollectionName = collectionName;
        ItemName = spirit.Name;
        Model = spirit;
        Quantity = quantity;
        Icon = spirit.IconAddress;
        FullSizeImage = spirit.Name;
        Rarity = spirit.Rarity;
    }
}

public partial class AccessoryRarityPackageItemData : ModelPackageItemData
{
    [ObservableProperty] private AccessoryRarity rarity;

    public AccessoryRarityPackageItemData(Accessory accessory, string collectionName, int quantity)
        : this(accessory, accessory.Rarity, collectionName, quantity) { }

    public AccessoryRarityPackageItemData(SubAccessory accessory, string collectionName, int quantity)
        : this(accessory, accessory.Rarity, collectionName, quantity) { }

    private AccessoryRarityPackageItemData(Model model, AccessoryRarity rarity, string collectionName, int quantity)
    {
        Icon = model.SpriteThumbnailAddress();
        CollectionName = collectionName;
        ItemName = model.Name;
        Model = model;
        Quantity = quantity;
        FullSizeImage = model.SpriteFullSizeAddress();
        Rarity = rarity;
    }
}
