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
        if (name.Length > LongestName || !MayRead(uid, name))
        {
            log($"live: {uid} may not read {name[..Math.Min(name.Length, LongestName)]}");
            http.Response.StatusCode = StatusCodes.Status403Forbidden;
            return;
        }

        if (kind == LivePaths.Topic && cache == Constants.STREAM_CACHE_NAME)
            await StreamAsync(http, name, uid, token, until, stopping);
        else if (kind is LivePaths.List or LivePaths.Dictionary or LivePaths.Set or LivePaths.Value && cache is Constants.CHAT_CACHE_NAME or Constants.GAME_CACHE_NAME)
            await http.Response.WriteAsync(CommonUtils.Serialize(Read(cache, name)));
        else
            http.Response.StatusCode = StatusCodes.Status404NotFound;
    }

    private (string Uid, long Until)? Recognize(string? token)
    {
        using var world = file.Open();
        return Access.Read(Passes.Subscribe, token, world, key);
    }

    private LiveValue Read(string cache, string name)
    {
        using var world = file.Open();
        return world.Find<LiveValue>(cache, name) ?? new();
    }

    /// <summary>What is public, what is one's own, and the rooms of one's own guild.</summary>
    private bool MayRead(string uid, string name)
    {
        if (name.StartsWith(CacheAndStreamConstants.PUBLIC_PREFIX, StringComparison.Ordinal)
            || name.StartsWith(CacheAndStreamConstants.GetPersonalCacheKey(uid, ""), StringComparison.Ordinal))
        {
            return true;
        }
        using var world = file.Open();
        return world.Find<UserDataIncidental>(uid)?.Gid is { } guild
            && new[] { ChatConstants.GuildRoomKey(guild), ChatConstants.GuildPrivateRoomKey(guild) }.Any(
                x => name == x || name == x + ChatConstants.MESSAGES_SUFFIX || name == x + ChatConstants.VARIABLES_SUFFIX);
    }

    private async Task StreamAsync(HttpContext http, string topic, string uid, string? token, long until, CancellationToken stopping)
    {
        using var subscription = topics.Subscribe(topic, uid, MostTopics);
        if (subscription is null)
        {
            http.Response.StatusCode = StatusCodes.Status429TooManyRequests;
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
                    await SendAsync(http, new() { Error = "Too many messages are waiting." }, end.Token);
                    return;
                }
                while (subscription.Packets.TryRead(out var message))
                    await SendAsync(http, message, end.Token);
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
            return await subscription.Packets.WaitToReadAsync(cancel).AsTask().WaitAsync(heartbeat, Clock.Current, cancel);
        }
        catch (TimeoutException)
        {
            return null;
        }
    }

    private static async Task SendAsync(HttpContext http, LiveMessage message, CancellationToken cancel)
    {
        await http.Response.WriteAsync(CommonUtils.Serialize(message) + "\n", cancel);
        await http.Response.Body.FlushAsync(cancel);
    }
}
