namespace Nightlore.Server;

/// <summary>Lists by value, in which players are found and ranked.</summary>
public sealed partial class World
{
    /// <summary>In the order in which they happened; of two for one entry, the later counts.</summary>
    private readonly OrderedDictionary<(string? List, string Member), ListChange> listChanges = [];

    /// <summary>Members who have left all lists.</summary>
    private readonly HashSet<string> gone = [];
    private readonly Dictionary<string, List<Place>> surveys = [];
    private long firstJob = long.MaxValue;

    public void Enter(string list, string member, long value, string? note = null) => Change(list, member, new(value, note));

    /// <summary>For lists that are searched for a text.</summary>
    public void Enter(string list, string member, string text) => Change(list, member, new(text, null));

    /// <summary>Of something that is new. Nobody has to look for a former entry.</summary>
    internal void EnterNew(string list, string member, long value) => listChanges[(list, member)] = new(list, member, new(value, null));

    /// <summary>
    /// Adds to a value, or takes from it. Many may do so with the same one at a time, and none has to run again for that: what this transaction sees there is only about right.
    /// </summary>
    /// <param name="least">It doesn't fall below.</param>
    /// <returns>Nothing has happened to somebody who isn't in the list.</returns>
    public bool Shift(string list, string member, long by, long least)
    {
        if (Glance(() => ValueIn(list, member)) is not { } value)
            return false;
        var entry = new ListEntry(Math.Max(least, value + by), null);
        if (listChanges.ContainsKey((list, member)))
            Change(list, member, entry);
        else
            listChanges[(list, member)] = new(list, member, entry, by, least);
        return true;
    }

    /// <summary>Whoever plans the same at the same time needn't run again.</summary>
    internal void EnterJob(string job, long at)
    {
        listChanges[(Job.List, job)] = new(Job.List, job, new(at, null));
        firstJob = Math.Min(firstJob, at);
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
    public List<Place> Top(string list, int count) => Look(list, count, x => Memory?.FindTop(list, x, Order) ?? Reader.Top(list, x), static _ => true, isHighestFirst: true);

    /// <summary>The lowest that reach the value, lowest first.</summary>
    public List<Place> AtLeast(string list, long value, int count) => Look(list, count, x => Reader.Above(list, value, x), x => x >= value, isHighestFirst: false);

    /// <summary>The highest below the value, highest first.</summary>
    public List<Place> Below(string list, long value, int count) => Look(list, count, x => Reader.Below(list, value, x), x => x < value, isHighestFirst: true);

    /// <summary>The highest first, as they were when the transaction began: who goes through a long list needn't run again because somebody has moved.</summary>
    public IReadOnlyList<Place> Survey(string list)
    {
        if (!surveys.TryGetValue(list, out var all))
            surveys.Add(list, all = Memory?.FindTop(list, int.MaxValue, Order) ?? Reader.Top(list, int.MaxValue));
        return all;
    }

    /// <summary>Those around a value, half of them at or above it, as they were when the transaction began: who only chooses needn't run again because somebody has moved.</summary>
    public List<Place> Near(string list, long value, int count) => Memory?.FindRanking(list)?.Near(value, count / 2) ?? Reader.Near(list, value, count / 2);

    /// <summary>From 1; nothing for somebody who isn't in the list. What this transaction has changed counts, what others change meanwhile doesn't.</summary>
    public int? RankIn(string list, string member) => ValueIn(list, member) is { } value ? RankWith(list, member, value) : null;

    /// <summary>Where somebody with this value stands, or would stand.</summary>
    public int RankWith(string list, string member, long value)
    {
        var above = Memory?.FindRanking(list)?.RankOf(value, member) ?? Reader.CountAbove(list, value, member);
        foreach (var change in listChanges.Values.Where(x => x.List == list || x.List is null))
        {
            // Of somebody who has left all lists and come back, the former entry counts once.
            above -= (change.List is null || !gone.Contains(change.Member)) && IsAbove(Look(list, change.Member)) ? 1 : 0;
            above += change.List is not null && IsAbove(change.Entry) ? 1 : 0;

            bool IsAbove(ListEntry? entry) => entry?.Value is long other && (other > value || other == value && string.CompareOrdinal(change.Member, member) < 0);
        }
        return above + 1;
    }

    public int CountIn(string list)
    {
        Rely(ChangeMarks.Of(list));
        return Reader.CountAbove(list, long.MinValue, "") + OwnChangesIn(list).Sum(x => (x.Value is null ? 0 : 1) - (Look(list, x.Key) is null ? 0 : 1));
    }

    public List<string> WithText(string list, string text)
    {
        Rely(ChangeMarks.Of(list));
        var own = OwnChangesIn(list);
        return [.. Reader.MembersWith(list, text).Where(x => !own.ContainsKey(x)), .. own.Where(x => x.Value?.Value as string == text).Select(static x => x.Key)];
    }

    private ListEntry? EntryOf(string list, string member)
    {
        if (listChanges.TryGetValue((list, member), out var change))
            return change.Entry;
        if (gone.Contains(member))
            return null;
        Rely(ChangeMarks.Of(list, member));
        return Look(list, member);
    }

    /// <summary>As it lies in the file. Thousands of jobs have one place each, and nothing else.</summary>
    private ListEntry? Look(string list, string member) =>
        list != Job.List && ShelfOf(member)?.TryFindIn(list, Order, out var entry) == true ? entry : Reader.EntryOf(list, member);

    /// <summary>What stays as it is costs nobody anything.</summary>
    private void Change(string list, string member, ListEntry? entry)
    {
        if (EntryOf(list, member) == entry)
            return;
        listChanges[(list, member)] = listChanges.GetValueOrDefault((list, member)) is { By: { } by, Entry.Value: long shifted } shift && entry?.Value is long value
            ? shift with { Entry = entry, By = by + value - shifted }
            : new(list, member, entry);
    }

    /// <summary>As the file has it, with what this transaction has changed.</summary>
    private List<Place> Look(string list, int count, Func<int, List<Place>> read, Func<long, bool> fits, bool isHighestFirst)
    {
        Rely(ChangeMarks.Of(list));
        var own = OwnChangesIn(list);
        if (own.Count == 0)
            return read(count);
        var all = read((int)Math.Min(int.MaxValue, (long)count + own.Count)).Where(x => !own.ContainsKey(x.Member))
            .Concat(own.Where(x => x.Value?.Value is long value && fits(value)).Select(static x => new Place(x.Key, (long)x.Value!.Value, x.Value.Note)));
        return [.. (isHighestFirst ? all.OrderByDescending(static x => x.Value) : all.OrderBy(static x => x.Value)).ThenBy(static x => x.Member, StringComparer.Ordinal).Take(count)];
    }

    /// <summary>Nothing in place of who is no longer in the list.</summary>
    private Dictionary<string, ListEntry?> OwnChangesIn(string list)
    {
        var own = new Dictionary<string, ListEntry?>();
        foreach (var change in listChanges.Values)
        {
            if (change.List == list || change.List is null)
                own[change.Member] = change.Entry;
        }
        return own;
    }
}

/// <summary>Somebody's entry in a list.</summary>
/// <param name="Note">What the list says beside the value.</param>
public sealed record Place(string Member, long Value, string? Note);
