using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using Duskmere;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>Thousands who play as people do: each calls every two to six seconds, and listens all the time. They run in this process, too.</summary>
public static class PlayersAtOnceFigures
{
    private const int SecondsToPlay = 20;

    private static readonly HttpClient http = new(new SocketsHttpHandler { UseProxy = false, MaxConnectionsPerServer = 20_000 }) { Timeout = TimeSpan.FromMinutes(1) };

    /// <summary>NIGHTLORE_PLAYERS=10000 asks for as many.</summary>
    public static void Run()
    {
        int[] counts = int.TryParse(Environment.GetEnvironmentVariable("NIGHTLORE_PLAYERS"), out var wanted) ? [wanted] : [1000, 3000];
        foreach (var count in counts)
            MeasureAsync(count).GetAwaiter().GetResult();
    }

    private static async Task MeasureAsync(int count)
    {
        var data = Directory.CreateTempSubdirectory("world");
        try
        {
            await using var server = await WorldServer.StartAsync(new() { Data = data.FullName, NewAccounts = count });
            var players = new ConcurrentBag<Visitor>();
            await Parallel.ForAsync(0, count, new ParallelOptions { MaxDegreeOfParallelism = 16 }, async (i, _) => players.Add(await Visitor.ComeAsync(server.Address, i)));

            var times = new ConcurrentDictionary<string, ConcurrentBag<double>>();
            var failures = 0;
            using var end = new CancellationTokenSource(TimeSpan.FromSeconds(SecondsToPlay));
            await Task.WhenAll(players.Select(async player =>
            {
                while (await player.WaitAsync(end.Token))
                {
                    var (what, started) = (player.Choose(), Stopwatch.GetTimestamp());
                    if (!await player.DoAsync(what))
                        Interlocked.Increment(ref failures);
                    times.GetOrAdd(what, static _ => []).Add(Stopwatch.GetElapsedTime(started).TotalMilliseconds);
                }
            }));
            foreach (var player in players)
                player.Dispose();

            var journal = new FileInfo(Path.Combine(data.FullName, "world.db-wal"));
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"  {count} players: {times.Values.Sum(static x => x.Count) / SecondsToPlay} answers a second, {failures} failed, the journal has {(journal.Exists ? journal.Length / 1_000_000 : 0)} MB"));
            foreach (var (what, all) in times.Append(new("all", [.. times.Values.SelectMany(static x => x)])).OrderBy(static x => x.Key))
            {
                var sorted = all.Order().ToArray();
                Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"    {what,-10} {sorted.Length,6} times, median {sorted[sorted.Length / 2],7:0.0} ms, 99 of 100 below {sorted[sorted.Length * 99 / 100],8:0.0} ms"));
            }
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    private sealed class Visitor(string address, string session, HttpResponseMessage ear, int seed) : IDisposable
    {
        private static readonly string[] habits = ["look", "look", "opponents", "fight", "train", "train", "ranking", "talk"];

        private readonly Random random = new(seed);
        private string[] opponents = [];

        public static async Task<Visitor> ComeAsync(string address, int number)
        {
            var account = await SendAsync<CreateResponse>(address, new CreateRequest { Shard = 1 });
            var login = await SendAsync<LoginResponse>(address, new LoginRequest { Uid = account.Uid, Clid = account.Clid });
            using var message = new HttpRequestMessage(HttpMethod.Get, address + LivePaths.Of(Constants.STREAM_CACHE_NAME, LivePaths.Connection, $"{number:x32}"));
            message.Headers.Authorization = new("Bearer", login.Incidentals.SubscribeToken);
            return new(address, login.Session!, await http.SendAsync(message, HttpCompletionOption.ResponseHeadersRead), number);
        }

        public async Task<bool> WaitAsync(CancellationToken end)
        {
            await Task.Delay(random.Next(2000, 6000), end).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            return !end.IsCancellationRequested;
        }

        public string Choose() => habits[random.Next(habits.Length)] is var habit && habit == "fight" && opponents.Length == 0 ? "opponents" : habit;

        /// <returns>Whether there was an answer, be it a refusal.</returns>
        public async Task<bool> DoAsync(string what)
        {
            GameRequest request = what switch
            {
                "look" => new SyncRequest(),
                "opponents" => new ArenaRequest { GetTargets = true },
                "fight" => new ArenaRequest { Challenge = opponents[0] },
                "train" => new ImproveCharacterRequest { Character = "CharTobAcademy", XpToSpend = 10 },
                "ranking" => new LeaderboardRequest { UserLeaderboard = UserLeaderboard.Arena },
                _ => new ChatRequest { ChatMessage = new() { ChatBody = "The lamp on the stairs is out." }, RoomType = ChatRoomType.Shard },
            };
            request.Session = session;
            try
            {
                if (request is ArenaRequest)
                    opponents = [.. (await SendAsync<ArenaResponse>(address, request)).UserRows?.Select(static x => x.Uid) ?? []];
                else if ((await SendAsync<GameResponse>(address, request)).UnhandeledError is not null)
                    return false;
                return true;
            }
            catch (Exception e) when (e is HttpRequestException or TaskCanceledException)
            {
                return false;
            }
        }

        public void Dispose() => ear.Dispose();

        private static async Task<T> SendAsync<T>(string address, GameRequest request)
        {
            using var message = new HttpRequestMessage(HttpMethod.Post, $"{address}game/{request.GetType().Name}") { Content = new ByteArrayContent(CommonUtils.SerializeBinary(request)) };
            message.Headers.Add(CallHeader.Name, CallHeader.CreateId());
            using var answer = await http.SendAsync(message);
            return CommonUtils.DeserializeBinary<T>(await answer.EnsureSuccessStatusCode().Content.ReadAsByteArrayAsync())!;
        }
    }
}
