namespace Nightlore.Server;

/// <summary>
/// Remembers when anything was changed last, by a mark that different things may share: that costs a transaction a second run at times, and never
/// lets one through that relies on what is no longer so. Whoever has the turn to write sets it, before the change can be seen.
/// </summary>
internal sealed class ChangeMarks
{
    private const int Places = 1 << 18;

    private readonly long[] changed = new long[Places];

    public static int Of(params ReadOnlySpan<string> names)
    {
        var hash = new HashCode();
        foreach (var name in names)
            hash.Add(name);
        return hash.ToHashCode() & (Places - 1);
    }

    public void Set(int mark, long order) => Volatile.Write(ref changed[mark], order);

    public bool HasChangedSince(long order, int mark) => Volatile.Read(ref changed[mark]) > order;

    /// <returns>One that has, if there is any.</returns>
    public int? FindChangedSince(long order, IReadOnlyList<int> marks)
    {
        for (var i = 0; i < marks.Count; i++)
        {
            if (HasChangedSince(order, marks[i]))
                return marks[i];
        }
        return null;
    }
}
