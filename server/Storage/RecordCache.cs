namespace Nightlore.Server;

/// <summary>
/// Caches the records of the latest owners. Each owner has two possible slots; if both are taken, one of the others is evicted.
/// </summary>
internal sealed class RecordCache(VersionTable versions)
{
    private const int Slots = 1 << 16;

    /// <summary>Ids are far shorter. What a request names may have any length.</summary>
    private const int LongestOwner = 200;

    private readonly CachedOwner?[] slots = new CachedOwner?[Slots];

    /// <summary>Held while an owner is added or its records change, so that nothing outdated is added.</summary>
    private readonly Lock gate = new();

    /// <param name="oldest">Owners read before this change are outdated: another program has written since.</param>
    /// <param name="now">The last change.</param>
    public CachedOwner? Find(string owner, long oldest, long now) =>
        Find(owner) is { } cached && cached.Since >= oldest && !cached.ShouldReload(now) ? cached : null;

    private CachedOwner? Find(string owner)
    {
        var hash = string.GetHashCode(owner);
        var cached = Volatile.Read(ref slots[FirstSlotOf(hash)]);
        if (cached?.Owner != owner)
            cached = Volatile.Read(ref slots[SecondSlotOf(hash)]);
        return cached?.Owner == owner ? cached : null;
    }

    /// <summary>Adds an owner for all transactions. If the records have changed since they were read, the cache is bypassed instead.</summary>
    public void Add(CachedOwner cached)
    {
        if (cached.Owner.Length > LongestOwner)
            return;
        lock (gate)
        {
            if (versions.HasChangedSince(cached.Since, VersionTable.SlotOf(cached.Owner)))
            {
                // Another transaction was faster.
                if (Find(cached.Owner) is { IsBypassed: false })
                    return;
                cached = CachedOwner.Bypassed(cached.Owner, cached.Since);
            }
            // The second slot may have older records of the same owner.
            Remove(cached.Owner);
            var hash = string.GetHashCode(cached.Owner);
            var (first, second) = (FirstSlotOf(hash), SecondSlotOf(hash));
            ref var slot = ref slots[Priority(slots[first]) <= Priority(slots[second]) ? first : second];
            // Whoever has nothing may be somebody who doesn't exist, and takes nobody's slot.
            if (!cached.IsEmpty || Priority(slot) < 0)
                Volatile.Write(ref slot, cached);
        }
    }

    /// <summary>The owner whose records a commit must update. Call it after the owner's version was set.</summary>
    public CachedOwner? FindForUpdate(string owner)
    {
        lock (gate)
            return Find(owner);
    }

    public void Remove(string owner)
    {
        lock (gate)
        {
            var hash = string.GetHashCode(owner);
            foreach (var slot in (ReadOnlySpan<int>)[FirstSlotOf(hash), SecondSlotOf(hash)])
            {
                if (slots[slot]?.Owner == owner)
                    slots[slot] = null;
            }
        }
    }

    /// <summary>The lesser one is evicted. Below 0 if nothing is lost with it.</summary>
    private static long Priority(CachedOwner? cached) => cached is null ? -2 : cached.IsEmpty ? -1 : cached.Since;

    private static int FirstSlotOf(int hash) => hash & (Slots - 1);

    private static int SecondSlotOf(int hash) => (hash >>> 16) & (Slots - 1);
}
