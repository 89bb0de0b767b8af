using System.Data.Common;
using System.Net;
using Duskmere;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Nightlore.Server;

/// <summary>The game's counterpart: accounts, items, live topics and content files for the players of one machine.</summary>
public sealed class WorldServer : IAsyncDisposable
{
    private readonly WebApplication application;
    private readonly FolderLock folderLock;
    private readonly WorldFile file;
    private readonly Topics topics;
    private readonly CancellationTokenSource stopping = new();
    private readonly Limits limits;
    private JobRunner jobs = null!;
    private TimeProvider time = TimeProvider.System;
    private Task life = Task.CompletedTask;
    private Task warmUp = Task.CompletedTask;
    private Task backups = Task.CompletedTask;

    private WorldServer(WebApplication application, FolderLock folderLock, WorldFile file, Limits limits, Action<string> logFault) =>
        (this.application, this.folderLock, this.file, this.limits, topics) = (application, folderLock, file, limits, new(file, logFault));

    /// <summary>Ends in "/".</summary>
    public string Address => application.Urls.First() + "/";

    /// <summary>Completes when the server takes requests. Call it off the game's thread.</summary>
    public static async Task<WorldServer> StartAsync(ServerOptions options)
    {
        CommonUtils.Learn(WorldRecords.Default);
        var (log, logFault) = (options.Log, options.LogFault ?? options.Log);
        options = options with { Log = log == ServerOptions.Nobody ? log : x => Print(log, x), LogFault = x => Print(logFault, x) };
        var folderLock = new FolderLock(options.Data);
        // Read while the world's file opens.
        var content = Task.Run(() => new WorldContent(options.Content, options.PlayerStart) { LogFault = options.LogFault });
        WorldFile? file = null;
        WorldServer? server = null;
        try
        {
            (file, var key) = WorldFolder.Open(options);
            server = new(Build(options), folderLock, file, new(options.NewAccounts), options.LogFault);
            var game = server.Serve(options, key, await content);
            if (options.WarmsUp)
                server.warmUp = Task.Run(() => WarmUp(game, options));
            server.backups = Task.Run(() => server.BackUpDailyAsync(options));
            await server.application.StartAsync();
            return server;
        }
        catch
        {
            // Jobs and copies may have begun: they need the file until they end.
            if (server is not null)
                await server.DisposeAsync();
            file?.Dispose();
            folderLock.Dispose();
            throw;
        }
    }

    /// <summary>Sends a packet to everybody who listens to the topic now.</summary>
    public void Publish(string topic, StreamPacket packet) => topics.Publish(topic, packet);

    /// <summary>Copies the world now, instead of once a day.</summary>
    internal void BackUp() => file.BackUp();

    /// <summary>Changes the world as a handler would, for tests.</summary>
    internal async Task DoAsync(Action<Call> work)
    {
        // The jobs run by the server's clock, not by the test's.
        await Task.Run(() =>
        {
            Clock.Current = time;
            return jobs.CatchUpAsync().AsTask();
        });
        await jobs.DoAsync(work);
    }

    public async ValueTask DisposeAsync()
    {
        await stopping.CancelAsync();
        await application.StopAsync();
        await application.DisposeAsync();
        await life;
        await warmUp;
        await backups;
        limits.Dispose();
        file.Dispose();
        folderLock.Dispose();
    }

    /// <summary>Begins a minute after the start, when nobody waits for the disk any more.</summary>
    private async Task BackUpDailyAsync(ServerOptions options)
    {
        var wait = TimeSpan.FromMinutes(1);
        while (true)
        {
            await Task.Delay(wait, stopping.Token).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            if (stopping.IsCancellationRequested)
                return;
            try
            {
                WorldFolder.BackUp(file, options);
                wait = TimeSpan.FromMinutes(1);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException or DbException)
            {
                options.LogFault!($"The world can't be copied, so the former copy stays: {e.Message}");
                // The reason will hardly be gone in a minute.
                wait = TimeSpan.FromHours(1);
            }
        }
    }

    private static WebApplication Build(ServerOptions options)
    {
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(x =>
        {
            x.AddServerHeader = false;
            x.Limits.MaxRequestBodySize = 1024 * 1024;
            x.Listen(IPAddress.Loopback, options.Port);
        });
        // An unfinished request must not delay the end.
        builder.Services.Configure<HostOptions>(x => x.ShutdownTimeout = TimeSpan.FromSeconds(1));
        // The default lifetime would catch the signal that ends the game.
        builder.Services.AddSingleton<IHostLifetime, OwnedLifetime>();
        return builder.Build();
    }

    /// <summary>See <see cref="ServerOptions.WarmsUp"/>. An error here is only logged: players meet it, too, and are told then.</summary>
    private static void WarmUp(GameEndpoint game, ServerOptions options)
    {
        Clock.Current = options.Time;
        try
        {
            game.WarmUp();
        }
        catch (Exception e)
        {
            options.Log($"The first answers are slower, because the warm-up failed: {e}");
        }
    }

    private GameEndpoint Serve(ServerOptions options, WorldKey key, WorldContent content)
    {
        jobs = new JobRunner(file, content, key, options.Chance, options.JobPatience, options.Log, options.LogFault!);
        time = options.Time;
        var game = new GameEndpoint(file, content, key, options.Chance, topics, jobs, limits, options.Log, options.LogFault!, options.Invitation);
        var files = new FileEndpoint(content);
        var live = new LiveEndpoint(file, key, topics, options.Log);
        var id = key.Sign(Passes.World, "");

        life = Task.Run(() =>
        {
            Clock.Current = options.Time;
            return jobs.GoOnAsync(stopping.Token);
        });
        application.Run(async http =>
        {
            Clock.Current = options.Time;
            try
            {
                if (ComesFromPage(http.Request))
                {
                    http.Response.StatusCode = StatusCodes.Status403Forbidden;
                    return;
                }
                http.Response.Headers[WorldHeader.Name] = id;
                await options.Around(http, () => http.Request.Path.Value!.Split('/', 5) switch
                {
                    ["", "game", var name] => game.AnswerAsync(http, name),
                    ["", "content", .. var path] => files.AnswerAsync(http, string.Join('/', path)),
                    ["", "live", var cache, var kind, var name] => live.AnswerAsync(http, cache, kind, name, stopping.Token),
                    _ => RefuseAsync(http),
                });
            }
            catch (BadHttpRequestException e) when (!http.Response.HasStarted)
            {
                http.Response.StatusCode = e.StatusCode;
            }
            catch (Exception e) when (!http.RequestAborted.IsCancellationRequested)
            {
                options.LogFault!($"{http.Request.Path}: {e}");
                if (!http.Response.HasStarted)
                    http.Response.StatusCode = StatusCodes.Status500InternalServerError;
            }
        });
        return game;
    }

    /// <summary>The terminal may be gone, or the log's disk full. The world goes on without telling.</summary>
    private static void Print(Action<string> log, string text)
    {
        try
        {
            log(LogEntry(text));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
        }
    }

    /// <summary>
    /// Indents further lines and removes control characters, so that a player's text can't imitate another entry or control the terminal.
    /// </summary>
    private static string LogEntry(string text) => !text.AsSpan().ContainsAnyExceptInRange(' ', '~')
        ? text
        : string.Concat(text.ReplaceLineEndings("\n").Select(x => x == '\n' ? "\n    " : char.IsControl(x) ? "\uFFFD" : x.ToString()));

    /// <summary>
    /// Recognizes requests from web pages in a browser on this machine: they have an origin, or a host name that somebody pointed to this address.
    /// </summary>
    private static bool ComesFromPage(HttpRequest request) =>
        request.Headers.Origin.Count > 0
        || request.Host.Host is var host && host is not ("localhost" or "") && !(IPAddress.TryParse(host, out var address) && IPAddress.IsLoopback(address));

    private static Task RefuseAsync(HttpContext http)
    {
        http.Response.StatusCode = StatusCodes.Status404NotFound;
        return Task.CompletedTask;
    }

    private sealed class OwnedLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancel) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancel) => Task.CompletedTask;
    }
}
