using System.Diagnostics;
using System.IO.Compression;
using System.Reflection;
using System.Text;
using System.Text.Json;
using Duskmere;
using Microsoft.AspNetCore.Http;
using Microsoft.Data.Sqlite;

namespace Nightlore.Server;

/// <summary>Takes the game's requests: game/ and the name of the request's class, with gzip-compressed JSON both ways.</summary>
internal sealed class GameEndpoint(WorldFile file, WorldContent content, WorldKey key, Topics topics, WorldLife life, Action<string> log)
{
    private const int DiskFull = 13;
    private const int MaxText = 1024 * 1024;

    private readonly Dictionary<string, IRequestHandler> handlers = Assembly.GetExecutingAssembly().GetTypes()
        .Where(x => !x.IsAbstract && x.IsAssignableTo(typeof(IRequestHandler)))
        .Select(x => (IRequestHandler)Activator.CreateInstance(x)!)
        .ToDictionary(x => x.RequestType.Name);

    public async Task AnswerAsync(HttpContext http, string name)
    {
        var started = Stopwatch.GetTimestamp();
        if (!handlers.TryGetValue(name, out var handler))
        {
            log($"{name}: this world has no answer to it");
            await SendAsync(http, CommonUtils.SerializeBinary(new GameResponse { UnhandeledError = new UnansweredException(name).Message }));
            return;
        }

        if (HttpMethods.IsGet(http.Request.Method) ? !handler.ComesWithoutBody : !HttpMethods.IsPost(http.Request.Method))
        {
            http.Response.StatusCode = StatusCodes.Status405MethodNotAllowed;
            return;
        }

        GameRequest request;
        try
        {
            request = await ReadAsync(http, handler);
        }
        catch (Exception e) when (e is InvalidDataException or JsonException or NotSupportedException)
        {
            log($"{name}: unreadable: {e.Message}");
            http.Response.StatusCode = StatusCodes.Status400BadRequest;
            return;
        }

        var (answer, outcome) = await AnswerAsync(handler, request, http.Request.Headers[CallHeader.Name]);
        log($"[{request.Id}] {name} {CommonUtils.SerializeForLog(request)}: {outcome}, {answer.Length} bytes, {Stopwatch.GetElapsedTime(started).TotalMilliseconds:0.0} ms");
        await SendAsync(http, answer);
    }

    private async Task<(byte[] Answer, string Outcome)> AnswerAsync(IRequestHandler handler, GameRequest request, string? callId)
    {
        await life.CatchUpAsync();
        GameResponse response;
        using (var world = await file.OpenAsync())
        {
            string? uid = null;
            if (handler.NeedsSession(request))
            {
                uid = Access.Read(Passes.Session, request.Session, world, key)?.Uid;
                if (uid is null || world.Find<UserDataIncidental>(uid) is null)
                    return Refuse(handler, new(APIExceptionConstants.SESSION_INVALID));
            }

            var caller = $"{uid} {handler.RequestType.Name}";
            if (callId is not null && handler.IsRemembered && world.Recall(caller, callId) is { } former)
                return (key.Unseal(former), "repeated");

            try
            {
                var call = new Call(world, content, key, uid);
                response = handler.Answer(request, call);
                if (uid is not null)
                    News.Tell(world, uid);
                response.Incidentals.Order = world.Order;
                if (world.HasChanges)
                {
                    Standings.BringUpToDate(world, content, call.Now);
                    if (uid is not null)
                        SideEffects.TellChanges(world, call.Player, response.Incidentals);
                    News.KeepForOthers(world, call.Uid);
                    // A change is stored with its answer, so that whoever asks again after a lost answer gets it and pays once.
                    var answer = CommonUtils.SerializeBinary(response);
                    world.Commit(callId is null || !handler.IsRemembered ? null : new(caller, callId, key.Seal(answer), call.Now));
                    Publish(call);
                    return (answer, "done");
                }
                Publish(call);
            }
            catch (Refusal refusal)
            {
                return Refuse(handler, refusal);
            }
            catch (UnansweredException e)
            {
                return Fail(handler, e.Message, e.Message);
            }
            catch (SqliteException e)
            {
                return e.SqliteErrorCode == DiskFull ? Refuse(handler, new(APIExceptionConstants.DISK_FULL)) : Fail(handler, "The world can't be saved.", e.ToString());
            }
            catch (Exception e)
            {
                return Fail(handler, $"The world failed to answer {handler.RequestType.Name}.", e.ToString());
            }
        }
        return (CommonUtils.SerializeBinary(response), "answered");
    }

    private void Publish(Call call)
    {
        foreach (var (topic, packet) in call.Packets)
            topics.Publish(topic, packet);
    }

    private static (byte[], string) Refuse(IRequestHandler handler, Refusal refusal)
    {
        var response = handler.CreateResponse();
        response.ExpectedErrorKey = refusal.Key;
        response.ExpectedErrorArgs = refusal.Arguments.Length == 0 ? null : [.. refusal.Arguments];
        return (CommonUtils.SerializeBinary(response), $"refused, {refusal.Key}");
    }

    private static (byte[], string) Fail(IRequestHandler handler, string reason, string details)
    {
        var response = handler.CreateResponse();
        response.UnhandeledError = reason;
        return (CommonUtils.SerializeBinary(response), $"failed, {details}");
    }

    private static async Task<GameRequest> ReadAsync(HttpContext http, IRequestHandler handler)
    {
        if (HttpMethods.IsGet(http.Request.Method))
        {
            var request = (GameRequest)Activator.CreateInstance(handler.RequestType)!;
            request.PopulateFromRestRequest(
                http.Request.Headers.ToDictionary(x => x.Key, x => x.Value.ToString(), StringComparer.OrdinalIgnoreCase),
                http.Request.Query.ToDictionary(x => x.Key, x => x.Value.ToString()));
            return request;
        }

        // Read through a limit: a small body can hold a very long text.
        using var text = new MemoryStream();
        using (var gzip = new GZipStream(http.Request.Body, CompressionMode.Decompress))
        {
            var chunk = new byte[16 * 1024];
            while (await gzip.ReadAsync(chunk) is > 0 and var count)
            {
                if (text.Length + count > MaxText)
                    throw new InvalidDataException("The text is too long.");
                text.Write(chunk, 0, count);
            }
        }
        var json = text.GetBuffer().AsMemory(0, (int)text.Length);
        RequestShape.Check(json.Span, handler.HasSlots);
        return handler.Read(Encoding.UTF8.GetString(json.Span));
    }

    private static async Task SendAsync(HttpContext http, byte[] answer)
    {
        http.Response.ContentType = "application/octet-stream";
        http.Response.ContentLength = answer.Length;
        await http.Response.Body.WriteAsync(answer);
    }
}
