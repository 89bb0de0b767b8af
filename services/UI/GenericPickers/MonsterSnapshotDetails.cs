using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>A character in a short list of owned ones: type and awakenings.</summary>
public sealed class MonsterSnapshotDetails(CollectionSnapshotMob mob, Monster monster) : ISelectable
{
    public CollectionSnapshotMob Mob { get; } = mob;
    public Monster Monster { get; } = monster;
    public Model Model => Monster;
    public MonsterRarity Rarity => Monster.Rarity;
    public Element Element => Monster.Element;
    public string NameKey => Monster.NameKey;
    public string? CharacterName => Monster.CharacterName;
    public string? SelectionError { get; set; }
    public List<object>? SelectionErrorArgs { get; set; }
    public bool AllowErrorBypass { get; set; }
    public bool HasError => SelectionError is not null;

    /// <summary>Rare ones first, and of equal ones those with more to awaken.</summary>
    public static MultiComparer<MonsterSnapshotDetails> CreateDefaultSorter()
    {
        var sorter = MultiComparer<MonsterSnapshotDetails>.Create(new SortMonsterSnapshotByRarity());
        sorter.AddComparer(new SortMonsterSnapshotByAwakening());
        return sorter;
    }
}

/// <summary>Rare ones first; common ones when ascending.</summary>
public readonly record struct SortMonsterSnapshotByRarity(bool Ascending = false) : IComparer<MonsterSnapshotDetails>
{
    public int Compare(MonsterSnapshotDetails? x, MonsterSnapshotDetails? y) =>
        Ascending ? x!.Monster.Rarity.CompareTo(y!.Monster.Rarity) : y!.Monster.Rarity.CompareTo(x!.Monster.Rarity);
}

/// <summary>Unlike all others, this one begins with the least, and with the most when ascending.</summary>
public readonly record struct SortMonsterSnapshotByAwakening(bool Ascending = false) : IComparer<MonsterSnapshotDetails>
{
    public int Compare(MonsterSnapshotDetails? x, MonsterSnapshotDetails? y) => Ascending ? y!.Mob.Awk.CompareTo(x!.Mob.Awk) : x!.Mob.Awk.CompareTo(y!.Mob.Awk);
}
