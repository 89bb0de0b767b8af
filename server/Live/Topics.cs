using System.Collections.Concurrent;
using System.Text;
using System.Threading.Channels;
using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// Sends packets to all who listen to a topic at that moment, in the order of the commits. Nothing is kept for later. Players who lose the right to a topic
/// hear nothing that was stored after that.
/// </summary>
internal sealed class Topics
{
    private readonly WorldFile file;
    private readonly Action<string> log;
    private readonly Lock turn = new();
    private readonly Dictionary<string, HashSet<Listener>> byTopic = [];

    /// <summary>The oldest connection first.</summary>
    private readonly Dictionary<string, List<Listener>> byPlayer = [];
    private readonly ConcurrentQueue<Action> deliveries = [];
    private int waiting;

    /// <summary>Begins with a random number, so that a game doesn't take the packets of a restarted server for old ones.</summary>
    private long number = Random.Shared.NextInt64(1, long.MaxValue / 2);

    public Topics(WorldFile file, Action<string>? log = null)
    {
        (this.file, this.log) = (file, log ?? (static _ => { }));
        file.Flushed = Follow;
    }

    public int Count
    {
        get
        {
            lock (turn)
                return byTopic.Count;
        }
    }

    public void Publish(string topic, StreamPacket packet) => Queue(() => Deliver(topic, packet));

    /// <param name="most">With more connections, the player's oldest one ends: a device that holds many of them keeps no other one out.</param>
    /// <param name="isKnown">Whether the connection's token is still valid.</param>
    /// <returns>Null if the player has a connection with this name.</returns>
    public Listener? Connect(string uid, string connection, int most, Func<World, bool> isKnown)
    {
        var listener = new Listener(this, uid, connection, isKnown);
        Listener? oldest = null;
        lock (turn)
        {
            if (!byPlayer.TryGetValue(uid, out var mine))
                byPlayer.Add(uid, mine = []);
            if (mine.Exists(x => x.Connection == connection))
                return null;
            mine.Add(listener);
            // Taken out at once: a second connection of the same moment ends the next one.
            if (mine.Count > most)
                (oldest = mine[0]).Dispose();
        }
        oldest?.End();
        return listener;
    }

    public Listener? Find(string uid, string connection)
    {
        lock (turn)
            return byPlayer.GetValueOrDefault(uid)?.FirstOrDefault(x => x.Connection == connection);
    }

    private void Follow(WorldChanges changes)
    {
        if (changes.Packets.Count > 0 || TopicRights.Concerned(changes).Any())
        {
            Queue(() =>
            {
                foreach (var uid in TopicRights.Concerned(changes).Distinct())
                    CheckRights(uid);
                foreach (var (topic, packet) in changes.Packets)
                    Deliver(topic, packet);
            });
        }
    }

    /// <summary>Deliveries run one after the other, but not on the thread that commits. Whoever runs one also runs those that come meanwhile.</summary>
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
        Listener[] all;
        lock (turn)
            all = byTopic.TryGetValue(topic, out var found) ? [.. found] : [];
        if (all.Length == 0)
            return;
        var line = Write(new() { Topic = topic, Bytes = CommonUtils.SerializeBinary(packet), Number = ++number });
        foreach (var listener in all)
            listener.Hear(line);
    }

    private void CheckRights(string uid)
    {
        (Listener Listener, string[] Heard)[] mine;
        lock (turn)
            mine = byPlayer.TryGetValue(uid, out var found) ? [.. found.Select(static x => (x, x.Topics.ToArray()))] : [];
        if (mine.Length == 0)
            return;
        try
        {
            using var world = file.Open();
            foreach (var (listener, heard) in mine)
            {
                if (!listener.IsKnown(world))
                {
                    listener.End();
                    continue;
                }
                foreach (var topic in heard.Where(x => !TopicRights.IsAllowed(uid, x, world)))
                    listener.Leave(topic, "This room is closed to you.");
            }
        }
        catch (Exception e)
        {
            // The right couldn't be checked, so the connection ends. The game connects again, and is checked then.
            log($"The rights of {uid} can't be read, so the line is cut. {e}");
            foreach (var (listener, _) in mine)
                listener.End();
        }
    }

    internal static byte[] Write(LiveMessage message) => Encoding.UTF8.GetBytes(CommonUtils.Serialize(message) + "\n");

    /// <summary>A game's connection, with all topics that it hears.</summary>
    public sealed class Listener(Topics topics, string uid, string connection, Func<World, bool> isKnown) : IDisposable
    {
        /// <summary>A connection with more waiting packets is closed, and the game has to connect again.</summary>
        private const int MostWaiting = 1000;

        private readonly Channel<byte[]> lines = Channel.CreateBounded<byte[]>(MostWaiting);
        private readonly CancellationTokenSource ended = new();
        private bool isGone;

        public string Connection { get; } = connection;

        /// <summary>Whether the connection's token is still valid.</summary>
        public Func<World, bool> IsKnown => isKnown;

        /// <summary>Packets to send. The channel is completed when too many wait.</summary>
        public ChannelReader<byte[]> Lines => lines.Reader;

        /// <summary>Cancelled when the server ends the connection.</summary>
        public CancellationToken Ended => ended.Token;

        internal HashSet<string> Topics { get; } = [];

        /// <summary>May be called again.</summary>
        public bool Join(string topic, int most)
        {
            lock (topics.turn)
            {
                // Its game hears of the end by itself.
                if (isGone)
                    return true;
                if (!Topics.Contains(topic) && Topics.Count >= most)
                    return false;
                Topics.Add(topic);
                if (!topics.byTopic.TryGetValue(topic, out var all))
                    topics.byTopic.Add(topic, all = []);
                all.Add(this);
                return true;
            }
        }

        /// <param name="because">The reason that the game is told; null if the game itself has ended the subscription.</param>
        public void Leave(string topic, string? because = null)
        {
            lock (topics.turn)
            {
                if (!Topics.Remove(topic))
                    return;
                Forget(topic);
            }
            if (because is not null)
                Hear(Write(new() { Topic = topic, Error = because }));
        }

        public void Hear(byte[] line)
        {
            if (!lines.Writer.TryWrite(line))
                Cut();
        }

        public void Cut() => lines.Writer.TryComplete();

        /// <summary>Nothing more is sent, not even what waits already.</summary>
        public void End()
        {
            Dispose();
            ended.Cancel();
        }

        public void Dispose()
        {
            lock (topics.turn)
            {
                if (isGone)
                    return;
                isGone = true;
                foreach (var topic in Topics)
                    Forget(topic);
                Topics.Clear();
                if (topics.byPlayer[uid] is { Count: > 1 } mine)
                    mine.Remove(this);
                else
                    topics.byPlayer.Remove(uid);
            }
        }

        private void Forget(string topic)
        {
            if (topics.byTopic[topic] is { Count: > 1 } all)
                all.Remove(this);
            else
                topics.byTopic.Remove(topic);
        }
    }
}
