using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The properties that a filter tests.</summary>
public readonly record struct FilteredTraits(MonsterRarity Rarity, Element Element, string? NameKey);

/// <summary>A list with a panel to filter and sort it. A filter with no switch turned on shows everything.</summary>
public abstract class FilteredListContentProvider<T> : ListModelContentProvider<T> where T : class
{
    private const string EverybodyKey = "No Filter";

    /// <summary>Off shows the list as the view model has it, without filters.</summary>
    [Authored] protected bool m_FilterEnabled;
    [Authored] private MonsterRarityFlags filteredRaritiesSetting;
    [Authored] private ElementFlags filterElementsSetting;
    [Authored] private FilterPanel? m_FilterPanel;
    [Authored] private string LocalizationTable = "Monsters";

    private readonly ElementFilter elementFilter = new(ElementFlags.None);
    private readonly RarityFilter rarityFilter = new(MonsterRarityFlags.None);
    private readonly List<(Toggle Toggle, Action<bool> Listener)> listeners = [];
    private List<string?> dropdownCharacterNames = [];
    private string? filterByCharacterName;
    private string? sortedBy;
    private bool sortedAscending;

    /// <summary>The elements shown at first.</summary>
    public ElementFlags FilterElementsSetting { get => filterElementsSetting; set => filterElementsSetting = value; }

    /// <summary>The rarities shown at first.</summary>
    public MonsterRarityFlags FilteredRaritiesSetting { get => filteredRaritiesSetting; set => filteredRaritiesSetting = value; }

    /// <summary>The key by which the list is sorted first.</summary>
    public string SortedBy => sortedBy ?? SortKeys[0];

    protected MultiComparer<T> Sorter { get; set; } = null!;

    /// <summary>What the player can sort by: keys of texts of the table "UI" that begin with "Sort". The first one is the usual.</summary>
    protected abstract string[] SortKeys { get; }

    public void SetElement(ElementFlags elements, bool enabled)
    {
        elementFilter.Elements = enabled ? elementFilter.Elements | elements : elementFilter.Elements & ~elements;
        ApplySort();
    }

    public void SetRarity(MonsterRarityFlags rarities, bool enabled)
    {
        rarityFilter.Rarities = enabled ? rarityFilter.Rarities | rarities : rarityFilter.Rarities & ~rarities;
        ApplySort();
    }

    /// <summary>Reverses the order of the first key.</summary>
    [Wired]
    public void TurnOrder() => SortBy(SortedBy, !sortedAscending);

    protected abstract FilteredTraits TraitsOf(T item);

    protected abstract MultiComparer<T> CreateSorter();

    /// <summary>Puts the comparer of a key first; with no direction given it keeps its own. Tells the direction.</summary>
    protected abstract bool PutFirst(string sortKey, bool? ascending);

    protected void SortBy(string sortKey, bool? ascending)
    {
        sortedAscending = PutFirst(sortKey, ascending);
        sortedBy = sortKey;
        m_FilterPanel?.SortKeys?.SetValueWithoutNotify(Array.IndexOf(SortKeys, sortKey));
        ShowDirection();
        ApplySort();
    }

    /// <summary>Moves a comparer to the front. Without such a comparer nothing changes.</summary>
    protected bool PutFirst<C>(bool? ascending, Func<C, bool> isAscending, Func<bool, C> create) where C : struct, IComparer<T>
    {
        if (!Sorter.TryPopComparer(out C found))
            return false;
        var direction = ascending ?? isAscending(found);
        Sorter.InsertComparer(0, create(direction));
        return direction;
    }

    protected override void OnCreated()
    {
        (elementFilter.Elements, rarityFilter.Rarities) = (filterElementsSetting, filteredRaritiesSetting);
        Sorter = CreateSorter();
        base.OnCreated();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (m_FilterPanel == null)
            return;
        foreach (var setup in m_FilterPanel.ElementToggles)
            Follow(setup.Toggle, (elementFilter.Elements & setup.EnumFlag) == setup.EnumFlag, on => SetElement(setup.EnumFlag, on));
        foreach (var setup in m_FilterPanel.RarityToggles)
            Follow(setup.Toggle, (rarityFilter.Rarities & setup.EnumFlag) == setup.EnumFlag, on => SetRarity(setup.EnumFlag, on));
        m_FilterPanel.Names?.OnValueChanged.AddListener(OnDropdownValueChanged);
        m_FilterPanel.TurnsOrder?.OnClick.AddListener(TurnOrder);
        ShowDirection();
        if (m_FilterPanel.SortKeys is not { } keys)
            return;
        keys.SetOptions(SortKeys.Select(x => Text("UI", "Sort" + x)));
        keys.SetValueWithoutNotify(Array.IndexOf(SortKeys, SortedBy));
        keys.OnValueChanged.AddListener(OnSortChosen);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var (toggle, listener) in listeners)
            toggle.OnValueChanged.RemoveListener(listener);
        listeners.Clear();
        if (m_FilterPanel == null)
            return;
        m_FilterPanel.Names?.OnValueChanged.RemoveListener(OnDropdownValueChanged);
        m_FilterPanel.SortKeys?.OnValueChanged.RemoveListener(OnSortChosen);
        m_FilterPanel.TurnsOrder?.OnClick.RemoveListener(TurnOrder);
    }

    protected override void BeforeSortAndFilter()
    {
        if (!m_FilterEnabled || m_FilterPanel?.Names is not { } dropdown || SourceList is not { } all)
            return;
        List<string?> names = [null, .. all.Select(x => TraitsOf(x).NameKey).OfType<string>().Distinct()];
        if (!names.SequenceEqual(dropdownCharacterNames))
        {
            dropdownCharacterNames = names;
            dropdown.SetOptions(names.Select(x => Text(LocalizationTable, x ?? EverybodyKey)));
        }
        dropdown.SetValueWithoutNotify(Math.Max(names.IndexOf(filterByCharacterName), 0));
    }

    protected override void OnSortAndFilter()
    {
        if (!m_FilterEnabled)
            return;
        // The selected item may no longer be in the list.
        var name = SourceList?.Any(x => IsCalled(TraitsOf(x), filterByCharacterName)) == true ? filterByCharacterName : null;
        DoSortFilter(Sorter, x => TraitsOf(x) is var traits
            && (rarityFilter.Rarities == MonsterRarityFlags.None || rarityFilter.IsIncluded(traits.Rarity))
            && (elementFilter.Elements == ElementFlags.None || elementFilter.IsIncluded(traits.Element))
            && (name is null || IsCalled(traits, name)));
    }

    private static bool IsCalled(FilteredTraits traits, string? nameKey) =>
        nameKey is not null && string.Equals(traits.NameKey, nameKey, StringComparison.OrdinalIgnoreCase);

    private string Text(string table, string key) => Host.Part<StringTables>().Get(table, key) ?? key;

    private void Follow(Toggle toggle, bool isOn, Action<bool> listener)
    {
        toggle.SetIsOnWithoutNotify(isOn);
        toggle.OnValueChanged.AddListener(listener);
        listeners.Add((toggle, listener));
    }

    private void OnDropdownValueChanged(int option)
    {
        filterByCharacterName = dropdownCharacterNames.ElementAtOrDefault(option);
        ApplySort();
    }

    /// <summary>Turns the button's icon upside down while the order is ascending.</summary>
    private void ShowDirection()
    {
        if (m_FilterPanel?.TurnsOrder?.Transform.Find("Icon") is { } icon)
            icon.LocalScale = new(1, sortedAscending ? -1 : 1, 1);
    }

    private void OnSortChosen(int option) => SortBy(SortKeys[option], null);
}
