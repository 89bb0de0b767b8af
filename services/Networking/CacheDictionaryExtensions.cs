/*
 * Gets a key's value, storing a new one first if the key is absent.
 */
namespace Nightlore;

public static class CacheDictionaryExtensions
{
    public static V GetOrCreateForCache<K, V>(this Dictionary<K, V> table, K key) where K : notnull where V : new()
    {
        if (!table.TryGetValue(key, out var value))
            table.Add(key, value = new());
        return value;
    }
}
