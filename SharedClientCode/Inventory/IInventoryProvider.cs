namespace Duskmere;

/// <summary>The player's stock after the costs of all open transactions. A category and a key name the same thing as an <see cref="InventoryKey"/>.</summary>
public interface IInventoryProvider
{
    long GetAmount(string category, string key);

    long GetAmount(IInventoryKey key);

    bool CanConsume(string category, string key, long amount);

    bool CanConsume(IInventoryKey key, long amount);

    bool CanConsume(string category, IReadOnlyDictionary<string, int>? costs);

    bool CanConsume(string category, IReadOnlyDictionary<string, long>? costs);

    /// <summary>None for a category whose keys can't be listed.</summary>
    List<IInventoryKey>? GetKeys(string category);

    void ReturnAmount(string category, string key, long amount);
}
