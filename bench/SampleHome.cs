using Autofac;
using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>The sample player's game in a hidden window, with a world of its own, right after the start.</summary>
internal sealed class SampleHome : IDisposable
{
    public const double FrameSeconds = 0.05;

    /// <summary>Measured in the game's time, which passes faster than the clock.</summary>
    private const double SecondsForEach = 8;
    private const double MostSeconds = 30;

    /// <summary>The invitation that the world requires, as it does for the game of a player.</summary>
    private const string Invitation = "bench";

    private readonly string folder = Directory.CreateTempSubdirectory("sample-home").FullName;
    private readonly Task<WorldServer> server;

    public SampleHome()
    {
        MemoryTrimmer.Begin();
        server = Task.Run(() =>
            WorldServer.StartAsync(new() { Invitation = Invitation, Data = Path.Combine(folder, "world"), PlayerStart = "SamplePlayer", WarmsUp = true }));
        Engine.ContentFolder.Use(Host, Engine.ContentFolder.Find());
        Host.Part<DataFolder>().Path = Path.Combine(folder, "device");
        Host.Part<CloudFolder>().Path = Path.Combine(folder, "cloud");
        Host.Part<WorldAddress>().AskLater(() => server.Result.Address);
        Host.Part<WorldAddress>().Invitation = Invitation;
        Host.Part<StartDetour>().Open = static () => GoHomeAsync();
        Host.Part<MemoryTrimmer>();
        Host.Part<GameLog>().Logger.Output = static _ => { };
        Window = new(Host, new() { Offscreen = true, Painting = RenderBackend.Memory });
        BootScene.Load(Host);
        var scene = new GalleryScene(Host);
        while (!scene.Has("Home/Content/Company") || !Host.Part<AssetLibrary>().IsIdle)
            Window.RunFrame(FrameSeconds);
    }

    public Host Host { get; } = new();
    public GameWindow Window { get; }

    public TimeSpan Open(ScreenPage page) => Show(page.OpenAsync(GameLifetimeScope.FindFast()!.Container!));

    public TimeSpan GoHome(double seconds = SecondsForEach) => Show(GoHomeAsync(), seconds);

    /// <summary>Runs frames for at least this time, and until the screen is open.</summary>
    /// <returns>The longest frame, by processor time.</returns>
    public TimeSpan Show(Task opening, double seconds = SecondsForEach)
    {
        var longest = TimeSpan.Zero;
        for (var time = 0.0; time < seconds || !opening.IsCompleted && time < MostSeconds; time += FrameSeconds)
        {
            var start = ThreadClock.Now;
            Window.RunFrame(FrameSeconds);
            var frame = ThreadClock.Now - start;
            longest = frame > longest ? frame : longest;
        }
        return longest;
    }

    public void Dispose()
    {
        Window.Dispose();
        Host.Dispose();
        Task.Run(async () => await (await server).DisposeAsync()).Wait();
        Directory.Delete(folder, recursive: true);
    }

    private static Task GoHomeAsync() => GameLifetimeScope.FindFast()!.Container!.Resolve<IHomeNavigation>().GoHomeAsync(waitInit: true);
}
