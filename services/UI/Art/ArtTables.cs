using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The art of rarities. Templates under <c>Art/</c> hold such tables; widgets name the one that they read.</summary>
public sealed class ModelRarityAssets : Component
{
    /// <summary>Grounds of equipment and spirits, the rarest first.</summary>
    [Authored] public Sprite[] Backgrounds = [];
    [Authored] public Sprite[] MonsterRarityIcons = [];
    [Authored] public Sprite[] AccessoryRarityIcons = [];
    [Authored] public List<ItemRarityBackground> ItemRarityBackgrounds = [];
    [Authored] public Sprite[] MonsterRectangularFrame = [];
    [Authored] public Sprite[] PostCardRectangularFrame = [];
    [Authored] public Sprite[] PostCardRectangularOuterFrame = [];
    [Authored] public Sprite[] MonsterSquareFrame = [];
    [Authored] public Sprite[] PostCardSquareFrame = [];
    [Authored] public Sprite[] MonsterRarityThumbnailBackgrounds = [];
    [Authored] public List<RecipeRarityBackground> RecipeRarityBackgrounds = [];

    /// <summary>Null for an item without a grade.</summary>
    public Sprite? GroundOf(PackageItemData thing) => thing switch
    {
        AccessoryRarityPackageItemData accessory => GroundOf(accessory.Rarity),
        SpiritRarityPackageItemData spirit => GroundOf(spirit.Rarity),
        RarityPackageItemData card => MonsterRarityThumbnailBackgrounds.AtOrLast((int)card.Rarity),
        { CollectionName: InventoryCategory.Gems or InventoryCategory.FreeGems } => GroundOf(AccessoryRarity.R),
        // Named after the postcard that they improve.
        { CollectionName: InventoryCategory.MaestroBrushTokens } => GroundOf(SharedStock.MaestroBrush),
        _ => GroundOf(thing.ItemName),
    };

    public Sprite? GroundOf(AccessoryRarity rarity) => Backgrounds.AtOrLast(AccessoryRarity.SSR - rarity);

    public Sprite? GroundOf(SpiritRarity rarity) => Backgrounds.AtOrLast(SpiritRarity.R12 - rarity);

    public Sprite? GroundOf(string? item) => ItemRarityBackgrounds.Find(x => x.Name == item)?.Background;
}

public sealed class ItemRarityBackground
{
    [Authored] public Sprite? Background;
    [Authored] public string Name = "";
}

/// <summary>For recipes from this level on.</summary>
public sealed class RecipeRarityBackground
{
    [Authored] public Sprite? Background;
    [Authored] public int level;
}

/// <summary>Icons and colours of spirits, in the order of <see cref="SpiritRarity"/>.</summary>
public sealed class SpiritRarityAsset : Component
{
    [Authored] public Sprite[] RarityIcons = [];
    [Authored] public int[] StarCount = [];
}

/// <summary>The first badge is the winner's.</summary>
public sealed class RankingAssets : Component
{
    [Authored] public Sprite[] Badge = [];
}

public static class ArtTable
{
    /// <summary>Whatever a table has no place for takes its last entry.</summary>
    public static T? AtOrLast<T>(this T[] table, int index) =>
        table.Length == 0 ? default : table[index >= 0 && index < table.Length ? index : ^1];

    public static void Show(this Image image, Sprite? picture, bool hidesWithout)
    {
        image.Sprite = picture;
        if (hidesWithout)
            image.Enabled = picture is not null;
    }
}
