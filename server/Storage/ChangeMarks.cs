namespace Nightlore.Server;

/// <summary>
/// Remembers when anything was changed last, by a mark that different things may share: that costs a transaction a second run at times, and never
/// lets one through that relies on what is no longer so. Only whoever has the turn to write uses it.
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

    public void Set(int mark, long order) => changed[mark] = order;

    public bool HaveChangedSince(long order, IReadOnlyList<int> marks)
    {
        for (var i = 0; i < marks.Count; i++)
        {
            if (changed[marks[i]] > order)
                return true;
        }
        return false;
    }
}
