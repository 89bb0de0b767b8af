using System.Diagnostics;
using System.Globalization;
using System.Text.Json.Nodes;
using Duskmere;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>
/// Measures how fast the world server answers on this machine, in comparison with a bare server that exchanges the same bytes and does nothing else.
/// </summary>
public static partial class ServerFigures
{
    private const double Seconds = 1;

    /// <summary>Many short turns, because the load of a busy machine changes from one second to the next.</summary>
    private const int Turns = 11;
    private const double SecondsOfTurn = 0.2;

    public static void Run() => Task.Run(RunAsync).GetAwaiter().GetResult();

    private static async Task RunAsync()
    {
        await MeasureStartAsync(peoplePerShard: 100);
        await MeasureStartAsync(peoplePerShard: 433);
        await MeasureRequestsAsync();
        await MeasureCrowdAsync();
        await MeasureRoomsAsync();
    }

    /// <summary>Measures how long neighbours take to move in on all three shards, and how long the world then takes to start again.</summary>
    private static async Task MeasureStartAsync(int peoplePerShard)
    {
        var data = Directory.CreateTempSubdirectory("world");
        try
        {
            var content = CopyContent(data.CreateSubdirectory("content").FullName);
            SetPeople(content, peoplePerShard);
            await using (var server = await WorldServer.StartAsync(new() { Data = data.FullName, Content = content }))
                await Player.CreateAsync(server.Address);
            var moving = Stopwatch.StartNew();
            await using (var later = await WorldServer.StartAsync(new() { Data = data.FullName, Content = content, Time = new HourLater(), JobPatience = 0 }))
                await Player.CreateAsync(later.Address);
            Print($"{3 * peoplePerShard} neighbours move in", moving.Elapsed);
            var starting = Stopwatch.StartNew();
            await using (var again = await WorldServer.StartAsync(new() { Data = data.FullName, Content = content, Time = new HourLater() }))
            {
                await Player.CreateAsync(again.Address);
                Print($"start and login beside {3 * peoplePerShard} neighbours", starting.Elapsed);
            }
            Console.WriteLine($"  world.db has {Size(data, "world.db"):0.0} MB");
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    private static void SetPeople(string content, int perShard)
    {
        var file = Path.Combine(content, "Server", "Neighbours.json");
        var rules = JsonNode.Parse(File.ReadAllText(file))!;
        rules["PeoplePerShard"] = perShard;
        File.WriteAllText(file, rules.ToJsonString());
    }

    private sealed class HourLater : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => System.GetUtcNow().AddHours(1);
    }

    /// <summary>Measures requests on a shard with 1,000 neighbours.</summary>
    private static async Task MeasureCrowdAsync()
    {
        const int Neighbours = 1000;
        var data = Directory.CreateTempSubdirectory("world");
        try
        {
            var content = CopyContent(data.CreateSubdirectory("content").FullName);
            SetPeople(content, Neighbours);

            await using var server = await WorldServer.StartAsync(new() { Data = data.FullName, Content = content });
            var moving = Stopwatch.StartNew();
            var players = new List<Player> { await Player.CreateAsync(server.Address) };
            while ((await players[0].AskAsync<LeaderboardResponse>(new LeaderboardRequest { GuildLeaderboard = GuildLeaderboard.GuildLevel }))
                .GuildRows!.Count < 12)
            {
                await Task.Yield();
            }
            Print($"{Neighbours} neighbours move in", moving.Elapsed);
            while (players.Count < 100)
                players.Add(await Player.CreateAsync(server.Address));

            Console.WriteLine(
                $"  {Neighbours} neighbours, 100 players: world.db has {Size(data, "world.db"):0.0} MB, its journal {Size(data, "world.db-wal"):0.0} MB");
            await MeasureAsync("the best 500 by power", players,
                x => x.SendAsync(new LeaderboardRequest { UserLeaderboard = UserLeaderboard.TotalPower, Session = x.Session }));
            await MeasureAsync("opponents in the arena", players, x => x.SendAsync(new ArenaRequest { GetTargets = true, Session = x.Session }));
            await MeasureAsync("everything that a player has", players, x => x.SendAsync(new SyncRequest { Session = x.Session }));
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    private static double Size(DirectoryInfo data, string file) =>
        new FileInfo(Path.Combine(data.FullName, file)) is { Exists: true, Length: var length } ? length / 1e6 : 0;

    private static string CopyContent(string target)
    {
        var source = WorldContent.FindFolder();
        foreach (var file in Directory.GetFiles(source, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(target, Path.GetRelativePath(source, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
        return target;
    }

    private static async Task MeasureRequestsAsync()
    {
        var data = Directory.CreateTempSubdirectory("world");
        try
        {
            var starting = Stopwatch.StartNew();
            await using var server = await WorldServer.StartAsync(new() { Data = data.FullName });
            Print("start", starting.Elapsed);

            var first = Stopwatch.StartNew();
            var players = new List<Player> { await Player.CreateAsync(server.Address) };
            Print("first account and login", first.Elapsed);
            await using var bare = await BareServer.StartAsync();
            foreach (var count in (int[])[1, 10, 100])
            {
                while (players.Count < count)
                    players.Add(await Player.CreateAsync(server.Address));
                await CompareAsync($"{count,3} players, counters read", players, bare, x => new SyncRequest { OnlyBubbles = true, Session = x.Session });
                await CompareAsync($"{count,3} players, everything read", players, bare, x => new SyncRequest { Session = x.Session });
                await CompareAsync($"{count,3} players, something stored", players, bare, x => x.Variables());
            }
            await MeasureBesideGreedyAsync(players[0], players[1..5]);
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    /// <summary>Measures one player's requests while others ask for as much as the server allows.</summary>
    private static async Task MeasureBesideGreedyAsync(Player player, List<Player> greedy)
    {
        const int MostThings = 1000;
        Task AskAsync(Player x) => x.SendAsync(new SyncRequest { OnlyBubbles = true, Session = x.Session });
        await MeasureAsync("one player alone", [player], AskAsync);
        using var end = new CancellationTokenSource();
        var asking = greedy.Select(async x =>
        {
            var most = new CollectionItemsRequest
            {
                Mobs = new() { ["nobody"] = [.. Enumerable.Range(0, MostThings).Select(i => $"{i}")] },
                Session = x.Session
            };
            while (!end.IsCancellationRequested)
                await x.SendAsync(most);
        }).ToArray();
        await MeasureAsync("one player beside four greedy ones", [player], AskAsync);
        await end.CancelAsync();
        await Task.WhenAll(asking);
    }

    /// <summary>Measures both servers in turns, so that a busy machine slows down both equally.</summary>
    private static async Task CompareAsync(string what, List<Player> players, BareServer bare, Func<Player, GameRequest> ask)
    {
        bare.Body = await players[0].AnswerToAsync(players[0].Address, ask(players[0]));
        await MeasureAsync(what, players, x => x.SendAsync(ask(x)));
        var turns = new List<(double World, double Bare)>();
        while (turns.Count < Turns)
        {
            var world = await MeasureAsync(null, players, x => x.SendAsync(ask(x)), SecondsOfTurn);
            turns.Add((world, await MeasureAsync(null, players, x => x.AnswerToAsync(bare.Address, ask(x)), SecondsOfTurn)));
        }
        Console.WriteLine(string.Create(
            CultureInfo.InvariantCulture,
            $"  {"",-34} {Median(x => x.World),7:0} beside {Median(x => x.Bare),7:0} of a bare server: {Median(x => x.World / x.Bare):0.00}"));

        double Median(Func<(double World, double Bare), double> value) => turns.Select(value).Order().ElementAt(Turns / 2);
    }

    private static async Task<double> MeasureAsync(string? what, List<Player> players, Func<Player, Task> send, double seconds = Seconds)
    {
        await Task.WhenAll(players.Select(send));
        var watch = Stopwatch.StartNew();
        var times = await Task.WhenAll(players.Select(async player =>
        {
            var own = new List<double>();
            while (watch.Elapsed.TotalSeconds < seconds)
            {
                var started = Stopwatch.GetTimestamp();
                await send(player);
                own.Add(Stopwatch.GetElapsedTime(started).TotalMilliseconds);
            }
            return own;
        }));
        var all = times.SelectMany(x => x).Order().ToArray();
        if (what is not null)
            Console.WriteLine(string.Create(
                CultureInfo.InvariantCulture,
                $"  {what,-34} {all.Length / watch.Elapsed.TotalSeconds,7:0} a second, round trip {all[all.Length / 2],6:0.00} ms, 99 of 100 below {all[all.Length * 99 / 100],6:0.00} ms"));
        return all.Length / watch.Elapsed.TotalSeconds;
    }

    private static void Print(string what, TimeSpan time) =>
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"  {what,-34} {time.TotalMilliseconds,7:0} ms"));

    /// <summary>Sends the same request again and again, to the world or to the bare server.</summary>
    private sealed record Player(string Address, string Session, string Code, int Shard)
    {
        private int changes;

        public static async Task<Player> CreateAsync(string address)
        {
            var created = await WorldCalls.SendAsync<CreateResponse>(address, new CreateRequest { Shard = 1 });
            var login = await WorldCalls.SendAsync<LoginResponse>(address, new LoginRequest { Uid = created.Uid, Clid = created.Clid });
            return new(address, login.Session!, created.RCode!, 1);
        }

        public AccountsRequest Variables() =>
            new()
            {
                RestoreCode = Code, VariablesShard = Shard,
                Variables = new() { [ClientVariable.TutorialStatus] = (++changes).ToString(CultureInfo.InvariantCulture) }
            };

        public async Task SendAsync(GameRequest request)
        {
            if ((await WorldCalls.SendAsync<GameResponse>(Address, request)).IsErroredOrMaintenance)
                throw new InvalidOperationException($"{request.GetType().Name} was refused.");
        }

        public Task<RES> AskAsync<RES>(GameRequest request)
            where RES : GameResponse
        {
            request.Session = Session;
            return WorldCalls.SendAsync<RES>(Address, request);
        }

        public async Task<byte[]> AnswerToAsync(string address, GameRequest request)
        {
            var answer = await WorldCalls.ExchangeAsync(address, request.GetType().Name, CommonUtils.SerializeBinary(request));
            CommonUtils.DeserializeBinary<GameResponse>(answer);
            return answer;
        }
    }
}
