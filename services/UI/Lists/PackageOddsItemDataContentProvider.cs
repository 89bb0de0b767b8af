using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What can be drawn and how likely each thing is: follows a bound table of odds, each kind of thing in a cell of its own.</summary>
[DefaultListElement(typeof(PackageOddsItemDataListElement))]
public sealed class PackageOddsItemDataContentProvider : PackageListContentProvider<PackageItemOddsData>
{
    [Authored] private PropertyBindingReference<IReadOnlyList<PackageOddsItem>> m_Package = new();

    private IModelMultiContainerProvider catalogue = null!;
    private IPopupFactory popupFactory = null!;

    [Inject]
    public void Construct(IModelMultiContainerProvider models, IPopupFactory popups) => (catalogue, popupFactory) = (models, popups);

    /// <summary>Things that come together share the chance of their line.</summary>
    public void Build(IReadOnlyList<PackageOddsItem>? table)
    {
        var entries = new List<PackageItemOddsData>();
        var total = (table ?? []).Sum(static x => (long)x.Odds);
        foreach (var line in table ?? [])
        {
            var rows = PackageItemDataContentProvider.ProcessPackagePayout(line.Payout, catalogue,
                GetComponent<GemPackageItemDataExtension>(), dupeMobsToAwkToken: true);
            entries.AddRange(
                rows.Select(row => new PackageItemOddsData { PackageItem = row, Percent = total == 0 ? 0 : 100f * line.Odds / total / rows.Count }));
        }
        SetList(entries);
    }

    public void ShowInfo(PackageItemOddsData? row) => InfoPopups.Show(row?.PackageItem, canSell: false, catalogue, popupFactory);

    /// <summary>Explains the thing itself, also when it shows a character.</summary>
    public void ShowPackageItemDataInfo(PackageItemData? item)
    {
        if (item is not null)
            InfoPopups.ShowItem(item, popupFactory);
    }

    /// <summary>Chests look the same with and without a key, since they can't be opened here.</summary>
    public void ShowUseChest(PackageItemOddsData? row)
    {
        if (row?.PackageItem is { } item)
            InfoPopups.ShowChest(item, new(), popupFactory);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_Package.Bind(this, Build);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_Package.Unbind();
    }

    /// <summary>The table of odds is the only source.</summary>
    protected override void OnPropertyChanged(IList<PackageItemOddsData>? value)
    {
        if (value is not null)
            base.OnPropertyChanged(value);
    }

    protected override string? CategoryOf(PackageItemOddsData? row) => row?.PackageItem?.CollectionName;
}

public sealed class PackageOddsItemDataListElement : ListElementT<PackageItemOddsData>
{
    private PackageOddsItemDataContentProvider? Odds => ContentProvider as PackageOddsItemDataContentProvider;

    [Wired]
    public void ShowInfo() => Odds?.ShowPackageItemDataInfo(Item?.PackageItem);

    [Wired]
    public void ShowUseChest() => Odds?.ShowUseChest(Item);
}
