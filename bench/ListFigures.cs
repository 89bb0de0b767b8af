using System.Diagnostics;
using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Scrolls fast through a thousand rows of unknown height, and measures the frames, the cells in use and the allocated memory.</summary>
public static class ListFigures
{
    private const float FlingSpeed = 20000;
    private const double Frame = 1 / 60.0;

    public static void Run()
    {
        Show("without drawing", null);
        foreach (var painting in new[] { RenderBackend.Best, RenderBackend.Memory })
            Show(null, painting);
    }

    private static void Show(string? way, RenderBackend? painting)
    {
        TypeRegistry.Add(typeof(ListsPage).Assembly);
        using var host = new Host { LogSink = _ => { } };
        ContentFolder.Use(host, ContentFolder.Find());
        using var window = painting is { } kind ? new GameWindow(host, new() { Offscreen = true, Painting = kind }) : null;
        var root = host.Part<GalleryPages>().Open("Lists");
        var page = root.GetComponentInChildren<ListsPageView>()!;
        var list = page.GetComponentsInChildren<ListLayoutGroup>()[0];
        var view = list.GetComponentInParent<ScrollViewBase>()!;
        way ??= painting == RenderBackend.Memory ? "memory" : window!.PaintsWith.Split(' ')[0] == "OpenGL" ? "OpenGL in software" : "graphics card";

        // In the first pass the list measures every row. In the second one it knows their heights.
        foreach (var what in new[] { "new rows", "known rows" })
        {
            view.verticalNormalizedPosition = 1;
            for (var i = 0; i < 30; i++)
                RunFrame();
            var times = new List<double>();
            var (cells, rows) = (0, 0);
            var bytes = GC.GetTotalAllocatedBytes(precise: true);
            while (list.ViewIndexRange.End < 1000 && times.Count < 3000)
            {
                view.velocity = new(0, FlingSpeed);
                var watch = Stopwatch.GetTimestamp();
                RunFrame();
                times.Add(Stopwatch.GetElapsedTime(watch).TotalMilliseconds);
                (cells, rows) = (Math.Max(cells, list.VisibleCount), list.ViewIndexRange.End);
            }
            bytes = (GC.GetTotalAllocatedBytes(precise: true) - bytes) / times.Count;
            times.Sort();
            Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
                $"  {way + ", " + what,-32} median {times[times.Count / 2],6:0.00} ms  worst {times[^1],6:0.00} ms  {cells} cells for {rows} rows in {times.Count} frames  {bytes} bytes a frame"));
        }

        void RunFrame()
        {
            if (window is null)
            {
                host.Step(Frame);
                return;
            }
            window.RunFrame(Frame);
            window.WaitForGpu();
        }
    }
}
