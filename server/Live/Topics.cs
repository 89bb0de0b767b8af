using System.Collections.Concurrent;
using System.Text;
using System.Threading.Channels;
using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// Brings packets to whoever listens on a topic at that moment, in the order in which they were stored. Nothing is kept for later, nor are topics
/// on which nobody listens. Whoever loses a right hears nothing that was stored after that.
/// </summary>
internal sealed class Topics
{
    /// <summary>A listener that falls behind further than this is cut off and has to subscribe again.</summary>
    private const int MostWaiting = 1000;

    private readonly WorldFile file;
    private readonly Lock turn = new();
    private readonly Dictionary<string, HashSet<Subscription>> listeners = [];
    private readonly Dictionary<string, HashSet<Subscription>> subscriptions = [];
    private readonly ConcurrentQueue<Action> deliveries = [];
    private int waiting;

    /// <summary>Begins anywhere, so that a game doesn't take the packets of a restarted world for old ones.</summary>
    private long number = Random.Shared.NextInt64(1, long.MaxValue / 2);

    public Topics(WorldFile file)
    {
        this.file = file;
        file.Stored = Follow;
    }

    public int Count
    {
        get
        {
            lock (turn)
                return listeners.Count;
        }
    }

    public void Publish(string topic, StreamPacket packet) => Queue(() => Deliver(topic, packet));

    /// <returns>Nothing when the player listens on so many topics already.</returns>
    public Subscription? Subscribe(string topic, string uid, int most)
    {
        var subscription = new Subscription(this, topic, uid);
        lock (turn)
        {
            if (subscriptions.GetValueOrDefault(uid)?.Count >= most)
                return null;
            Add(listeners, topic, subscription);
            Add(subscriptions, uid, subscription);
        }
        return subscription;
    }

    private void Follow(WorldChanges changes)
    {
        if (changes.Packets.Count > 0 || Hearing.Concerned(changes).Any())
        {
            Queue(() =>
            {
                foreach (var uid in Hearing.Concerned(changes).Distinct())
                    CheckRights(uid);
                foreach (var (topic, packet) in changes.Packets)
                    Deliver(topic, packet);
            });
        }
    }

    /// <summary>One after the other, and never on the thread that stores: whoever comes first works for all who come meanwhile.</summary>
    private void Queue(Action delivery)
    {
        deliveries.Enqueue(delivery);
        if (Interlocked.Increment(ref waiting) == 1)
            ThreadPool.UnsafeQueueUserWorkItem(static x => x.GoOn(), this, preferLocal: false);
    }

    private void GoOn()
    {
        do
        {
            deliveries.TryDequeue(out var next);
            next!();
        }
        while (Interlocked.Decrement(ref waiting) > 0);
    }

    private void Deliver(string topic, StreamPacket packet)
    {
        Subscription[] all;
        lock (turn)
            all = listeners.TryGetValue(topic, out var found) ? [.. found] : [];
        if (all.Length == 0)
            return;
        var line = Write(new() { Bytes = CommonUtils.SerializeBinary(packet), Number = ++number });
        foreach (var listener in all)
            listener.Hear(line);
    }

    private void CheckRights(string uid)
    {
        Subscription[] mine;
        lock (turn)
            mine = subscriptions.TryGetValue(uid, out var found) ? [.. found] : [];
        if (mine.Length == 0)
            return;
        using var world = file.Open();
        foreach (var subscription in mine)
        {
            if (!Hearing.IsAllowed(uid, subscription.Topic, world))
                subscription.End("This room is closed to you.");
        }
    }

    private static void Add(Dictionary<string, HashSet<Subscription>> all, string key, Subscription subscription)
    {
        if (!all.TryGetValue(key, out var some))
            all.Add(key, some = []);
        some.Add(subscription);
    }

    private static void Remove(Dictionary<string, HashSet<Subscription>> all, string key, Subscription subscription)
    {
        if (all.TryGetValue(key, out var some) && some.Remove(subscription) && some.Count == 0)
            all.Remove(key);
    }

    internal static byte[] Write(LiveMessage message) => Encoding.UTF8.GetBytes(CommonUtils.Serialize(message) + "\n");

    public sealed class Subscription(Topics topics, string topic, string uid) : IDisposable
    {
        private readonly Channel<byte[]> lines = Channel.CreateBounded<byte[]>(MostWaiting);

        public string Topic { get; } = topic;

        /// <summary>As they are sent.</summary>
        public ChannelReader<byte[]> Lines => lines.Reader;

        public string EndedBecause { get; private set; } = "Too many messages are waiting.";

        public void Hear(byte[] line)
        {
            if (!lines.Writer.TryWrite(line))
                lines.Writer.TryComplete();
        }

        public void End(string because)
        {
            EndedBecause = because;
            Dispose();
            lines.Writer.TryComplete();
        }

        public void Dispose()
        {
            lock (topics.turn)
            {
                Remove(topics.listeners, Topic, this);
                Remove(topics.subscriptions, uid, this);
            }
        }
    }
}
