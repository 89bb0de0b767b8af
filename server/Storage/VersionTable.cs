namespace Nightlore.Server;

/// <summary>
/// The version of every record, list and owner: the number of its last change. Conflicts are found by it. Versions are hashed to a fixed
/// number of slots. Two may share one: that can cause a needless conflict, but never hides one. The writer sets them before a change becomes visible.
/// </summary>
/// <param name="first">The last change at the start.</param>
/// <param name="isForMany">More slots for a server with thousands of players, who would have too many needless conflicts otherwise.</param>
internal sealed class VersionTable(long first, bool isForMany)
{
    private const int Slots = 1 << 22;
    private const int SlotsForFew = 1 << 18;

    /// <summary>Numbers of changes, counted from <c>first</c>.</summary>
    private readonly uint[] versions = new uint[isForMany ? Slots : SlotsForFew];

    public static int SlotOf(params ReadOnlySpan<string> names)
    {
        var hash = new HashCode();
        foreach (var name in names)
            hash.Add(name);
        return hash.ToHashCode() & (Slots - 1);
    }

    public void Set(int slot, long order) => Volatile.Write(ref versions[slot % versions.Length], (uint)(order - first));

    public bool HasChangedSince(long order, int slot) => first + Volatile.Read(ref versions[slot % versions.Length]) > order;

    /// <returns>A slot that has changed, or null.</returns>
    public int? FindChangedSince(long order, IReadOnlyList<int> slots)
    {
        for (var i = 0; i < slots.Count; i++)
        {
            if (HasChangedSince(order, slots[i]))
                return slots[i];
        }
        return null;
    }
}
