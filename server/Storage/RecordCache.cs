namespace Nightlore.Server;

/// <summary>
/// The records that were read last, as they lie in the file, so that few questions reach it. One place for each mark: a record that comes to the same
/// place as another one takes it over. A record is good for whoever began after it was read, while its mark says that it wasn't changed since.
/// </summary>
internal sealed class RecordCache(ChangeMarks marks)
{
    private const int Places = 1 << 16;

    private readonly Record?[] records = new Record?[Places];
    private readonly Derived?[] derived = new Derived?[Places];

    private sealed record Derived(string Owner, object Value, long Order);

    /// <param name="Json">Nothing where there is no such record.</param>
    /// <param name="Order">Of the last change when it was read.</param>
    public sealed record Record(string Owner, string Kind, string Key, byte[]? Json, long Order)
    {
        /// <summary>What stands in it, for all who only look at it.</summary>
        public object? Shared { get; set; }
    }

    /// <param name="oldest">What was read before may have been changed by another program.</param>
    public Record? Find(int mark, string owner, string kind, string key, long order, long oldest)
    {
        var record = Volatile.Read(ref records[mark % Places]);
        var isGood = record is not null && record.Order <= order && record.Order >= oldest && !marks.HasChangedSince(record.Order, mark)
            && record.Key == key && record.Owner == owner && record.Kind == kind;
        return isGood ? record : null;
    }

    public object? FindDerived(int[] basis, string owner, Type type, long order, long oldest)
    {
        var known = Volatile.Read(ref derived[basis[0] % Places]);
        return known is not null && known.Order <= order && known.Order >= oldest && marks.FindChangedSince(known.Order, basis) is null && known.Owner == owner && known.Value.GetType() == type
            ? known.Value
            : null;
    }

    public void KeepDerived(int[] basis, string owner, object value, long order) => Volatile.Write(ref derived[basis[0] % Places], new(owner, value, order));

    public Record Keep(int mark, string owner, string kind, string key, long order, byte[]? json)
    {
        var record = new Record(owner, kind, key, json, order);
        Volatile.Write(ref records[mark % Places], record);
        return record;
    }
}
