using Duskmere;

namespace Nightlore.Server;

/// <summary>Histories grow at their end, and any number of calls may add to one at once: none has to look at what is there.</summary>
public sealed partial class World
{
    private readonly List<HistoryChange> historyChanges = [];
    private readonly List<(string Topic, StreamPacket Packet)> packets = [];
    private readonly HashSet<(string Uid, string House)> mentions = [];

    /// <summary>Who is to hear of which house.</summary>
    internal IReadOnlyCollection<(string Uid, string House)> HousesMentioned => mentions;

    internal IReadOnlyList<(string Topic, StreamPacket Packet)> Packets => packets;

    /// <summary>Its latest entries, oldest first. What this transaction adds isn't among them yet.</summary>
    public List<byte[]> History(string history)
    {
        Rely(ChangeMarks.Of(history));
        return Reader.History(history);
    }

    /// <summary>With all its entries and with what is stored for them.</summary>
    public void ForgetHistory(string history)
    {
        historyChanges.RemoveAll(x => x.History == history);
        historyChanges.Add(new(history, "", null, 0, 0, 0, 0));
        DeleteAll(history);
    }

    /// <summary>The player hears of the house with the next answer: as it is then, or that it is no longer the player's.</summary>
    internal void MentionHouse(string uid, string house) => mentions.Add((uid, house));

    /// <param name="most">Older entries go, and with them what is stored under the history's name with the entry's key.</param>
    /// <param name="seconds">For which it is kept, if by then as many days have had entries: one clock that was far ahead must not take away all that was said.</param>
    internal void AddToHistory(string history, string key, byte[] entry, int most, long at, long seconds) =>
        historyChanges.Add(new(history, key, entry, most, at, at - seconds, (int)(seconds / Constants.SECONDS_IN_DAY)));

    internal void Publish(string topic, StreamPacket packet) => packets.Add((topic, packet));
}
