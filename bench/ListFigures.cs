using System.Diagnostics;
using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>A thousand rows of unknown height, flung past: what its frames cost, how many cells live, what they allocate.</summary>
public static class ListFigures
{
    private const float FlingSpeed = 20000;
    private const double Frame = 1 / 60.0;

    public static void Run()
    {
        Show("without drawing", null);
        foreach (var painting in new[] { PaintingKind.Best, PaintingKind.Memory })
            Show(null, painting);
    }

    private static void Show(string? way, PaintingKind? painting)
    {
        TypeRegistry.Add(typeof(ListsPage).Assembly);
        using var host = new Host { LogSink = _ => { } };
        ContentFolder.Use(host, ContentFolder.Find());
        using var window = painting is { } kind ? new GameWindow(host, new() { Offscreen = true, Painting = kind }) : null;
        var root = host.Part<GalleryPages>().Open("Lists");
        var page = root.GetComponentInChildren<ListsPageView>()!;
        var list = page.GetComponentsInChildren<ListLayoutGroup>()[0];
        var view = list.GetComponentInParent<ScrollViewBase>()!;
        way ??= painting == PaintingKind.Memory ? "memory" : window!.PaintsWith.Split(' ')[0] == "OpenGL" ? "OpenGL in software" : "graphics card";

        // The first way through teaches every row's height, the second one finds them known.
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
            window.WaitForCard();
        }
    }
}
