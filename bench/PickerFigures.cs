using System.Diagnostics;
using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Scrolls fast through five hundred characters to choose from. No frame may take longer than a sixtieth of a second.</summary>
public static class PickerFigures
{
    private const float FlingSpeed = 4000;
    private const double Frame = 1 / 60.0;

    public static void Run()
    {
        Show("without drawing", null);
        Show("OpenGL", RenderBackend.Best);
        Show("memory", RenderBackend.Memory);
    }

    private static void Show(string way, RenderBackend? painting)
    {
        TypeRegistry.Add(typeof(GameLifetimeScope).Assembly);
        using var host = new Host { LogSink = _ => { } };
        ContentFolder.Use(host, ContentFolder.Find());
        using var window = painting is { } kind ? new GameWindow(host, new() { Offscreen = true, Painting = kind }) : null;
        host.Part<GalleryPages>().Open("Pickers");
        var scene = new GalleryScene(host);
        RunFrames(60);
        scene.Click("Many");
        RunFrames(60);
        var grid = scene.Find<GridView>("People/Viewport/Content");
        var view = scene.Find<ScrollViewBase>("People");

        foreach (var what in new[] { "first time", "second time" })
        {
            view.verticalNormalizedPosition = 1;
            RunFrames(60);
            var times = new List<double>();
            var bytes = GC.GetTotalAllocatedBytes(precise: true);
            while (grid.ViewIndexRange.End < 500 && times.Count < 3000)
            {
                view.velocity = new(0, FlingSpeed);
                times.Add(RunFrame());
            }
            bytes = (GC.GetTotalAllocatedBytes(precise: true) - bytes) / times.Count;
            var dropped = times.Count(static x => x > Frame * 1000);
            times.Sort();
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"  {way + ", " + what,-32} median {times[times.Count / 2],6:0.00} ms  99 of 100 {times[times.Count * 99 / 100],6:0.00} ms  worst {times[^1],6:0.00} ms  {dropped} of {times.Count} frames too long  {bytes} bytes a frame"));
        }

        void RunFrames(int count)
        {
            for (var i = 0; i < count; i++)
                RunFrame();
        }

        double RunFrame()
        {
            var start = Now();
            if (window is null)
                host.Step(Frame);
            else
                window.RunFrame(Frame);
            window?.WaitForGpu();
            return (Now() - start).TotalMilliseconds;
        }

        TimeSpan Now() => painting == RenderBackend.Best ? Stopwatch.GetElapsedTime(0) : ThreadClock.Now;
    }
}
