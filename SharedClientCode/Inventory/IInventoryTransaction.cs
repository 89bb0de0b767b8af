namespace Duskmere;

/// <summary>Spends at once what the server will confirm or refuse later.</summary>
public interface IInventoryTransaction
{
    string? Description { get; set; }

    long GetSpend(string category, string key);

    long GetSpend(IInventoryKey key);

    /// <summary>False when the provider can't cover it.</summary>
    bool Consume(string category, string key, long amount);

    bool Consume(string category, string key, int cost);

    bool Consume(IInventoryKey key, long amount);

    bool Consume(string category, IReadOnlyDictionary<string, long>? costs);

    void ReturnAmount(string category, string key, long amount);

    void ReturnAmount(IInventoryKey key, long amount);

    void Clear();
}
