using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Asks how many spirits of a name, or of a family and rarity, the player owns.</summary>
public readonly record struct SpiritOwnershipKey(string? Category, string? Key, SpiritRarity Rarity) : IInventoryKey
{
    public static SpiritOwnershipKey CreateSpirit(string name) => new(InventoryCategory.Spirits, name, SpiritRarity.R1);

    public static SpiritOwnershipKey CreateSpiritFamily(string name, SpiritRarity rarity) => new(InventoryCategory.SpiritFamily, name, rarity);

    public bool IsValid() => !string.IsNullOrEmpty(Category) && !string.IsNullOrEmpty(Key);
}
