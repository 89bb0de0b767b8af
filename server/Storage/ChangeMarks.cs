namespace Nightlore.Server;

/// <summary>
/// The last change of every record, list and owner, to find conflicts. They are hashed to a fixed number of marks. Two may share one: that can cause
/// a needless conflict, but never hides one. The writer sets the marks before a change becomes visible.
/// </summary>
/// <param name="first">The last change at the start.</param>
/// <param name="isForMany">More marks for a server with thousands of players, who would have too many needless conflicts otherwise.</param>
internal sealed class ChangeMarks(long first, bool isForMany)
{
    private const int Places = 1 << 22;
    private const int PlacesForFew = 1 << 18;

    /// <summary>Numbers of changes, counted from <c>first</c>.</summary>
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

    /// <returns>A mark that has changed, or null.</returns>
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
