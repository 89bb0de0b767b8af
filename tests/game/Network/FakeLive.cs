using System.Threading.Channels;
using Duskmere;

namespace Nightlore.Tests;

/// <summary>Stands in for the live caches and topics: the test decides what they send.</summary>
internal sealed class FakeLive : ILiveClientFactory
{
    public List<Client> Clients { get; } = [];
    public Dictionary<string, LiveValue> Values { get; } = [];

    /// <summary>The error that the next subscriptions get. Without one they get a stream.</summary>
    public string? Refusal { get; set; }
    public TaskCompletionSource? Delay { get; set; }

    /// <summary>Whoever reads this key waits for ever.</summary>
    public string? Silent { get; set; }

    public ILiveClient Create(string token)
    {
        Clients.Add(new(this, token));
        return Clients[^1];
    }

    internal sealed class Client(FakeLive live, string token) : ILiveClient
    {
        public string Token { get; } = token;
        public bool IsClosed { get; private set; }
        public List<(string Topic, Channel<LiveMessage> Stream)> Streams { get; } = [];

        public Task<LiveValue> ReadAsync(string cache, string kind, string key) =>
            key == live.Silent ? new TaskCompletionSource<LiveValue>().Task : Task.FromResult(live.Values.GetValueOrDefault($"{cache} {kind} {key}") ?? new());

        public async Task<LiveSubscription> SubscribeAsync(string cache, string topic)
        {
            if (live.Delay is { } delay)
                await delay.Task;
            if (IsClosed)
                return new(null, "closed");
            if (live.Refusal is { } refusal)
                return new(null, refusal);
            var stream = Channel.CreateUnbounded<LiveMessage>(new() { AllowSynchronousContinuations = true });
            Streams.Add((topic, stream));
            return new(stream.Reader.ReadAllAsync, null);
        }

        public void Send(StreamPacket packet) => Send(new LiveMessage { Bytes = CommonUtils.SerializeBinary(packet) });

        public void Send(LiveMessage message) => Streams[^1].Stream.Writer.TryWrite(message);

        public void Dispose()
        {
            IsClosed = true;
            Streams.ForEach(x => x.Stream.Writer.TryComplete());
        }
    }
}
