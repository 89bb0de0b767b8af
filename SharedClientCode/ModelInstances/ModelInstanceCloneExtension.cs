/*
 * Builds each clone from a member-by-member copy and then replaces what can be changed in place:
 * equipment, slot arrays and gem lists. A character's clone calls the clone method of each piece
 * it wears.
 */
namespace Brindle.Battle;

/// <summary>Clones that can be changed without touching the original. Content records stay shared.</summary>
public static class ModelInstanceCloneExtension
{
    public static MonsterInstance DeepClone(this MonsterInstance monster)
    {
        var clone = monster.ShallowClone();
        clone.PostCard = monster.PostCard?.DeepClone();
        clone.MainAccessory = monster.MainAccessory?.DeepClone();
        // Empty slots stay empty at the same index, which matters because the index decides the
        // type a slot takes.
        clone.SubAccessories = monster.SubAccessories?.Select(accessory => accessory?.DeepClone()).ToArray();
        clone.Spirit = monster.Spirit?.Select(spirit => spirit?.DeepClone()).ToArray();
        return clone;
    }

    public static PostCardInstance DeepClone(this PostCardInstance postCard) => WithOwnGems(postCard.ShallowClone());

    public static AccessoryInstance DeepClone(this AccessoryInstance accessory) => WithOwnGems(accessory.ShallowClone());

    public static SubAccessoryInstance DeepClone(this SubAccessoryInstance accessory) => WithOwnGems(accessory.ShallowClone());

    public static SpiritInstance DeepClone(this SpiritInstance spirit) => spirit.ShallowClone();

    private static T WithOwnGems<T>(T clone)
        where T : CommonEquipable
    {
        // Needs a fresh clone, as it changes its argument.
        if (clone.Gems != null) clone.Gems = [.. clone.Gems];
        return clone;
    }
}
