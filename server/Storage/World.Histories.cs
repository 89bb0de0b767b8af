using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// Histories: lists of entries that only grow at the end. Adding one reads nothing, so any number of calls can do it at once without a conflict.
/// </summary>
public sealed partial class World
{
    private readonly List<HistoryChange> historyChanges = [];
    private readonly List<(string Topic, StreamPacket Packet)> packets = [];
    private readonly HashSet<(string Uid, string House)> mentions = [];

    /// <summary>Players whose answers will contain a house.</summary>
    internal IReadOnlyCollection<(string Uid, string House)> HousesMentioned => mentions;

    internal IReadOnlyList<(string Topic, StreamPacket Packet)> Packets => packets;

    /// <summary>The latest entries, oldest first, without those that this transaction adds.</summary>
    public List<byte[]> History(string history)
    {
        Track(VersionTable.SlotOf(history));
        return Reader.History(history);
    }

    /// <summary>Deletes a history with all its entries and their records.</summary>
    public void ForgetHistory(string history)
    {
        historyChanges.RemoveAll(x => x.History == history);
        historyChanges.Add(new(history, "", null, 0, 0, 0, 0));
        DeleteAll(history);
    }

    /// <summary>Adds the house to the player's next answer, or tells the game that the player has left it.</summary>
    internal void MentionHouse(string uid, string house) => mentions.Add((uid, house));

    /// <param name="most">The greatest number of entries. Older ones are deleted, with the records that are stored under the history's name with their
    /// key.</param>
    /// <param name="seconds">How long an entry is kept. It stays longer until there are entries of as many later days,
    /// so that a clock that was once far ahead deletes nothing.</param>
    internal void AddToHistory(string history, string key, byte[] entry, int most, long at, long seconds) =>
        historyChanges.Add(new(history, key, entry, most, at, at - seconds, (int)(seconds / Constants.SECONDS_IN_DAY)));

    internal void Publish(string topic, StreamPacket packet) => packets.Add((topic, packet));
}
