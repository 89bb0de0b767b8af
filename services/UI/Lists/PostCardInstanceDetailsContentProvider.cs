using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Postcards, those linked to the character for whom they are chosen before all others.</summary>
[DefaultListElement(typeof(PostCardInstanceDetailsListElement))]
public sealed class PostCardInstanceDetailsContentProvider : FilteredListContentProvider<PostCardInstanceDetails>
{
    private const string Rarity = nameof(Rarity);
    private const string Power = nameof(Power);

    [Authored] private PropertyBindingReference<MonsterInstanceDetails> m_OwningMobBinding = new();

    private IPopupFactory popupFactory = null!;
    private IInventoryProvider inventory = null!;
    private MonsterInstanceDetails? owningMob;

    protected override string[] SortKeys => [Rarity, Power];

    [Inject]
    public void Construct(IPopupFactory popups, IInventoryProvider stock) => (popupFactory, inventory) = (popups, stock);

    public static MultiComparer<PostCardInstanceDetails> CreateDefaultSorter(MonsterInstanceDetails? character)
    {
        var sorter = MultiComparer<PostCardInstanceDetails>.Create(new SortPostCardDetailsByLinkTarget(character?.Name));
        sorter.AddComparer(new SortPostCardDetailsByCanEquip());
        sorter.AddComparer(new SortPostCardDetailsByRarity());
        sorter.AddComparer(new SortPostCardDetailsByPower());
        return sorter;
    }

    [Wired]
    public void SortByPower() => SortBy(Power, null);

    public void SortByPower(bool ascending) => SortBy(Power, ascending);

    [Wired]
    public void SortByRarity() => SortBy(Rarity, null);

    public void SortByRarity(bool ascending) => SortBy(Rarity, ascending);

    public void ShowInspectPostcard(PostCardInstanceDetails? item)
    {
        if (item is not null)
            InfoPopups.ShowPostCard(item.PostCard, popupFactory);
    }

    /// <summary>Awakenings and their tokens count, too.</summary>
    public long GetAmount(PostCardInstanceDetails? item) =>
        item is null ? 0 : inventory.GetAmount(InventoryOwnershipKey.CreatePostCard(item.PostCard.Name, awakenings: true, awkTokens: true));

    protected override FilteredTraits TraitsOf(PostCardInstanceDetails item) => new(item.Rarity, item.Element, null);

    protected override MultiComparer<PostCardInstanceDetails> CreateSorter() => CreateDefaultSorter(owningMob);

    protected override bool PutFirst(string sortKey, bool? ascending) => sortKey == Power
        ? PutFirst<SortPostCardDetailsByPower>(ascending, static x => x.Ascending, static x => new(x))
        : PutFirst<SortPostCardDetailsByRarity>(ascending, static x => x.Ascending, static x => new(x));

    protected override void OnCreated()
    {
        base.OnCreated();
        m_OwningMobBinding.Bind(this, OnOwningMobChanged);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_OwningMobBinding.Unbind();
    }

    private void OnOwningMobChanged(MonsterInstanceDetails? character)
    {
        owningMob = character;
        // The place of this comparer: after the player's own choice.
        Sorter.AddComparer(new SortPostCardDetailsByLinkTarget(character?.Name));
        ApplySort();
    }
}

public sealed class PostCardInstanceDetailsListElement : ListElementT<PostCardInstanceDetails>
{
    private PostCardInstanceDetailsContentProvider? Cards => ContentProvider as PostCardInstanceDetailsContentProvider;

    /// <summary>The element isn't that of the character.</summary>
    public bool ShowCannotEquipElement => Item is { CanEquipElement: false };

    /// <summary>Only the level forbids it.</summary>
    public bool ShowCannotEquipByLevel => Item is { CanEquipElement: true, CanEquipLevel: false };
    public bool IsOwned => Item is not null && Cards?.GetAmount(Item) > 0;

    public override void OnUpdated()
    {
        OnPropertyChanged(nameof(ShowCannotEquipElement));
        OnPropertyChanged(nameof(ShowCannotEquipByLevel));
        OnPropertyChanged(nameof(IsOwned));
    }

    [Wired]
    public void ShowInspectPostcard() => Cards?.ShowInspectPostcard(Item);
}
