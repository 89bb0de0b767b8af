/*
 * Orders character details by one criterion per struct. Rarity, awakening, XP and name are handed
 * on to MonsterInstanceComparerUtility, so a change there moves these lists too; power and the
 * place at the front are compared here. Neither argument may be null, since both are dereferenced
 * without a check.
 */
namespace Nightlore;

/// <summary>Rare ones first.</summary>
public readonly record struct SortMonsterDetailsByRarity(bool Ascending = false) : IComparer<MonsterInstanceDetails>
{
    public int Compare(MonsterInstanceDetails? x, MonsterInstanceDetails? y)
    {
        var order = MonsterInstanceComparerUtility.CompareBestRarity(x!.Monster, y!.Monster);
        // The shared comparison already puts the rarer one first, so its sign is turned for
        // ascending; a tie stays 0.
        return Ascending ? -order : order;
    }
}

/// <summary>Strong ones first.</summary>
public readonly record struct SortMonsterDetailsByPower(bool Ascending = false) : IComparer<MonsterInstanceDetails>
{
    public int Compare(MonsterInstanceDetails? x, MonsterInstanceDetails? y) => Ascending ? x!.Power.CompareTo(y!.Power) : y!.Power.CompareTo(x!.Power);
}

public readonly struct SortMonsterDetailsByAwakening : IComparer<MonsterInstanceDetails>
{
    public int Compare(MonsterInstanceDetails? x, MonsterInstanceDetails? y) => MonsterInstanceComparerUtility.CompareBestAwakening(x!.Instance, y!.Instance);
}

public readonly struct SortMonsterDetailsByExp : IComparer<MonsterInstanceDetails>
{
    public int Compare(MonsterInstanceDetails? x, MonsterInstanceDetails? y) => MonsterInstanceComparerUtility.CompareBestXp(x!.Instance, y!.Instance);
}

/// <summary>By the name in the catalogue, which does not depend on the language.</summary>
public readonly struct SortMonsterDetailsByName : IComparer<MonsterInstanceDetails>
{
    public int Compare(MonsterInstanceDetails? x, MonsterInstanceDetails? y) =>
        MonsterInstanceComparerUtility.CompareNameAlphabetically(x!.Monster, y!.Monster);
}

/// <summary>One character before all others.</summary>
public readonly record struct SortMonsterToFront(string Name) : IComparer<MonsterInstanceDetails>
{
    /// <summary>
    /// True counts as greater than false and the operands are swapped, so a match in x against none
    /// in y gives -1. Two that both match, or both don't, stay tied at 0.
    /// </summary>
    public int Compare(MonsterInstanceDetails? x, MonsterInstanceDetails? y) => (y!.Name == Name).CompareTo(x!.Name == Name);
}
