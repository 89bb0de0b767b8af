namespace Nightlore;

/// <summary>Owned things of one kind, by owner and id. Those of other players are only known for a while.</summary>
internal sealed class CachedItems<T> where T : class
{
    private readonly Dictionary<string, Dictionary<string, (T Item, long Expiry)>> byOwner = [];

    public void Store(Dictionary<string, Dictionary<string, T>>? items, Func<string, long> expiryOf)
    {
        foreach (var (owner, owned) in items ?? [])
        {
            var known = byOwner.GetOrCreateForCache(owner);
            var expiry = expiryOf(owner);
            foreach (var (id, item) in owned)
                known[id] = (item, expiry);
        }
    }

    public void Remove(string owner, string id)
    {
        if (byOwner.TryGetValue(owner, out var known))
            known.Remove(id);
    }

    /// <summary>All that was asked for, or false. Who asks for nothing gets nothing.</summary>
    public bool TryGet(Dictionary<string, List<string>>? wanted, long now, out Dictionary<string, Dictionary<string, T>>? found)
    {
        found = null;
        if (wanted is null)
            return true;

        var all = new Dictionary<string, Dictionary<string, T>>();
        foreach (var (owner, ids) in wanted)
        {
            if (!byOwner.TryGetValue(owner, out var known))
                return false;
            var owned = all[owner] = [];
            foreach (var id in ids)
            {
                if (!known.TryGetValue(id, out var entry) || entry.Expiry < now)
                    return false;
                owned[id] = entry.Item;
            }
        }
        found = all;
        return true;
    }
}
