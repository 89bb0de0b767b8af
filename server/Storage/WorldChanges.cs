using Duskmere;

namespace Nightlore.Server;

/// <summary>The changes of a transaction, ready to be written, and what it has read.</summary>
/// <param name="Snapshot">Number of the last change in its snapshot.</param>
/// <param name="ReadSet">Slots in the <see cref="VersionTable"/> of all that it has read.</param>
/// <param name="FirstJob">When the first planned job is due; <see cref="long.MaxValue"/> if there is none.</param>
/// <param name="Packets">Messages to send after the commit.</param>
internal sealed record WorldChanges(
    long Snapshot, IReadOnlyList<int> ReadSet, IReadOnlyList<RecordChange> Records, ListChange[] Lists, IReadOnlyList<HistoryChange> Histories,
    IReadOnlyList<(string Topic, StreamPacket Packet)> Packets, RememberedCall? Call, long FirstJob)
{
    /// <summary>The slot that caused a conflict, if there was one.</summary>
    public int? Conflict { get; set; }
}

/// <param name="Json">Null deletes the record.</param>
/// <param name="Left">The object itself, for the next transaction that changes it.</param>
internal sealed record RecordChange(string Owner, string Kind, string Key, Utf8? Json, IPassedOn? Left = null);

/// <summary>
/// A large record that many transactions change in turn. Each gets the object that the last one has stored and needn't parse it,
/// so no reference to it may be kept.
/// </summary>
internal interface IPassedOn;

/// <param name="List">Null means all lists.</param>
/// <param name="Entry">Null removes the member.</param>
/// <param name="By">Added to the present value, instead of replacing it.</param>
/// <param name="Least">The least value after that.</param>
internal sealed record ListChange(string? List, string Member, ListEntry? Entry, long? By = null, long Least = long.MinValue)
{
    /// <param name="found">The entry before the change.</param>
    public ListChange After(ListEntry? found) =>
        By is { } by ? this with { Entry = found?.Value is long value ? found with { Value = Math.Max(Least, value + by) } : null } : this;
}

/// <param name="Entry">Null deletes the whole history.</param>
/// <param name="Since">Older entries are deleted...</param>
/// <param name="Days">...if there are entries of this many later days.</param>
internal sealed record HistoryChange(string History, string Key, byte[]? Entry, int Most, long At, long Since, int Days);

/// <summary>The answer, stored for repeated calls.</summary>
/// <param name="Player">The player, or the account, among whose answers it counts.</param>
internal sealed record RememberedCall(string Player, string Caller, string Id, byte[] Encrypted, long At);
