using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>
/// The one place to ask how much of something the player has. It counts nothing itself: it reads what the server sent and takes off
/// what the open transactions have promised to spend.
/// </summary>
[GameService]
public sealed partial class PlayerInventoryProvider : INLInventoryProvider, IPostLateTickable, IDisposable
{
    private readonly ICampusStatBonusProvider campusStatBonusProvider;
    private readonly IRelationshipBuffsProvider relationshipBuffsProvider;
    private readonly IMessenger messenger;
    private readonly List<PlayerInventoryTransaction> transactions = [];
    private bool isChanged;

    public PlayerInventoryProvider(
        PlayerProfile player, OwnedThings owned, IModelMultiContainerProvider modelProvider,
        ICampusStatBonusProvider campusStatBonusProvider, IRelationshipBuffsProvider relationshipBuffsProvider, IMessenger messenger)
    {
        (Player, Owned, Models) = (player, owned, modelProvider);
        (this.campusStatBonusProvider, this.relationshipBuffsProvider, this.messenger) = (campusStatBonusProvider, relationshipBuffsProvider, messenger);
        InitializePlayerDataAccessors();
        relationshipBuffsProvider.OnBuffsChanged += OnRelationshipBuffsChanged;
        owned.Received += NoteChange;
    }

    internal PlayerProfile Player { get; }
    internal OwnedThings Owned { get; }
    internal IModelMultiContainerProvider Models { get; }

    /// <summary>The open ones, oldest first.</summary>
    public IReadOnlyList<INLInventoryTransaction> Transactions => transactions;

    /// <summary>A transaction has ended.</summary>
    public event Action? OnChanged;

    /// <summary>A character looks different now, by its name.</summary>
    public event Action<string>? OnMobChanged;
    public event Action? OnTotalPowerChanged;

    public long GetAmount(string category, string key) => GetAmount(new InventoryKey(category, key));

    /// <summary>Negative when more was promised than the player turned out to have.</summary>
    public long GetAmount(IInventoryKey key) => key switch
    {
        { Category: InventoryCategory.Currencies, Key: Constants.PSTONES } => PaidStonesLeft(),
        { Category: InventoryCategory.Currencies, Key: Constants.FSTONES } => Left(InventoryKeys.TotalStones) - PaidStonesLeft(),
        _ => Left(key),
    };

    public long GetSpend(string category, string key) => GetSpend(new InventoryKey(category, key));

    public long GetSpend(IInventoryKey key)
    {
        var spend = 0L;
        foreach (var transaction in transactions)
            spend += transaction.GetSpend(key);
        return spend;
    }

    public bool CanConsume(string category, string key, long amount) => CanConsume(new InventoryKey(category, key), amount);

    public bool CanConsume(IInventoryKey key, long amount) => Try(x => x.Consume(key, amount));

    public bool CanConsume(string category, IReadOnlyDictionary<string, int>? costs) => Try(x => x.Consume(category, costs));

    public bool CanConsume(string category, IReadOnlyDictionary<string, long>? costs) => Try(x => x.Consume(category, costs));

    public bool CanConsume(PackagePayout? packagePayout) => Try(x => x.Consume(packagePayout));

    public bool CanConsume(CurrencyCost currencyCost) => Try(x => x.Consume(currencyCost));

    /// <summary>Returns the stored keys, followed by those that only a transaction has.</summary>
    public List<IInventoryKey>? GetKeys(string category)
    {
        if (!allKeys.TryGetValue(category, out var list))
            return null;
        var keys = list();
        foreach (var transaction in transactions)
        {
            foreach (var key in transaction.GetSpendKeys(category))
            {
                if (!keys.Contains(key))
                    keys.Add(key);
            }
        }
        return keys;
    }

    public List<string> GetAllCategories() => [.. allKeys.Keys];

    public void GetDict(string category, Dictionary<IInventoryKey, long> externalDict)
    {
        if (!allKeys.TryGetValue(category, out var list))
            return;
        foreach (var key in list())
            externalDict.Add(key, GetAmount(key));
    }

    /// <summary>For developers: what is stored, and what is promised.</summary>
    public (Dictionary<IInventoryKey, long> Stored, Dictionary<IInventoryKey, long> Spend) GetDebugAmounts(string category)
    {
        var keys = GetKeys(category) ?? [];
        return (keys.ToDictionary(static x => x, GetStored), keys.ToDictionary(static x => x, GetSpend));
    }

    public void ReturnAmount(string category, string key, long amount) => AddAmount(new InventoryKey(category, key), amount);

    /// <summary>Adds to what is stored, until the server sends the amount again.</summary>
    public void AddAmount(IInventoryKey key, long amount)
    {
        if (key.Category is { } category && add.TryGetValue(category, out var adder))
        {
            adder(key, amount);
            NoteChange();
        }
    }

    public INLInventoryTransaction BeginTransaction(string? description)
    {
        var transaction = new PlayerInventoryTransaction(this, description);
        transactions.Add(transaction);
        return transaction;
    }

    public INLInventoryTransaction TransactionCombinedFrom(params INLInventoryTransaction[] toCombine)
    {
        var combined = new PlayerInventoryTransaction(this, "Combined");
        foreach (var transaction in toCombine)
            combined.AddSpendOf((PlayerInventoryTransaction)transaction);
        foreach (var transaction in toCombine)
            transaction.Dispose();
        transactions.Add(combined);
        return combined;
    }

    public (bool Possible, Dictionary<int, int> Used) GetGemsForMerge(Gem gem, PackagePayout costPackage)
    {
        var free = new Dictionary<string, int>();
        for (var level = gem.Level; level >= 1; level--)
        {
            var name = Gem.GenerateName(gem, level);
            if (GetAmount(InventoryCategory.FreeGems, name) is var held and > 0)
                free[name] = (int)held;
        }
        var fragments = (int)GetAmount(InventoryCategory.ImproveItems, nameof(ImproveItemName.GemFragment));
        var (possible, used) = Tables.GetGemsForMerge(gem, free, fragments, costPackage);
        return (possible && Covers(Constants.GOLD, Constants.GOLD) && Covers(Constants.TOTAL_STONES, Constants.FSTONES), used);

        bool Covers(string held, string cost) => GetAmount(InventoryCategory.Currencies, held) >= (costPackage.Currency?.GetValueOrDefault(cost) ?? 0);
    }

    /// <summary>
    /// An answer and the transaction that waited for it end in one frame: amounts in between, with the price taken off twice, are never shown.
    /// </summary>
    public void PostLateTick()
    {
        if (!isChanged)
            return;
        try
        {
            messenger.Send(new OwnedChangedMessage());
        }
        finally
        {
            // Listeners may try out prices, which must not cause another message.
            isChanged = false;
        }
    }

    public void Dispose()
    {
        relationshipBuffsProvider.OnBuffsChanged -= OnRelationshipBuffsChanged;
        Owned.Received -= NoteChange;
    }

    internal void NoteChange() => isChanged = true;

    /// <summary>Called by the transaction that ends, while it still knows what it changed.</summary>
    internal void RemoveTransaction(PlayerInventoryTransaction transaction)
    {
        if (!transactions.Remove(transaction))
            return;
        NoteChange();
        var characters = new HashSet<string>();
        transaction.GetSnapshotIDs<MonsterInstance>(characters);
        foreach (var character in characters)
            OnMobChanged?.Invoke(character);
        OnChanged?.Invoke();
    }

    internal void OnSnapshotCreatedByTransaction(object newValue)
    {
        NoteChange();
        if (newValue is not MonsterInstance character)
            return;
        OnMobChanged?.Invoke(character.ModelType);
        OnTotalPowerChanged?.Invoke();
    }

    private long Left(IInventoryKey key) => GetStored(key) - GetSpend(key);

    /// <summary>Stones are one purse with two pockets. What is paid from the purse comes out of the free ones first.</summary>
    private long PaidStonesLeft() => Math.Min(Left(InventoryKeys.PaidStones), Left(InventoryKeys.TotalStones));

    /// <summary>Spends for a moment: things of one price may draw on the same stock, so they can't be looked at one by one.</summary>
    private bool Try(Func<PlayerInventoryTransaction, bool> consume)
    {
        var wasChanged = isChanged;
        var trial = new PlayerInventoryTransaction(this, "trial");
        transactions.Add(trial);
        try
        {
            return consume(trial);
        }
        finally
        {
            transactions.Remove(trial);
            isChanged = wasChanged;
        }
    }

    private void OnRelationshipBuffsChanged() => OnTotalPowerChanged?.Invoke();
}
