using System.Collections.Concurrent;
using System.Diagnostics;
using Duskmere;
using Nightlore.Server;
using Xunit;

namespace Nightlore.Tests;

/// <summary>
/// A server is killed again and again while people talk, train, take their letters, move house and fight a war. As a game does, each sends the call that got
/// no answer once more. Every other server writes copies of the world meanwhile. NIGHTLORE_KILLS=1000 kills as often.
/// </summary>
public sealed class KillTests(ITestOutputHelper output)
{
    private const int People = 12;

    private static readonly int kills = int.TryParse(Environment.GetEnvironmentVariable("NIGHTLORE_KILLS"), out var wanted) ? wanted : 6;

    [Fact]
    public async Task Whatever_was_answered_is_found_once_after_every_kill()
    {
        var data = Directory.CreateTempSubdirectory("world");
        try
        {
            var (time, random, people) = (new ManualTime(), new Random(TestWorld.Seed), new List<Survivor>());
            using (var world = await KilledWorld.StartAsync(data.FullName, time, copies: false))
            {
                while (people.Count < People)
                    people.Add(await Survivor.CreateAsync(world, people));
            }
            // The next evening their houses are at war. No fight is due at exactly this second.
            time.Pass(hours: 31.502);
            for (var kill = 0; kill <= kills; kill++)
            {
                // Every other time no time passes, so that the war must be as it was.
                if (kill % 2 == 1)
                {
                    time.Pass(hours: 1 / 6.0);
                    people.ForEach(static x => x.LeaveTeamsToTheWar());
                }
                using var world = await KilledWorld.StartAsync(data.FullName, time, copies: kill % 4 > 1);
                await Task.WhenAll(people.Select(x => x.ComeBackAsync(world)));
                // Teams may also have followed an order whose answer was lost, because ten minutes have passed.
                if (kill % 2 == 1)
                    people.ForEach(static x => x.LeaveTeamsToTheWar());
                await Task.WhenAll(people.Select(x => x.CheckAsync(people)));
                if (kill == kills)
                    break;
                world.KillAfterAnswers(random.Next(5, 150));
                await Task.WhenAll(people.Select(x => x.PlayAsync()));
                Assert.DoesNotContain(world.Log, x => x.Contains("Exception", StringComparison.Ordinal));
            }
            Assert.NotEmpty(WorldBackup.CopiesOf(Path.Combine(data.FullName, "world.db")));
            Assert.All(WorldBackup.CopiesOf(Path.Combine(data.FullName, "world.db")), static x => Assert.True(WorldFile.IsSound(x), x));
            var done = people.SelectMany(x => x.Done).GroupBy(x => x.Key).ToDictionary(x => x.Key, x => x.Sum(y => y.Value));
            output.WriteLine($"{kills} kills, {people.Sum(x => x.Repeated)} calls sent again; {string.Join(", ", done.Select(x => $"{x.Value} {x.Key}"))}");
            Assert.All(["lines", "steps", "letters", "moves", "teams"], x => Assert.True(done.GetValueOrDefault(x) > 0, $"There were no {x}."));
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    private sealed class KilledWorld : IDisposable
    {
        private readonly Process process;
        private int answersToLive = int.MaxValue;

        private KilledWorld(Process process, string address) => (this.process, Address) = (process, address);

        public string Address { get; }
        public ConcurrentQueue<string> Log { get; } = new();

        public static async Task<KilledWorld> StartAsync(string data, ManualTime time, bool copies)
        {
            string[] options = ["world at", $"{time.Now.ToUnixTimeSeconds()}", data, .. copies ? ["copying"] : Array.Empty<string>()];
            var process = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, options) { RedirectStandardOutput = true })!;
            while (await process.StandardOutput.ReadLineAsync() is { } line)
            {
                if (!line.StartsWith("ready ", StringComparison.Ordinal))
                    continue;
                var world = new KilledWorld(process, line[6..]);
                _ = world.ReadLogAsync();
                return world;
            }
            throw new InvalidOperationException("The server did not start.");
        }

        public void KillAfterAnswers(int count) => Volatile.Write(ref answersToLive, count);

        public void CountAnswer()
        {
            if (Interlocked.Decrement(ref answersToLive) == 0)
                process.Kill();
        }

        public void Dispose()
        {
            if (!process.HasExited)
                process.Kill();
            process.WaitForExit();
            process.Dispose();
        }

        private async Task ReadLogAsync()
        {
            while (await process.StandardOutput.ReadLineAsync() is { } line)
                Log.Enqueue(line);
        }
    }

    /// <summary>A player who records everything that was answered, to compare it with what the next server returns.</summary>
    private sealed class Survivor(TestWorld way, TestPlayer player, int number)
    {
        private const string Prize = "PrizeMoney";

        private readonly Random random = new(number);
        private readonly List<string> linesToFind = [];
        private readonly HashSet<string> letters = [];
        private readonly Dictionary<string, string> sent = [];
        private KilledWorld world = null!;
        private string character = "";
        private string? house;
        private int linesEver;
        private long experience, prizes;
        private List<MailboxRow> mailbox = [];
        private WarClient? war;

        /// <summary>The call that got no answer yet.</summary>
        private (GameRequest Request, string Id, Action<GameResponse> Note)? open;

        public ConcurrentDictionary<string, int> Done { get; } = [];
        public int Repeated { get; private set; }

        /// <summary>Every fourth player moves back and forth between the first two houses.</summary>
        private bool Wanders => number % 4 == 3;
        private string Home { get; set; } = "";

        public static async Task<Survivor> CreateAsync(KilledWorld world, List<Survivor> others)
        {
            var way = TestWorld.At(world.Address);
            var player = await way.CreatePlayerAsync(new() { Shard = 1 }, companion: "");
            var one = new Survivor(way, player, others.Count) { world = world };
            if (others.Count < 2)
            {
                await player.AskAsync<GuildCommandResponse>(new GuildCommandRequest { GuildCreateName = $"Lamp {others.Count}" });
                one.house = (await player.AskAsync<GuildCommandResponse>(new GuildCommandRequest { GuildUpdateSettings = new() { AutoAccept = true } })).GID;
            }
            else
            {
                one.house = (await player.AskAsync<GuildCommandResponse>(new GuildCommandRequest { GuildJoin = others[others.Count % 2].house })).GID;
            }
            one.Home = one.house!;
            // Players who have fought get a letter every night.
            var opponent = (await player.AskAsync<ArenaResponse>(new ArenaRequest { GetTargets = true })).UserRows![0].Uid;
            Assert.NotNull((await player.AskAsync<ArenaResponse>(new ArenaRequest { Challenge = opponent })).Replay);
            (one.character, var trained) = (await player.AskAsync<CollectionItemsResponse>(new CollectionItemsRequest { FetchAllOwn = true }))
                .Incidentals.Mobs![player.Uid].MinBy(x => x.Value.Xp);
            one.experience = trained.Xp;
            one.prizes = (await player.AskAsync<SyncResponse>(new SyncRequest())).Incidentals.Tickets?.GetValueOrDefault(Prize) ?? 0;
            return one;
        }

        public async Task ComeBackAsync(KilledWorld restarted)
        {
            (world, way.Address) = (restarted, restarted.Address);
            if (open is { } call)
            {
                Repeated++;
                call.Note(await player.SendAsync<GameResponse>(call.Request, call.Id));
                open = null;
            }
            await player.LoginAsync();
            mailbox = (await player.AskAsync<PassiveMailCheckResponse>(new PassiveMailCheckRequest())).Incidentals.Mailbox!;
            war = CommonUtils.DeserializeBinary<WarClient>(
                (await player.ReadAsync(Constants.GAME_CACHE_NAME, LivePaths.Value, CacheAndStreamConstants.GuildWarStateKey("1"))).Value!);
        }

        public void LeaveTeamsToTheWar() => sent.Clear();

        public async Task PlayAsync()
        {
            try
            {
                while (true)
                {
                    var (request, note) = Choose();
                    open = (request, CallHeader.CreateId(), note);
                    note(await player.SendAsync<GameResponse>(request, open.Value.Id));
                    open = null;
                    world.CountAnswer();
                }
            }
            catch (HttpRequestException)
            {
                // The server was killed.
            }
        }

        public async Task CheckAsync(List<Survivor> people)
        {
            var things = await player.AskAsync<CollectionItemsResponse>(new CollectionItemsRequest { FetchAllOwn = true });
            Assert.Equal(experience, things.Incidentals.Mobs![player.Uid][character].Xp);
            Assert.Equal(prizes, (await player.AskAsync<SyncResponse>(new SyncRequest())).Incidentals.Tickets?.GetValueOrDefault(Prize) ?? 0);
            Assert.DoesNotContain(mailbox, x => letters.Contains(x.Id));
            Assert.DoesNotContain(mailbox.Where(x => x.Description!.Contains("ArenaNight", StringComparison.Ordinal))
                .CountBy(x => x.Utx / Constants.SECONDS_IN_DAY), x => x.Value > 1);

            var houses = (await player.AskAsync<GuildDataResponse>(new GuildDataRequest { IDs = [people[0].house!, people[1].house!] })).Incidentals.Guilds!;
            Assert.Equal(house is null ? [] : [house], houses.Where(x => x.Members!.ContainsKey(player.Uid)).Select(x => x.Gid));
            if (linesToFind.Count > 0)
            {
                var room = await player.ReadAsync(Constants.CHAT_CACHE_NAME, LivePaths.List, ChatConstants.GuildRoomKey(Home) + ChatConstants.MESSAGES_SUFFIX);
                var heard = room.Items!.Select(x => CommonUtils.DeserializeBinary<ChatMessage>(x)!.ChatBody)
                    .Where(x => x is not null).CountBy(x => x!).ToDictionary();
                Assert.All(linesToFind, x => Assert.Equal(1, heard.GetValueOrDefault(x)));
                linesToFind.Clear();
            }
            foreach (var (team, castle) in sent)
            {
                var places = war!.Castles!.Where(x => x.AttackingPlatoons!.Concat(x.DefendingPlatoons!).Contains(team)).Select(x => x.Name).ToArray();
                Assert.Equal([castle], places);
            }
        }

        private (GameRequest Request, Action<GameResponse> Note) Choose()
        {
            switch (random.Next(6))
            {
                case 0 or 1 when !Wanders:
                    var line = $"Line {++linesEver} by {number}";
                    return (new ChatRequest { ChatMessage = new() { ChatBody = line }, RoomType = ChatRoomType.Guild },
                        Note("lines", _ => linesToFind.Add(line)));
                case 2 when mailbox is [var letter, ..]:
                    return (new MailboxRequest { MailIDs = [letter.Id] }, Note("letters", x =>
                    {
                        prizes += letter.Payout?.Tickets?.GetValueOrDefault(Prize) ?? 0;
                        letters.Add(letter.Id);
                        mailbox.Remove(letter);
                    }));
                case 3 when Wanders && house is null:
                    return (new GuildCommandRequest { GuildJoin = Home }, Note("moves", _ => house = Home));
                case 3 when Wanders:
                    return (new GuildCommandRequest { GuildQuit = true }, Note("moves", _ => house = null));
                case 4 when FindFront() is { } order:
                    return (new WarCommandRequest { Instance = "1", AssignCommand = order }, Note("teams", _ => sent[order.PlatoonKey!] = order.Castle!));
                default:
                    return (new ImproveCharacterRequest { Character = character, XpToSpend = 1 }, Note("steps", _ => experience++));
            }
        }

        private WarAssignCommand? FindFront()
        {
            var team = $"{player.Uid}-{random.Next(2)}";
            return sent.ContainsKey(team) || war?.Castles!.Find(x => house is not null && (x.BeingAttackedBy == house || x.Owner == house)) is not { } castle
                ? null
                : new() { Castle = castle.Name, Attack = castle.BeingAttackedBy == house, PlatoonKey = team };
        }

        /// <summary>A refused request has changed nothing, so that there is nothing to record.</summary>
        private Action<GameResponse> Note(string what, Action<GameResponse> change) => answer =>
        {
            Assert.Null(answer.UnhandeledError);
            if (answer.IsErrored)
                return;
            Done.AddOrUpdate(what, 1, static (_, x) => x + 1);
            change(answer);
        };
    }
}
