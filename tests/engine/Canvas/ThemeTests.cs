/*
 * Checks how a theme reads its styles from JSON and reports mistakes in them. Each test writes a
 * theme.json into a temporary folder through Read, which adds that folder to the host's Theme, and
 * then looks at the styles or at the messages gathered by the log sink. xUnit builds a new
 * instance for each test case, so host, folder and log start afresh every time.
 */
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Canvas;

public sealed class ThemeTests : IDisposable
{
    private readonly Host host = new();
    private readonly string folder = Directory.CreateTempSubdirectory().FullName;
    private readonly List<string> logged = [];

    public ThemeTests() => host.LogSink = x => logged.Add(x.Message);

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Styles_are_read_with_their_states_and_keep_what_a_file_leaves_out()
    {
        var theme = Read("""
            {"colors": {"lamp": "#FF8000"},
             "panels": {"card": {"fill": ["lamp", "#000000"], "radius": 12, "pill": true, "glow": {"color": "lamp/50", "blur": 8}, "states": {"pressed": {"sink": 3}}}},
             "texts": {"title": {"serif": true, "line": 60, "states": {"disabled": "lamp"}}}}
            """);

        var (lamp, card, title) = (theme.ColorOf("lamp"), theme.Panel("card"), theme.Text("title"));
        Assert.Equal([lamp, Color.Parse("000000")], card.Fill!);
        // The suffix in "lamp/50" is an opacity in percent, hence alpha 0.5. The border is left
        // out of the file and stays null.
        Assert.Equal((12f, true, null, new Halo(lamp.WithAlpha(0.5f), 8)), (card.Radius, card.Pill, card.Border, card.Glow));
        // The pressed state names only its sink of 3, so its radius of 12 comes from the panel
        // around it.
        Assert.Equal((3f, 12f), (card.In(SelectionState.Pressed).Sink, card.In(SelectionState.Pressed).Radius));
        Assert.Equal((true, 60f, new TextStyle().Size, Color.White, lamp),
            (title.Serif, title.Line, title.Size, title.Color, title.ColorIn(SelectionState.Disabled)));
        Assert.Empty(logged);
    }

    [Theory]
    [InlineData("""{"panels": {"card": {"radus": 12}}}""", "panels 'card': nothing is called 'radus', did you mean 'radius'?")]
    [InlineData("""{"panels": {"card": {"states": {"presed": {}}}}}""", "panels 'card': nothing is called 'presed', did you mean 'Pressed'?")]
    [InlineData("""{"texts": {"title": {"size": "12"}}}""", "texts 'title': ")]
    [InlineData("""{"panels": {"card": {"border": "lmap"}}}""", "panels 'card': 'lmap' is no colour")]
    public void A_mistake_is_told_with_the_style_in_which_it_stands(string file, string told)
    {
        Read(file);

        // A mistake is logged and not thrown, and Single demands that it cause exactly one
        // message.
        Assert.Contains(told, Assert.Single(logged));
    }

    private Theme Read(string file)
    {
        File.WriteAllText(Path.Combine(folder, "theme.json"), file);
        var theme = host.Part<Theme>();
        theme.AddFolder(folder);
        return theme;
    }
}
