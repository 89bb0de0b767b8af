using System.Collections.Concurrent;
using System.Net;
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

/// <summary>A real server on loopback with a world of its own, and the little of a game's client that tests need.</summary>
internal sealed class TestWorld : IAsyncDisposable
{
    /// <summary>The seed of all tests' random numbers. To try another one: NIGHTLORE_SEED=7.</summary>
    public static int Seed { get; } = int.TryParse(Environment.GetEnvironmentVariable("NIGHTLORE_SEED"), out var seed) ? seed : 1;

    private static readonly HttpClient http = new(new SocketsHttpHandler { UseProxy = false });

    private readonly Lazy<DirectoryInfo> data = new(static () => Directory.CreateTempSubdirectory("world"));
    private WorldServer server = null!;

    private TestWorld()
    {
    }

    public ConcurrentQueue<string> Log { get; } = new();
    public WorldServer Server => server;

    /// <summary>Set by the caller if the server runs in another process, whenever that one has started again.</summary>
    public string Address { get; set; } = "";

    public string Data => data.Value.FullName;

    public static async Task<TestWorld> StartAsync(Func<ServerOptions, ServerOptions>? change = null)
    {
        var world = new TestWorld();
        await world.StartServerAsync(change);
        return world;
    }

    /// <summary>A world whose server the caller has started and will stop.</summary>
    public static TestWorld At(string address) => new() { Address = address };

    /// <summary>Restarts the server with the same world.</summary>
    public async Task RestartAsync(Func<ServerOptions, ServerOptions>? change = null)
    {
        await server.DisposeAsync();
        await StartServerAsync(change);
    }

    /// <param name="companion">The character whom the player chooses as companion; none when empty.</param>
    public async Task<TestPlayer> CreatePlayerAsync(CreateRequest? request = null, string companion = "CharWesAcademy")
    {
        var player = new TestPlayer(this, await SendAsync<CreateResponse>(request ?? new() { Region = "GMT" }));
        await player.LoginAsync();
        if (companion.Length > 0)
            await player.SendAsync<UserSettingsResponse>(new UserSettingsRequest { ClaimStarter = companion });
        return player;
    }

    public Task<RES> SendAsync<RES>(GameRequest request, string? call = null)
        where RES : GameResponse =>
        SendAsync<RES>(Address, request, call);

    public static async Task<RES> SendAsync<RES>(string address, GameRequest request, string? call = null)
        where RES : GameResponse
    {
        using var answer = await PostAsync(address, request.GetType().Name, CommonUtils.SerializeBinary(request), call);
        Assert.Equal(HttpStatusCode.OK, answer.StatusCode);
        return CommonUtils.DeserializeBinary<RES>(await answer.Content.ReadAsByteArrayAsync())!;
    }

    public Task<HttpResponseMessage> PostAsync(string name, byte[] body, string? call = null) => PostAsync(Address, name, body, call);

    /// <param name="connection">The connection on which a topic is to be received.</param>
    public Task<HttpResponseMessage> GetAsync(string path, string? token = null, string? connection = null)
    {
        var message = new HttpRequestMessage(HttpMethod.Get, Address + path);
        if (token is not null)
            message.Headers.Authorization = new("Bearer", token);
        if (connection is not null)
            message.Headers.Add(LivePaths.ConnectionHeader, connection);
        return http.SendAsync(message, HttpCompletionOption.ResponseHeadersRead);
    }

    public async ValueTask DisposeAsync()
    {
        await server.DisposeAsync();
        data.Value.Delete(recursive: true);
    }

    private static async Task<HttpResponseMessage> PostAsync(string address, string name, byte[] body, string? call)
    {
        using var message = new HttpRequestMessage(HttpMethod.Post, $"{address}game/{name}") { Content = new ByteArrayContent(body) };
        if (call is not null)
            message.Headers.Add(CallHeader.Name, call);
        return await http.SendAsync(message);
    }

    private async Task StartServerAsync(Func<ServerOptions, ServerOptions>? change)
    {
        var options = new ServerOptions { Data = Data, Time = new NoonClock(), Chance = Chance.From(Seed), JobPatience = 0, Log = Log.Enqueue };
        server = await WorldServer.StartAsync(change?.Invoke(options) ?? options);
        Address = server.Address;
    }
}

internal sealed class TestTopic(StreamReader lines) : IDisposable
{
    public async Task<StreamPacket> NextAsync() => CommonUtils.DeserializeBinary<StreamPacket>((await LineAsync()).Bytes!)!;

    /// <summary>Returns the server's reason for ending the connection. Fails if there is a packet instead.</summary>
    public async Task<string> EndAsync() => (await LineAsync()).Error!;

    /// <summary>Whether the server ends the connection without another packet.</summary>
    public async Task<bool> HasEndedAsync()
    {
        using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(10));
        return await lines.ReadLineAsync(patience.Token) is null;
    }

    public void Dispose() => lines.Dispose();

    private async Task<LiveMessage> LineAsync()
    {
        using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(20));
        while (true)
        {
            // The server also sends empty messages, so that the connection stays open.
            if (CommonUtils.Deserialize<LiveMessage>((await lines.ReadLineAsync(patience.Token))!) is { } message
                && (message.Bytes ?? (object?)message.Error) is not null)
            {
                return message;
            }
        }
    }
}
