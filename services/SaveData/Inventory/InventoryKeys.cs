/*
 * Builds the keys by which the inventory is asked: a category, which selects how an amount is
 * read, and a name within it. The constants are the categories, and the methods pair them with a
 * name so that callers needn't know which category a thing is counted under. Characters,
 * postcards, accessories, spirits and trades need key types of their own, which carry more than a
 * name.
 */
using Duskmere;

namespace Nightlore;

/// <summary>Names of what the inventory counts.</summary>
public static class InventoryCategory
{
    /// <summary>
    /// Each constant's text is its own name, so renaming one changes the text that lookups compare.
    /// </summary>
    public const string Currencies = nameof(Currencies);
    public const string Gems = nameof(Gems);
    public const string Awks = nameof(Awks);
    public const string AwkTokens = nameof(AwkTokens);
    public const string MaestroBrushTokens = nameof(MaestroBrushTokens);
    public const string FreeGems = nameof(FreeGems);
    public const string TotalGems = nameof(TotalGems);
    public const string ImproveItems = nameof(ImproveItems);
    public const string Tickets = nameof(Tickets);
    public const string Recipes = nameof(Recipes);
    public const string Chests = nameof(Chests);
    public const string CommonAccessory = nameof(CommonAccessory);
    public const string CommonSubAccessory = nameof(CommonSubAccessory);
    /// <summary>
    /// Amounts are read and added alike under this and the trade's own category, but trades are
    /// listed only under this one.
    /// </summary>
    public const string Shops = nameof(Shops);

    /// <summary>The category that a trade's key carries.</summary>
    public const string Shop = nameof(Shop);
    public const string SpiritFamily = nameof(SpiritFamily);
    public const string Mobs = nameof(Mobs);
    public const string PostCards = nameof(PostCards);
    public const string Accessories = nameof(Accessories);
    public const string SubAccessories = nameof(SubAccessories);
    public const string Spirits = nameof(Spirits);
    /// <summary>
    /// Holds single figures of the player, not things; a name that the provider doesn't know
    /// throws.
    /// </summary>
    public const string Player = nameof(Player);
}

public static class InventoryKeys
{
    /// <summary>
    /// A sum that is worked out when read; adding to it changes nothing.
    /// </summary>
    public static InventoryKey TotalStones { get; } = new(InventoryCategory.Currencies, Constants.TOTAL_STONES);
    public static InventoryKey FreeStones { get; } = new(InventoryCategory.Currencies, Constants.FSTONES);
    public static InventoryKey PaidStones { get; } = new(InventoryCategory.Currencies, Constants.PSTONES);
    public static InventoryKey VipLevel { get; } = new(InventoryCategory.Player, nameof(VipLevel));

    public static InventoryKey AwkTokens(string character) => new(InventoryCategory.AwkTokens, character);

    public static InventoryKey MaestroBrushTokens(string postCard) => new(InventoryCategory.MaestroBrushTokens, postCard);

    public static InventoryKey ImproveItem(string item) => new(InventoryCategory.ImproveItems, item);

    public static InventoryKey Chest(string chest) => new(InventoryCategory.Chests, chest);

    public static InventoryKey Recipe(string recipe) => new(InventoryCategory.Recipes, recipe);

    /// <summary>
    /// Asks for TotalGems, not Gems, so the answer comes from the table of all gems.
    /// </summary>
    public static InventoryKey Gem(string gem) => new(InventoryCategory.TotalGems, gem);

    /// <summary>Free and paid stones are one purse.</summary>
    public static InventoryKey Currency(string item) => item is Constants.FSTONES or Constants.PSTONES ? TotalStones : new(InventoryCategory.Currencies, item);

    public static InventoryKey Ticket(string item) => new(InventoryCategory.Tickets, item);
}
