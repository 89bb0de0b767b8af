using Brindle.Battle;

namespace Nightlore;

/// <summary>How changed items look. An entry without item means that it has left the player's free ones.</summary>
public sealed partial class PlayerInventoryTransaction
{
    public T CreateSnapshot<T>(T value) where T : class
    {
        var copy = CopyOf(value);
        Table<T>()[KeyOf(value)] = copy;
        inventoryProvider.OnSnapshotCreatedByTransaction(copy);
        return copy;
    }

    public void CreateDeleteSnapshot<T>(string key) where T : class => Table<T>()[key] = null;

    public void CreateDeleteSnapshot<T>(T value) where T : class => CreateDeleteSnapshot<T>(KeyOf(value));

    public bool TryGetSnapshot<T>(string key, out T? owned) where T : class
    {
        owned = null;
        return snapshots.TryGetValue(typeof(T), out var table) && ((Dictionary<string, T?>)table).TryGetValue(key, out owned);
    }

    public T? GetSnapshot<T>(string key) where T : class => TryGetSnapshot<T>(key, out var owned) ? owned : null;

    public bool ClearSnapshot<T>(string key) where T : class => snapshots.ContainsKey(typeof(T)) && Table<T>().Remove(key);

    public void GetSnapshotIDs<T>(ISet<string> owned) where T : class
    {
        if (snapshots.ContainsKey(typeof(T)))
            owned.UnionWith(Table<T>().Keys);
    }

    private Dictionary<string, T?> Table<T>() where T : class
    {
        if (!snapshots.TryGetValue(typeof(T), out var table))
        {
            if (typeof(T) != typeof(MonsterInstance) && typeof(T) != typeof(PostCardInstance) && typeof(T) != typeof(SpiritInstance)
                && typeof(T) != typeof(AccessoryInstance) && typeof(T) != typeof(SubAccessoryInstance))
                throw new NotSupportedException($"{typeof(T).Name} is nothing that a player owns.");
            snapshots[typeof(T)] = table = new Dictionary<string, T?>();
        }
        return (Dictionary<string, T?>)table;
    }

    private static string KeyOf(object item) => item switch
    {
        MonsterInstance character => character.ModelType,
        PostCardInstance postCard => postCard.ModelType,
        SpiritInstance spirit => spirit.ID,
        AccessoryInstance accessory => accessory.ID,
        SubAccessoryInstance accessory => accessory.ID,
        _ => throw new NotSupportedException("Can't create snapshot of this type"),
    };

    internal static T CopyOf<T>(T item) where T : class => (T)(object)(item switch
    {
        MonsterInstance character => character.DeepClone(),
        PostCardInstance postCard => postCard.DeepClone(),
        SpiritInstance spirit => spirit.DeepClone(),
        AccessoryInstance accessory => accessory.DeepClone(),
        SubAccessoryInstance accessory => accessory.DeepClone(),
        _ => throw new NotSupportedException("Can't create snapshot of this type"),
    });
}
