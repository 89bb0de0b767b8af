using System.Diagnostics;
using System.Globalization;
using Autofac;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>Many battles through the battle screen at its highest speed, without a window: each must end as the engine says.</summary>
public static class PlaybackFigures
{
    private const int Battles = 1000;

    /// <summary>Screens and pictures that stay for the next one are there by then.</summary>
    private const int WarmUp = 50;
    private const double FrameSeconds = 0.1;

    /// <summary>The longest battles take a few minutes of game time.</summary>
    private const int MostFrames = 36000;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("playback-figures").FullName;
        var server = Task.Run(() => WorldServer.StartAsync(new() { Data = Path.Combine(folder, "world") })).GetAwaiter().GetResult();
        try
        {
            using var host = new Host();
            Play(host, folder, server.Address);
        }
        finally
        {
            server.DisposeAsync().AsTask().GetAwaiter().GetResult();
            Directory.Delete(folder, recursive: true);
        }
    }

    private static void Play(Host host, string folder, string address)
    {
        TypeRegistry.Add(typeof(GameLifetimeScope).Assembly);
        Engine.ContentFolder.Use(host, Engine.ContentFolder.Find());
        host.Part<DataFolder>().Path = Path.Combine(folder, "device");
        host.Part<CloudFolder>().Path = Path.Combine(folder, "cloud");
        host.Part<WorldAddress>().Address = address;
        host.Part<StartDetour>().WithoutTutorial = true;
        host.Part<GameLog>().Logger.Output = static _ => { };
        var complaints = 0;
        host.Part<GameLog>().Logger.Written += x => complaints += x.Type == LogType.Log ? 0 : 1;
        BootScene.Load(host);
        var scene = new GalleryScene(host);
        while (!scene.Has("Home/Content/Company"))
            host.Step();
        var services = GameLifetimeScope.FindFast()!.Container!;
        var popups = services.Resolve<PopupFactory>();
        // The first evening brings a present, which would lie above the first battle.
        for (var patience = Stopwatch.StartNew(); popups.GetCurrentPopup() is not RewardsLootView && patience.Elapsed.TotalSeconds < 10;)
            host.Step();
        popups.ClosePopupOnTopAsync().Forget();
        host.Run(1);
        services.Resolve<PlayerDataService>().LocalSaveData!.GameSettings!.BattleSpeed = 4;

        var content = SampleFights.OpenContent();
        var (stalls, differences, frames, memory) = (0, 0, 0L, 0L);
        complaints = 0;
        var watch = Stopwatch.StartNew();
        for (var seed = 0; seed < WarmUp + Battles; seed++)
        {
            if (seed == WarmUp)
                memory = Settle(host);
            var config = Describe(SampleFights.Make(content, seed), seed);
            var opening = popups.ShowPopupOnTopAsync<BattleView>(config);
            var (view, taken, isCompared) = (default(BattleView), 0, false);
            for (; view is not { IsExited: true } && taken < MostFrames; taken++)
            {
                host.Step(FrameSeconds);
                view ??= opening.IsCompleted ? opening.Result : null;
                if (isCompared || view?.Outcome is not { } outcome)
                    continue;
                isCompared = true;
                if (Differs(view, outcome, config, content))
                {
                    differences++;
                    Console.WriteLine($"seed {seed}: the screen ends in another way than the engine");
                }
            }
            frames += taken;
            if (taken < MostFrames)
                continue;
            stalls++;
            Console.WriteLine($"seed {seed}: the screen stalls");
            popups.CloseThisPopup(view!);
            host.Run(1);
        }
        var seconds = watch.Elapsed.TotalSeconds;
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"  battles {Battles}, stalls {stalls}, other ends {differences}, complaints {complaints}, frames {frames}, {seconds:0} s, memory {(Settle(host) - memory) / 1048576.0:+0.0;-0.0} MB"));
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

    /// <summary>Winner, and everyone who is left with as much health.</summary>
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

    private static IEnumerable<(string, long)> Standing(BattleTeam team) => team.ActiveMonsters.OfType<BattleMonsterInstance>().Select(static x => (x.Mi!.ModelType, x.Hp));

    private static long Settle(Host host)
    {
        host.Run(5);
        GC.Collect();
        GC.WaitForPendingFinalizers();
        return GC.GetTotalMemory(forceFullCollection: true);
    }
}
