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
