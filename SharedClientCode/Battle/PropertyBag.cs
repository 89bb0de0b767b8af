namespace Brindle.Battle;

/// <summary>What components must remember for one monster or buff. Made on the first write: most need none.</summary>
internal struct PropertyBag
{
    private Dictionary<string, object>? values;

    public void Set(string key, object value) => (values ??= [])[key] = value;

    public readonly bool TryGet<T>(string key, out T? value)
    {
        if (values != null && values.TryGetValue(key, out var stored) && stored.GetType() == typeof(T))
        {
            value = (T)stored;
            return true;
        }

        value = default;
        return false;
    }
}
