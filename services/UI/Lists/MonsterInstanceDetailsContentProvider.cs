using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells for which characters the training has something to do.</summary>
public interface ITrainingNotices
{
    bool NotificationBubble(MonsterInstanceDetails? character);
}

/// <summary>The list of characters on every screen where one is chosen.</summary>
[DefaultListElement(typeof(MonsterInstanceDetailsListElement))]
public sealed class MonsterInstanceDetailsContentProvider : FilteredListContentProvider<MonsterInstanceDetails>
{
    private const string Rarity = nameof(Rarity);
    private const string Power = nameof(Power);

    /// <summary>The screen's property with the character that has just changed. Only this cell is updated, and keeps its place.</summary>
    [Authored] private PropertyBindingReference<MonsterInstanceDetails> m_DetailsChanged = new();

    private IPopupFactory popupFactory = null!;
    private IInventoryProvider inventory = null!;
    private ITrainingNotices? trainingNotices;
    private MonsterInstanceDetails? changed;

    protected override string[] SortKeys => [Rarity, Power];

    [Inject]
    public void Construct(IPopupFactory popups, IInventoryProvider stock, IEnumerable<ITrainingNotices> notices) =>
        (popupFactory, inventory, trainingNotices) = (popups, stock, notices.LastOrDefault());

    [Wired]
    public void SortByPower() => SortBy(Power, null);

    public void SortByPower(bool ascending) => SortBy(Power, ascending);

    [Wired]
    public void SortByRarity() => SortBy(Rarity, null);

    public void SortByRarity(bool ascending) => SortBy(Rarity, ascending);

    /// <summary>Puts one character before all others, however these are sorted.</summary>
    public void SortCharacterToFront(string modelName)
    {
        Sorter.InsertComparer(0, new SortMonsterToFront(modelName));
        m_FilterEnabled = true;
        ApplySort();
    }

    /// <summary>The power that the list shows.</summary>
    public void ShowInspectMob(MonsterInstanceDetails? item)
    {
        if (item is not null)
            InfoPopups.Introduce(InfoPopups.CharacterRoute, item.Name, popupFactory, item);
    }

    public void ShowSkills(MonsterInstanceDetails? item)
    {
        if (item is not null)
            CharacterSkillsDetailsView.Show(popupFactory, item);
    }

    /// <summary>Awakenings and their tokens count, too.</summary>
    public long GetAmount(MonsterInstanceDetails? item) =>
        item is null ? 0 : inventory.GetAmount(InventoryOwnershipKey.CreateMob(item.Name, awakenings: true, awkTokens: true));

    public bool NotificationBubble_Training(MonsterInstanceDetails? item) => trainingNotices?.NotificationBubble(item) == true;

    public override object? KeyAt(int row) => List?.ElementAtOrDefault(row)?.Name;

    protected override FilteredTraits TraitsOf(MonsterInstanceDetails item) => new(item.Rarity, item.Element, item.Monster.CharacterNameKey);

    protected override MultiComparer<MonsterInstanceDetails> CreateSorter() => MonsterInstanceDetails.CreateDefaultSorter();

    protected override bool PutFirst(string sortKey, bool? ascending) => sortKey == Power
        ? PutFirst<SortMonsterDetailsByPower>(ascending, static x => x.Ascending, static x => new(x))
        : PutFirst<SortMonsterDetailsByRarity>(ascending, static x => x.Ascending, static x => new(x));

    protected override void OnCreated()
    {
        base.OnCreated();
        m_DetailsChanged.Bind(this, OnDetailsChanged);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_DetailsChanged.Unbind();
    }

    private void OnDetailsChanged(MonsterInstanceDetails? details)
    {
        var isWaiting = changed is not null;
        changed = details;
        if (!isWaiting && details is not null)
            ShowChangedAsync().Forget();
    }

    /// <summary>Several changes in one frame update the cell once.</summary>
    private async Task ShowChangedAsync()
    {
        await Wait.NextFrame(DestroyToken);
        var details = changed;
        changed = null;
        if (details is null || List is not { } list || ContentLayout is not { } layout)
            return;
        var (first, end) = layout.ViewIndexRange;
        for (var row = Math.Max(first, 0); row < Math.Min(end, list.Count); row++)
        {
            if (list[row].ModelType != details.ModelType)
                continue;
            list[row] = details;
            layout.MarkVisibleIndexForUpdate(row);
            return;
        }
    }
}

/// <summary>The cell of a character.</summary>
public sealed class MonsterInstanceDetailsListElement : ListElementT<MonsterInstanceDetails>
{
    [Authored] private bool DisplayTrainingNotificationBubble;

    public MonsterInstanceDetailsContentProvider? MonsterInstanceDetailsContentProvider => ContentProvider as MonsterInstanceDetailsContentProvider;
    public bool IsOwned => Item is not null && MonsterInstanceDetailsContentProvider?.GetAmount(Item) > 0;
    public bool NotificationBubble_Training =>
        DisplayTrainingNotificationBubble && MonsterInstanceDetailsContentProvider?.NotificationBubble_Training(Item) == true;

    public override void OnUpdated()
    {
        if (DisplayTrainingNotificationBubble)
            OnPropertyChanged(nameof(NotificationBubble_Training));
        OnPropertyChanged(nameof(IsOwned));
    }

    [Wired]
    public void ShowInspectMob() => MonsterInstanceDetailsContentProvider?.ShowInspectMob(Item);

    [Wired]
    public void ShowSkills() => MonsterInstanceDetailsContentProvider?.ShowSkills(Item);
}
