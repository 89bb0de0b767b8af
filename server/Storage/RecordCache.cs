namespace Nightlore.Server;

/// <summary>
/// Caches the records of the latest owners (<see cref="Shelf"/>). Each owner has two possible places; if both are taken, one of the others is dropped.
/// </summary>
internal sealed class RecordCache(ChangeMarks marks)
{
    private const int Places = 1 << 16;

    /// <summary>Ids are far shorter. What a request names may have any length.</summary>
    private const int LongestOwner = 200;

    private readonly Shelf?[] shelves = new Shelf?[Places];

    /// <summary>Held while a shelf is added or its owner's records change, so that no outdated shelf is added.</summary>
    private readonly Lock turn = new();

    /// <param name="oldest">Shelves read before this change are outdated: another program has written since.</param>
    /// <param name="now">The last change.</param>
    public Shelf? Find(string owner, long oldest, long now) => Find(owner) is { } shelf && shelf.Since >= oldest && !shelf.IsWorthATry(now) ? shelf : null;

    private Shelf? Find(string owner)
    {
        var hash = string.GetHashCode(owner);
        var shelf = Volatile.Read(ref shelves[FirstOf(hash)]);
        if (shelf?.Owner != owner)
            shelf = Volatile.Read(ref shelves[SecondOf(hash)]);
        return shelf?.Owner == owner ? shelf : null;
    }

    /// <summary>Adds a shelf for all transactions. If the records have changed since it was read, a closed one is added instead.</summary>
    public void Keep(Shelf shelf)
    {
        if (shelf.Owner.Length > LongestOwner)
            return;
        lock (turn)
        {
            if (marks.HasChangedSince(shelf.Since, ChangeMarks.Of(shelf.Owner)))
            {
                // Another transaction was faster.
                if (Find(shelf.Owner) is { IsFull: false })
                    return;
                shelf = Shelf.Closed(shelf.Owner, shelf.Since);
            }
            // The second place may have an older shelf of the same owner.
            Drop(shelf.Owner);
            var hash = string.GetHashCode(shelf.Owner);
            var (first, second) = (FirstOf(hash), SecondOf(hash));
            ref var place = ref shelves[Worth(shelves[first]) <= Worth(shelves[second]) ? first : second];
            // Whoever has nothing may be somebody who doesn't exist, and takes nobody's place.
            if (!shelf.IsEmpty || Worth(place) < 0)
                Volatile.Write(ref place, shelf);
        }
    }

    /// <summary>The shelf that a commit must update. Call it after the owner's mark was set.</summary>
    public Shelf? FindToChange(string owner)
    {
        lock (turn)
            return Find(owner);
    }

    public void Drop(string owner)
    {
        lock (turn)
        {
            var hash = string.GetHashCode(owner);
            foreach (var place in (ReadOnlySpan<int>)[FirstOf(hash), SecondOf(hash)])
            {
                if (shelves[place]?.Owner == owner)
                    shelves[place] = null;
            }
        }
    }

    /// <summary>The lesser one is dropped. Below 0 if nothing is lost with it.</summary>
    private static long Worth(Shelf? shelf) => shelf is null ? -2 : shelf.IsEmpty ? -1 : shelf.Since;

    private static int FirstOf(int hash) => hash & (Places - 1);

    private static int SecondOf(int hash) => (hash >>> 16) & (Places - 1);
}
