using System.Numerics;

namespace Duskmere;

/// <summary>Maps that count things. A key that is absent counts as none.</summary>
public static class DictionaryExtensions
{
    public static TValue DictionaryAdd<TKey, TValue>(this IDictionary<TKey, TValue> map, TKey key, TValue amount)
        where TValue : struct, INumber<TValue>
    {
        map.TryGetValue(key, out var held);
        return map[key] = held + amount;
    }

    public static TValue DictionarySubtract<TKey, TValue>(this IDictionary<TKey, TValue> map, TKey key, TValue amount)
        where TValue : struct, INumber<TValue>
    {
        map.TryGetValue(key, out var held);
        return map[key] = held - amount;
    }

    public static void DictionaryMergeAdditive<TKey, TValue>(this IDictionary<TKey, TValue> d, IEnumerable<KeyValuePair<TKey, TValue>> val)
        where TValue : struct, INumber<TValue>
    {
        foreach (var (key, amount) in val)
        {
            d.DictionaryAdd(key, amount);
        }
    }

    public static void DictionaryMergeSubtractive<TKey, TValue>(this IDictionary<TKey, TValue> d, IEnumerable<KeyValuePair<TKey, TValue>> val)
        where TValue : struct, INumber<TValue>
    {
        foreach (var (key, amount) in val)
        {
            d.DictionarySubtract(key, amount);
        }
    }

    public static void DictionaryMergeOverride<TKey, TValue>(this IDictionary<TKey, TValue> d, IEnumerable<KeyValuePair<TKey, TValue>> val)
    {
        foreach (var (key, value) in val)
        {
            d[key] = value;
        }
    }

    public static void CallOnEach<TKey, TValue>(this IDictionary<TKey, TValue> map, Action<TKey, TValue> action)
    {
        foreach (var (key, value) in map)
        {
            action(key, value);
        }
    }

    public static TKey? GetRandomKey<TKey, TValue>(this IDictionary<TKey, TValue> map, CryptoRandom random) =>
        map.Count == 0 ? default : map.Keys.ElementAt(random.Next(0, map.Count));

    public static TValue? RemoveRandomObject<TKey, TValue>(this IDictionary<TKey, TValue> map, CryptoRandom random)
    {
        if (map.Count == 0)
        {
            return default;
        }

        var (key, value) = map.ElementAt(random.Next(map.Count));
        map.Remove(key);
        return value;
    }

    public static int AddToIntegerCount(this IDictionary<string, int> map, string key, int amount) => map.AddToCount(key, amount);

    public static long AddToLongCount(this IDictionary<string, long> map, string key, long amount) => map.AddToCount(key, amount);

    /// <summary>None, and no change, when less is held than is taken.</summary>
    public static int? SubtractFromIntegerCount(
        this IDictionary<string, int> map, string key, int amount, bool allowNegative = false, bool allowZeroSubtraction = false) =>
        map.SubtractFromCount(key, amount, allowNegative, allowZeroSubtraction);

    /// <inheritdoc cref="SubtractFromIntegerCount"/>
    public static long? SubtractFromLongCount(
        this IDictionary<string, long> map, string key, long amount, bool allowNegative = false, bool allowZeroSubtraction = false) =>
        map.SubtractFromCount(key, amount, allowNegative, allowZeroSubtraction);

    public static int? AdjustIntegerCount(this IDictionary<string, int> map, string key, int amount, bool allowNegative = false) =>
        amount < 0 ? map.SubtractFromIntegerCount(key, -amount, allowNegative) : map.AddToIntegerCount(key, amount);

    private static T AddToCount<T>(this IDictionary<string, T> map, string key, T amount)
        where T : struct, INumber<T>
    {
        if (amount == T.Zero)
        {
            throw new ArgumentException("Dont use 0 as what you want to add to a dictionary");
        }

        if (amount < T.Zero)
        {
            throw new ArgumentException("Use SubtractfromIntegerCount to reduce so you get negative protection");
        }

        return map.DictionaryAdd(key, amount);
    }

    private static T? SubtractFromCount<T>(this IDictionary<string, T> map, string key, T amount, bool allowNegative, bool allowZeroSubtraction)
        where T : struct, INumber<T>
    {
        var isHeld = map.TryGetValue(key, out var held);
        if (amount == T.Zero && allowZeroSubtraction)
        {
            return held;
        }

        if (amount < T.One)
        {
            throw new ArgumentException("Don't use subtract with negative or 0 numbers");
        }

        if (!allowNegative && (!isHeld || held < amount))
        {
            return null;
        }

        return map[key] = held - amount;
    }
}
