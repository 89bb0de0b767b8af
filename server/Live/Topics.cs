using System.Threading.Channels;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Brings packets to whoever listens on a topic at that moment. Nothing is kept for later, nor are topics on which nobody listens.</summary>
internal sealed class Topics
{
    /// <summary>A listener that falls behind further than this is cut off and has to subscribe again.</summary>
    private const int MostWaiting = 1000;

    private readonly Lock turn = new();
    private readonly Dictionary<string, HashSet<Channel<LiveMessage>>> listeners = [];
    private readonly Dictionary<string, int> subscriptions = [];

    /// <summary>Begins anywhere, so that a game doesn't take the packets of a restarted world for old ones.</summary>
    private long number = Random.Shared.NextInt64(1, long.MaxValue / 2);

    public int Count
    {
        get
        {
            lock (turn)
                return listeners.Count;
        }
    }

    public void Publish(string topic, StreamPacket packet)
    {
        lock (turn)
        {
            if (!listeners.ContainsKey(topic))
                return;
        }
        var bytes = CommonUtils.SerializeBinary(packet);
        lock (turn)
        {
            var message = new LiveMessage { Bytes = bytes, Number = ++number };
            foreach (var listener in listeners.GetValueOrDefault(topic) ?? [])
            {
                if (!listener.Writer.TryWrite(message))
                    listener.Writer.TryComplete();
            }
        }
    }

    /// <returns>Nothing when the player listens on so many topics already.</returns>
    public Subscription? Subscribe(string topic, string uid, int most)
    {
        var channel = Channel.CreateBounded<LiveMessage>(MostWaiting);
        lock (turn)
        {
            var count = subscriptions.GetValueOrDefault(uid);
            if (count >= most)
                return null;
            subscriptions[uid] = count + 1;
            if (!listeners.TryGetValue(topic, out var all))
                listeners.Add(topic, all = []);
            all.Add(channel);
        }
        return new(channel.Reader, () => End(topic, uid, channel));
    }

    private void End(string topic, string uid, Channel<LiveMessage> channel)
    {
        lock (turn)
        {
            listeners[topic].Remove(channel);
            if (listeners[topic].Count == 0)
                listeners.Remove(topic);
            if (--subscriptions[uid] == 0)
                subscriptions.Remove(uid);
        }
    }

    public sealed class Subscription(ChannelReader<LiveMessage> packets, Action end) : IDisposable
    {
        public ChannelReader<LiveMessage> Packets { get; } = packets;

        public void Dispose() => end();
    }
}
