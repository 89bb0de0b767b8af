/*
 * Pairs the price of one currency or item with the amount held, and gives screens its name, its
 * picture and whether it can be paid. The factory methods choose the inventory key and take the
 * price from a table of costs or as a number. LinesOf goes through a whole PackagePayout and makes
 * one line per entry by way of LineOf. Once the line is made, Held and Cost change only through
 * Initialize, Spend and AddToCost, which touch this line and not the inventory, and raise no
 * PropertyChanged.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>One thing that an action costs, as a line on the screen. What is held is read once, when the line is made.</summary>
public sealed class CurrencyCost : ObservableObject
{
    /// <summary>
    /// A missing key or category becomes empty text. Name and Category are taken over once, so
    /// setting InventoryKey later leaves them as they were.
    /// </summary>
    public CurrencyCost(long cost, long held, InventoryKey key, string? iconAddress)
    {
        (Cost, Held, InventoryKey, IconAddress) = (cost, held, key, iconAddress);
        (Name, Category) = (key.Key ?? "", key.Category ?? "");
    }

    /// <summary>
    /// Without an icon the name serves as its address.
    /// </summary>
    public CurrencyCost(long cost, IInventoryProvider inventory, string name, string category, string? iconAddress = null)
        : this(cost, inventory.GetAmount(category, name), new(category, name), iconAddress ?? name)
    {
    }

    public string Name { get; }
    public string Category { get; }
    public long Held { get; private set; }
    public long Cost { get; private set; }
    public InventoryKey InventoryKey { get; set; }

    /// <summary>All hammers for the highest rarity share a picture.</summary>
    public string? IconAddress
    {
        get;
        set => field = SharedStock.IsSpecificHammer(value) ? Constants.HAMMER_SSR : value;
    }

    public string NameKey => Name + "Name";
    /// <summary>
    /// Falls back on the name: no icon and the name Ruby give MicroRuby.
    /// </summary>
    public string MicroIconAddress => "Micro" + (string.IsNullOrEmpty(IconAddress) ? Name : IconAddress);
    public bool Show => Cost != 0;
    /// <summary>
    /// Holding just the price is enough: 5 held against 5 is true, 4 against 5 is false. A cost of
    /// 0 passes with nothing held.
    /// </summary>
    public bool CanConsume => Held - Cost >= 0;

    /// <summary>The currency as an item, for popups that explain it.</summary>
    public PackageItemData PackageItem => field ??= Category switch
    {
        InventoryCategory.Recipes => PackageItemDataUtility.ItemDataFromRecipe(Name, 0),
        // Gems of all levels share a picture.
        InventoryCategory.FreeGems =>
            new() { CollectionName = Category, ItemName = Name, Quantity = Held, InventoryKey = InventoryKey, FullSizeImage = "FS" + IconAddress },
        _ => new() { CollectionName = Category, ItemName = Name, Quantity = Held, InventoryKey = InventoryKey },
    };

    public static CurrencyCost Gold(IReadOnlyDictionary<string, long>? costs, IInventoryProvider inventory) => Gold(Of(costs, Constants.GOLD), inventory);

    public static CurrencyCost Gold(long cost, IInventoryProvider inventory) => new(cost, inventory, Constants.GOLD, InventoryCategory.Currencies);

    /// <summary>All stones of a price, whichever pocket it names.</summary>
    public static CurrencyCost FStones(IReadOnlyDictionary<string, long>? costs, IInventoryProvider inventory) => new(
        Of(costs, Constants.TOTAL_STONES) + Of(costs, Constants.FSTONES) + Of(costs, Constants.PSTONES),
        inventory, Constants.TOTAL_STONES, InventoryCategory.Currencies);

    public static CurrencyCost FStones(long cost, IInventoryProvider inventory) =>
        new(cost, inventory, Constants.TOTAL_STONES, InventoryCategory.Currencies);

    /// <summary>
    /// The model type serves both as the key in the costs and as the name in the inventory.
    /// </summary>
    public static CurrencyCost AwkToken(IReadOnlyDictionary<string, int>? costs, IInventoryProvider inventory, string modelType) =>
        new(Of(costs, modelType), inventory, modelType, InventoryCategory.AwkTokens);

    public static CurrencyCost Awks(IReadOnlyDictionary<string, int>? costs, IInventoryProvider inventory, string name) =>
        new(Of(costs, name), inventory, name, InventoryCategory.Awks);

    public static CurrencyCost Tickets(IReadOnlyDictionary<string, int>? costs, IInventoryProvider inventory, string name) =>
        new(Of(costs, name), inventory, name, InventoryCategory.Tickets);

    /// <summary>
    /// The picture goes by the recipe's type, not by the single recipe.
    /// </summary>
    public static CurrencyCost Recipes(IReadOnlyDictionary<string, int>? costs, IInventoryProvider inventory, string recipe) =>
        new(Of(costs, recipe), inventory, recipe, InventoryCategory.Recipes, Tables.GetRecipeType(recipe));

    public static CurrencyCost ImproveItems(
        IReadOnlyDictionary<ImproveItemName, int>? costs, IInventoryProvider inventory, ImproveItemName item, string? modelType = null)
    {
        // The model type is part of the key for what is held, but not of the price, which is
        // looked up by item alone.
        var key = new InventoryKey(InventoryCategory.ImproveItems, item.ToString(), modelType);
        return new(Of(costs, item), inventory.GetAmount(key), key, item.ToString());
    }

    /// <param name="total">Count the general brushes among what is held.</param>
    public static CurrencyCost MaestroBrushToken(IReadOnlyDictionary<string, int>? costs, IInventoryProvider inventory, string modelType, bool total)
    {
        // The choice travels in the third part of the key, so InventoryKey keeps it for later
        // reads; the cost is the same either way.
        var key = new InventoryKey(InventoryCategory.MaestroBrushTokens, modelType, total ? Constants.TOTAL_MAESTRO_BRUSH_TOKENS : null);
        return new(Of(costs, modelType), inventory.GetAmount(key), key, SharedStock.MaestroBrush);
    }

    /// <summary>All lines of a price, gold and stones first.</summary>
    public static List<CurrencyCost> LinesOf(PackagePayout price, IInventoryProvider inventory, int times = 1) =>
        [.. Belonging.All.OrderBy(static x => x == Belonging.Currencies ? 0 : 1)
            .SelectMany(kind => kind.In(price).Select(x => LineOf(kind, x.Key, x.Value * times, inventory)))];

    /// <summary>
    /// Some kinds need another key or picture than the general line at the end, so they are sorted
    /// out first.
    /// </summary>
    private static CurrencyCost LineOf(Belonging kind, string name, long cost, IInventoryProvider inventory)
    {
        // These stones are set against the total held, not against this one pocket.
        if (kind == Belonging.Currencies && name == Constants.FSTONES)
            return FStones(cost, inventory);
        // The cost is wrapped in a table of one entry because MaestroBrushToken looks it up there.
        // It must fit into an int.
        if (kind == Belonging.MaestroBrushTokens)
            return MaestroBrushToken(new Dictionary<string, int> { [name] = (int)cost }, inventory, name, total: true);
        // Gem names lose their trailing digits, so Ruby3 has the picture Ruby, and PackageItem
        // makes FSRuby of it. Null lets the constructor use the name.
        var icon = kind == Belonging.Recipes ? Tables.GetRecipeType(name) : kind == Belonging.FreeGems ? name.TrimEnd([.. "0123456789"]) : null;
        return new(cost, inventory, name, kind.Category, icon);
    }

    /// <summary>
    /// Replaces both numbers without asking the inventory.
    /// </summary>
    public void Initialize(long cost, long held) => (Cost, Held) = (cost, held);

    /// <summary>
    /// Held can go below zero: 3 held at a cost of 5 leaves -2, so ask CanConsume first. A
    /// PackageItem that was already read keeps its earlier Quantity.
    /// </summary>
    public void Spend() => Held -= Cost;

    /// <summary>
    /// A negative amount lowers the cost; once it reaches 0, Show is false.
    /// </summary>
    public void AddToCost(long amount) => Cost += amount;

    public void ShowInfo(IPopupFactory popupFactory) => ItemInfoSimpleView.Show(PackageItem, popupFactory);

    /// <summary>
    /// Shows where the currency can be had. For tokens and recipes the general popup does that, since it finds the invitation or floor that gives them.
    /// </summary>
    public void ShowPlaces(IPopupFactory popupFactory)
    {
        if (Category is InventoryCategory.AwkTokens or InventoryCategory.Recipes)
            ShowInfo(popupFactory);
        else
            FindItemView.Show(PackageItem, popupFactory);
    }

    /// <summary>
    /// A missing table and a missing entry both give 0, so the line is still made, but a price of 0
    /// keeps Show false.
    /// </summary>
    private static T Of<TKey, T>(IReadOnlyDictionary<TKey, T>? costs, TKey key) where TKey : notnull where T : struct =>
        costs is not null && costs.TryGetValue(key, out var cost) ? cost : default;
}
