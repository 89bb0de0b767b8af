using System.Globalization;
using Duskmere;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>
/// For each floor of the tower: its guests, the length of a fight, and how often a player's team wins, on its first try and on the day on which it won.
/// </summary>
public static class ClimbFigures
{
    private const int Days = 90;
    private const int Trials = 100;
    private const int Watched = 5;
    private const double FrameSeconds = 0.1;
    private const int MostFrames = 6000;

    public static void Run()
    {
        var content = new WorldContent(WorldContent.FindFolder());
        var (fights, tries) = Task.Run(() => ClimbAsync(content)).GetAwaiter().GetResult();
        using var theatre = new Theatre(speed: 1);
        Console.WriteLine("  floor first day  won  seconds  guests");
        foreach (var (floor, (day, fight)) in fights.OrderBy(static x => x.Key))
        {
            var (first, wins) = (WinsOf(tries[floor]), WinsOf(fight));
            var seconds = Enumerable.Range(1, Watched)
                .Select(seed => theatre.Show(WithSeed(fight, seed), FrameSeconds, MostFrames).DecidedAfter * FrameSeconds).Order().ToArray();
            var guests = fight.P2Mobs!.GroupBy(static x => x.ModelType).Select(static x => $"{x.Count()} {x.Key}");
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"  {floor,5}  {first,3}% {day,3} {wins,3}%  {seconds[0],2:0} {seconds[Watched / 2],2:0} {seconds[^1],2:0}  {string.Join(", ", guests)}"));
        }

        int WinsOf(ServerBattleConfig fight)
        {
            fight.P1 = "1";
            return Enumerable.Range(1, Trials).Count(seed => Fights.Decide(WithSeed(fight, seed), content) == fight.P1);
        }
    }

    /// <summary>
    /// Plays a quarter of an hour a day for ninety days. Returns the day on which each floor was won with that fight, and the first fight on each floor.
    /// </summary>
    private static async Task<(Dictionary<long, (int Day, ServerBattleConfig Fight)> Won, Dictionary<long, ServerBattleConfig> FirstTries)> ClimbAsync(
        WorldContent content)
    {
        var data = Directory.CreateTempSubdirectory("climb");
        try
        {
            var clock = new DayClock();
            await using var server = await WorldServer.StartAsync(new() { Data = data.FullName, Time = clock, Chance = Chance.From(1) });
            var player = await DailyPlayer.CreateAsync(server.Address, content);
            var won = new Dictionary<long, (int, ServerBattleConfig)>();
            for (var day = 1; day <= Days; day++)
            {
                clock.Now = DayClock.FirstDay.AddDays(day - 1).AddHours(8);
                await player.PlayAsync(minutes: 15);
                foreach (var (floor, fight) in player.FloorsWon)
                    won.TryAdd(floor, (day, fight));
            }
            return (won, player.FirstTries);
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }

    private static ServerBattleConfig WithSeed(ServerBattleConfig fight, int seed)
    {
        fight.Seed = seed;
        return fight;
    }
}
