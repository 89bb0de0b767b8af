using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;
using System.Text.Json;
using Duskmere;

namespace Nightlore.Bench;

/// <summary>
/// Measures a world with thousands of players. Each sends a request every two to six seconds and receives live messages. They live in houses of 19,
/// and the houses are at war. The world runs in a process of its own.
/// </summary>
public static class PlayersAtOnceFigures
{
    /// <summary>Time for the world to fill its caches and to compile its code, before anything is measured.</summary>
    private const int SecondsToWarmUp = 60;
    private const int SecondsToPlay = 20;
    private const int PeoplePerHouse = 19;
    private const int OpenAtOnce = 16;

    /// <summary>One in so many players has the school's chat open.</summary>
    private const int ChatReaders = 20;

    /// <summary>The players register on a Monday. The measurement takes place during the war on the next evening.</summary>
    private static readonly DateTimeOffset monday = new(2026, 3, 2, 12, 0, 0, TimeSpan.Zero);
    private static readonly DateTimeOffset evening = new(2026, 3, 3, 21, 5, 0, TimeSpan.Zero);

    /// <summary>NIGHTLORE_PLAYERS=10000 sets the number of players. With NIGHTLORE_CROWD=FOLDER, they are created only once and kept there.</summary>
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
            var accounts = await SettleAsync(data.FullName, count);
            var starting = Stopwatch.StartNew();
            using var world = await WorldProcess.StartAsync(data.FullName, evening);
            var players = accounts.Select((x, i) => new Visitor(world.Address, x, i)).ToArray();
            await players[0].LogInAsync();
            Console.WriteLine(
                string.Create(CultureInfo.InvariantCulture, $"  {count} players: a day later the first one is in after {starting.Elapsed.TotalSeconds:0.0} s"));
            await Parallel.ForEachAsync(players.Index(), new ParallelOptions { MaxDegreeOfParallelism = OpenAtOnce }, async (x, _) =>
            {
                await x.Item.LogInAsync();
                await x.Item.ListenAsync([
                    CacheAndStreamConstants.DirectToUserStreamKey(accounts[x.Index].Uid), ChatConstants.GuildRoomKey(accounts[x.Index].House),
                    .. x.Index % ChatReaders == 0 ? new[] { ChatConstants.ShardRoomKey(1), CacheAndStreamConstants.GuildWarStreamKey("1") } : []]);
            });
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"    all are in after {starting.Elapsed.TotalSeconds:0.0} s"));
            await FindFrontsAsync(players, accounts);
            await PlayAsync(players, SecondsToWarmUp);
            var (before, own) = (world.ProcessorTime, Process.GetCurrentProcess().TotalProcessorTime);
            lock (world.Pauses)
                world.Pauses.Clear();
            var (times, failures) = await PlayAsync(players, SecondsToPlay);
            var journal = new FileInfo(Path.Combine(data.FullName, "world.db-wal"));
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"    {times.Values.Sum(static x => x.Count) / SecondsToPlay} answers a second, {failures} missing, {world.Failures.Count} failed; the journal has {(journal.Exists ? journal.Length / 1_000_000 : 0)} MB, the world {new FileInfo(Path.Combine(data.FullName, "world.db")).Length / 1_000_000} MB and {world.Memory / 1_000_000} MB of memory"));
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"    an answer takes {(world.ProcessorTime - before).TotalMilliseconds / times.Values.Sum(static x => x.Count):0.00} ms of the processor; the world keeps {(world.ProcessorTime - before).TotalSeconds / SecondsToPlay:0.0} cores busy, its players {(Process.GetCurrentProcess().TotalProcessorTime - own).TotalSeconds / SecondsToPlay:0.0}"));
            lock (world.Pauses)
                Console.WriteLine(
                    string.Create(CultureInfo.InvariantCulture,
                        $"    its memory is collected {world.Pauses.Count} times, in {world.Pauses.Sum():0} ms, the longest {world.Pauses.DefaultIfEmpty().Max():0}"));
            foreach (var failure in world.Failures.Take(3))
                Console.WriteLine($"    {failure[..Math.Min(failure.Length, 1000)]}");
            foreach (var (what, all) in times.Append(new("all", [.. times.Values.SelectMany(static x => x)])).OrderBy(static x => x.Key))
            {
                var sorted = all.Order().ToArray();
                Console.WriteLine(
                    string.Create(CultureInfo.InvariantCulture,
                        $"    {what,-10} {sorted.Length,6} times, median {sorted[sorted.Length / 2],7:0.0} ms, 99 of 100 below {sorted[sorted.Length * 99 / 100],8:0.0} ms"));
            }
            foreach (var player in players)
                player.Dispose();
            await world.EndAsync();
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    private static async Task<(ConcurrentDictionary<string, ConcurrentBag<double>> Times, int Failures)> PlayAsync(Visitor[] players, int seconds)
    {
        var times = new ConcurrentDictionary<string, ConcurrentBag<double>>();
        var failures = 0;
        using var end = new CancellationTokenSource(TimeSpan.FromSeconds(seconds));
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
        return (times, failures);
    }

    /// <summary>Creates the accounts and their houses, or copies a world that has them already.</summary>
    private static async Task<List<Visitor.Account>> SettleAsync(string data, int count)
    {
        var kept = Environment.GetEnvironmentVariable("NIGHTLORE_CROWD") is { Length: > 0 } folder ? Path.Combine(folder, $"{count}") : null;
        if (kept is null || !Directory.Exists(kept))
        {
            using var world = await WorldProcess.StartAsync(data, monday);
            var made = await MoveInAsync(world.Address, count);
            await File.WriteAllTextAsync(Path.Combine(data, "players.json"), JsonSerializer.Serialize(made));
            await world.EndAsync();
            if (kept is not null)
                Copy(data, kept);
            return made;
        }
        Copy(kept, data);
        return JsonSerializer.Deserialize<List<Visitor.Account>>(await File.ReadAllTextAsync(Path.Combine(data, "players.json")))!;
    }

    private static async Task<List<Visitor.Account>> MoveInAsync(string address, int count)
    {
        var houses = new ConcurrentBag<Visitor.Account[]>();
        await Parallel.ForAsync(0, (count + PeoplePerHouse - 1) / PeoplePerHouse,
            new ParallelOptions { MaxDegreeOfParallelism = OpenAtOnce }, async (number, _) =>
        {
            var people = new Visitor.Account[Math.Min(PeoplePerHouse, count - number * PeoplePerHouse)];
            for (var i = 0; i < people.Length; i++)
            {
                people[i] = await Visitor.CreateAsync(address);
                using var player = new Visitor(address, people[i], i);
                await player.LogInAsync();
                if (i == 0)
                {
                    await RequireAsync(player, new() { GuildCreateName = $"Bench {number}" });
                    await RequireAsync(player, new() { GuildUpdateSettings = new() { AutoAccept = true } });
                }
                else
                {
                    await RequireAsync(player, new() { GuildJoin = people[0].House });
                }
                people[i].House = i > 0
                    ? people[0].House
                    : (await player.AskAsync<GuildCommandResponse>(new GuildCommandRequest { GuildFishAndCatsCheck = true })).GID!;
            }
            houses.Add(people);
        });
        return [.. houses.SelectMany(static x => x)];
    }

    private static async Task RequireAsync(Visitor player, GuildCommandRequest request)
    {
        var answer = await player.AskAsync<GuildCommandResponse>(request);
        if (answer.IsErrored)
            throw new InvalidOperationException($"{request} is refused: {answer.ExpectedErrorKey} {answer.UnhandeledError}");
    }

    /// <summary>Finds a castle for each player whose house holds or attacks one. The player sends teams there.</summary>
    private static async Task FindFrontsAsync(Visitor[] players, List<Visitor.Account> accounts)
    {
        using var answer = await players[0].GetAsync(LivePaths.Of(Constants.GAME_CACHE_NAME, LivePaths.Value, CacheAndStreamConstants.GuildWarStateKey("1")));
        var state = CommonUtils.Deserialize<LiveValue>(await answer.Content.ReadAsStringAsync())!.Value!;
        var war = CommonUtils.DeserializeBinary<WarClient>(state)!;
        var fronts = war.Castles!.SelectMany(
            static x => new[] { (House: x.BeingAttackedBy, Castle: x.Name, Attack: true), (House: x.Owner, Castle: x.Name, Attack: false) })
            .Where(static x => x.House is not null).ToLookup(static x => x.House!);
        foreach (var (i, player) in players.Index())
        {
            if (fronts[accounts[i].House].FirstOrDefault() is { House: not null } front)
                player.Front = new() { Castle = front.Castle, Attack = front.Attack };
        }
        Console.WriteLine(
            $"    the war is in its {war.State}: {war.AttacksRemainingByGuild!.Count} houses, {war.PlatoonInstances!.Count} teams, {players.Count(static x => x.Front is not null)} players have a castle to fight for; its state has {state.Length / 1000} kB");
    }

    private static void Copy(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (var file in Directory.GetFiles(from))
            File.Copy(file, Path.Combine(to, Path.GetFileName(file)));
    }
}
