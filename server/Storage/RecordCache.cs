namespace Nightlore.Server;

/// <summary>
/// The records that were read last, as they lie in the file, so that few questions reach it. One place for each mark: a record that comes to the same
/// place as another one takes it over. A record is good for whoever began after it was read, while its mark says that it wasn't changed since.
/// </summary>
internal sealed class RecordCache(ChangeMarks marks)
{
    private const int Places = 1 << 14;

    private readonly Record?[] records = new Record?[Places];

    /// <param name="Json">Nothing where there is no such record.</param>
    /// <param name="Order">Of the last change when it was read.</param>
    private sealed record Record(string Owner, string Kind, string Key, byte[]? Json, long Order);

    /// <param name="oldest">What was read before may have been changed by another program.</param>
    public bool TryGet(int mark, string owner, string kind, string key, long order, long oldest, out byte[]? json)
    {
        var record = Volatile.Read(ref records[mark % Places]);
        var isGood = record is not null && record.Order <= order && record.Order >= oldest && !marks.HasChangedSince(record.Order, mark)
            && record.Key == key && record.Owner == owner && record.Kind == kind;
        json = isGood ? record!.Json : null;
        return isGood;
    }

    public void Keep(int mark, string owner, string kind, string key, long order, byte[]? json) => Volatile.Write(ref records[mark % Places], new(owner, kind, key, json, order));
}
