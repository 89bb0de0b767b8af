/*
 * Builds the rows that screens show from catalogue records, recipe names and gem names. Rows from
 * a record stand for a single piece and get no InventoryKey here, while those for recipes and gems
 * carry a key, so that an info popup can read the player's stock instead of the row's quantity.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

public static class PackageItemDataUtility
{
    /// <summary>Returns null for records that players can't own, such as a skill.</summary>
    public static PackageItemData? ItemDataFromModel(Model? model) => model switch
    {
        Monster monster => new RarityPackageItemData(monster, InventoryCategory.Mobs, 1),
        PostCard postCard => new RarityPackageItemData(postCard, InventoryCategory.PostCards, 1),
        Spirit spirit => new SpiritRarityPackageItemData(spirit, InventoryCategory.Spirits, 1),
        Gem gem => new PackageItemData
        {
            CollectionName = InventoryCategory.Gems, ItemName = gem.Name, Quantity = 1,
            Icon = gem.Icon, FullSizeImage = gem.FullSizeImage
        },
        Accessory accessory => new AccessoryRarityPackageItemData(accessory, InventoryCategory.Accessories, 1),
        SubAccessory accessory => new AccessoryRarityPackageItemData(accessory, InventoryCategory.SubAccessories, 1),
        _ => null,
    };

    /// <summary>
    /// Picture and icon come from the recipe's type, so recipes of one type look alike at every
    /// level; name and key keep the full recipe.
    /// </summary>
    public static PackageItemData ItemDataFromRecipe(string recipe, int quantity)
    {
        var type = Tables.GetRecipeType(recipe);
        return new()
        {
            Icon = type,
            CollectionName = InventoryCategory.Recipes,
            ItemName = recipe,
            Quantity = quantity,
            FullSizeImage = "FS" + type,
            Level = Tables.GetRecipeLevel(recipe),
            InventoryKey = InventoryKeys.Recipe(recipe),
        };
    }

    /// <summary>A gem that the catalogue doesn't know keeps its name and its count.</summary>
    public static PackageItemData ItemDataFromGem(string name, Gem? gem, int quantity)
    {
        var row = new PackageItemData { CollectionName = InventoryCategory.Gems, ItemName = name, Quantity = quantity, InventoryKey = InventoryKeys.Gem(name) };
        // Without a record, Level stays 0, Icon stays null and FullSizeImage falls back to "FS"
        // plus the name.
        if (gem is not null)
            (row.FullSizeImage, row.Level, row.Icon) = (gem.FullSizeImage, gem.Level, gem.Icon);
        return row;
    }
}
