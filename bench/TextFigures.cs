using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>What text costs: a long label laid out again, the labels of a full screen, and both ways of drawing.</summary>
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
    }
}
