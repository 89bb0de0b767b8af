using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Characters of a short list, to be filtered and sorted.</summary>
[DefaultListElement(typeof(MonsterSnapshotDetailsListElement))]
public sealed class MonsterSnapshotDetailsContentProvider : FilteredListContentProvider<MonsterSnapshotDetails>
{
    private const string Rarity = nameof(Rarity);
    private const string Awakening = nameof(Awakening);

    protected override string[] SortKeys => [Rarity, Awakening];

    [Wired]
    public void SortByRarity() => SortBy(Rarity, null);

    public void SortByRarity(bool ascending) => SortBy(Rarity, ascending);

    [Wired]
    public void SortByAwakening() => SortBy(Awakening, null);

    public void SortByAwakening(bool ascending) => SortBy(Awakening, ascending);

    protected override FilteredTraits TraitsOf(MonsterSnapshotDetails item) => new(item.Monster.Rarity, item.Monster.Element, item.Monster.CharacterNameKey);

    protected override MultiComparer<MonsterSnapshotDetails> CreateSorter() => MonsterSnapshotDetails.CreateDefaultSorter();

    protected override bool PutFirst(string sortKey, bool? ascending) => sortKey == Awakening
        ? PutFirst<SortMonsterSnapshotByAwakening>(ascending, static x => x.Ascending, static x => new(x))
        : PutFirst<SortMonsterSnapshotByRarity>(ascending, static x => x.Ascending, static x => new(x));
}

public sealed class MonsterSnapshotDetailsListElement : ListElementT<MonsterSnapshotDetails>;
