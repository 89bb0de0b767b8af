using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Measures text: a long label that is laid out again, the labels of a full screen, and both ways of drawing.</summary>
public static class TextFigures
{
    private const string Story = "「まだ消さないで」と彼女は言った。Five lamps burn for those who haven't come home; the sixth is yours. 돌아오지 않은 이들을 위해 등불이 타오른다. ";

    public static void Run()
    {
        using var fonts = new FontLibrary { Language = "ja" };
        var format = new TextFormat { Size = 34, LineHeight = 50 };
        var text = string.Concat(Enumerable.Repeat(Story, 30))[..2000];
        using var story = new TextLayout(fonts) { Format = format, Bounds = new(0, 0, 900, 2000) };

        Measure.Print("2,000 characters, new text", () =>
        {
            story.Text = story.Text == text ? text[1..] : text;
            _ = story.Lines.Length;
        });
        Measure.Print("2,000 characters, new width", () =>
        {
            story.Bounds = story.Bounds with { Width = story.Bounds.Width == 900 ? 880 : 900 };
            _ = story.Lines.Length;
        });

        var labels = Enumerable.Range(0, 300).Select(i => new TextLayout(fonts) { Format = format, Text = $"{i} {Story[..60]}" }).ToArray();
        Measure.Print("300 wrapped labels, new text", () =>
        {
            foreach (var label in labels)
            {
                label.Text = label.Text.EndsWith('.') ? label.Text[..^1] : label.Text + ".";
                label.Bounds = new(0, 0, 500, label.PreferredHeight(500));
                _ = label.Lines.Length;
            }
        });

        using var picture = new RenderTexture(1080, 2340, 0.5f);
        var painter = picture.Begin();
        Measure.Print("drawing 2,000 characters as blobs", () => story.Draw(painter));
        story.Alter();
        Measure.Print("drawing 2,000 characters as vertices", () => story.Draw(painter));
        picture.End();
        RunScreen();
    }

    /// <summary>A list of 300 rows, five objects each.</summary>
    private static void RunScreen()
    {
        using var host = new Host();
        ContentFolder.Use(host, ContentFolder.Find());
        host.Part<EventSystem>();
        var row = host.Part<TemplateLibrary>().Parse("""
            <row name="Row" gap="24" inset="24">
              <Panel style="card"/>
              <object name="Icon"><Icon icon="key"/></object>
              <object name="Text"><LayoutElement flexibleWidth="1"/> <Label/></object>
              <object name="Arrow"><Icon icon="next"/></object>
              <object name="Spare"/>
            </row>
            """);
        var screen = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""<column name="List" size="1080 2340"><Canvas/></column>"""), null);
        Measure.Print("a row with a label, copied, shown and destroyed", () => ObjectCopier.Copy(row, screen.Transform).DestroyNow());
        var labels = Enumerable.Range(0, 300).Select(i => ObjectCopier.Copy(row, screen.Transform).GetComponentInChildren<Label>()!).ToArray();
        for (var i = 0; i < labels.Length; i++)
            labels[i].Text = $"{i} {Story[..60]}";
        host.Step();

        var turn = 0;
        Measure.Print("frame of 1,500 objects, 300 labels, nothing changes", () => host.Step());
        Measure.Print("the same, one label changes", () =>
        {
            var label = labels[++turn % 300];
            label.Text = label.Text.EndsWith('.') ? label.Text[..^1] : label.Text + ".";
            host.Step();
        });
    }
}
