using System.Collections.Concurrent;
using System.Threading.Channels;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Brings packets to whoever listens on a topic at that moment. Nothing is kept for later.</summary>
internal sealed class Topics
{
    /// <summary>A listener that falls behind further than this is cut off and has to subscribe again.</summary>
    private const int MostWaiting = 1000;

    private readonly ConcurrentDictionary<string, ConcurrentDictionary<Channel<LiveMessage>, bool>> listeners = new();

    /// <summary>Begins anywhere, so that a game doesn't take the packets of a restarted world for old ones.</summary>
    private long number = Random.Shared.NextInt64(1, long.MaxValue / 2);

    public void Publish(string topic, StreamPacket packet)
    {
        if (!listeners.TryGetValue(topic, out var all) || all.IsEmpty)
            return;
        var message = new LiveMessage { Bytes = CommonUtils.SerializeBinary(packet), Number = Interlocked.Increment(ref number) };
        foreach (var listener in all.Keys)
        {
            if (!listener.Writer.TryWrite(message))
                listener.Writer.TryComplete();
        }
    }

    public Subscription Subscribe(string topic)
    {
        var channel = Channel.CreateBounded<LiveMessage>(MostWaiting);
        var all = listeners.GetOrAdd(topic, _ => new());
        all[channel] = true;
        return new(channel.Reader, () => all.TryRemove(channel, out _));
    }

    public sealed class Subscription(ChannelReader<LiveMessage> packets, Action end) : IDisposable
    {
        public ChannelReader<LiveMessage> Packets { get; } = packets;

        public void Dispose() => end();
    }
}
