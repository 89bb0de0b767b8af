using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Text;

public sealed class LabelTests : IDisposable
{
    private readonly Host host = new();

    public LabelTests() => ContentFolder.Use(host, ContentFolder.Find());

    public void Dispose() => host.Dispose();

    private SceneObject Open(string text) => ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse(text), null);

    [Fact]
    public void A_label_in_a_column_wraps_and_gets_its_height_in_one_rebuild()
    {
        var column = Open("""
            <column name="c" width="400"><SizeFitter height="Preferred"/>
              <object name="text"><Label text="Six lamps burn on the stairs, and the seventh is the one that you brought along."/></object>
            </column>
            """);
        var label = column.GetComponentInChildren<Label>()!;
        host.Part<CanvasScheduler>().RebuildNow(column.Rect);
        Assert.Equal(4, label.Layout.Lines.Length);
        Assert.Equal(4 * 50, column.Rect.Height, 0.1f);

        label.Text = "Short";
        Assert.Equal(50, label.PreferredHeight(400), 0.1f);
        host.Step();
        Assert.Equal(50, column.Rect.Height, 0.1f);
    }

    [Fact]
    public void A_change_is_told_once_before_the_drawing_and_a_still_label_rests()
    {
        var label = Open("""<object name="text" size="300 100"><Label text="One"/></object>""").GetComponent<Label>()!;
        var told = new List<string>();
        label.LaidOut += x => told.Add(x.Text);
        host.Part<Labels>().TextChanged += x => told.Add($"all: {x.Text}");
        host.Step();
        host.Step();
        Assert.Equal(["One", "all: One"], told);

        told.Clear();
        label.Text = "Two";
        label.Text = "Three";
        label.Color = Color.Black;
        host.Step();
        host.Step();
        Assert.Equal(["Three", "all: Three"], told);
    }

    [Fact]
    public void The_language_of_the_game_reaches_labels_that_are_shown()
    {
        var label = Open("""<object name="text" size="300 100"><Label text="直"/></object>""").GetComponent<Label>()!;
        host.Step();
        Assert.Equal("Noto Sans CJK JP", label.Font!.FamilyName);
        host.Part<FontLibrary>().Language = "zh-Hans";
        Assert.Equal("Noto Sans CJK SC", label.Font!.FamilyName);
    }
}
