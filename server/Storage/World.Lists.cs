namespace Nightlore.Server;

/// <summary>Lists by value, in which players are found and ranked. They change at once, and stay so when the transaction is stored.</summary>
public sealed partial class World
{
    private bool listsChanged;
    private bool jobsPlanned;

    public void Enter(string list, string member, long value, string? note = null)
    {
        file.Enter(list, member, value, note);
        listsChanged = true;
    }

    /// <summary>For lists that are searched for a text.</summary>
    public void Enter(string list, string member, string text)
    {
        file.Enter(list, member, text, null);
        listsChanged = true;
    }

    internal void EnterJob(string job, long at)
    {
        Enter(Job.List, job, at);
        jobsPlanned = true;
    }

    public void Leave(string list, string member)
    {
        file.Leave(list, member);
        listsChanged = true;
    }

    public void LeaveAllLists(string member)
    {
        file.LeaveAll(member);
        listsChanged = true;
    }

    public long? ValueIn(string list, string member) => file.ValueOf(list, member);

    /// <summary>The highest first. Of equals, the one whose id comes first.</summary>
    public List<Place> Top(string list, int count) => file.Top(list, count);

    /// <summary>The lowest that reach the value, lowest first.</summary>
    public List<Place> AtLeast(string list, long value, int count) => file.Above(list, value, count);

    /// <summary>The highest below the value, highest first.</summary>
    public List<Place> Below(string list, long value, int count) => file.Below(list, value, count);

    /// <summary>From 1; nothing for somebody who isn't in the list.</summary>
    public int? RankIn(string list, string member) => ValueIn(list, member) is { } value ? file.CountAbove(list, value, member) + 1 : null;

    public int CountIn(string list) => file.CountAbove(list, long.MinValue, "");

    public List<string> WithText(string list, string text) => file.MembersWith(list, text);
}

/// <summary>Somebody's entry in a list.</summary>
/// <param name="Note">What the list says beside the value.</param>
public sealed record Place(string Member, long Value, string? Note);
