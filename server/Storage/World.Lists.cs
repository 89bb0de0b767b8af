namespace Nightlore.Server;

/// <summary>Lists by value, in which players are found and ranked.</summary>
public sealed partial class World
{
    /// <summary>In the order in which they happened; of two for one entry, the later counts.</summary>
    private readonly OrderedDictionary<(string? List, string Member), ListChange> listChanges = [];

    /// <summary>Members who have left all lists.</summary>
    private readonly HashSet<string> gone = [];
    private bool listsApplied;
    private bool jobsPlanned;

    public void Enter(string list, string member, long value, string? note = null) => Change(list, member, new(value, note));

    /// <summary>For lists that are searched for a text.</summary>
    public void Enter(string list, string member, string text) => Change(list, member, new(text, null));

    internal void EnterJob(string job, long at)
    {
        Enter(Job.List, job, at);
        jobsPlanned = true;
    }

    public void Leave(string list, string member) => Change(list, member, null);

    public void LeaveAllLists(string member)
    {
        foreach (var change in listChanges.Keys.Where(x => x.Member == member).ToArray())
            listChanges.Remove(change);
        listChanges[(null, member)] = new(null, member, null);
        gone.Add(member);
    }

    public long? ValueIn(string list, string member) => EntryOf(list, member)?.Value as long?;

    /// <summary>The highest first. Of equals, the one whose id comes first.</summary>
    public List<Place> Top(string list, int count) => Look(list).Top(list, count);

    /// <summary>The lowest that reach the value, lowest first.</summary>
    public List<Place> AtLeast(string list, long value, int count) => Look(list).Above(list, value, count);

    /// <summary>The highest below the value, highest first.</summary>
    public List<Place> Below(string list, long value, int count) => Look(list).Below(list, value, count);

    /// <summary>Those around a value, half of them at or above it, as they were when the transaction began: who only chooses needn't run again because somebody has moved.</summary>
    public List<Place> Near(string list, long value, int count) => [.. reader.Above(list, value, count / 2), .. reader.Below(list, value, count / 2)];

    /// <summary>From 1; nothing for somebody who isn't in the list. What this transaction has changed counts, what others change meanwhile doesn't.</summary>
    public int? RankIn(string list, string member) => ValueIn(list, member) is { } value ? RankWith(list, member, value) : null;

    /// <summary>Where somebody with this value stands, or would stand.</summary>
    public int RankWith(string list, string member, long value)
    {
        var above = reader.CountAbove(list, value, member);
        foreach (var change in listChanges.Values.Where(x => x.List == list || x.List is null))
        {
            // Of somebody who has left all lists and come back, the former entry counts once.
            above -= (change.List is null || !gone.Contains(change.Member)) && IsAbove(reader.EntryOf(list, change.Member)) ? 1 : 0;
            above += change.List is not null && IsAbove(change.Entry) ? 1 : 0;

            bool IsAbove(ListEntry? entry) => entry?.Value is long other && (other > value || other == value && string.CompareOrdinal(change.Member, member) < 0);
        }
        return above + 1;
    }

    public int CountIn(string list) => Look(list).CountAbove(list, long.MinValue, "");

    public List<string> WithText(string list, string text) => Look(list).MembersWith(list, text);

    private ListEntry? EntryOf(string list, string member)
    {
        if (listChanges.TryGetValue((list, member), out var change))
            return change.Entry;
        if (gone.Contains(member))
            return null;
        basis.Add(ChangeMarks.Of(list, member));
        return reader.EntryOf(list, member);
    }

    /// <summary>What stays as it is costs nobody anything.</summary>
    private void Change(string list, string member, ListEntry? entry)
    {
        if (EntryOf(list, member) != entry)
            listChanges[(list, member)] = new(list, member, entry);
    }

    /// <summary>A list is read as the file has it, so what this transaction has changed in it must be there already.</summary>
    /// <exception cref="AloneException">Beside others, nothing can be there before the end.</exception>
    private WorldReader Look(string list)
    {
        basis.Add(ChangeMarks.Of(list));
        if (!listChanges.Values.Any(x => x.List == list || x.List is null))
            return reader;
        if (!isAlone)
            throw new AloneException();
        file.ApplyAlone(listChanges.Values);
        listChanges.Clear();
        gone.Clear();
        listsApplied = true;
        return reader;
    }
}

/// <summary>Somebody's entry in a list.</summary>
/// <param name="Note">What the list says beside the value.</param>
public sealed record Place(string Member, long Value, string? Note);

/// <summary>The transaction must run again, and alone.</summary>
internal sealed class AloneException : Exception;
