using Brindle;
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Measures what moving widgets cost in each frame, without the drawing of the rest of the screen.</summary>
public static class WidgetFigures
{
    public static void Run()
    {
        TypeRegistry.Add(typeof(TabsPage).Assembly);
        using var host = new Host();
        ContentFolder.Use(host, ContentFolder.Find());
        using var picture = new RenderTexture(1080, 2340, 0.5f);

        void Show(string what, string content, Action<SceneObject>? each = null)
        {
            var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse($"<object><Canvas/>{content}</object>"), null);
            host.Run(2);
            Measure.Print($"{what}: a step", () =>
            {
                each?.Invoke(root);
                host.Step();
            });
            Measure.Print($"{what}: drawing", () =>
            {
                host.Part<SceneRenderer>().DrawFrame(picture.Begin(Color.Black));
                picture.End();
            });
            root.DestroyNow();
            host.Step();
        }

        Show("an empty screen", "");
        Show("400 particles", """<object><ParticleSystem rate="400" life="1" speed="100 400" colors="lamp300, ember/0"/></object>""");
        Show("200 characters being typed",
            $"""<object size="900 600"><Label style="story" text="{string.Concat(Enumerable.Repeat("Lamps ", 33))}"/><RichTextTypewriterEffect characterFadeIn="1000"/></object>""");
        var part = 0f;
        Show("10 round bars that fill", string.Concat(Enumerable.Repeat("""<use template="Widgets/ProgressBar"/>""", 10)), root =>
        {
            part = (part + 0.01f) % 1;
            foreach (var child in root.Transform.Children)
                child.Find("Fill")!.SceneObject.GetComponent<Image>()!.FillAmount = part;
        });
    }
}
