using System.Globalization;
using System.Text;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>Plays ninety days with 10, 15, 30 and 90 minutes a day on the real server, and prints how far each player gets.</summary>
public static class EconomyFigures
{
    private const int Days = 90;
    private static readonly int[] shown = [1, 3, 7, 14, 21, 30, 45, 60, 90];

    /// <summary>Minutes of each sitting, and the number of sittings a day.</summary>
    private static readonly (double Minutes, int Sittings)[] players = [(10, 1), (15, 1), (15, 2), (22.5, 4)];

    public static void Run() => Task.Run(RunAsync).GetAwaiter().GetResult();

    private static async Task RunAsync()
    {
        // Each player has a separate world, so all of them can play at the same time.
        foreach (var table in players.Select(static x => Task.Run(() => PlayAsync(x.Minutes, x.Sittings))).ToArray())
            Console.Write(await table);
    }

    private static async Task<string> PlayAsync(double minutes, int sittings)
    {
        var table = new StringBuilder();
        var data = Directory.CreateTempSubdirectory("world");
        try
        {
            var clock = new DayClock();
            await using var server = await WorldServer.StartAsync(new() { Data = data.FullName, Time = clock, Chance = Chance.From(1) });
            var player = await DailyPlayer.CreateAsync(server.Address, new(WorldContent.FindFolder()));
            table.AppendLine($"  {minutes * sittings:0} minutes a day\n    day floor  rank level        power    gold earned      gold left");
            var (rankSince, longestWait) = (1, 0);
            var stands = new Dictionary<string, int>();
            for (var day = 1; day <= Days; day++)
            {
                var (rank, earned) = (player.Rank, 0L);
                for (var sitting = 0; sitting < sittings; sitting++)
                {
                    clock.Now = DayClock.FirstDay.AddDays(day - 1).AddHours(8 + sitting * 4);
                    await player.PlayAsync(minutes);
                    earned += player.GoldEarned;
                }
                if (player.UnbeatenGuest is { } guest)
                    stands[guest] = stands.GetValueOrDefault(guest) + 1;
                if (player.Rank > rank)
                    rankSince = day;
                if (day <= 60)
                    longestWait = Math.Max(longestWait, day - rankSince);
                if (shown.Contains(day))
                    table.AppendLine(string.Create(CultureInfo.InvariantCulture,
                        $"    {day,3} {player.Floor,5} {player.Rank,5} {player.Level,5} {player.Power,12:N0} {earned,14:N0} {player.Gold,14:N0}"));
            }
            var (stage, longestStand) = stands.DefaultIfEmpty().MaxBy(static x => x.Value);
            table.AppendLine(
                $"    longest wait for a rank in the first 60 days: {longestWait} days; longest stand before one guest of the tower: {longestStand} days {stage}; {player.Requests:N0} requests");
            return table.ToString();
        }
        finally
        {
            data.Delete(recursive: true);
        }
    }
}
