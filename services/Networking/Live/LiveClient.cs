using System.Net.Http.Headers;
using System.Text;
using System.Text.Json;
using System.Threading.Channels;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class LiveClientFactory : ILiveClientFactory, IDisposable
{
    private readonly HttpClient http = new(WebClient.CreateHandler()) { Timeout = Timeout.InfiniteTimeSpan };

    public ILiveClient Create(string token) => new LiveClient(http, token);

    public void Dispose() => http.Dispose();
}

/// <summary>Reads caches with one request each. All topics share one request whose answer never ends.</summary>
internal sealed class LiveClient(HttpClient http, string token) : ILiveClient
{
    /// <summary>For each answer.</summary>
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(10);

    /// <summary>The server gives a sign of life every twenty seconds. A line that is dead without a word is noticed so.</summary>
    private static readonly TimeSpan longestSilence = TimeSpan.FromSeconds(45);

    private readonly string address = NetworkPath.Live;
    private readonly CancellationTokenSource closed = new();
    private readonly Lock turn = new();

    /// <summary>A topic may have several streams, and each gets every message.</summary>
    private readonly Dictionary<string, List<Channel<LiveMessage>>> streams = [];
    private Task<Line>? line;

    /// <summary>The connection, or why there is none.</summary>
    private sealed record Line(string Id, string? Error);

    public Task<LiveValue> ReadAsync(string cache, string kind, string key) => Wait.ForWork(() => AskAsync(cache, kind, key));

    public Task<LiveSubscription> SubscribeAsync(string cache, string topic) => Wait.ForWork(() => ListenAsync(cache, topic));

    public void Dispose() => closed.Cancel();

    private async Task<LiveValue> AskAsync(string cache, string kind, string key)
    {
        try
        {
            using var limit = Limit();
            using var response = await SendAsync(LivePaths.Of(cache, kind, key), limit.Token);
            return response.IsSuccessStatusCode ? await ReadAsync<LiveValue>(response, limit.Token) ?? new() : new() { Error = Describe(response) };
        }
        catch (Exception e) when (IsLost(e))
        {
            return new() { Error = e.Message };
        }
    }

    private async Task<LiveSubscription> ListenAsync(string cache, string topic)
    {
        var stream = Channel.CreateUnbounded<LiveMessage>();
        try
        {
            var (id, error) = await ConnectAsync(cache);
            if (error is not null)
                return new(null, error);
            // Added before the request is sent: the first packet may be faster than the answer.
            Add(topic, stream);
            using var limit = Limit();
            using var response = await SendAsync(LivePaths.Of(cache, LivePaths.Topic, topic), limit.Token, id);
            if (response.IsSuccessStatusCode && await ReadAsync<LiveMessage>(response, limit.Token) is not null)
                return new(stream.Reader.ReadAllAsync, null, new Subscription(() => Leave(cache, topic, id, stream)));
            Remove(topic, stream);
            return new(null, Describe(response));
        }
        catch (Exception e) when (IsLost(e))
        {
            Remove(topic, stream);
            return new(null, e.Message);
        }
    }

    /// <summary>Opens the line at the first call, for all callers; after a loss, anew.</summary>
    private Task<Line> ConnectAsync(string cache)
    {
        lock (turn)
            return line ??= OpenAsync(cache);
    }

    private async Task<Line> OpenAsync(string cache)
    {
        await Task.Yield();
        var id = Guid.NewGuid().ToString("N");
        HttpResponseMessage? response = null;
        try
        {
            using var limit = Limit();
            response = await SendAsync(LivePaths.Of(cache, LivePaths.Connection, id), limit.Token);
            if (!response.IsSuccessStatusCode)
                throw new IOException(Describe(response));
            var lines = new Lines(await response.Content.ReadAsStreamAsync(limit.Token));
            if (Read(await lines.ReadAsync(limit.Token) ?? "") is null)
                throw new IOException("The stream ended before it began.");
            ReadLinesAsync(lines, response).Forget();
            return new(id, null);
        }
        catch (Exception e) when (IsLost(e))
        {
            response?.Dispose();
            lock (turn)
                line = null;
            return new(id, e.Message);
        }
    }

    private async Task ReadLinesAsync(Lines lines, HttpResponseMessage response)
    {
        Exception? loss = null;
        using (response)
        {
            try
            {
                while (await ReadLineAsync(lines) is { } text)
                {
                    if (Read(text) is not { } message)
                        continue;
                    if (message.Topic is { } topic)
                        Hear(topic, message);
                    else if (message.Error is not null)
                        loss = new IOException(message.Error);
                }
                loss ??= new IOException("The server ended the stream.");
            }
            catch (Exception e) when (IsLost(e))
            {
                // When the client was closed, its listeners get no error either.
                loss = closed.IsCancellationRequested ? null : e;
            }
        }
        Channel<LiveMessage>[] all;
        lock (turn)
        {
            line = null;
            all = [.. streams.Values.SelectMany(static x => x)];
            streams.Clear();
        }
        foreach (var stream in all)
            stream.Writer.TryComplete(loss);
    }

    /// <summary>Fails where something else has answered, such as the login page of a hotel's network.</summary>
    private static async Task<T?> ReadAsync<T>(HttpResponseMessage response, CancellationToken cancel)
    {
        await response.Content.LoadIntoBufferAsync(TextCompression.MostText, cancel);
        return CommonUtils.Deserialize<T>(await response.Content.ReadAsStringAsync(cancel));
    }

    private static LiveMessage? Read(string line) => line.Length == 0 ? null : CommonUtils.Deserialize<LiveMessage>(line);

    private async Task<string?> ReadLineAsync(Lines lines)
    {
        using var silence = Limit(longestSilence);
        try
        {
            return await lines.ReadAsync(silence.Token);
        }
        catch (OperationCanceledException) when (!closed.IsCancellationRequested)
        {
            throw new IOException("The server has been silent for too long.");
        }
    }

    private void Add(string topic, Channel<LiveMessage> stream)
    {
        lock (turn)
        {
            if (streams.TryGetValue(topic, out var some))
                some.Add(stream);
            else
                streams.Add(topic, [stream]);
        }
    }

    /// <returns>True when the topic has no listeners left.</returns>
    private bool Remove(string topic, Channel<LiveMessage> stream)
    {
        lock (turn)
            return streams.TryGetValue(topic, out var some) && some.Remove(stream) && some.Count == 0 && streams.Remove(topic);
    }

    private void Hear(string topic, LiveMessage message)
    {
        lock (turn)
        {
            foreach (var stream in streams.GetValueOrDefault(topic) ?? [])
                stream.Writer.TryWrite(message);
        }
    }

    /// <summary>Other subscriptions to the same topic go on.</summary>
    private void Leave(string cache, string topic, string id, Channel<LiveMessage> stream)
    {
        stream.Writer.TryComplete();
        if (Remove(topic, stream) && !closed.IsCancellationRequested)
            SilenceAsync(cache, topic, id).Forget();
    }

    private async Task SilenceAsync(string cache, string topic, string id)
    {
        try
        {
            using var limit = Limit();
            using var response = await SendAsync(LivePaths.Of(cache, LivePaths.Silence, topic), limit.Token, id);
        }
        catch (Exception e) when (IsLost(e))
        {
            // Then it is silent, too.
        }
    }

    private TimeLimit Limit(TimeSpan? time = null) => new(time ?? patience, closed.Token);

    private Task<HttpResponseMessage> SendAsync(string path, CancellationToken cancel, string? connection = null)
    {
        var request = new HttpRequestMessage(HttpMethod.Get, address + path);
        request.Headers.Authorization = new AuthenticationHeaderValue("Bearer", token);
        if (connection is not null)
            request.Headers.Add(LivePaths.ConnectionHeader, connection);
        return http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, cancel);
    }

    private static bool IsLost(Exception e) =>
        e is HttpRequestException or IOException or JsonException or OperationCanceledException or ObjectDisposedException;

    private static string Describe(HttpResponseMessage response) => $"{(int)response.StatusCode} {response.ReasonPhrase}";

    /// <summary>The lines of an answer that never ends.</summary>
    private sealed class Lines(Stream stream)
    {
        private readonly byte[] chunk = new byte[4096];
        private readonly MemoryStream line = new();
        private ReadOnlyMemory<byte> rest;

        /// <returns>Null at the end.</returns>
        public async Task<string?> ReadAsync(CancellationToken cancel)
        {
            line.SetLength(0);
            while (true)
            {
                if (rest.IsEmpty)
                    rest = chunk.AsMemory(0, await stream.ReadAsync(chunk, cancel));
                if (rest.IsEmpty)
                    return null;
                var end = rest.Span.IndexOf((byte)'\n');
                line.Write(rest.Span[..(end < 0 ? rest.Length : end)]);
                if (line.Length > TextCompression.MostText)
                    throw new IOException("The line is too long.");
                rest = rest[(end < 0 ? rest.Length : end + 1)..];
                if (end >= 0)
                    return Encoding.UTF8.GetString(line.GetBuffer(), 0, (int)line.Length);
            }
        }
    }

    private sealed class Subscription(Action end) : IDisposable
    {
        private Action? end = end;

        public void Dispose() => Interlocked.Exchange(ref end, null)?.Invoke();
    }

    /// <summary>
    /// Over when it is by the game's clock, by which a test's server gives its signs of life, and by that of the machine, which no test moves ahead.
    /// It ends with the client, too.
    /// </summary>
    private sealed class TimeLimit : IDisposable
    {
        private readonly CancellationTokenSource[] clocks;
        private readonly CancellationTokenRegistration[] alarms;
        private readonly CancellationTokenSource over;
        private int left;

        public TimeLimit(TimeSpan limit, CancellationToken closed)
        {
            over = CancellationTokenSource.CreateLinkedTokenSource(closed);
            clocks = [new(limit, Clock.Current), new(limit)];
            left = clocks.Length;
            alarms = Array.ConvertAll(clocks, x => x.Token.Register(Ring));
        }

        public CancellationToken Token => over.Token;

        public void Dispose()
        {
            // Waits for one that is just ringing.
            Array.ForEach(alarms, static x => x.Dispose());
            Array.ForEach(clocks, static x => x.Dispose());
            over.Dispose();
        }

        private void Ring()
        {
            if (Interlocked.Decrement(ref left) == 0)
                over.Cancel();
        }
    }
}
