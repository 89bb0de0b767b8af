using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>
/// Measures a list screen of the shared templates without the optimisations of lists: 300 rows with a label that wraps, 1,500 objects and more.
/// </summary>
public static class CanvasFigures
{
    private const string Duty = "Light every lamp on the stairs, also the ones that say they are resting";

    public static void Run()
    {
        Show(null);
        Show(RenderBackend.Best);
        Show(RenderBackend.Memory);
    }

    private static void Show(RenderBackend? painting)
    {
        using var host = new Host { LogSink = _ => { } };
        ContentFolder.Use(host, ContentFolder.Find());
        using var window = painting is { } kind ? new GameWindow(host, new() { Offscreen = true, Painting = kind }) : null;
        var screen = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object name="Duties"><Canvas/> <GraphicRaycaster/>
              <object fill="parent"><Panel style="screen"/></object>
              <object name="Title" anchor="top-left" size="600 80" position="48 -48"><Label style="title" text="Duties"/></object>
              <object name="View" fill="parent" margin="48 200 48 160"><Panel style="panel"/> <RectMask/>
                <column id="rows" name="Rows" anchor="top" fill="width" gap="0" expand="Width"><SizeFitter height="Preferred"/></column>
              </object>
              <use template="Widgets/MainButton" anchor="bottom" size="984 128" position="0 48"><set on="Label" Label.text="Collect 4 rewards"/></use>
            </object>
            """), null);
        var rows = screen.Transform.Find("View/Rows")!;
        var row = host.Part<TemplateLibrary>().Get("Widgets/Row");
        var labels = Enumerable.Range(0, 300).Select(i =>
        {
            var label = ObjectCopier.Copy(row, rows).Transform.Find("Label")!.SceneObject.GetComponent<Label>()!;
            label.Text = $"{i} {Duty}";
            return label;
        }).ToArray();

        var view = (RectTransform)screen.Transform.Find("View")!;
        var scheduler = host.Part<CanvasScheduler>();
        if (window is null)
        {
            host.Step();
            Console.WriteLine($"  {screen.GetComponentsInChildren<Transform>().Count} objects");
            Measure.Print("layout of the whole screen, a little wider or narrower", () =>
            {
                view.OffsetMax = view.OffsetMax with { X = view.OffsetMax.X == -48 ? -50 : -48 };
                scheduler.RebuildNow(screen.Rect);
            });
        }

        var way = painting == RenderBackend.Memory ? "memory" : window is null ? "without drawing"
            : window.PaintsWith.Split(' ')[0] == "OpenGL" ? "OpenGL in software" : "graphics card";
        Measure.Print($"{way}: a frame in which nothing changes", RunFrame);
        var turn = 0;
        Measure.Print($"{way}: a frame in which one label changes", () =>
        {
            var label = labels[turn++ % 300];
            label.Text = label.Text.EndsWith('.') ? label.Text[..^1] : label.Text + ".";
            RunFrame();
        });

        void RunFrame()
        {
            if (window is null)
            {
                host.Step();
                return;
            }
            window.RunFrame(1 / 60.0);
            window.WaitForGpu();
        }
    }
}
