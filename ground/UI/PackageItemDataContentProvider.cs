/*
 * Expands a payout into reward rows and shows each in the template for its category. A change of
 * m_Package runs BuildFromPackage, which counts, shuffles and sorts the rows as configured before
 * ShowAsIs takes them. The multiplier arrives by its own binding and only has the layout rebuilt,
 * not the rows. The flag pkgDone ties the build to OnPropertyChanged, which drops one list change
 * after each payout.
 */
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The list of rewards: follows a bound payout, each kind of thing in a cell of its own.</summary>
[DefaultListElement(typeof(PackageItemDataListElement))]
public sealed partial class PackageItemDataContentProvider : AutoScrollListContentProvider<PackageItemData>
{
    /// <summary>Something can always be chosen from it.</summary>
    private const string OpenForever = "SelectPostCardChestA";

    [Authored] private PropertyBindingReference<PackagePayout> m_Package = new();
    [Authored] private PropertyBindingReference<int> m_QuantityScalorBinding = new();
    [Authored] private bool randomizeOrder;

    [Authored] private RectTransform? m_MobsItemTemplate;
    [Authored] private RectTransform? m_SpiritItemTemplate;
    [Authored] private RectTransform? m_GemTemplate;
    [Authored] private RectTransform? m_AccessoryItemTemplate;
    [Authored] private RectTransform? m_PostCardItemTemplate;
    [Authored] private RectTransform? m_AwkTokenItemTemplate;
    [Authored] private RectTransform? m_CapitalTemplate;
    [Authored] private RectTransform? m_RecipeTemplate;
    [Authored] private RectTransform? m_ChestTemplate;
    [Authored] private RectTransform? m_MaestroBrushTokenTemplate;

    [Authored] private bool m_GroupMobs;
    [Authored] private bool m_DupeMobsToAwkToken;
    [Authored] private bool m_DupePCToAwkToken;

    /// <summary>Equal pieces of equipment share a cell.</summary>
    [Authored] private bool countsPieces;

    /// <summary>Categories in the order of the screen; what is not named comes last.</summary>
    [Authored] private List<string> m_categorySortPriority = [];

    private IModelMultiContainerProvider catalogue = null!;
    private OwnedThings owned = null!;
    private IInventoryProvider inventory = null!;
    private int m_QuantityScalor = 1;
    private bool pkgDone;

    /// <summary>How often the payout is given.</summary>
    public int QuantityScalor => m_QuantityScalor;

    [Inject]
    public void Construct(IModelMultiContainerProvider models, OwnedThings owned, IInventoryProvider stock) =>
        (catalogue, this.owned, inventory) = (models, owned, stock);

    public void OnMultiplierChanged(int multiplier)
    {
        // Anything below 1 counts as 1: 0 and -3 both give 1, while 5 stays 5.
        m_QuantityScalor = Math.Max(multiplier, 1);
        ContentLayout?.MarkForRebuild();
    }

    public void BuildFromPackage(PackagePayout? payout)
    {
        // Down during the build, so a property change raised from within ShowAsIs still goes to
        // the base handler.
        pkgDone = false;
        var rows = ProcessPackagePayout(payout, catalogue, GetComponent<GemPackageItemDataExtension>(), m_GroupMobs, false, m_DupeMobsToAwkToken, m_DupePCToAwkToken);
        // Pieces are merged before the order is settled, so shuffling and sorting move whole
        // cells.
        if (countsPieces)
            rows = CountPieces(rows);
        if (randomizeOrder)
        {
            using var random = new CryptoRandom();
            rows = rows.RandomizedCopy(random);
        }
        // Comes after the shuffle and relies on OrderBy being stable: categories stand in their
        // set order, while rows within one category keep their shuffled order.
        if (m_categorySortPriority.Count > 0)
            rows = [.. rows.OrderBy(RankOf)];
        ShowAsIs(rows);
        // Raised only now, so that the next OnPropertyChanged is the one to be dropped.
        pkgDone = true;
        ContentLayout?.MarkForRebuild();
        if (AutoScroll)
            AutoScrollSync().Forget();
    }

    /// <summary>Whether the row wants a red dot: a chest that the player can open.</summary>
    public bool NotificationBubbleStatus(PackageItemData? row)
    {
        // Decided before the category and the chest are looked at, so this name gets its dot
        // without either.
        if (row?.ItemName == OpenForever)
            return true;
        // A missing row, another category, a row without a name or a chest that isn't found gets
        // no dot.
        if (row is not { CollectionName: InventoryCategory.Chests, ItemName: { } name } || owned.GetChest(name) is not { } chest)
            return false;
        // A chest that names no key opens freely; otherwise at least one ticket of that name must
        // be in the inventory.
        return string.IsNullOrEmpty(chest.Key) || inventory.GetAmount(InventoryCategory.Tickets, chest.Key) > 0;
    }

    public bool IsSpare(PackageItemData? row) => ItemPlaces.IsSpare(row, inventory);

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var template in new[]
        {
            m_MobsItemTemplate, m_SpiritItemTemplate, m_GemTemplate, m_AccessoryItemTemplate, m_PostCardItemTemplate,
            m_AwkTokenItemTemplate, m_CapitalTemplate, m_RecipeTemplate, m_ChestTemplate, m_MaestroBrushTokenTemplate,
        })
        {
            ContentLayoutUtility.ApplyTemplateProperties(template, ContentLayoutTransform);
        }
        // The handler is attached before Bind, so a payout that the binding delivers right away
        // isn't missed.
        m_Package.OnValueChanged += BuildFromPackage;
        m_Package.Bind(this);
        m_QuantityScalorBinding.Bind(this, OnMultiplierChanged);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_Package.OnValueChanged -= BuildFromPackage;
        m_Package.Unbind();
        m_QuantityScalorBinding.Unbind(OnMultiplierChanged);
    }

    /// <summary>The list that comes first after a payout would cover it.</summary>
    protected override void OnPropertyChanged(IList<PackageItemData>? value)
    {
        // Drops a single change and lowers the flag again, so a list that is set later gets
        // through to the base handler.
        if (pkgDone)
            pkgDone = false;
        else
            base.OnPropertyChanged(value);
    }

    /// <summary>
    /// An existing element stays with its own template; the row decides only where there is none.
    /// </summary>
    protected override RectTransform? GetItemTemplate(int index, RectTransform? existingElement) =>
        existingElement?.GetComponent<IListElement>()?.Template ?? GetTemplateForRow(index);

    protected override SceneObject GetTemplateAt(int rowAt) => GetTemplateForRow(rowAt).SceneObject;

    private RectTransform GetTemplateForRow(int row)
    {
        // The list may be missing or shorter than the row asked for: with 5 rows, -1 and 5 both
        // fall back to ItemTemplate.
        var own = List is { } rows && row >= 0 && row < rows.Count ? TemplateOf(rows[row].CollectionName) : null;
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
        Capital => m_CapitalTemplate,
        InventoryCategory.Recipes => m_RecipeTemplate,
        InventoryCategory.Chests => m_ChestTemplate,
        InventoryCategory.MaestroBrushTokens => m_MaestroBrushTokenTemplate,
        _ => null,
    };

    /// <summary>
    /// With the priorities Gems, Mobs, a gem ranks 0 and a mob 1. A spirit isn't found, so IndexOf
    /// gives -1, the pattern fails and it ranks int.MaxValue, behind both; a row without a category
    /// does the same. A category named twice counts at its first position.
    /// </summary>
    private int RankOf(PackageItemData row) =>
        row.CollectionName is { } category && m_categorySortPriority.IndexOf(category) is >= 0 and var rank ? rank : int.MaxValue;
}
