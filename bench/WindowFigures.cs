using Brindle;
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Measures frames in a hidden window, painted with OpenGL and in memory.</summary>
public static class WindowFigures
{
    private static readonly (string Name, Action<Host> Open)[] scenes =
    [
        ("nothing", static _ => { }),
        ("Panels", static x => x.Part<GalleryPages>().Open("Panels")),
        ("Text styles", static x => x.Part<GalleryPages>().Open("Text styles")),
        ("Text fields", static x => x.Part<GalleryPages>().Open("Text fields")),
        ("one word changes among 1,500 objects", ChangeWord),
        ("a panel of 300 objects slides", Slide),
        ("a stage that fades over the whole screen", Fade),
        ("eight fighters", static x => Fight(x, explodes: false)),
        ("eight fighters and explosions", static x => Fight(x, explodes: true)),
    ];

    public static void Run()
    {
        foreach (var painting in new[] { RenderBackend.Best, RenderBackend.Memory })
        {
            foreach (var (name, open) in scenes)
                Show(painting, name, open);
        }
    }

    private static void Show(RenderBackend painting, string name, Action<Host> open)
    {
        using var host = new Host { LogSink = _ => { } };
        ContentFolder.Use(host, ContentFolder.Find());
        using var window = new GameWindow(host, new() { Offscreen = true, Painting = painting });
        open(host);

        var way = painting == RenderBackend.Memory ? "memory" : window.PaintsWith.Split(' ')[0] == "OpenGL" ? "OpenGL in software" : "graphics card";
        Measure.Print($"{way}: {name}", () =>
        {
            window.RunFrame(1 / 60.0);
            window.WaitForGpu();
        });
    }

    private static void ChangeWord(Host host)
    {
        var labels = MakeCells(host, 375).GetComponentsInChildren<Label>();
        var frame = 0;
        host.On(FrameStep.Update, () => labels[labels.Count / 2].Text = frame++ % 2 == 0 ? "Lamp" : "Moon");
    }

    private static void Slide(Host host)
    {
        var panel = MakeCells(host, 75).Transform;
        var frame = 0;
        host.On(FrameStep.Update, () => panel.LocalPosition = new(3 * (frame++ % 60), panel.LocalPosition.Y, 0));
    }

    /// <summary>Four objects in each cell: the cell, a panel, an icon and a word.</summary>
    private static SceneObject MakeCells(Host host, int count)
    {
        var canvas = new SceneObject("Canvas");
        canvas.AddComponent<RectTransform>();
        canvas.AddComponent<Canvas>();
        var grid = new SceneObject("Grid", canvas.Transform);
        grid.Rect.Stretch(24, 24, 24, 24);
        var group = grid.AddComponent<GridGroup>();
        (group.Columns, group.Gap) = (count / 25, new(8, 8));
        group.Cell = new(1032f / group.Columns - 8, 2290f / 25 - 8);
        for (var i = 0; i < count; i++)
        {
            var cell = new SceneObject("Cell", grid.Transform);
            Add<Panel>("Panel", cell, x => x.Style = "button");
            Add<Icon>("Icon", cell, x => x.IconName = "moon");
            Add<Label>("Word", cell, x => (x.Text, x.Style, x.Wraps) = ("Lamp", "caption", false));
        }
        host.Run(0.1);
        return grid;

        static void Add<T>(string name, SceneObject cell, Action<T> setUp) where T : Component, new()
        {
            var item = new SceneObject(name, cell.Transform);
            item.Rect.Stretch();
            setUp(item.AddComponent<T>());
        }
    }

    private static void Fade(Host host)
    {
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new(0, 0, -100);
        var fades = new RenderTextureFadeService(new());
        host.On(FrameStep.LateTicks, fades.PostLateTick);
        fades.FadeOut(new SceneObject("Figure"), camera, 1000, 0, 0);
    }

    private static void Fight(Host host, bool explodes)
    {
        string[] fighters = ["CharWesAcademy", "CharRoyAcademy", "CharJasAcademy", "CharDukAcademy",
            "monGargoyle", "monInkMoth", "monCellarBoiler", "monSuitOfArmour"];
        var templates = host.Part<TemplateLibrary>();
        var stage = ObjectCopier.Copy(templates.Get("Battle/Stage"), null).GetComponent<BattleStage>()!;
        ObjectCopier.Copy(templates.Get("uibg_battlestreet"), stage.Transform.Find("World/Backdrop"));
        var slots = stage.RightSlots.Concat(stage.LeftSlots).ToList();
        for (var i = 0; i < slots.Count; i++)
            ObjectCopier.Copy(templates.Get($"{fighters[i]}/{fighters[i]}_Battle"), slots[i].Transform.Find("Figure"))
                .GetComponent<SkeletonAnimation>()!.Play("attack1", loops: true);
        // About one explosion a second, as in a lively fight.
        var next = 0f;
        host.On(FrameStep.LateTicks, () =>
        {
            next -= host.Time.Delta;
            if (next > 0 || !explodes)
                return;
            next = 1;
            ObjectCopier.Copy(templates.Get("BattleEffects/Blast"), slots[5].Transform).GetComponent<ParticleSystem>()!.StopAction = ParticleStopAction.Destroy;
        });
        host.Run(1);
    }
}
