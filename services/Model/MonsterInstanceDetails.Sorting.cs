/*
 * Supplies lists of characters with a default order, built as a chain of comparers, and with a
 * filter by rarity and element.
 */
using Brindle;

namespace Nightlore;

public sealed partial class MonsterInstanceDetails
{
    /// <summary>The best first: by rarity, then power, awakening and experience.</summary>
    public static MultiComparer<MonsterInstanceDetails> CreateDefaultSorter()
    {
        // Comparers weigh in the order they are added, so moving one changes the ranking.
        var sorter = MultiComparer<MonsterInstanceDetails>.Create(new SortMonsterDetailsByRarity());
        sorter.AddComparer(new SortMonsterDetailsByPower());
        sorter.AddComparer(new SortMonsterDetailsByAwakening());
        sorter.AddComparer(new SortMonsterDetailsByExp());
        // Settles ties between characters equal in all the rest.
        sorter.AddComparer(new SortMonsterDetailsByName());
        return sorter;
    }

    public static MultiFilter<MonsterInstanceDetails> CreateMonsterInstanceFilter(RarityFilter rarity, ElementFilter element) => new(
        ValueSelectFilter.Create((MonsterInstanceDetails x) => x.Rarity, rarity),
        ValueSelectFilter.Create((MonsterInstanceDetails x) => x.Element, element));
}
