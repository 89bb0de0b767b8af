/*
 * Times the frames of an offscreen window, once for each of two painting backends. Each round has
 * its own host and window and measures the empty stage first, so that the difference to the second
 * figure is the cost of the people. The local function Frame is what gets measured, and it also
 * drives the loading in between.
 */
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Measures characters on a stage: the time of a frame with five of them, and the memory of one.</summary>
public static class ActorFigures
{
    private static readonly string[] people = ["Wes", "Qui", "Per", "Bas", "Dre"];

    public static void Run()
    {
        foreach (var painting in new[] { RenderBackend.Best, RenderBackend.Memory })
        {
            using var host = new Host { LogSink = _ => { } };
            ContentFolder.Use(host, ContentFolder.Find());
            using var window = new GameWindow(host, new() { Offscreen = true, Painting = painting });
            var camera = new SceneObject("Camera").AddComponent<Camera>();
            (camera.OrthographicSize, camera.Transform.Position) = (10.4f, new(0, 0, -10));
            var way = painting == RenderBackend.Memory ? "memory" : window.PaintsWith.Split(' ')[0] == "OpenGL" ? "OpenGL in software" : "graphics card";
            Measure.Print($"{way}: an empty stage", Frame);

            var figures = people.Select(static (x, i) =>
            {
                var figure = new SceneObject(x).AddComponent<LayeredFigure>();
                // For indices 0 to 4, x runs from -4 to 4, evenly around the camera.
                figure.Transform.Position = new(2 * i - 4, -10.4f, 0);
                figure.Address = $"ActorChar{x}Academy";
                return figure;
            }).ToList();
            // Loading has to end here, or it would count in the next measurement.
            while (figures.Exists(static x => x.IsLoading))
                Frame();
            foreach (var figure in figures)
                figure.Pose.Mouth.Mumble(10);
            Measure.Print($"{way}: five people who speak", Frame);
            // Four bytes for each pixel: a texture of 1000 x 1000 counts as 4.0 MB.
            if (painting == RenderBackend.Memory)
                Console.WriteLine($"pictures of one: {figures.Average(static x => x.Actor!.Texture.Width * x.Actor.Texture.Height * 4) / 1e6:0.0} MB");

            void Frame()
            {
                window.RunFrame(1 / 60.0);
                // Without this wait, work still queued for the graphics card would be missing from
                // the time.
                window.WaitForGpu();
            }
        }
    }
}
