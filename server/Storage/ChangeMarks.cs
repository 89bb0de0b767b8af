namespace Nightlore.Server;

/// <summary>
/// Remembers when anything was changed last, by a mark that different things may share: that costs a transaction a second run at times, and never
/// lets one through that relies on what is no longer so. Whoever has the turn to write sets it, before the change can be seen.
/// </summary>
/// <param name="first">The last change before anybody sets a mark.</param>
/// <param name="isForMany">Thousands who play would share marks all the time, and run again and again: they have more of them.</param>
internal sealed class ChangeMarks(long first, bool isForMany)
{
    private const int Places = 1 << 22;
    private const int PlacesForFew = 1 << 18;

    /// <summary>As the number of changes since the first one.</summary>
    private readonly uint[] changed = new uint[isForMany ? Places : PlacesForFew];

    public static int Of(params ReadOnlySpan<string> names)
    {
        var hash = new HashCode();
        foreach (var name in names)
            hash.Add(name);
        return hash.ToHashCode() & (Places - 1);
    }

    public void Set(int mark, long order) => Volatile.Write(ref changed[mark % changed.Length], (uint)(order - first));

    public bool HasChangedSince(long order, int mark) => first + Volatile.Read(ref changed[mark % changed.Length]) > order;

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
