/*
 * Plays simulated accounts through sixty days and prints what the arena offers them on chosen
 * days. Each account gets a task with its own server, data folder and clock. PlayAsync moves the
 * clock and lets the player act; Describe then reads the state within a server call and sets the
 * told odds beside a count of won fights.
 */
using System.Globalization;
using System.Text;
using Duskmere;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>Whom the arena offers a player from the first day there on: the points of each opponent, the odds as they are told, and as further fights bear them out.</summary>
public static class ArenaFigures
{
    /// <summary>The first twenty have told the odds.</summary>
    private const int Trials = 20;
    /// <summary>
    /// The days that get a row. They must ascend, as the last one also ends the run.
    /// </summary>
    private static readonly int[] shown = [1, 2, 3, 4, 5, 7, 10, 14, 21, 30, 45, 60];

    public static void Run() => Task.Run(RunAsync).GetAwaiter().GetResult();

    private static async Task RunAsync()
    {
        (string, int, int)[] players = [("PlayerStart", 15, 1), ("PlayerStart", 30, 8), ("SamplePlayer", 0, 1)];
        // ToArray starts all the tasks at once; the bare query would start each one only when the
        // loop reached it. The tables still print in the order of the players.
        foreach (var table in players.Select(static x => Task.Run(() => PlayAsync(x.Item1, x.Item2, x.Item3))).ToArray())
            Console.Write(await table);
    }

    private static async Task<string> PlayAsync(string start, int minutes, int sittings)
    {
        var table = new StringBuilder();
        var data = Directory.CreateTempSubdirectory("world");
        try
        {
            var clock = new DayClock();
            await using var server = await WorldServer.StartAsync(new() { Data = data.FullName, Time = clock, Chance = Chance.From(1), PlayerStart = start });
            var player = await DailyPlayer.CreateAsync(server.Address, new(WorldContent.FindFolder()));
            table.AppendLine($"  {start}, {minutes * sittings} minutes a day");
            for (var day = 1; day <= shown[^1]; day++)
            {
                for (var sitting = 0; sitting < sittings; sitting++)
                {
                    // Sittings follow each other without a gap: the eighth one of 30 minutes
                    // begins 210 minutes after the first.
                    clock.Now = DayClock.FirstDay.AddDays(day - 1).AddHours(8).AddMinutes(minutes * sitting);
                    // With 0 minutes, the player acts on the first day alone, and the other days
                    // merely pass.
                    if (minutes > 0 || day == 1)
                        await player.PlayAsync(minutes + 1);
                }
                // Rows begin at the floor that the arena requires, except for the player with 0
                // minutes, who gets them regardless.
                if (shown.Contains(day) && (player.Floor >= Constants.ARENA_REQUIRED_FLOOR || minutes == 0))
                    await server.DoAsync(call => table.AppendLine(Describe(day, player, call.PlayerOf(player.Uid), call)));
            }
            return table.ToString();
        }
        finally
        {
            // The server is disposed when the try block is left, so it has stopped before its
            // folder goes.
            data.Delete(recursive: true);
        }
    }

    private static string Describe(int day, DailyPlayer daily, Player player, Call call)
    {
        var ladder = Ladder.OfShard(player, call);
        var (opponents, _, odds) = Arena.Offer(ladder, player, static (_, place) => place, call);
        var own = FightSide.Of(player, player.Lineup(PlatoonType.Arena), call.World);
        var rows = opponents.Select(x =>
        {
            var them = call.PlayerOf(x.Uid);
            // Counts fights 21 to 40 only, so that the odds aren't checked against the fights they
            // came from. 12 wins give 0.6.
            var won = call.Try(own, FightSide.Of(them, them.Defenders(PlatoonType.Arena), call.World)).Skip(Trials).Take(Trials).Count(static isWon => isWon);
            return string.Create(CultureInfo.InvariantCulture, $"{x.Score}: {odds[x.Uid].Chance:0.0}/{won / (double)Trials:0.0}");
        });
        return string.Create(CultureInfo.InvariantCulture, $"    {day,3} floor {daily.Floor,3} rank {player.Rank,3} power {player.TotalPower(),9:N0} points {ladder.ScoreOf(player, call),5}  {string.Join("  ", rows)}");
    }
}
