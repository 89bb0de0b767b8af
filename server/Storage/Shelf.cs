namespace Nightlore.Server;

/// <summary>
/// All that lies in the file under one owner, and where the owner stands in lists. Whoever writes keeps it in step: what is being written can't be found here
/// until it is stored. A transaction finds what was the same when it began; for anything else it asks the file.
/// </summary>
/// <param name="since">The last change when it was read.</param>
internal sealed class Shelf(string owner, long since)
{
    private const int MostThings = 1000;
    private const int MostBytes = 1 << 20;

    /// <summary>By then, there may be room on a shelf that was full.</summary>
    private const int ChangesUntilNextTry = 10_000;

    /// <summary>Of what is just being written.</summary>
    private const long NotYet = long.MaxValue;

    private static readonly Record missing = new(null, 0);

    private readonly Lock turn = new();
    private readonly Dictionary<(string Kind, string Key), Record> records = [];
    private readonly Dictionary<string, (ListEntry? Entry, long Order)> places = [];
    private Dictionary<Type, Derived>? derived;
    private long bytes;
    private long nextTry = since + ChangesUntilNextTry;

    /// <param name="Json">Nothing where there is no such record.</param>
    /// <param name="Order">Of the change after which it was so.</param>
    public sealed record Record(byte[]? Json, long Order)
    {
        private IPassedOn? left;

        /// <summary>What stands in it, for all who only look at it.</summary>
        public object? Shared { get; set; }

        /// <summary>The change that is just being written.</summary>
        public long Awaited { get; init; }

        /// <summary>By whoever has changed it.</summary>
        public IPassedOn? Left { init => left = value; }

        /// <returns>Nothing if somebody else has it, or nobody has left it.</returns>
        public IPassedOn? TakeUp() => left is null ? null : Interlocked.Exchange(ref left, null);

        public void PutBack(IPassedOn thing) => Volatile.Write(ref left, thing);
    }

    private sealed record Derived(object Value, long Order);

    public string Owner => owner;
    public long Since => since;

    /// <summary>There is too much of it to be kept here: all of it is looked up in the file.</summary>
    public bool IsFull { get; private set; }

    /// <summary>Says so to one of all who ask: that one reads it anew, and the others go on without it.</summary>
    /// <param name="now">The last change.</param>
    public bool IsWorthATry(long now) =>
        IsFull && Volatile.Read(ref nextTry) is var due && now > due && Interlocked.CompareExchange(ref nextTry, now + ChangesUntilNextTry, due) == due;

    /// <summary>While it is read from the file.</summary>
    /// <returns>Whether there is room for more.</returns>
    public bool Add(string kind, string key, byte[] json)
    {
        Put(kind, key, new(json, since));
        return !IsFull;
    }

    /// <summary>Of an owner whose things change all the time: before they are read, they are others.</summary>
    public static Shelf Closed(string owner, long since) => new(owner, since) { IsFull = true };

    public void Add(string list, ListEntry entry) => places[list] = (entry, since);

    /// <param name="order">Of the last change when the transaction began.</param>
    /// <returns>Nothing if the file must be asked.</returns>
    public Record? Find(string kind, string key, long order)
    {
        lock (turn)
        {
            if (IsFull || order < since)
                return null;
            if (!records.TryGetValue((kind, key), out var record))
                return missing;
            return record.Order <= order ? record : null;
        }
    }

    /// <returns>Nothing if the file must be asked.</returns>
    public List<(string Key, Record Record)>? FindAll(string kind, long order)
    {
        lock (turn)
        {
            if (IsFull || order < since)
                return null;
            var all = new List<(string, Record)>();
            foreach (var (name, record) in records)
            {
                if (name.Kind != kind)
                    continue;
                if (record.Order > order)
                    return null;
                if (record.Json is not null)
                    all.Add((name.Key, record));
            }
            return all;
        }
    }

    /// <returns>Whether it is known.</returns>
    public bool TryFindIn(string list, long order, out ListEntry? entry)
    {
        lock (turn)
        {
            var isThere = places.TryGetValue(list, out var place);
            entry = place.Entry;
            return !IsFull && order >= since && (!isThere || place.Order <= order);
        }
    }

    /// <summary>What was worked out from all things of some kinds, if they are still the same.</summary>
    public object? FindDerived(Type type, ReadOnlySpan<string> kinds, long order)
    {
        lock (turn)
            return derived?.GetValueOrDefault(type) is { } known && LastChangeOf(kinds) <= Math.Min(known.Order, order) ? known.Value : null;
    }

    public void KeepDerived(object value, long order)
    {
        lock (turn)
            (derived ??= [])[value.GetType()] = new(value, order);
    }

    /// <summary>Before it can be seen in the file.</summary>
    public void Expect(string kind, string key, long change)
    {
        lock (turn)
            Put(kind, key, new(null, NotYet) { Awaited = change });
    }

    public void Expect(string list)
    {
        lock (turn)
        {
            if (!IsFull)
                places[list] = (null, NotYet);
        }
    }

    /// <summary>Once it is stored.</summary>
    public void Change(string kind, string key, byte[]? json, long order, IPassedOn? left)
    {
        lock (turn)
        {
            // Of two that were written together, the later one counts.
            if (records.GetValueOrDefault((kind, key)) is not { } before || before.Awaited <= order)
                Put(kind, key, new(json, order) { Left = left });
        }
    }

    public void Change(string list, ListEntry? entry, long order)
    {
        lock (turn)
        {
            if (!IsFull)
                places[list] = (entry, order);
        }
    }

    private void Put(string kind, string key, Record record)
    {
        if (IsFull)
            return;
        bytes += (record.Json?.Length ?? 0) - (records.GetValueOrDefault((kind, key))?.Json?.Length ?? 0);
        records[(kind, key)] = record;
        if (records.Count <= MostThings && bytes <= MostBytes)
            return;
        IsFull = true;
        records.Clear();
        places.Clear();
        derived = null;
    }

    private long LastChangeOf(ReadOnlySpan<string> kinds)
    {
        if (IsFull)
            return NotYet;
        var last = since;
        foreach (var (name, record) in records)
        {
            if (kinds.Contains(name.Kind))
                last = Math.Max(last, record.Order);
        }
        return last;
    }
}
