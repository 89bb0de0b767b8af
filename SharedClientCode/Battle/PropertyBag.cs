namespace Brindle.Battle;

/// <summary>What components must remember for one monster or buff. Made on the first write: most need none.</summary>
internal struct PropertyBag
{
    private Property? first;

    private sealed class Property(string key, object value, Property? next)
    {
        public string Key => key;
        public object Value { get; set; } = value;
        public Property? Next => next;
    }

    public void Set(string key, object value)
    {
        if (Find(key) is { } known)
        {
            known.Value = value;
        }
        else
        {
            first = new(key, value, first);
        }
    }

    public readonly bool TryGet<T>(string key, out T? value)
    {
        if (Find(key) is { } stored && stored.Value.GetType() == typeof(T))
        {
            value = (T)stored.Value;
            return true;
        }

        value = default;
        return false;
    }

    private readonly Property? Find(string key)
    {
        for (var property = first; property != null; property = property.Next)
        {
            if (property.Key == key)
            {
                return property;
            }
        }

        return null;
    }
}
