using System.Diagnostics;
using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>Measures the time from the start of the game until home is open, and the frames at home.</summary>
public static class HomeFigures
{
    private const double FrameSeconds = 1 / 60.0;

    public static void Run()
    {
        foreach (var painting in new[] { RenderBackend.Best, RenderBackend.Memory })
        {
            var folder = Directory.CreateTempSubdirectory("home-figures").FullName;
            try
            {
                Play(painting, folder, "first start");
                Play(painting, folder, "second start");
            }
            finally
            {
                Directory.Delete(folder, recursive: true);
            }
        }
    }

    private static void Play(RenderBackend painting, string folder, string name)
    {
        var watch = Stopwatch.StartNew();
        var server = Task.Run(() => WorldServer.StartAsync(new() { Data = Path.Combine(folder, "world"), WarmsUp = true }));
        Preparation.Begin();
        using (var host = new Host())
        {
            var content = Engine.ContentFolder.UseLater(host, Engine.ContentFolder.Find());
            host.Part<DataFolder>().Path = Path.Combine(folder, "device");
            host.Part<CloudFolder>().Path = Path.Combine(folder, "cloud");
            host.Part<WorldAddress>().AskLater(() => server.Result.Address);
            host.Part<StartDetour>().WithoutTutorial = true;
            host.Part<GameLog>().Logger.Output = static _ => { };
            using var window = new GameWindow(host, new() { Offscreen = true, Painting = painting });
            var way = painting == RenderBackend.Memory ? "memory" : window.PaintsWith.Split(' ')[0] == "OpenGL" ? "OpenGL in software" : "graphics card";
            content.Wait();
            BootScene.Load(host);
            var scene = new GalleryScene(host);
            Greetings.Close(scene, () => Frame(window));
            while (!HasResident(scene) || !host.Part<AssetLibrary>().IsIdle)
                Frame(window);
            Console.WriteLine($"{way}, {name}: home, behind its greetings, after {watch.Elapsed.TotalSeconds:0.00} s, {Environment.WorkingSet >> 20} MB");

            var resident = scene.Find<LayeredFigure>("HomeStoryScene").Pose;
            resident.Liveliness = 0;
            for (var i = 0; i < 240; i++)
                Frame(window);
            Measure.PrintFrames($"{way}: home, all still", () => Frame(window));
            resident.Liveliness = 1;
            Measure.PrintFrames($"{way}: home, somebody breathes", () => Frame(window));
            scene.Find<HomeTachie>("Home/Content/Company").ShowCustomization();
            Measure.PrintFrames($"{way}: home, the choices slide in", () => Frame(window));
        }
        Task.Run(async () => await (await server).DisposeAsync()).Wait();
    }

    /// <summary>Whoever lives at home comes once their stage is loaded.</summary>
    private static bool HasResident(GalleryScene scene) =>
        scene.Has("HomeStoryScene") && scene.Object("HomeStoryScene").GetComponentInChildren<LayeredFigure>() is not null;

    private static void Frame(GameWindow window)
    {
        window.RunFrame(FrameSeconds);
        window.WaitForGpu();
    }
}
