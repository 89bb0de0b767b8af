namespace Nightlore.Server;

/// <summary>
/// All records of one owner and the owner's entries in lists, in memory. Each commit updates them. A transaction finds only what was the same
/// when it began, and reads everything else from the file.
/// </summary>
/// <param name="since">Number of the last change when it was read.</param>
internal sealed class CachedOwner(string owner, long since)
{
    private const int MostRecords = 1000;
    private const int MostBytes = 1 << 20;

    /// <summary>Changes after which a bypassed owner is read again, because there may be room by then.</summary>
    private const int ChangesUntilReload = 10_000;

    /// <summary>For records that are being written.</summary>
    private const long Pending = long.MaxValue;

    private static readonly Record missing = new(null, 0);

    private readonly Lock gate = new();
    private readonly Dictionary<(string Kind, string Key), Record> records = [];
    private readonly Dictionary<string, (ListEntry? Entry, long Order)> entries = [];
    private Dictionary<Type, Derived>? derived;
    private long bytes;
    private long reloadAt = since + ChangesUntilReload;

    /// <param name="Json">Null if there is no such record.</param>
    /// <param name="Order">Number of the change that wrote it.</param>
    public sealed record Record(byte[]? Json, long Order)
    {
        private IPassedOn? left;

        /// <summary>The deserialized record, shared by all transactions that only read it.</summary>
        public object? Shared { get; set; }

        /// <summary>Number of the change that is being written.</summary>
        public long Awaited { get; init; }

        /// <summary>The object that the last transaction stored, for the next one that changes it.</summary>
        public IPassedOn? Left { init => left = value; }

        /// <returns>Null if another transaction has it, or there is none.</returns>
        public IPassedOn? TakeUp() => left is null ? null : Interlocked.Exchange(ref left, null);

        public void PutBack(IPassedOn record) => Volatile.Write(ref left, record);
    }

    private sealed record Derived(object Value, long Order);

    public string Owner => owner;
    public long Since => since;

    /// <summary>The owner has nothing. Perhaps there is no such owner.</summary>
    public bool IsEmpty
    {
        get
        {
            lock (gate)
                return !IsBypassed && records.Count == 0 && entries.Count == 0;
        }
    }

    /// <summary>The owner has too many records for the cache. They are read from the file.</summary>
    public bool IsBypassed { get; private set; }

    /// <summary>Returns true to one caller, who reads the owner's records again.</summary>
    /// <param name="now">The last change.</param>
    public bool ShouldReload(long now) =>
        IsBypassed && Volatile.Read(ref reloadAt) is var due && now > due && Interlocked.CompareExchange(ref reloadAt, now + ChangesUntilReload, due) == due;

    /// <summary>Adds a record while the owner is read from the file.</summary>
    /// <returns>Whether there is room for more.</returns>
    public bool Add(string kind, string key, byte[] json)
    {
        Put(kind, key, new(json, since));
        return !IsBypassed;
    }

    /// <summary>For an owner whose records change too often to be read.</summary>
    public static CachedOwner Bypassed(string owner, long since) => new(owner, since) { IsBypassed = true };

    public void Add(string list, ListEntry entry) => entries[list] = (entry, since);

    /// <param name="order">Number of the last change in the transaction's snapshot.</param>
    /// <returns>Null if it must be read from the file.</returns>
    public Record? Find(string kind, string key, long order)
    {
        lock (gate)
        {
            if (IsBypassed || order < since)
                return null;
            if (!records.TryGetValue((kind, key), out var record))
                return missing;
            return record.Order <= order ? record : null;
        }
    }

    /// <returns>Null if it must be read from the file.</returns>
    public List<(string Key, Record Record)>? FindAll(string kind, long order)
    {
        lock (gate)
        {
            if (IsBypassed || order < since)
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

    /// <returns>False if it must be read from the file.</returns>
    public bool TryFindIn(string list, long order, out ListEntry? entry)
    {
        lock (gate)
        {
            var isThere = entries.TryGetValue(list, out var found);
            entry = found.Entry;
            return !IsBypassed && order >= since && (!isThere || found.Order <= order);
        }
    }

    /// <summary>A result that was computed from all records of some kinds, if these haven't changed.</summary>
    public object? FindDerived(Type type, ReadOnlySpan<string> kinds, long order)
    {
        lock (gate)
            return derived?.GetValueOrDefault(type) is { } known && LastChangeOf(kinds) <= Math.Min(known.Order, order) ? known.Value : null;
    }

    public void KeepDerived(object value, long order)
    {
        lock (gate)
            (derived ??= [])[value.GetType()] = new(value, order);
    }

    /// <summary>Called before the change becomes visible in the file.</summary>
    public void Invalidate(string kind, string key, long change)
    {
        lock (gate)
            Put(kind, key, new(null, Pending) { Awaited = change });
    }

    public void Invalidate(string list)
    {
        lock (gate)
        {
            if (!IsBypassed)
                entries[list] = (null, Pending);
        }
    }

    /// <summary>Called after the commit.</summary>
    public void Update(string kind, string key, byte[]? json, long order, IPassedOn? left)
    {
        lock (gate)
        {
            // Of two changes in one commit, the later counts.
            if (records.GetValueOrDefault((kind, key)) is not { } before || before.Awaited <= order)
                Put(kind, key, new(json, order) { Left = left });
        }
    }

    public void Update(string list, ListEntry? entry, long order)
    {
        lock (gate)
        {
            if (!IsBypassed)
                entries[list] = (entry, order);
        }
    }

    private void Put(string kind, string key, Record record)
    {
        if (IsBypassed)
            return;
        bytes += (record.Json?.Length ?? 0) - (records.GetValueOrDefault((kind, key))?.Json?.Length ?? 0);
        records[(kind, key)] = record;
        if (records.Count <= MostRecords && bytes <= MostBytes)
            return;
        IsBypassed = true;
        records.Clear();
        entries.Clear();
        derived = null;
    }

    private long LastChangeOf(ReadOnlySpan<string> kinds)
    {
        if (IsBypassed)
            return Pending;
        var last = since;
        foreach (var (name, record) in records)
        {
            if (kinds.Contains(name.Kind))
                last = Math.Max(last, record.Order);
        }
        return last;
    }
}
