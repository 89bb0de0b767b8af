using Duskmere;
using Microsoft.AspNetCore.Http;

namespace Nightlore.Server;

/// <summary>The caches and topics below live/: reads answer at once, a topic's answer goes on until one side has enough.</summary>
internal sealed class LiveEndpoint(WorldFile file, WorldKey key, Topics topics, Action<string> log)
{
    private const string Bearer = "Bearer ";
    private const int LongestName = 200;

    /// <summary>Of one player at once. A game needs some ten, and each twice while its token changes.</summary>
    private const int MostTopics = 100;

    private static readonly TimeSpan heartbeat = TimeSpan.FromSeconds(20);

    public async Task AnswerAsync(HttpContext http, string cache, string kind, string name, CancellationToken stopping)
    {
        var header = http.Request.Headers.Authorization.ToString();
        var token = header.StartsWith(Bearer, StringComparison.Ordinal) ? header[Bearer.Length..] : null;
        if (Recognize(token) is not var (uid, until))
        {
            http.Response.StatusCode = StatusCodes.Status401Unauthorized;
            return;
        }
        if (name.Length > LongestName || !IsAllowed(uid, name))
        {
            Refuse(http, uid, name[..Math.Min(name.Length, LongestName)]);
            return;
        }

        if (kind == LivePaths.Topic && cache == Constants.STREAM_CACHE_NAME)
            await StreamAsync(http, name, uid, token, until, stopping);
        else if (kind is LivePaths.List or LivePaths.Dictionary or LivePaths.Set or LivePaths.Value && cache is Constants.CHAT_CACHE_NAME or Constants.GAME_CACHE_NAME)
            await http.Response.WriteAsync(CommonUtils.Serialize(Read(cache, name, uid)));
        else
            http.Response.StatusCode = StatusCodes.Status404NotFound;
    }

    private (string Uid, long Until)? Recognize(string? token)
    {
        using var world = file.Open();
        return Access.Read(Passes.Subscribe, token, world, key);
    }

    private LiveValue Read(string cache, string name, string uid)
    {
        using var world = file.Open();
        if (cache == Constants.CHAT_CACHE_NAME)
            return ChatCache.Read(uid, name, world);
        if (world.Find<LiveValue>(cache, name) is { } value)
            return value;
        return world.History(name) is { Count: > 0 } entries ? new() { Hit = true, Items = entries } : new();
    }

    private bool IsAllowed(string uid, string name)
    {
        using var world = file.Open();
        return Hearing.IsAllowed(uid, name, world);
    }

    private void Refuse(HttpContext http, string uid, string name)
    {
        log($"live: {uid} may not read {name}");
        http.Response.StatusCode = StatusCodes.Status403Forbidden;
    }

    private async Task StreamAsync(HttpContext http, string topic, string uid, string? token, long until, CancellationToken stopping)
    {
        using var subscription = topics.Subscribe(topic, uid, MostTopics);
        if (subscription is null)
        {
            http.Response.StatusCode = StatusCodes.Status429TooManyRequests;
            return;
        }
        // Once more: from here on, whoever takes the right away ends the subscription, too.
        if (!IsAllowed(uid, topic))
        {
            Refuse(http, uid, topic);
            return;
        }
        using var end = CancellationTokenSource.CreateLinkedTokenSource(http.RequestAborted, stopping);
        try
        {
            await SendAsync(http, new(), end.Token);
            while (CommonUtils.UnixTimeSeconds() < until)
            {
                if (await NextAsync(subscription, end.Token) is not { } more)
                {
                    if (Recognize(token) is null)
                        break;
                    await SendAsync(http, new(), end.Token);
                    continue;
                }
                if (!more)
                {
                    await SendAsync(http, new() { Error = subscription.EndedBecause }, end.Token);
                    return;
                }
                while (subscription.Lines.TryRead(out var line))
                    await http.Response.Body.WriteAsync(line, end.Token);
                await http.Response.Body.FlushAsync(end.Token);
            }
            await SendAsync(http, new() { Error = "The token has expired." }, end.Token);
        }
        catch (OperationCanceledException)
        {
            // The listener has gone, or the server stops.
        }
    }

    /// <returns>Whether there is something to read, or nothing when it is time for a sign of life.</returns>
    private static async Task<bool?> NextAsync(Topics.Subscription subscription, CancellationToken cancel)
    {
        try
        {
            return await subscription.Lines.WaitToReadAsync(cancel).AsTask().WaitAsync(heartbeat, Clock.Current, cancel);
        }
        catch (TimeoutException)
        {
            return null;
        }
    }

    private static async Task SendAsync(HttpContext http, LiveMessage message, CancellationToken cancel)
    {
        await http.Response.Body.WriteAsync(Topics.Write(message), cancel);
        await http.Response.Body.FlushAsync(cancel);
    }
}
