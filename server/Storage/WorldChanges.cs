using Duskmere;

namespace Nightlore.Server;

/// <summary>All that a transaction wants to store, ready to be written, and what it relies on.</summary>
/// <param name="Seen">The last change before it began.</param>
/// <param name="Basis">Marks of all that it has read.</param>
/// <param name="FirstJob">When the first of the jobs is due that it plans; the end of time if it plans none.</param>
/// <param name="Packets">Go out in the order in which changes are stored.</param>
internal sealed record WorldChanges(
    long Seen, IReadOnlyList<int> Basis, IReadOnlyList<ThingChange> Things, ListChange[] Lists, IReadOnlyList<HistoryChange> Histories,
    IReadOnlyList<(string Topic, StreamPacket Packet)> Packets, RememberedCall? Call, long FirstJob)
{
    /// <summary>The mark at which somebody else was faster, if the changes couldn't be written.</summary>
    public int? Contested { get; set; }
}

/// <param name="Json">Nothing deletes it.</param>
/// <param name="Left">The same, for whoever changes it next.</param>
internal sealed record ThingChange(string Owner, string Kind, string Key, Utf8? Json, IPassedOn? Left = null);

/// <summary>
/// A large record that many change, one after the other. Each takes up the very object that the last one has stored, and needn't read it anew. So nobody keeps anything of it for later.
/// </summary>
internal interface IPassedOn;

/// <param name="List">Nothing means all lists.</param>
/// <param name="Entry">Nothing takes the member out.</param>
/// <param name="By">By how much the value rises or falls, whatever it is by then.</param>
/// <param name="Least">It doesn't fall below.</param>
internal sealed record ListChange(string? List, string Member, ListEntry? Entry, long? By = null, long Least = long.MinValue)
{
    /// <param name="found">What is in the list before.</param>
    public ListChange After(ListEntry? found) => By is { } by ? this with { Entry = found?.Value is long value ? found with { Value = Math.Max(Least, value + by) } : null } : this;
}

/// <param name="Entry">Nothing forgets the whole history.</param>
/// <param name="Since">Older ones go...</param>
/// <param name="Days">...once entries of so many later days stand there.</param>
internal sealed record HistoryChange(string History, string Key, byte[]? Entry, int Most, long At, long Since, int Days);

/// <summary>The answer to keep for repetitions.</summary>
internal sealed record RememberedCall(string Caller, string Id, byte[] Sealed, long At);
