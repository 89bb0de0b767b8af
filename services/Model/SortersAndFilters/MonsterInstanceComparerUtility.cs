/*
 * Compares owned characters so that the better one sorts first, mostly by comparing y with x. The
 * static methods hold the comparisons for rarity, awakening, XP and name, and the structs wrap
 * them as comparers. DefaultSorter combines those with power. SortByPowerForTypeName looks up a
 * character for each name and applies the same sorter to it, so rarity counts there as well. The
 * wrappers dereference their arguments unchecked, and NullsLast keeps nulls away from them.
 */
using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Orders owned characters, the best first.</summary>
public static class MonsterInstanceComparerUtility
{
    public readonly struct BestRarity : IComparer<MonsterInstance>
    {
        public int Compare(MonsterInstance? x, MonsterInstance? y) => CompareBestRarity(x!.Monster!, y!.Monster!);
    }

    /// <summary>Reckons the power at every comparison: for short lists.</summary>
    public readonly record struct BestPower(
        int Rank, IBattleStatPresetProvider BattleStatPreset, RelationshipBuffs? RelationshipBuffs, int WarWins) : IComparer<MonsterInstance>
    {
        /// <summary>
        /// With a power of 500 for x and 300 for y this is 300 against 500, thus negative, and x
        /// comes first.
        /// </summary>
        public int Compare(MonsterInstance? x, MonsterInstance? y) => PowerOf(y!).CompareTo(PowerOf(x!));

        /// <summary>
        /// Uses the values that the comparer was made with; after a change of rank, buffs or war
        /// wins a new comparer is needed.
        /// </summary>
        private long PowerOf(MonsterInstance character) => character.Power(Rank, BattleStatPreset, RelationshipBuffs, WarWins, 0);
    }

    public readonly struct BestAwakening : IComparer<MonsterInstance>
    {
        public int Compare(MonsterInstance? x, MonsterInstance? y) => CompareBestAwakening(x!, y!);
    }

    public readonly struct BestXP : IComparer<MonsterInstance>
    {
        public int Compare(MonsterInstance? x, MonsterInstance? y) => CompareBestXp(x!, y!);
    }

    public readonly struct AlphabeticalName : IComparer<MonsterInstance>
    {
        public int Compare(MonsterInstance? x, MonsterInstance? y) => CompareNameAlphabetically(x!.Monster!, y!.Monster!);
    }

    public readonly struct ComparerReversed<T> : IComparer<T> where T : IComparable<T>
    {
        /// <summary>
        /// Null counts as the least, which reversed means last: x present and y null gives -1.
        /// </summary>
        public int Compare(T? x, T? y) => y is null ? x is null ? 0 : -1 : y.CompareTo(x);
    }

    public static int CompareBestRarity(Monster x, Monster y) => y.Rarity.CompareTo(x.Rarity);

    public static int CompareBestAwakening(MonsterInstance x, MonsterInstance y) => y.Awakening.CompareTo(x.Awakening);

    public static int CompareBestXp(MonsterInstance x, MonsterInstance y) => y.Xp.CompareTo(x.Xp);

    /// <summary>
    /// Ordinal, so upper and lower case differ and the player's culture has no say. It compares x
    /// with y, unlike the methods above, so names ascend.
    /// </summary>
    public static int CompareNameAlphabetically(Monster x, Monster y) => string.CompareOrdinal(x.Name, y.Name);

    public static MultiComparer<MonsterInstance> DefaultSorter(int rank, IBattleStatPresetProvider presets, RelationshipBuffs? relationshipBuffs, int warWins)
    {
        // Added from the coarsest criterion to the finest, with the name at the end to settle what
        // the others leave equal.
        var sorter = MultiComparer<MonsterInstance>.Create(new BestRarity());
        sorter.AddComparer(new BestPower(rank, presets, relationshipBuffs, warWins));
        sorter.AddComparer(new BestAwakening());
        sorter.AddComparer(new BestXP());
        sorter.AddComparer(new AlphabeticalName());
        return sorter;
    }

    /// <summary>Orders names by the characters that a player owns under them; names without one come last.</summary>
    public static IComparer<string> SortByPowerForTypeName(
        string uid, IMonsterInstanceDataProvider owned, int rank, IBattleStatPresetProvider presets, RelationshipBuffs? relationshipBuffs, int warWins) =>
        new ValueTransformComparer<string, MonsterInstance?>(
            name => owned.TryGetMonsterInstance(uid, name, out var instance) ? instance : null,
            new NullsLast(DefaultSorter(rank, presets, relationshipBuffs, warWins)));

    private sealed class NullsLast(IComparer<MonsterInstance> inner) : IComparer<MonsterInstance?>
    {
        /// <summary>
        /// x null and y present is true against false, thus 1, which puts x behind; two nulls tie
        /// at 0. Only pairs without a null reach the inner comparer.
        /// </summary>
        public int Compare(MonsterInstance? x, MonsterInstance? y) =>
            x is null || y is null ? (x is null).CompareTo(y is null) : inner.Compare(x, y);
    }
}
