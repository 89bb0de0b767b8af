using System.Numerics;
using Autofac;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Templates;

public sealed class Lamp : Component, IOnInjectStartable
{
    [Authored] public string? Text;
    [Authored] public Lamp? Twin;
    [Authored] public List<LampRow> Rows = [];
    [Authored] public WiredEvent Lit = new();
    [Authored] public WiredEvent<int> Dimmed = new();
    [Inject] public Random Random = null!;
    public List<string> Told = [];

    [Wired] public void Say(string what) => Told.Add(what);
    [Wired] public void Dim(int by) => Told.Add($"dim {by}");
    public void Secret() => Told.Add("secret");
    public void OnInjectStart() => Told.Add(Random is null ? "not injected" : "injected");
    protected override void OnCreated() => Told.Add("created");
}

public sealed class LampRow
{
    [Authored] public Color Color;
    [Authored] public SceneObject? Object;
}

public sealed class Socket : Component
{
    [Authored] private Lamp lamp = null!;
    public Lamp Lamp => lamp;
}

[Requires(typeof(Lamp))]
public sealed class Shade : Component;

public sealed class TemplateTests : IDisposable
{
    private readonly Host host = new();
    private readonly TemplateLibrary library;

    public TemplateTests() => library = host.Part<TemplateLibrary>();

    public void Dispose() => host.Dispose();

    private const string Pair = """
        <object name="Pair" layer="UI" size="400 200">
          <Lamp id="first" Text="one" Twin="@second">
            <Rows><row Color="#FF0000" Object="@second"/><row Color="#00FF0080"/></Rows>
          </Lamp>
          <object id="second" name="Second" fill="parent" margin="10 20 30 40"><Lamp Text="two"/></object>
          <on Lamp.Lit="@second.Lamp.Say" value="hello"/>
          <on Lamp.Dimmed="@second.Lamp.Dim"/>
        </object>
        """;

    /// <summary>Templates that are copied often get compiled code for it, so both ways are tested.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(200)]
    public void A_copy_points_into_itself_and_shares_nothing_that_it_may_change(int copiesBefore)
    {
        library.Add("Pair", library.Parse(Pair));
        var template = library.Parse("""
            <object name="Shelf">
              <use id="a" template="Pair" name="A" position="5 6">
                <set on="Second" Lamp.Text="changed" width="50"/>
              </use>
              <Socket lamp="@a"/>
            </object>
            """);
        for (var i = 0; i < copiesBefore; i++)
            ObjectCopier.Copy(template);
        var shelf = ObjectCopier.Copy(template, null);
        var lamp = shelf.GetComponent<Socket>()!.Lamp;
        var second = lamp.Twin!;

        Assert.Same(lamp.Transform.GetChild(0), second.Transform);
        Assert.Equal("changed", second.Text);
        Assert.Same(second.SceneObject, lamp.Rows[0].Object);
        Assert.Equal(new Color(0, 1, 0, 128 / 255f), lamp.Rows[1].Color);
        Assert.Equal(new Vector2(400 + 50, 200 - 60), second.SceneObject.Rect.Size);

        lamp.Lit.Invoke();
        lamp.Dimmed.Invoke(3);
        Assert.Equal(["created", "hello", "dim 3"], second.Told);

        lamp.Rows.Clear();
        Assert.Equal(2, ObjectCopier.Copy(template, null).GetComponent<Socket>()!.Lamp.Rows.Count);
    }

    [Fact]
    public void A_component_that_another_one_requires_is_the_one_that_the_file_describes()
    {
        var lamps = library.Parse("""<object><Shade/><Lamp Text="first"/><Lamp Text="second"/></object>""").GetComponents<Lamp>();
        Assert.Equal(["first", "second"], lamps.Select(x => x.Text));
    }

    [Fact]
    public void The_injector_fills_and_tells_before_anything_is_created()
    {
        var builder = new ContainerBuilder();
        builder.RegisterInstance(new Random(1));
        using var container = builder.Build();

        var copy = new Injector(container).Instantiate(library.Parse(Pair), null);
        Assert.All(copy.GetComponentsInChildren<Lamp>(), x => Assert.Equal(["injected", "created"], x.Told));
    }

    [Theory]
    [InlineData("<object><Lamp Txet='a'/></object>", "(1,15): Lamp has no field 'Txet', did you mean 'Text'?")]
    [InlineData("<object>\n<Lmap/></object>", "(2,2): no component is called 'Lmap', did you mean 'Lamp'?")]
    [InlineData("<object>\n\n<Lamp id='a' Twin='@b'/></object>", "(3,14): no element has the id 'b', did you mean 'a'?")]
    [InlineData("<object><Socket/></object>", "needs its field 'lamp'")]
    [InlineData("<object><TimelineDirector><timeline><tracks><AudioTrack><clips><clip start='0'/></clips></AudioTrack></tracks></timeline></TimelineDirector></object>", "AudioTrackClip needs its field 'sound'")]
    [InlineData("<object><Lamp id='a'/><on Lamp.Lit='@a.Lamp.Secret'/></object>", "Lamp offers no method 'Secret' to templates")]
    [InlineData("<object><Lamp id='a'/><on Lamp.Lit='@a.Lamp.Dim'/></object>", "wants a Int32")]
    [InlineData("<object sise='1 2'/>", "no attribute of 'object' is called 'sise', did you mean 'size'?")]
    [InlineData("<objekt/>", "(1,2): a template is one of object, column, row, grid, use, not 'objekt', did you mean 'object'?")]
    [InlineData("<object>\n<object active='maybe'/></object>", "(2,9): 'maybe' is no true or false")]
    [InlineData("<object>\n<Lamp enabled='no'/></object>", "(2,7): 'no' is no true or false")]
    [InlineData("<object size='1 x'/>", "'x' in '1 x' is no number")]
    [InlineData("<object><use template='Nowhere'/></object>", "No template is called 'Nowhere'")]
    [InlineData("<object><a></object>", "(1,14): ")]
    public void A_mistake_is_named_with_its_line_and_the_near_miss(string text, string expected)
    {
        var mistake = Assert.Throws<TemplateException>(() => library.Parse(text));
        Assert.Contains(expected, mistake.Message);
    }

    [Fact]
    public void What_nobody_asks_for_is_read_again_and_what_code_has_made_stays()
    {
        var folder = Directory.CreateTempSubdirectory("templates-").FullName;
        try
        {
            File.WriteAllText(Path.Combine(folder, "Old.xml"), "<object/>");
            File.WriteAllText(Path.Combine(folder, "New.xml"), "<object/>");
            library.AddFolder(folder);
            library.Add("Made", new("Made"));
            var (old, late) = (library.Get("Old"), library.Get("New"));
            Wait(200);
            Assert.Same(late, library.Get("New"));
            Wait(100);
            Assert.Equal((false, true, true), (library.IsRead("Old"), library.IsRead("New"), library.IsRead("Made")));
            Assert.NotSame(old, library.Get("Old"));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }

        void Wait(int seconds)
        {
            for (var i = 0; i < seconds * 10; i++)
                host.Step(0.1);
            library.ForgetUnused();
        }
    }

    [Fact]
    public void No_mistake_hides_another_nor_makes_one()
    {
        var found = Assert.Throws<TemplateException>(() => library.Parse("""
            <object>
              <use id="a" template="Nowhere" name="Away"><set on="Deep/Down" Label.style="body"/><Lamp Txet="b"/></use>
              <Lamp id="b" Twin="@a.Lamp"/> <Socket lamp="@a/Deep"/>
              <on Lamp.Lit="@b.Lamp.Secret"/>
              <object size="1 x"/>
            </object>
            """));
        Assert.Equal([2, 2, 4, 5], found.Mistakes.Select(static x => int.Parse(x.Split('(')[1].Split(',')[0])).Order());
        Assert.NotNull(found.Readable);
    }
}
