using System.Collections.Concurrent;
using System.Threading.Channels;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Brings packets to whoever listens on a topic at that moment. Nothing is kept for later.</summary>
internal sealed class Topics
{
    /// <summary>A listener that falls behind further than this is cut off and has to subscribe again.</summary>
    private const int MostWaiting = 1000;

    private readonly ConcurrentDictionary<string, ConcurrentDictionary<Channel<byte[]>, bool>> listeners = new();

    public void Publish(string topic, StreamPacket packet)
    {
        if (!listeners.TryGetValue(topic, out var all) || all.IsEmpty)
            return;
        var bytes = CommonUtils.SerializeBinary(packet);
        foreach (var listener in all.Keys)
        {
            if (!listener.Writer.TryWrite(bytes))
                listener.Writer.TryComplete();
        }
    }

    public Subscription Subscribe(string topic)
    {
        var channel = Channel.CreateBounded<byte[]>(MostWaiting);
        var all = listeners.GetOrAdd(topic, _ => new());
        all[channel] = true;
        return new(channel.Reader, () => all.TryRemove(channel, out _));
    }

    public sealed class Subscription(ChannelReader<byte[]> packets, Action end) : IDisposable
    {
        public ChannelReader<byte[]> Packets { get; } = packets;

        public void Dispose() => end();
    }
}
