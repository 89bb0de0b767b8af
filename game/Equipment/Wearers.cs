/*
 * Walks the player's characters and yields, one at a time as the caller enumerates, each worn
 * piece that isn't common together with its wearer, skipping characters of the excepted ModelType.
 */
using Brindle.Battle;

namespace Nightlore;

/// <summary>What the player's other characters wear, for whoever wants it more.</summary>
public static class Wearers
{
    public static IEnumerable<(T Piece, Monster Wearer)> Find<T>(INLInventoryProvider inventory, IModelMultiContainerProvider catalogue, MonsterInstance except, Func<MonsterInstance, T?> wornBy) where T : class
    {
        foreach (var character in inventory.GetMonsters())
        {
            // Must come before the tests, as Monster is taken to be filled below.
            character.CacheAllSingletonsIfNeeded(catalogue);
            if (character.ModelType != except.ModelType && wornBy(character) is { } piece && !EquipRules.IsCommon(piece))
                yield return (piece, character.Monster!);
        }
    }
}
