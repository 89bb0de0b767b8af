using Duskmere;

namespace Nightlore;

/// <summary>A ledger of what is spent and gained, and copies of what is changed. See <see cref="INLInventoryTransaction"/>.</summary>
public sealed partial class PlayerInventoryTransaction(PlayerInventoryProvider inventoryProvider, string? description)
    : INLInventoryTransaction, INLInventoryTransactionEquip
{
    private readonly OrderedDictionary<string, OrderedDictionary<IInventoryKey, long>> spend = [];
    private readonly Dictionary<Type, object> snapshots = [];
    private bool disposedValue;

    public string? Description { get; set; } = description;

    private PlayerProfile Player => inventoryProvider.Player;

    public long GetSpend(string category, string key) => GetSpend(new InventoryKey(category, key));

    /// <summary>Includes what was spent of a shared stock, whenever the amount of the key counts that stock.</summary>
    public long GetSpend(IInventoryKey key)
    {
        if (spend.Count == 0)
            return 0;
        var own = Entry(key);
        return key switch
        {
            { Category: InventoryCategory.Tickets } when SharedStock.IsSpecificHammer(key.Key) => own + Entry(InventoryKeys.Ticket(Constants.HAMMER_SSR)),
            InventoryKey { Category: InventoryCategory.MaestroBrushTokens, Extra: Constants.TOTAL_MAESTRO_BRUSH_TOKENS } =>
                own + Entry(InventoryKeys.ImproveItem(SharedStock.MaestroBrush)),
            InventoryKey { Category: InventoryCategory.ImproveItems, Key: SharedStock.MaestroBrush, Extra: string postCard } =>
                own + Entry(InventoryKeys.MaestroBrushTokens(postCard)),
            { Category: InventoryCategory.Currencies, Key: Constants.TOTAL_STONES } => own + Entry(InventoryKeys.FreeStones) + Entry(InventoryKeys.PaidStones),
            _ => own,
        };
    }

    public List<IInventoryKey> GetSpendKeys(string category) => spend.TryGetValue(category, out var entries) ? [.. entries.Keys] : [];

    public List<IInventoryKey> GetAllSpendKeys() => [.. spend.Values.SelectMany(static x => x.Keys)];

    public bool Consume(string category, string key, long amount) => Consume(new InventoryKey(category, key), amount);

    public bool Consume(string category, string key, int cost) => Consume(category, key, (long)cost);

    public bool Consume(IInventoryKey key, long amount)
    {
        if (amount == 0)
            return true;
        switch (key)
        {
            case { Category: InventoryCategory.Tickets } when SharedStock.IsSpecificHammer(key.Key):
                return ConsumeShared(key, key, InventoryKeys.Ticket(Constants.HAMMER_SSR), amount);
            case { Category: InventoryCategory.MaestroBrushTokens, Key: { } postCard }:
                return ConsumeBrushes(postCard, amount);
            case InventoryKey { Category: InventoryCategory.ImproveItems, Key: SharedStock.MaestroBrush, Extra: string postCard }:
                return ConsumeBrushes(postCard, amount);
        }
        // A price in free stones is paid with bought ones, too, once the free ones are gone.
        var purse = key is { Category: InventoryCategory.Currencies, Key: Constants.FSTONES } ? InventoryKeys.TotalStones : key;
        if (inventoryProvider.GetAmount(purse) < amount)
            return false;
        Record(key, amount);
        return true;
    }

    public bool Consume(string category, IReadOnlyDictionary<string, long>? costs) => AllOrNothing(() => ConsumeEach(category, costs));

    public bool Consume(string category, IReadOnlyDictionary<string, int>? costs) => Consume(category, Wide(costs));

    public bool Consume(PackagePayout? packagePayout) =>
        packagePayout is null || AllOrNothing(() => PartsOf(packagePayout).All(x => ConsumeEach(x.Category, x.Amounts)));

    public bool Consume(CurrencyCost currencyCost) => Consume(currencyCost.Category, currencyCost.Name, currencyCost.Cost);

    public void ReturnAmount(string category, string key, long amount) => ReturnAmount(new InventoryKey(category, key), amount);

    public void ReturnAmount(IInventoryKey key, long amount) => Record(key, -amount);

    public void AddAmount(string category, IReadOnlyDictionary<string, long>? refund)
    {
        foreach (var (key, amount) in refund ?? new Dictionary<string, long>())
            ReturnAmount(category, key, amount);
    }

    public void AddAmount(string category, IReadOnlyDictionary<string, int>? refund) => AddAmount(category, Wide(refund));

    public void AddAmount(CurrencyCost currencyCost) => ReturnAmount(currencyCost.Category, currencyCost.Name, currencyCost.Cost);

    /// <summary>Only what is counted: characters and equipment come from the server.</summary>
    public void AddAmount(PackagePayout? packagePayout)
    {
        foreach (var (category, amounts) in packagePayout is null ? [] : PartsOf(packagePayout))
            AddAmount(category, amounts);
    }

    public void Clear()
    {
        spend.Clear();
        snapshots.Clear();
    }

    public void Dispose()
    {
        if (disposedValue)
            return;
        disposedValue = true;
        inventoryProvider.RemoveTransaction(this);
        Clear();
    }

    internal void AddSpendOf(PlayerInventoryTransaction other)
    {
        foreach (var (key, amount) in other.spend.Values.SelectMany(static x => x))
            Record(key, amount);
    }

    /// <summary>Takes what belongs to this key first, and the rest from the shared stock.</summary>
    private bool ConsumeShared(IInventoryKey key, IInventoryKey total, InventoryKey shared, long amount)
    {
        var available = inventoryProvider.GetAmount(total);
        if (available < amount)
            return false;
        var own = Math.Min(Math.Max(available - inventoryProvider.GetAmount(shared), 0), amount);
        Record(key, own);
        Record(shared, amount - own);
        return true;
    }

    private bool ConsumeBrushes(string postCard, long amount) => ConsumeShared(
        InventoryKeys.MaestroBrushTokens(postCard), new InventoryKey(InventoryCategory.MaestroBrushTokens, postCard, Constants.TOTAL_MAESTRO_BRUSH_TOKENS),
        InventoryKeys.ImproveItem(SharedStock.MaestroBrush), amount);

    private bool ConsumeEach(string category, IReadOnlyDictionary<string, long>? costs) => costs?.All(x => Consume(category, x.Key, x.Value)) ?? true;

    private bool AllOrNothing(Func<bool> consume)
    {
        var former = spend.Select(static x => KeyValuePair.Create(x.Key, new OrderedDictionary<IInventoryKey, long>(x.Value))).ToArray();
        if (consume())
            return true;
        spend.Clear();
        foreach (var (category, entries) in former)
            spend.Add(category, entries);
        return false;
    }

    private void Record(IInventoryKey key, long amount)
    {
        if (amount == 0)
            return;
        if (!spend.TryGetValue(key.Category!, out var entries))
            spend.Add(key.Category!, entries = []);
        key = EntryKey(key);
        entries[key] = entries.GetValueOrDefault(key) + amount;
        inventoryProvider.NoteChange();
    }

    private long Entry(IInventoryKey key) =>
        key.Category is { } category && spend.TryGetValue(category, out var entries) ? entries.GetValueOrDefault(EntryKey(key)) : 0;

    /// <summary>Returns the key under which a common accessory is both counted and spent.</summary>
    private static IInventoryKey EntryKey(IInventoryKey key) => key is InventoryOwnershipKey ? new InventoryKey(key.Category, key.Key) : key;

    private static IEnumerable<(string Category, IReadOnlyDictionary<string, long>? Amounts)> PartsOf(PackagePayout payout) =>
        Belonging.All.Select(x => (x.Category, (IReadOnlyDictionary<string, long>?)new Dictionary<string, long>(x.In(payout))));

    private static Dictionary<string, long>? Wide(IReadOnlyDictionary<string, int>? amounts) =>
        amounts?.ToDictionary(static x => x.Key, static x => (long)x.Value);
}
