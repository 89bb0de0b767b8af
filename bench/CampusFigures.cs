using Nightlore.Engine;
using Nightlore.Server;

namespace Nightlore.Bench;

/// <summary>Measures the island with a full school: 40 people and 10 cats that move all the time.</summary>
public static class CampusFigures
{
    private const double FrameSeconds = 1 / 60.0;

    public static void Run()
    {
        foreach (var painting in new[] { RenderBackend.Memory, RenderBackend.Best })
        {
            var folder = Directory.CreateTempSubdirectory("campus-figures").FullName;
            try
            {
                Show(painting, folder);
            }
            finally
            {
                Directory.Delete(folder, recursive: true);
            }
        }
    }

    private static void Show(RenderBackend painting, string folder)
    {
        var server = Task.Run(() => WorldServer.StartAsync(new() { Data = Path.Combine(folder, "world"), WarmsUp = true }));
        using (var host = new Host())
        {
            Engine.ContentFolder.Use(host, Engine.ContentFolder.Find());
            TypeRegistry.Add(typeof(GameLifetimeScope).Assembly);
            host.Part<DataFolder>().Path = Path.Combine(folder, "device");
            host.Part<CloudFolder>().Path = Path.Combine(folder, "cloud");
            host.Part<WorldAddress>().AskLater(() => server.Result.Address);
            host.Part<StartDetour>().WithoutTutorial = true;
            host.Part<GameLog>().Logger.Output = static _ => { };
            using var window = new GameWindow(host, new() { Offscreen = true, Painting = painting });
            var way = painting == RenderBackend.Memory ? "memory" : window.PaintsWith.Split(' ')[0] == "OpenGL" ? "OpenGL in software" : "graphics card";
            var scene = new GalleryScene(host);
            host.Part<GalleryPages>().Open("Island");
            while (!host.Scenes.All.SelectMany(static x => x.Roots).Any(static x => x.GetComponent<CampusController>() is { IsInitialized: true }))
                Frame(window);
            var campus = host.Scenes.All.SelectMany(static x => x.Roots).Select(static x => x.GetComponent<CampusController>())
                .First(static x => x is not null)!;
            for (var i = 0; i < 600; i++)
                Frame(window);
            Measure.PrintFrames($"{way}: as it opens", () => Frame(window));
            campus.CameraController.SetCameraZoom(0);
            Measure.PrintFrames($"{way}: the whole island", () => Frame(window));
            campus.CameraController.SetCameraZoom(2.5f);
            Measure.PrintFrames($"{way}: one classroom", () => Frame(window));
            campus.CameraController.SetCameraZoom(1.15f);
            var at = 0f;
            Measure.PrintFrames($"{way}: dragged across", () =>
            {
                campus.CameraController.LookAt(0, 18 * MathF.Sin(at += 0.01f));
                Frame(window);
            });
        }
        Task.Run(async () => await (await server).DisposeAsync()).Wait();
    }

    private static void Frame(GameWindow window)
    {
        window.RunFrame(FrameSeconds);
        window.WaitForGpu();
    }
}
