/*
 * Talks to the live address in two ways: a read that takes one whole answer, and a subscription
 * that keeps its response open and yields a message per line. Clients made by one factory share
 * its HttpClient, but each has its own token and cancellation source, so disposing one client
 * stops only its own requests. Failures to connect come back as error text in the result, while a
 * subscription that breaks later throws to whoever enumerates it.
 */
using System.Net.Http.Headers;
using System.Runtime.CompilerServices;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class LiveClientFactory : ILiveClientFactory, IDisposable
{
    /// <summary>
    /// With no timeout, a request waits until it is answered, fails, or its client is disposed.
    /// </summary>
    private readonly HttpClient http = new(WebClient.CreateHandler()) { Timeout = Timeout.InfiniteTimeSpan };

    public ILiveClient Create(string token) => new LiveClient(http, token);

    public void Dispose() => http.Dispose();
}

/// <summary>Reads caches with one request each, and a topic with a request whose answer never ends.</summary>
internal sealed class LiveClient(HttpClient http, string token) : ILiveClient
{
    private readonly string address = NetworkPath.Live;
    private readonly CancellationTokenSource closed = new();

    public Task<LiveValue> ReadAsync(string cache, string kind, string key) => Wait.ForWork(() => AskAsync(cache, kind, key));

    public Task<LiveSubscription> SubscribeAsync(string cache, string topic) => Wait.ForWork(() => ListenAsync(cache, topic));

    /// <summary>
    /// Cancels the source without disposing it, because running calls still read its token. A call
    /// made afterwards ends as a result with an error.
    /// </summary>
    public void Dispose() => closed.Cancel();

    private async Task<LiveValue> AskAsync(string cache, string kind, string key)
    {
        try
        {
            using var response = await SendAsync(LivePaths.Of(cache, kind, key));
            var text = await response.Content.ReadAsStringAsync(closed.Token);
            return response.IsSuccessStatusCode ? CommonUtils.Deserialize<LiveValue>(text) ?? new() : new() { Error = Describe(response) };
        }
        catch (Exception e) when (e is HttpRequestException or IOException or OperationCanceledException)
        {
            return new() { Error = e.Message };
        }
    }

    private async Task<LiveSubscription> ListenAsync(string cache, string topic)
    {
        // Declared outside the try so that the catch can dispose it. On success it is handed over,
        // still open, to the subscription.
        HttpResponseMessage? response = null;
        try
        {
            response = await SendAsync(LivePaths.Of(cache, LivePaths.Topic, topic));
            if (!response.IsSuccessStatusCode)
            {
                using (response)
                    return new(null, Describe(response));
            }
            var reader = new StreamReader(await response.Content.ReadAsStreamAsync(closed.Token));
            // The first line only proves that the stream has begun, and its content is dropped.
            // The exception for a missing line is caught below and becomes an error result.
            if (await reader.ReadLineAsync(closed.Token) is null)
                throw new IOException("The stream ended before it began.");
            return new(cancel => ReadLinesAsync(reader, cancel), null, response);
        }
        catch (Exception e) when (e is HttpRequestException or IOException or OperationCanceledException)
        {
            response?.Dispose();
            return new(null, e.Message);
        }
    }

    private async IAsyncEnumerable<LiveMessage> ReadLinesAsync(StreamReader reader, [EnumeratorCancellation] CancellationToken cancel)
    {
        using var either = CancellationTokenSource.CreateLinkedTokenSource(cancel, closed.Token);
        while (true)
        {
            string? line;
            try
            {
                line = await reader.ReadLineAsync(either.Token);
            }
            catch (Exception) when (closed.IsCancellationRequested)
            {
                yield break;
            }
            if (line is null)
                throw new IOException("The server ended the stream.");
            // Blank lines carry no message and are skipped.
            if (line.Length > 0 && CommonUtils.Deserialize<LiveMessage>(line) is { } message)
                yield return message;
        }
    }

    private Task<HttpResponseMessage> SendAsync(string path)
    {
        var request = new HttpRequestMessage(HttpMethod.Get, address + path);
        request.Headers.Authorization = new AuthenticationHeaderValue("Bearer", token);
        // Returns as soon as the headers are there. Waiting for the whole body would never finish
        // for a subscription.
        return http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, closed.Token);
    }

    private static string Describe(HttpResponseMessage response) => $"{(int)response.StatusCode} {response.ReasonPhrase}";
}
