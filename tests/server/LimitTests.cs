using System.Net;
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Limits that keep one client from blocking the server for the others.</summary>
public sealed class LimitTests
{
    [Fact]
    public async Task Whoever_asks_too_much_at_once_waits_and_nobody_else_does()
    {
        var data = Directory.CreateTempSubdirectory("world");
        using var limits = new Limits(newAccounts: 30);
        try
        {
            var key = WorldKey.Open(Path.Combine(data.FullName, "world.key"));
            List<IDisposable?> turns = [];
            for (var i = 0; i < 4; i++)
                turns.Add(await TakeAsync("greedy"));
            var fifth = TakeAsync("greedy").AsTask();
            Assert.NotNull(await TakeAsync("other"));
            Assert.False(fifth.IsCompleted);
            turns[0]!.Dispose();
            Assert.NotNull(await fifth);

            var created = 0;
            while (await limits.TakeTurnAsync(new CreateRequest(), key) is not null)
                created++;
            Assert.InRange(created, 30, 50);

            ValueTask<IDisposable?> TakeAsync(string uid) =>
                limits.TakeTurnAsync(new SyncRequest { Session = key.CreatePass(Passes.Session, uid, CommonUtils.UnixTimeSeconds() + 3600, 0) }, key);
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    [Fact]
    public async Task A_games_own_world_takes_new_accounts_from_its_game_only()
    {
        await using var world = await TestWorld.StartAsync(static x => x with { Invitation = "come in" });
        using var stranger = await world.PostAsync(nameof(CreateRequest), CommonUtils.SerializeBinary(new CreateRequest()));
        Assert.Equal(HttpStatusCode.Forbidden, stranger.StatusCode);

        using var http = new HttpClient(new SocketsHttpHandler { UseProxy = false });
        using var message = new HttpRequestMessage(HttpMethod.Post, $"{world.Address}game/{nameof(CreateRequest)}") { Content = new ByteArrayContent(CommonUtils.SerializeBinary(new CreateRequest())) };
        message.Headers.Add(InvitationHeader.Name, "come in");
        using var guest = await http.SendAsync(message, TestContext.Current.CancellationToken);
        Assert.Equal(HttpStatusCode.OK, guest.StatusCode);
    }

    [Theory]
    [InlineData("Host", "world.example", HttpStatusCode.Forbidden)]
    [InlineData("Origin", "http://world.example", HttpStatusCode.Forbidden)]
    [InlineData("Host", "localhost", HttpStatusCode.OK)]
    public async Task Pages_in_a_browser_get_no_answer(string header, string value, HttpStatusCode status)
    {
        await using var world = await TestWorld.StartAsync();
        using var http = new HttpClient(new SocketsHttpHandler { UseProxy = false });
        using var message = new HttpRequestMessage(HttpMethod.Get, world.Address + "content/Prd6/ClientConfig.json");
        message.Headers.TryAddWithoutValidation(header, value);
        using var answer = await http.SendAsync(message, TestContext.Current.CancellationToken);
        Assert.Equal(status, answer.StatusCode);
    }
}
