/*
 * Merges the open transactions with the server's records into one view of the player's single
 * items. Lookups and collections both go through TryGetUnique, which asks the transactions from
 * newest to oldest and then the stored table; an item that a transaction deleted stays hidden.
 * Common accessories have no record, so CommonItem builds them from the amount that is left.
 * KeepsAny is for the transactions, which must find out before a change whether an object is a
 * kept one or a copy. All of it rests on the list of transactions, oldest first, and on the tables
 * in Owned.
 */
using System.Diagnostics.CodeAnalysis;
using Brindle.Battle;

namespace Nightlore;

/// <summary>
/// What the player owns one by one. An item comes from the newest transaction that changed it, else from the server's answers.
/// Callers get copies: what a screen changes in them is its own until a transaction takes it.
/// </summary>
public sealed partial class PlayerInventoryProvider
{
    public bool TryGetMonster(string id, [NotNullWhen(true)] out MonsterInstance? instance) => TryGetOwned(id, out instance);

    public bool TryGetPostCard(string id, [NotNullWhen(true)] out PostCardInstance? instance) => TryGetOwned(id, out instance);

    public bool TryGetAccessory(string id, [NotNullWhen(true)] out AccessoryInstance? instance) => TryGetOwned(id, out instance);

    public bool TryGetSubAccessory(string id, [NotNullWhen(true)] out SubAccessoryInstance? instance) => TryGetOwned(id, out instance);

    public bool TryGetSpirit(string id, [NotNullWhen(true)] out SpiritInstance? instance) => TryGetOwned(id, out instance);

    public bool TryGetOwned<T>(string key, [NotNullWhen(true)] out T? value) where T : class
    {
        // An id that a transaction has deleted ends as null here and is not tried as a common
        // item. CommonItem builds a new object on each call, so only what TryGetUnique finds has
        // to be copied.
        value = TryGetUnique<T>(key, out var item) ? PlayerInventoryTransaction.CopyOf(item) : IsChanged<T>(key) ? null : CommonItem<T>(key);
        return value is not null;
    }

    public IEnumerable<MonsterInstance> GetMonsters() => GetOwnedCollection<MonsterInstance, Monster>();

    public IEnumerable<PostCardInstance> GetPostCards(bool includeEquipped)
    {
        // Free cards come from the table and the snapshots, worn ones from the characters' slots.
        // Both sequences are lazy and read the state at the time they are enumerated.
        var free = GetOwnedCollection<PostCardInstance, PostCard>();
        return includeEquipped ? free.Concat(GetEquippedPostCards()) : free;
    }

    public IEnumerable<AccessoryInstance> GetAccessories() => GetOwnedCollection<AccessoryInstance, Accessory>();

    public IEnumerable<SubAccessoryInstance> GetSubAccessories() => GetOwnedCollection<SubAccessoryInstance, SubAccessory>();

    public IEnumerable<SpiritInstance> GetSpirits() => GetOwnedCollection<SpiritInstance, Spirit>();

    public IEnumerable<PostCardInstance> GetEquippedPostCards() => GetMonsters().Where(static x => x.PostCard is not null).Select(static x => x.PostCard!);

    /// <summary>
    /// The array may be missing and its slots may be empty; slots beyond MAX_SPIRITS_SLOTS are
    /// ignored.
    /// </summary>
    public IEnumerable<SpiritInstance> GetEquippedSpirits() =>
        GetMonsters().SelectMany(static x => (x.Spirit ?? []).Take(SpiritInstance.MAX_SPIRITS_SLOTS)).Where(static x => x is not null).Select(static x => x!);

    public IEnumerable<T> GetOwnedCollection<T, M>() where T : class, IModelInstance<M> where M : Model => GetFilteredCollection<T, M>(static _ => true);

    /// <summary>
    /// An iterator: nothing runs before it is enumerated, and a second enumeration makes new
    /// copies. The predicate gets the kept object, before it is copied, so it must only read.
    /// </summary>
    public IEnumerable<T> GetFilteredCollection<T, M>(Func<T, bool> predicate) where T : class, IModelInstance<M> where M : Model
    {
        // The set gives each id one turn: a character that is stored and was changed by two
        // transactions comes out once, in its newest state.
        var ids = new HashSet<string>();
        foreach (var transaction in transactions)
            transaction.GetSnapshotIDs<T>(ids);
        ids.UnionWith(StoredTable<T>().Keys);

        var models = Models.GetProvider<M>();
        foreach (var id in ids)
        {
            // A stored id is in the set even if a transaction has deleted the item; TryGetUnique
            // returns false for it.
            if (!TryGetUnique<T>(id, out var item) || !predicate(item))
                continue;
            // Looked up once, for all copies to come.
            if (item is MonsterInstance character)
                character.CacheAllSingletonsIfNeeded(Models);
            else
                item.CacheSingleton(models);
            yield return PlayerInventoryTransaction.CopyOf(item);
        }

        // Only the two accessory types have a common category; for other types there is nothing to
        // loop over.
        foreach (var key in CommonCategoryOf<T>() is { } category ? GetKeys(category)! : [])
        {
            var count = GetAmount(key);
            // The amount can be negative while more is promised than stored. Names whose
            // ModelSingleton is null are left out as well.
            if (count <= 0 || CommonItem<T>(key.Key!) is not { ModelSingleton: not null } item)
                continue;
            // An amount of 3 gives the same object three times, not three copies.
            for (var i = 0; i < count; i++)
                yield return item;
        }
    }

    /// <summary>Whether any of these objects is the server's own record, or is kept by a transaction other than this one.</summary>
    internal bool KeepsAny(MonsterInstance character, ReadOnlySpan<object> pieces, PlayerInventoryTransaction except)
    {
        // Looks at the stored character first, then at the snapshots of the other transactions,
        // and last at the free pieces.
        if (Keeps(Owned.Monsters.GetValueOrDefault(character.ModelType), character, pieces))
            return true;
        foreach (var transaction in transactions)
        {
            if (transaction != except && Keeps(transaction.GetSnapshot<MonsterInstance>(character.ModelType), character, pieces))
                return true;
        }
        foreach (var piece in pieces)
        {
            // Each piece is looked up by the key of its table: ModelType for postcards, ID for the
            // others.
            if (piece switch
            {
                PostCardInstance x => KeepsFree(x, x.ModelType, except),
                AccessoryInstance x => KeepsFree(x, x.ID, except),
                SubAccessoryInstance x => KeepsFree(x, x.ID, except),
                SpiritInstance x => KeepsFree(x, x.ID, except),
                _ => false,
            })
                return true;
        }
        return false;
    }

    private static bool Keeps(MonsterInstance? kept, MonsterInstance character, ReadOnlySpan<object> pieces)
    {
        // One return for two cases: nothing kept gives false, the kept character itself gives
        // true.
        if (kept is null || kept == character)
            return kept is not null;
        object?[] worn = [kept.PostCard, kept.MainAccessory, .. kept.SubAccessories ?? [], .. kept.Spirit ?? []];
        foreach (var piece in pieces)
        {
            // Empty slots are null in this list, so a null among the pieces would count as kept.
            if (worn.Contains(piece))
                return true;
        }
        return false;
    }

    /// <summary>
    /// On a type parameter == compares references, so a copy with the same key doesn't count as
    /// kept.
    /// </summary>
    private bool KeepsFree<T>(T piece, string key, PlayerInventoryTransaction except) where T : class =>
        StoredTable<T>().GetValueOrDefault(key) == piece || transactions.Exists(x => x != except && x.GetSnapshot<T>(key) == piece);

    private bool TryFindLatestChangeInTransaction<T>(string key, out T? value) where T : class
    {
        for (var i = transactions.Count - 1; i >= 0; i--)
        {
            // True means that a transaction has touched the key, not that the item exists: value
            // is null if it was deleted.
            if (transactions[i].TryGetSnapshot(key, out value))
                return true;
        }
        value = null;
        return false;
    }

    private bool IsChanged<T>(string key) where T : class => transactions.Exists(x => x.TryGetSnapshot<T>(key, out _));

    private bool TryGetUnique<T>(string id, [NotNullWhen(true)] out T? value) where T : class
    {
        // The stored table is asked only if no transaction touched the key. After a deletion value
        // stays null, which keeps the stored item from showing again.
        if (!TryFindLatestChangeInTransaction(id, out value))
            value = StoredTable<T>().GetValueOrDefault(id);
        return value is not null;
    }

    /// <summary>
    /// Dictionaries of different item types don't convert into each other, so a cast succeeds only
    /// for the table that holds exactly T.
    /// </summary>
    private Dictionary<string, T> StoredTable<T>() =>
        Owned.Monsters as Dictionary<string, T> ?? Owned.PostCards as Dictionary<string, T> ?? Owned.Accessories as Dictionary<string, T>
        ?? Owned.SubAccessories as Dictionary<string, T> ?? Owned.Spirits as Dictionary<string, T>
        ?? throw new NotSupportedException($"{typeof(T).Name} is nothing that a player owns.");

    private static string? CommonCategoryOf<T>() =>
        typeof(T) == typeof(AccessoryInstance)
            ? InventoryCategory.CommonAccessory
            : typeof(T) == typeof(SubAccessoryInstance) ? InventoryCategory.CommonSubAccessory : null;

    /// <summary>Common accessories are counted, not kept: one object represents all of a kind. Its id is its name.</summary>
    private T? CommonItem<T>(string name) where T : class
    {
        // GetAmount has already taken off what open transactions spend: with 1 stored and 1
        // consumed, there is no item.
        if (CommonCategoryOf<T>() is not { } category || GetAmount(category, name) < 1)
            return null;
        // The category was chosen from T, so the cast in the chosen branch fits.
        return category == InventoryCategory.CommonAccessory
            ? new AccessoryInstance { ID = name, ModelType = name, Accessory = Models.Get<Accessory>(name) } as T
            : new SubAccessoryInstance { ID = name, ModelType = name, SubAccessory = Models.Get<SubAccessory>(name) } as T;
    }
}
