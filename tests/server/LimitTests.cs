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
        using var limits = new Limits(newAccounts: 30);
        List<IDisposable?> turns = [];
        for (var i = 0; i < 4; i++)
            turns.Add(await limits.TakeTurnAsync("greedy"));
        var fifth = limits.TakeTurnAsync("greedy").AsTask();
        Assert.NotNull(await limits.TakeTurnAsync("other"));
        Assert.NotNull(await limits.TakeTurnAsync(null));
        Assert.False(fifth.IsCompleted);
        turns[0]!.Dispose();
        Assert.NotNull(await fifth);
    }

    [Fact]
    public async Task A_device_that_reads_no_answers_blocks_only_itself()
    {
        var isOpen = new TaskCompletionSource();
        await using var world = await TestWorld.StartAsync(x => x with
        {
            Around = (http, next) =>
        {
            if (http.Request.Path.Value!.EndsWith(nameof(SyncRequest), StringComparison.Ordinal))
                http.Response.Body = new Unread(isOpen.Task);
            return next();
        }
        });
        var player = await world.CreatePlayerAsync();
        var unread = Enumerable.Range(0, 4)
            .Select(_ => world.PostAsync(nameof(SyncRequest), CommonUtils.SerializeBinary(new SyncRequest { Session = player.Session }))).ToArray();
        Assert.NotEmpty(
            (await player.SendAsync<UserDataResponse>(new UserDataRequest { IDs = [player.Uid] }).WaitAsync(TimeSpan.FromSeconds(20))).Incidentals.Users!);
        isOpen.SetResult();
        await Task.WhenAll(unread);
    }

    [Fact]
    public async Task Only_who_is_really_created_takes_a_newcomers_place()
    {
        await using var world = await TestWorld.StartAsync(static x => x with { NewAccounts = 2 });
        var player = await world.CreatePlayerAsync();
        foreach (var account in new[] { "anything", "anything", player.RestoreCode })
            Assert.NotNull((await world.SendAsync<CreateResponse>(new CreateRequest { Account = account, Shard = 1 })).ExpectedErrorKey);
        Assert.NotNull((await world.SendAsync<CreateResponse>(new CreateRequest { Account = player.RestoreCode, Shard = 2 })).Uid);
        using var late = await world.PostAsync(nameof(CreateRequest), CommonUtils.SerializeBinary(new CreateRequest()));
        Assert.Equal(HttpStatusCode.TooManyRequests, late.StatusCode);
    }

    /// <summary>Without a session, each request has a caller's name of its own.</summary>
    [Fact]
    public void Kept_answers_take_only_so_much_of_the_disk()
    {
        const int Many = 100_000;
        var answers = new KeptAnswers(mostBytes: 50 * Many);
        var order = 0L;
        for (var i = 0; i < 120; i++)
            Keep("one");
        Assert.Equal(115, answers.TakeExpired().Length);
        Assert.Equal([false, true], new[] { 115, 116 }.Select(x => answers.MayContain("one", $"caller{x} Any", $"{x}")));

        var kept = new Queue<long>();
        for (var i = 0; i < 200; i++)
        {
            Keep($"{i}");
            kept.Enqueue(order);
            while (answers.ForgetOldest(now: 0) is { } last)
            {
                while (kept.TryPeek(out var oldest) && oldest <= last)
                    kept.Dequeue();
            }
        }
        Assert.InRange(kept.Count, 45, 50);

        void Keep(string player) => answers.Add(new(player, $"caller{++order} Any", $"{order}", new byte[Many], At: 0), order);
    }

    [Fact]
    public void Who_has_nothing_takes_no_place_in_memory_from_who_has()
    {
        var cache = new RecordCache(new(first: 0, isForMany: false));
        var known = new CachedOwner("known", since: 1);
        known.Add("Kind", "", []);
        cache.Add(known);
        for (var i = 0; i < 500_000; i++)
            cache.Add(new($"{i}", since: 2));
        cache.Add(new(new('x', 4000), since: 2));
        Assert.NotNull(cache.FindForUpdate("known"));
        Assert.Null(cache.FindForUpdate(new('x', 4000)));
    }

    [Fact]
    public async Task A_games_own_world_takes_new_accounts_from_its_game_only()
    {
        await using var world = await TestWorld.StartAsync(static x => x with { Invitation = "come in" });
        using var stranger = await world.PostAsync(nameof(CreateRequest), CommonUtils.SerializeBinary(new CreateRequest()));
        Assert.Equal(HttpStatusCode.Forbidden, stranger.StatusCode);

        using var http = new HttpClient(new SocketsHttpHandler { UseProxy = false });
        using var message = new HttpRequestMessage(HttpMethod.Post, $"{world.Address}game/{nameof(CreateRequest)}")
        {
            Content = new ByteArrayContent(CommonUtils.SerializeBinary(new CreateRequest()))
        };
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

    /// <summary>The way to a device that reads nothing until then.</summary>
    private sealed class Unread(Task until) : MemoryStream
    {
        public override async ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default) => await until;
    }
}
