/*
 * Decides which characters pass a list's filter, by element, rarity or name. The element and
 * rarity filters keep the wanted values as bit flags and test the one bit that a value maps to, so
 * the flags' numbers must stay in step with Element and MonsterRarity.
 */
using Brindle;
using Brindle.Battle;

namespace Nightlore;

[Flags]
public enum ElementFlags
{
    None = 0,
    Fire = 1,
    Water = 2,
    Earth = 4,
    Light = 8,
    Dark = 16,
    All = -1,
}

[Flags]
public enum MonsterRarityFlags
{
    None = 0,

    /// <summary>No character is of this rarity.</summary>
    N = 1,
    R = 2,
    SR = 4,
    SSR = 8,
    All = -1,
}

public sealed class ElementFilter(ElementFlags elements) : ICollectionFilter<Element>
{
    public ElementFlags Elements { get; set; } = elements;

    /// <summary>
    /// Element 0 tests bit 1 (Fire), element 2 tests bit 4 (Earth). All is -1, which has every bit
    /// set.
    /// </summary>
    public bool IsIncluded(Element value) => ((int)Elements & (1 << (int)value)) != 0;
}

public sealed class RarityFilter(MonsterRarityFlags rarities) : ICollectionFilter<MonsterRarity>
{
    public MonsterRarityFlags Rarities { get; set; } = rarities;

    /// <summary>
    /// Shifted one further than for elements, because N takes the lowest bit: rarity 0 tests 2 (R).
    /// </summary>
    public bool IsIncluded(MonsterRarity value) => ((int)Rarities & (1 << ((int)value + 1))) != 0;
}

public sealed class CharacterNameFilter(string? characterName) : ICollectionFilter<string?>
{
    public string? CharacterName { get; set; } = characterName;

    public bool IsIncluded(string? value) => string.Equals(value, CharacterName, StringComparison.CurrentCultureIgnoreCase);

    /// <summary>
    /// Anything but a string turns into null, which passes only if CharacterName is null too.
    /// </summary>
    bool ICollectionFilter.IsIncluded(object? value) => IsIncluded(value as string);
}
