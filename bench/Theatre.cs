using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>The game and a world of its own, without a window: battles are shown there as players see them, but without waiting for the clock.</summary>
internal sealed class Theatre : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("theatre").FullName;
    private readonly WorldServer server;

    public Theatre(float speed)
    {
        server = Task.Run(() => WorldServer.StartAsync(new() { Data = Path.Combine(folder, "world") })).GetAwaiter().GetResult();
        TypeRegistry.Add(typeof(GameLifetimeScope).Assembly);
        Engine.ContentFolder.Use(Host, Engine.ContentFolder.Find());
        Host.Part<DataFolder>().Path = Path.Combine(folder, "device");
        Host.Part<CloudFolder>().Path = Path.Combine(folder, "cloud");
        Host.Part<WorldAddress>().Address = server.Address;
        Host.Part<StartDetour>().WithoutTutorial = true;
        Host.Part<GameLog>().Logger.Output = static _ => { };
        Host.Part<GameLog>().Logger.Written += x =>
        {
            if (x.Type != LogType.Log)
                Complaints.Add(x.Text);
        };
        BootScene.Load(Host);
        Scene = new GalleryScene(Host);
        Greetings.Close(Scene, () => Host.Step());
        Services = GameLifetimeScope.FindFast()!.Container!;
        Popups = Services.Resolve<PopupFactory>();
        Host.Run(1);
        Services.Resolve<PlayerDataService>().LocalSaveData!.GameSettings!.BattleSpeed = speed;
        Complaints.Clear();
    }

    public Host Host { get; } = new();
    public GalleryScene Scene { get; }
    public IContainer Services { get; }
    public PopupFactory Popups { get; }

    /// <summary>Warnings and errors that were logged since home opened.</summary>
    public List<string> Complaints { get; } = [];

    /// <param name="decided">Called once, before the screen closes.</param>
    /// <returns>The frames until the battle was decided, and until the screen had closed.
    /// A screen that is still open after the most frames is closed.</returns>
    public (int DecidedAfter, int Frames) Show(ServerBattleConfig config, double frameSeconds, int mostFrames, Action<BattleView>? decided = null)
    {
        var opening = Popups.ShowPopupOnTopAsync<BattleView>(config);
        var (view, frames, decidedAfter) = (default(BattleView), 0, 0);
        for (; view is not { IsExited: true } && frames < mostFrames; frames++)
        {
            Host.Step(frameSeconds);
            view ??= opening.IsCompleted ? opening.Result : null;
            if (decidedAfter > 0 || view?.Outcome is null)
                continue;
            decidedAfter = frames;
            decided?.Invoke(view);
        }
        if (view is { IsExited: false })
        {
            Popups.CloseThisPopup(view);
            Host.Run(1);
        }
        return (decidedAfter, frames);
    }

    public void Dispose()
    {
        Host.Dispose();
        server.DisposeAsync().AsTask().GetAwaiter().GetResult();
        Directory.Delete(folder, recursive: true);
    }
}
