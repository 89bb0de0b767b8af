/*
 * Turns a table of weighted payouts into a flat list of rows, each with its chance in percent. A
 * change of m_Package runs Build, which expands the lines through PackageItemDataContentProvider
 * and hands the result to SetList; the template methods then pick a cell by the category of the
 * row. Taps come back from PackageOddsItemDataListElement and open popups.
 */
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What can be drawn and how likely each thing is: follows a bound table of odds, each kind of thing in a cell of its own.</summary>
[DefaultListElement(typeof(PackageOddsItemDataListElement))]
public sealed class PackageOddsItemDataContentProvider : ListModelContentProvider<PackageItemOddsData>
{
    [Authored] private PropertyBindingReference<IReadOnlyList<PackageOddsItem>> m_Package = new();
    [Authored] private RectTransform? m_MobsItemTemplate;
    [Authored] private RectTransform? m_SpiritItemTemplate;
    [Authored] private RectTransform? m_GemTemplate;
    [Authored] private RectTransform? m_AccessoryItemTemplate;
    [Authored] private RectTransform? m_PostCardItemTemplate;
    [Authored] private RectTransform? m_AwkTokenItemTemplate;
    [Authored] private RectTransform? m_CapitalTemplate;

    private IModelMultiContainerProvider catalogue = null!;
    private IPopupFactory popupFactory = null!;

    [Inject]
    public void Construct(IModelMultiContainerProvider models, IPopupFactory popups) => (catalogue, popupFactory) = (models, popups);

    /// <summary>Things that come together share the chance of their line.</summary>
    public void Build(IReadOnlyList<PackageOddsItem>? table)
    {
        var entries = new List<PackageItemOddsData>();
        // Widened to long before adding, so that large odds don't overflow the sum. A missing
        // table gives 0 and an empty list.
        var total = (table ?? []).Sum(static x => (long)x.Odds);
        foreach (var line in table ?? [])
        {
            var rows = PackageItemDataContentProvider.ProcessPackagePayout(line.Payout, catalogue, GetComponent<GemPackageItemDataExtension>(), dupeMobsToAwkToken: true);
            // With lines of odds 30 and 10 the total is 40: the second line has 100 * 10 / 40 = 25
            // percent, and if it holds two things, each shows 12.5. Starting from 100f keeps the
            // division from cutting off fractions, and a total of 0 gives 0 percent. A line
            // without rows adds nothing.
            entries.AddRange(rows.Select(row => new PackageItemOddsData { PackageItem = row, Percent = total == 0 ? 0 : 100f * line.Odds / total / rows.Count }));
        }
        SetList(entries);
    }

    public void ShowInfo(PackageItemOddsData? row) => InfoPopups.Show(row?.PackageItem, canSell: false, catalogue, popupFactory);

    /// <summary>Whether it has a key or not: nobody opens it from here.</summary>
    public void ShowUseChest(PackageItemOddsData? row)
    {
        if (row?.PackageItem is { } item)
            InfoPopups.ShowChest(item, new(), popupFactory);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var template in new[] { m_MobsItemTemplate, m_SpiritItemTemplate, m_GemTemplate, m_AccessoryItemTemplate, m_PostCardItemTemplate, m_AwkTokenItemTemplate, m_CapitalTemplate })
            ContentLayoutUtility.ApplyTemplateProperties(template, ContentLayoutTransform);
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
        // A null stops here and doesn't reach the base handler, so the rows from Build stay; a
        // real list still passes.
        if (value is not null)
            base.OnPropertyChanged(value);
    }

    /// <summary>
    /// An element that already exists keeps the template it was made from; only a new one is chosen
    /// by its row.
    /// </summary>
    protected override RectTransform? GetItemTemplate(int index, RectTransform? existingElement) =>
        existingElement?.GetComponent<IListElement>()?.Template ?? GetTemplateForRow(index);

    protected override SceneObject GetTemplateAt(int rowAt) => GetTemplateForRow(rowAt).SceneObject;

    private RectTransform GetTemplateForRow(int row)
    {
        var own = TemplateOf(List?.ElementAtOrDefault(row)?.PackageItem?.CollectionName);
        // An unknown category, a row outside the list and a template left unassigned all end at
        // the common ItemTemplate.
        return own != null ? own : ItemTemplate;
    }

    private RectTransform? TemplateOf(string? category) => category switch
    {
        InventoryCategory.Mobs => m_MobsItemTemplate,
        InventoryCategory.PostCards => m_PostCardItemTemplate,
        InventoryCategory.Accessories or InventoryCategory.SubAccessories => m_AccessoryItemTemplate,
        InventoryCategory.Spirits => m_SpiritItemTemplate,
        InventoryCategory.Gems => m_GemTemplate,
        InventoryCategory.AwkTokens => m_AwkTokenItemTemplate,
        nameof(PackagePayout.Capital) => m_CapitalTemplate,
        _ => null,
    };
}

public sealed class PackageOddsItemDataListElement : ListElementT<PackageItemOddsData>
{
    /// <summary>
    /// Null under any other provider, and then both taps do nothing.
    /// </summary>
    private PackageOddsItemDataContentProvider? Odds => ContentProvider as PackageOddsItemDataContentProvider;

    [Wired]
    public void ShowInfo() => Odds?.ShowInfo(Item);

    [Wired]
    public void ShowUseChest() => Odds?.ShowUseChest(Item);
}
