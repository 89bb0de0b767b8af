using System.Diagnostics;
using System.Globalization;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Shows many battles on the battle screen at its highest speed, without a window. Each must end as the engine computes it.</summary>
public static class PlaybackFigures
{
    private const int Battles = 1000;

    /// <summary>The number of battles after which all screens and pictures that stay in memory are loaded.</summary>
    private const int WarmUp = 50;
    private const double FrameSeconds = 0.1;

    /// <summary>The longest battles take a few minutes of game time.</summary>
    private const int MostFrames = 36000;

    public static void Run()
    {
        using var theatre = new Theatre(speed: 4);
        var content = SampleFights.OpenContent();
        var (stalls, differences, frames, memory) = (0, 0, 0L, 0L);
        var watch = Stopwatch.StartNew();
        for (var seed = 0; seed < WarmUp + Battles; seed++)
        {
            if (seed == WarmUp)
                memory = Settle(theatre.Host);
            var config = Describe(SampleFights.Make(content, seed), seed);
            var (_, taken) = theatre.Show(config, FrameSeconds, MostFrames, view =>
            {
                if (!Differs(view, view.Outcome!, config, content))
                    return;
                differences++;
                Console.WriteLine($"seed {seed}: the screen ends in another way than the engine");
            });
            frames += taken;
            if (taken < MostFrames)
                continue;
            stalls++;
            Console.WriteLine($"seed {seed}: the screen stalls");
        }
        var seconds = watch.Elapsed.TotalSeconds;
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"  battles {Battles}, stalls {stalls}, other ends {differences}, complaints {theatre.Complaints.Count}, frames {frames}, {seconds:0} s, memory {(Settle(theatre.Host) - memory) / 1048576.0:+0.0;-0.0} MB"));
    }

    private static ServerBattleConfig Describe((BattleLineup First, BattleLineup Second) lineups, int seed) => new()
    {
        Seed = seed,
        P1 = lineups.First.ID!,
        P2 = lineups.Second.ID!,
        P1Mobs = lineups.First.Lineup,
        P2Mobs = lineups.Second.Lineup,
        Team1Rank = lineups.First.PlayerRank,
        Team2Rank = lineups.Second.PlayerRank,
    };

    /// <summary>Compares the winner, and the remaining characters with their hit points.</summary>
    private static bool Differs(BattleView view, BattleFinishedPacket outcome, ServerBattleConfig config, Duskmere.ContentFolder content)
    {
        using var battle = Battle.Over(content);
        var recorder = new BattleRecorder(withUpdates: true);
        battle.SetBattleView(recorder);
        var (one, two) = config.CreateLineups();
        battle.StartBattle(one, two, config.Seed);
        var last = recorder.Packets.OfType<BattleUpdatePacket>().Last();
        return outcome.winner != battle.Winner || !Standing(view.Stage.Team1!).SequenceEqual(Standing(BattleTeam.FromData(last.team1)))
            || !Standing(view.Stage.Team2!).SequenceEqual(Standing(BattleTeam.FromData(last.team2)));
    }

    private static IEnumerable<(string, long)> Standing(BattleTeam team) =>
        team.ActiveMonsters.OfType<BattleMonsterInstance>().Select(static x => (x.Mi!.ModelType, x.Hp));

    private static long Settle(Host host)
    {
        host.Run(5);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        return GC.GetTotalMemory(forceFullCollection: true);
    }
}
