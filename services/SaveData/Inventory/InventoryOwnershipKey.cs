using Duskmere;

namespace Nightlore;

/// <summary>Asks how many of a character, postcard or accessory the player owns.</summary>
/// <param name="IncludeAwakenings">Count the awakenings of each copy, too.</param>
/// <param name="IncludeAwkTokens">Count the tokens that would awaken each copy, too.</param>
public readonly record struct InventoryOwnershipKey(string? Category, string? Key, bool IncludeAwakenings, bool IncludeAwkTokens) : IInventoryKey
{
    public static InventoryOwnershipKey CreateMob(string mob, bool awakenings, bool awkTokens) => new(InventoryCategory.Mobs, mob, awakenings, awkTokens);

    public static InventoryOwnershipKey CreatePostCard(string pc, bool awakenings, bool awkTokens) =>
        new(InventoryCategory.PostCards, pc, awakenings, awkTokens);

    /// <summary>Creates the key for a character or a card, depending on the start of the name; an invalid one for any other name.</summary>
    public static InventoryOwnershipKey CreateMobOrPostCard(string name, bool awakenings, bool awkTokens)
    {
        if (name.StartsWith("Char", StringComparison.OrdinalIgnoreCase) || name.StartsWith("mon", StringComparison.OrdinalIgnoreCase))
            return CreateMob(name, awakenings, awkTokens);
        return name.StartsWith("PC", StringComparison.OrdinalIgnoreCase) ? CreatePostCard(name, awakenings, awkTokens) : default;
    }

    public static InventoryOwnershipKey CreateAccessory(string name, bool isCommon) =>
        new(isCommon ? InventoryCategory.CommonAccessory : InventoryCategory.Accessories, name, false, false);

    public static InventoryOwnershipKey CreateSubAccessory(string name, bool isCommon) =>
        new(isCommon ? InventoryCategory.CommonSubAccessory : InventoryCategory.SubAccessories, name, false, false);

    public bool IsValid() => !string.IsNullOrEmpty(Category) && !string.IsNullOrEmpty(Key);
}
