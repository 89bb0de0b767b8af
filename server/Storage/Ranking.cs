namespace Nightlore.Server;

/// <summary>A list in memory, sorted by value. SQLite would count thousands of entries for each rank.</summary>
internal sealed class Ranking
{
    private readonly Lock gate = new();
    private readonly List<Place> places = [];
    private readonly Dictionary<string, Place> byMember = [];

    /// <summary>Changes that come while the list is read for the first time.</summary>
    private List<(string Member, ListEntry? Entry, long Order)>? meanwhile = [];

    private long last;

    /// <summary>When somebody last asked for it, by the <see cref="System.Diagnostics.Stopwatch"/>.</summary>
    public long Used { get; set; }

    /// <param name="all">The highest first.</param>
    /// <param name="order">Number of the last change when they were read.</param>
    public void Begin(List<Place> all, long order)
    {
        lock (gate)
        {
            places.AddRange(all);
            foreach (var place in all)
                byMember.Add(place.Member, place);
            last = order;
            var later = meanwhile!.Where(x => x.Order > order).ToArray();
            meanwhile = null;
            foreach (var (member, entry, change) in later)
                Change(member, entry, change);
        }
    }

    public void Change(string member, ListEntry? entry, long order)
    {
        lock (gate)
        {
            if (meanwhile is not null)
            {
                meanwhile.Add((member, entry, order));
                return;
            }
            last = order;
            if (byMember.Remove(member, out var former))
                places.RemoveAt(CountAbove(former.Value, member));
            if (entry?.Value is not long value)
                return;
            var place = new Place(member, value, entry.Note);
            places.Insert(CountAbove(value, member), place);
            byMember.Add(member, place);
        }
    }

    /// <param name="order">Number of the last change in the transaction's snapshot.</param>
    /// <returns>Null if the list has changed since then.</returns>
    public List<Place>? Top(int count, long order)
    {
        lock (gate)
            return meanwhile is null && last <= order ? places.GetRange(0, Math.Min(count, places.Count)) : null;
    }

    /// <summary>Equal values are ordered by id.</summary>
    /// <returns>Null while the list is being read.</returns>
    public int? RankOf(long value, string member)
    {
        lock (gate)
            return meanwhile is null ? CountAbove(value, member) : null;
    }

    /// <summary>Entries nearest to a value, half of them at or above it.</summary>
    public List<Place>? Near(long value, int count)
    {
        lock (gate)
        {
            if (meanwhile is not null)
                return null;
            // It comes after every id.
            var below = CountAbove(value, "\uFFFF");
            var first = Math.Max(0, below - count);
            return places.GetRange(first, Math.Min(below + count, places.Count) - first);
        }
    }

    private int CountAbove(long value, string member)
    {
        var (from, to) = (0, places.Count);
        while (from < to)
        {
            var middle = (from + to) / 2;
            var place = places[middle];
            if (place.Value > value || place.Value == value && string.CompareOrdinal(place.Member, member) < 0)
                from = middle + 1;
            else
                to = middle;
        }
        return from;
    }
}
