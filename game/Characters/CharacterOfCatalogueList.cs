using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A character of the catalogue: as the player owns it, or as it would join.</summary>
public sealed record CharacterOfCatalogue(MonsterInstanceDetails Details, bool IsOwned)
{
    public Model Model => Details.Model;
    public Element Element => Details.Element;
    public MonsterRarity Rarity => Details.Rarity;
    public string NameKey => Details.NameKey;
    public string? CharacterName => Details.CharacterName;
    public int Level => Details.Level;
    public bool HasError => Details.HasError;
    public bool IsMissing => !IsOwned;

    /// <summary>The small figure, of which only the outline is seen before they have met.</summary>
    public string OutlineAddress => IsOwned ? "" : "HSS" + Details.Name;
}

public sealed class CharacterOfCatalogueCell : ListElementT<CharacterOfCatalogue>
{
    [Inject] private IEnumerable<ITrainingNotices> notices = null!;

    /// <summary>The same red dot as on the character's face in the training screen, which may be open beside this list.</summary>
    public bool HasNotice => Item is { IsOwned: true, Details: var person } && notices.Any(x => x.NotificationBubble(person));

    /// <summary>Shown while the list is sorted by it.</summary>
    public bool ShowsPower => Item is { IsOwned: true } && ContentProvider is CharacterOfCatalogueList { SortedBy: CharacterOfCatalogueList.Power };
    public bool ShowsLevel => Item is { IsOwned: true } && !ShowsPower;

    public override void OnUpdated()
    {
        OnPropertyChanged(nameof(HasNotice));
        OnPropertyChanged(nameof(ShowsPower));
        OnPropertyChanged(nameof(ShowsLevel));
    }
}

/// <summary>All characters; owned ones come first.</summary>
[DefaultListElement(typeof(CharacterOfCatalogueCell))]
public sealed class CharacterOfCatalogueList : FilteredListContentProvider<CharacterOfCatalogue>
{
    private const string Rarity = nameof(Rarity);
    public const string Power = nameof(Power);

    /// <summary>Each character's row before the list was refreshed.</summary>
    private Dictionary<Model, int> rows = [];

    protected override string[] SortKeys => [Rarity, Power];

    public override object? KeyAt(int row) => List?.ElementAtOrDefault(row)?.CharacterName;

    protected override FilteredTraits TraitsOf(CharacterOfCatalogue item) => new(item.Rarity, item.Element, item.Details.Monster.CharacterNameKey);

    /// <summary>Keeps all rows in place while a character is trained beside the list, until the player sorts again or a new character joins.</summary>
    protected override void OnPropertyChanged(IList<CharacterOfCatalogue>? value)
    {
        if (SourceList is { } former && value is not null && FindMet(former).SetEquals(FindMet(value)))
            rows = List!.Select(static (x, row) => (x.Model, row)).ToDictionary();
        base.OnPropertyChanged(value);
        rows = [];

        static HashSet<Model> FindMet(IList<CharacterOfCatalogue> people) => [.. people.Where(static x => x.IsOwned).Select(static x => x.Model)];
    }

    protected override void OnSortAndFilter()
    {
        base.OnSortAndFilter();
        if (rows.Count > 0)
            DoSortFilter((x, y) => rows.GetValueOrDefault(x.Model).CompareTo(rows.GetValueOrDefault(y.Model)), null);
    }

    protected override MultiComparer<CharacterOfCatalogue> CreateSorter()
    {
        var sorter = MultiComparer<CharacterOfCatalogue>.Create(new MetFirst());
        sorter.AddComparer(new ByRarity());
        sorter.AddComparer(new ByPower());
        return sorter;
    }

    /// <summary>In any order, characters that the player doesn't own come last.</summary>
    protected override bool PutFirst(string sortKey, bool? ascending)
    {
        var direction = sortKey == Power
            ? PutFirst<ByPower>(ascending, static x => x.Ascending, static x => new(x))
            : PutFirst<ByRarity>(ascending, static x => x.Ascending, static x => new(x));
        Sorter.TryPopComparer(out MetFirst _);
        Sorter.InsertComparer(0, new MetFirst());
        return direction;
    }

    private readonly struct MetFirst : IComparer<CharacterOfCatalogue>
    {
        public int Compare(CharacterOfCatalogue? x, CharacterOfCatalogue? y) => y!.IsOwned.CompareTo(x!.IsOwned);
    }

    private readonly record struct ByRarity(bool Ascending = false) : IComparer<CharacterOfCatalogue>
    {
        public int Compare(CharacterOfCatalogue? x, CharacterOfCatalogue? y) => new SortMonsterDetailsByRarity(Ascending).Compare(x!.Details, y!.Details);
    }

    private readonly record struct ByPower(bool Ascending = false) : IComparer<CharacterOfCatalogue>
    {
        public int Compare(CharacterOfCatalogue? x, CharacterOfCatalogue? y) => new SortMonsterDetailsByPower(Ascending).Compare(x!.Details, y!.Details);
    }
}
