using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>What a frame costs in a window that nobody sees, with OpenGL and in plain memory.</summary>
public static class WindowFigures
{
    private static readonly string?[] pages = [null, "Panels", "Text styles", "Text fields"];

    public static void Run()
    {
        foreach (var painting in new[] { PaintingKind.Best, PaintingKind.Memory })
        {
            foreach (var page in pages)
                Show(painting, page);
        }
    }

    private static void Show(PaintingKind painting, string? page)
    {
        using var host = new Host { LogSink = _ => { } };
        ContentFolder.Use(host, ContentFolder.Find());
        using var window = new GameWindow(host, new() { Offscreen = true, Painting = painting });
        if (page is not null)
            host.Part<GalleryPages>().Open(page);

        var way = painting == PaintingKind.Memory ? "memory" : window.PaintsWith.Split(' ')[0] == "OpenGL" ? "OpenGL in software" : "graphics card";
        Measure.Print($"{way}: {page ?? "nothing"}", () =>
        {
            window.RunFrame(1 / 60.0);
            window.WaitForCard();
        });
    }
}
