namespace Nightlore.Server;

/// <summary>
/// The shelves of those who were asked for last, so that few questions reach the file. Each owner has two places to go to: where others are on both, one of them makes room.
/// </summary>
internal sealed class RecordCache(ChangeMarks marks)
{
    private const int Places = 1 << 16;

    private readonly Shelf?[] shelves = new Shelf?[Places];

    /// <summary>Nobody puts up an old shelf while what lies on it is being changed.</summary>
    private readonly Lock turn = new();

    /// <param name="oldest">What was read before may have been changed by another program.</param>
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

    /// <summary>For everybody, if it still is as it was read. Otherwise its things are looked up in the file for a while.</summary>
    public void Keep(Shelf shelf)
    {
        lock (turn)
        {
            if (marks.HasChangedSince(shelf.Since, ChangeMarks.Of(shelf.Owner)))
            {
                // Somebody else was faster.
                if (Find(shelf.Owner) is { IsFull: false })
                    return;
                shelf = Shelf.Closed(shelf.Owner, shelf.Since);
            }
            // There is never an old one behind the new one.
            Drop(shelf.Owner);
            var hash = string.GetHashCode(shelf.Owner);
            var (first, second) = (FirstOf(hash), SecondOf(hash));
            Volatile.Write(ref shelves[shelves[first] is null || shelves[second]?.Since > shelves[first]!.Since ? first : second], shelf);
        }
    }

    /// <summary>For the one who writes, after the owner's mark is set.</summary>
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

    private static int FirstOf(int hash) => hash & (Places - 1);

    private static int SecondOf(int hash) => (hash >>> 16) & (Places - 1);
}
