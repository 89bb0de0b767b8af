using Duskmere;

namespace Nightlore;

/// <summary>The live caches and topics, opened with one token. Closing it ends its subscriptions without a word.</summary>
public interface ILiveClient : IDisposable
{
    /// <param name="kind">One of the kinds of <see cref="LivePaths"/>. Failures come in the answer.</param>
    Task<LiveValue> ReadAsync(string cache, string kind, string key);

    /// <summary>Completes when the subscription is established, or was refused.</summary>
    Task<LiveSubscription> SubscribeAsync(string cache, string topic);
}

public interface ILiveClientFactory
{
    ILiveClient Create(string token);
}

/// <summary>A topic's messages from now on, or the reason why there are none. The reader closes it.</summary>
public sealed class LiveSubscription(Func<CancellationToken, IAsyncEnumerable<LiveMessage>>? read, string? error, IDisposable? connection = null) : IDisposable
{
    public string? Error { get; } = error;

    /// <summary>Fails when the stream is lost.</summary>
    public IAsyncEnumerable<LiveMessage> ReadAsync(CancellationToken cancel) => read!(cancel);

    public void Dispose() => connection?.Dispose();
}
