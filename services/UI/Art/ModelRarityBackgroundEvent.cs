/*
 * Puts the background that fits a bound item on the Image of the same object. OnValue hands the
 * value to GetBackground, which picks the lookup by type: rarities, names and most items go to the
 * shared tables, recipes to GetBackgroundForRecipes, and odds are unwrapped to their item first.
 * Without a match, the sprite read at creation is used.
 */
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The background of a bound item: equipment and spirits by rarity, items by name, recipes by level.</summary>
public class ModelRarityBackgroundEvent : BoundWidget<object>
{
    [Authored] private PropertyBindingReference<object> m_Rarity = new();
    [Authored] private ModelRarityAssets m_RarityBackgrounds = null!;
    private Sprite? plain;

    public ModelRarityAssets RarityBackgrounds { get => m_RarityBackgrounds; set => m_RarityBackgrounds = value; }

    protected override PropertyBindingReference<object> Reference => m_Rarity;

    public Sprite? GetBackgroundForRarityEnum(AccessoryRarity rarity) => m_RarityBackgrounds.GroundOf(rarity);

    public Sprite? GetBackgroundForRarityEnum(SpiritRarity rarity) => m_RarityBackgrounds.GroundOf(rarity);

    public Sprite? GetBackgroundForRarityString(string? name) => m_RarityBackgrounds.GroundOf(name);

    public Sprite? GetBackgroundForRecipes(int level)
    {
        RecipeRarityBackground? best = null;
        foreach (var step in m_RarityBackgrounds.RecipeRarityBackgrounds)
        {
            // Takes the highest step that isn't above the recipe's level, whatever the order of
            // the list. With steps 1, 10 and 20, level 15 gets the background of 10 and level 0
            // gets null. Of two equal steps the later wins.
            if (step.level >= 0 && step.level <= level && step.level >= (best?.level ?? 0))
                best = step;
        }
        return best?.Background;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        plain = GetComponent<Image>()?.Sprite;
    }

    /// <summary>Items without a background of their own get the template's, since the cell may have shown another item before.</summary>
    protected override void OnValue(object? value)
    {
        // A null value leaves the image as it is.
        if (value is not null && GetComponent<Image>() is { } image && (GetBackground(value) ?? plain) is { } found)
            image.Sprite = found;
    }

    /// <summary>
    /// The recipe arm stands before the general item arm, so that recipes go by level and not by
    /// rarity or name.
    /// </summary>
    protected Sprite? GetBackground(object? value) => value switch
    {
        AccessoryRarity rarity => GetBackgroundForRarityEnum(rarity),
        SpiritRarity rarity => GetBackgroundForRarityEnum(rarity),
        PackageItemData { CollectionName: InventoryCategory.Recipes } recipe => GetBackgroundForRecipes(recipe.Level),
        PackageItemData item => m_RarityBackgrounds.GroundOf(item),
        PackageItemOddsData odds => GetBackground(odds.PackageItem),
        string name => GetBackgroundForRarityString(name),
        _ => null,
    };
}
