using System.Globalization;
using System.Net;
using System.Net.Http.Headers;
using System.Net.Mime;
using System.Net.NetworkInformation;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The game's HTTP connections. The work happens on other threads; who awaits it goes on with the game's next frame.</summary>
public sealed class WebClient : IWebClient, IDisposable
{
    private const int Chunk = 64 * 1024;

    /// <summary>A connection that brings nothing for so long has stalled. A slow one may take its time.</summary>
    private static readonly TimeSpan longestSilence = TimeSpan.FromSeconds(30);

    private readonly HttpClient client = new(CreateHandler()) { Timeout = Timeout.InfiniteTimeSpan };
    private volatile bool isEnded;

    /// <summary>A world on this machine is never asked for through a proxy.</summary>
    internal static HttpMessageHandler CreateHandler() => new RedirectsToSamePlace(new SocketsHttpHandler
    {
        AllowAutoRedirect = false,
        Proxy = new DirectToThisMachine(HttpClient.DefaultProxy),
        ConnectTimeout = TimeSpan.FromSeconds(15),
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
    });

    public bool CanReach(string url) => new Uri(url).IsLoopback || NetworkInterface.GetIsNetworkAvailable();

    /// <exception cref="OperationCanceledException">By the caller, or because the game ends or restarts.</exception>
    public async Task<WebAnswer> SendAsync(WebCall call, CancellationToken cancel = default)
    {
        using var time = new CancellationTokenSource(call.Timeout > 0 ? TimeSpan.FromSeconds(call.Timeout) : longestSilence, Clock.Current);
        using var either = CancellationTokenSource.CreateLinkedTokenSource(cancel, time.Token);
        var progress = call.Progress is null ? null : new FrameProgress(call.Progress);
        try
        {
            return await Wait.ForWork(() => ExchangeAsync(call, progress, Hear, either.Token));
        }
        catch (Exception) when (isEnded)
        {
            throw new OperationCanceledException();
        }
        catch (OperationCanceledException) when (!cancel.IsCancellationRequested)
        {
            return new(call.Url, 0, [], WebAnswer.TimedOut);
        }
        catch (Exception e) when (e is HttpRequestException or IOException)
        {
            return new(call.Url, 0, [], e.Message);
        }

        void Hear()
        {
            if (call.Timeout == 0)
                time.CancelAfter(longestSilence);
        }
    }

    /// <param name="hear">Called whenever a part has come.</param>
    private async Task<WebAnswer> ExchangeAsync(WebCall call, FrameProgress? progress, Action hear, CancellationToken cancel)
    {
        using var request = new HttpRequestMessage(new(call.Method), call.Url);
        if (call.Body is { } body)
        {
            request.Content = new ByteArrayContent(body);
            request.Content.Headers.ContentType = MediaTypeHeaderValue.Parse(call.ContentType);
        }
        foreach (var (name, value) in call.Headers ?? new Dictionary<string, string>())
            request.Headers.TryAddWithoutValidation(name, value);

        using var response = await client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, cancel);
        // The login page of a hotel's network, or a tunnel's own page: no world has answered.
        if ((int)response.StatusCode is >= 300 and < 400 || response.Content.Headers.ContentType?.MediaType == MediaTypeNames.Text.Html)
            return new(call.Url, 0, [], WebAnswer.NotReachable);
        var received = await ReadAsync(response.Content, progress, hear, cancel);
        var error = response.IsSuccessStatusCode ? null : $"HTTP/{response.Version} {(int)response.StatusCode} {response.ReasonPhrase}";
        _ = long.TryParse(response.Headers.TryGetValues(OrderHeader.Name, out var orders) ? orders.First() : null, CultureInfo.InvariantCulture, out var order);
        return new(call.Url, (int)response.StatusCode, received, error)
        {
            Order = order,
            World = response.Headers.TryGetValues(WorldHeader.Name, out var worlds) ? worlds.First() : null
        };
    }

    private static async Task<byte[]> ReadAsync(HttpContent content, FrameProgress? progress, Action hear, CancellationToken cancel)
    {
        var length = content.Headers.ContentLength;
        using var stream = await content.ReadAsStreamAsync(cancel);
        using var memory = new MemoryStream((int)Math.Min(length ?? Chunk, 16 * 1024 * 1024));
        var chunk = new byte[Chunk];
        while (await stream.ReadAsync(chunk, cancel) is > 0 and var count)
        {
            hear();
            memory.Write(chunk, 0, count);
            if (memory.Length > TextCompression.MostText)
                throw new IOException("The answer is too long.");
            if (length > 0)
                progress?.Report(memory.Length / (float)length);
        }
        progress?.Report(1);
        return memory.ToArray();
    }

    public void Dispose()
    {
        isEnded = true;
        client.Dispose();
    }

    /// <summary>Brings reports from the network's threads to the game's.</summary>
    private sealed class FrameProgress(IProgress<float> listener)
    {
        private readonly SynchronizationContext? game = SynchronizationContext.Current;

        public void Report(float part)
        {
            if (game is null)
                listener.Report(part);
            else
                game.Post(_ => listener.Report(part), null);
        }
    }

    /// <summary>
    /// A world must not lead its visitors' games to other machines, nor to other doors of the same one: behind a tunnel that is the visitor's own.
    /// </summary>
    private sealed class RedirectsToSamePlace(HttpMessageHandler inner) : DelegatingHandler(inner)
    {
        private const int MostSteps = 5;

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            for (var steps = 0; ; steps++)
            {
                var (response, from) = (await base.SendAsync(request, cancel), request.RequestUri!);
                var isRedirected = (int)response.StatusCode is 301 or 302 or 303 or 307 or 308;
                if (!isRedirected || steps == MostSteps || !Uri.TryCreate(from, response.Headers.Location, out var to) || !IsSamePlace(from, to))
                    return response;
                response.Dispose();
                request.RequestUri = to;
            }
        }

        private static bool IsSamePlace(Uri from, Uri to) =>
            from.Host == to.Host
                && (from.Scheme == to.Scheme ? from.Port == to.Port : from.IsDefaultPort && to.IsDefaultPort && to.Scheme == Uri.UriSchemeHttps);
    }

    private sealed class DirectToThisMachine(IWebProxy system) : IWebProxy
    {
        public ICredentials? Credentials { get => system.Credentials; set => system.Credentials = value; }

        public Uri? GetProxy(Uri destination) => system.GetProxy(destination);

        public bool IsBypassed(Uri host) => host.IsLoopback || system.IsBypassed(host);
    }
}
