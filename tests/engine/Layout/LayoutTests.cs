using System.Numerics;
using CsCheck;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Layout;

/// <summary>Behaves like wrapped text: an area that needs more height the narrower it gets.</summary>
public sealed class Dough : LayoutBehaviour, ISizeReporter, ITellsLayoutChanges
{
    [Authored] public float area = 10_000;
    public float Height;
    public int Told;

    public int LayoutPriority => 0;
    public void CalculateLayoutInputHorizontal() { }
    public void CalculateLayoutInputVertical() => Height = area / Rect.Width;
    public LayoutSize GetSize(int axis) => axis == 0 ? new(0, 400, -1) : new(Height, Height, -1);
    protected override void OnRectChanged() => Told++;
}

public sealed class LayoutTests : IDisposable
{
    private readonly Host host = new();
    private CanvasScheduler Layout => host.Part<CanvasScheduler>();

    public void Dispose() => host.Dispose();

    private SceneObject Open(string text) => ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse(text), null);

    private static string Places(SceneObject group) => string.Join(" | ", group.Transform.Children.Cast<RectTransform>()
        .Select(x =>
            $"{x.LocalPosition.X + x.Rect.X - group.Rect.Rect.X:0.#},{group.Rect.Rect.YMax - x.LocalPosition.Y - x.Rect.YMax:0.#} {x.Width:0.#}x{x.Height:0.#}"));

    [Fact]
    public void Wrapped_text_in_a_fitter_gets_its_final_height_in_one_immediate_rebuild()
    {
        var column = Open("""
            <column name="c" width="200" inset="50 10" gap="5"><SizeFitter height="Preferred"/>
              <object><Dough/></object><column inset="0 3"><object><Dough area="2000"/></object></column>
            </column>
            """);
        Layout.RebuildNow(column.Rect);
        Assert.Equal(10 + 100 + 5 + 3 + 20 + 3 + 10, column.Rect.Height);
        Assert.Equal("50,10 100x100 | 50,115 100x26", Places(column));
    }

    [Theory]
    [InlineData("<row size='600 100'>", "0,0 100x100 | 100,0 200x100")]
    [InlineData("<row size='600 100' gap='10' inset='20' align='Center'>", "145,20 100x60 | 255,20 200x60")]
    [InlineData("<row size='600 100' expand='Both'>", "0,0 250x100 | 250,0 350x100")]
    [InlineData("<row size='225 100'>", "0,0 75x100 | 75,0 150x100")]
    [InlineData("<row size='600 100' reverse='true'>", "200,0 100x100 | 0,0 200x100")]
    [InlineData("<row size='600 100' control='None'>", "0,0 10x20 | 10,0 10x20")]
    [InlineData("<column size='600 100' expand='None' align='BottomRight'>", "500,60 100x20 | 400,80 200x20")]
    [InlineData("<grid size='250 300' cell='100 50' gap='10 5' align='Top'>", "20,0 100x50 | 130,0 100x50")]
    [InlineData("<grid size='250 300' columns='1' cell='100 50' stretch='true' inset='25'>", "25,25 200x100 | 25,125 200x100")]
    public void Groups_place_their_children(string group, string expected)
    {
        var name = group[1..group.IndexOf(' ')];
        var open = Open($"""
            {group}
              <object size="10 20"><LayoutElement minWidth="50" width="100" height="20"/></object>
              <object size="10 20"><LayoutElement minWidth="100" width="200" height="20"/></object>
              <object size="10 20" active="false"/>
              <object size="10 20"><LayoutElement ignore="true"/></object>
            </{name}>
            """);
        host.Step();
        Assert.Equal(expected, string.Join(" | ", Places(open).Split(" | ").Take(2)));
    }

    [Theory]
    [InlineData("FitInParent", 100)]
    [InlineData("EnvelopeParent", 200)]
    public void A_fitted_picture_keeps_its_shape_in_the_middle_when_its_parent_is_resized(string mode, float side)
    {
        var frame = Open($"<object size='400 300'><object pivot='0 1'><AspectFitter mode='{mode}'/></object></object>");
        host.Step();
        frame.Rect.SizeDelta = new(100, 200);
        Assert.Equal($"{(100 - side) / 2},{(200 - side) / 2} {side}x{side}", Places(frame));
    }

    private sealed class Restless : LayoutBehaviour, IChildPlacer
    {
        public int Asks;
        public void SetLayoutHorizontal() { }

        public void SetLayoutVertical()
        {
            if (Asks-- > 0)
                Layout.Mark(Rect);
        }
    }

    [Fact]
    public void A_request_made_during_a_rebuild_runs_in_the_next_frame_and_then_the_system_rests()
    {
        var restless = Open("<object/>").AddComponent<Restless>();
        restless.Asks = 1;
        host.Step();
        Assert.False(Layout.IsAtRest);
        host.Step();
        Assert.True(Layout.IsAtRest);
        Assert.Equal(-1, restless.Asks);
    }

    private sealed class Participant(Action<CanvasStep> rebuild) : ICanvasParticipant
    {
        public Transform Transform { get; } = new SceneObject("Participant").Transform;
        public void Rebuild(CanvasStep step) => rebuild(step);
        public void LayoutComplete() { }
        public void GraphicUpdateComplete() { }
    }

    [Fact]
    public void A_pass_that_is_asked_for_within_a_pass_takes_nobodys_turn()
    {
        var steps = new List<CanvasStep>();
        var late = new Participant(steps.Add);
        Layout.Register(new Participant(_ =>
        {
            Layout.Register(late);
            Layout.UpdateAllNow();
        }));
        Layout.Register(new Participant(steps.Add));
        host.Step();
        CanvasStep[] pass = [CanvasStep.BeforeLayout, CanvasStep.Layout, CanvasStep.AfterLayout, CanvasStep.BeforeDraw];
        Assert.Equal(pass, steps);
        host.Step();
        Assert.Equal([.. pass, .. pass], steps);
    }

    [Fact]
    public void A_switched_off_or_destroyed_child_closes_its_gap()
    {
        var column = Open("""
            <column size="100 300"><object><LayoutElement height="50"/></object><object><LayoutElement height="60"/></object><object><LayoutElement height="70"/></object></column>
            """);
        host.Step();
        var last = column.Transform.GetChild(2);
        Assert.Equal(-110 + 150, last.LocalPosition.Y + last.SceneObject.Rect.Rect.YMax);

        column.Transform.GetChild(0).SceneObject.SetActive(false);
        host.Step();
        Assert.Equal(-60 + 150, last.LocalPosition.Y + last.SceneObject.Rect.Rect.YMax);

        column.Transform.GetChild(1).SceneObject.Destroy();
        host.Step();
        host.Step();
        Assert.Equal(150, last.LocalPosition.Y + last.SceneObject.Rect.Rect.YMax);
    }

    [Fact]
    public void A_resized_screen_tells_each_stretched_child_once()
    {
        var screen = Open("<object size='400 400'><object fill='parent'><Dough/></object><column fill='parent'><object><Dough/></object></column></object>");
        host.Step();
        var dough = screen.GetComponentsInChildren<Dough>();
        dough.ForEach(x => x.Told = 0);
        screen.Rect.SizeDelta = new(500, 400);
        host.Step();
        host.Step();
        // The second one changes twice: it gets its width first and its height in the vertical pass.
        Assert.Equal([1, 2], dough.Select(x => x.Told));
        Assert.Equal(new Vector2(500, 20), dough[1].SceneObject.Rect.Size);
        Assert.True(Layout.IsAtRest);
    }

    /// <summary>After any changes, a screen looks like one that was laid out anew.</summary>
    [Fact]
    public void What_the_layout_passes_by_is_what_would_not_change()
    {
        const string Row =
            "<row inset='4' gap='3'><object><Dough/></object><column><object><LayoutElement height='20' flexibleWidth='1'/></object><object size='30 30'/></column></row>";
        Gen.Select(Gen.Int[0, 9], Gen.Int[0, 99], Gen.Int[1, 9]).Array[1, 12].Sample(steps =>
        {
            using var own = new Host();
            var screen = ObjectCopier.Copy(own.Part<TemplateLibrary>().Parse(
                $"<object size='500 900'><column fill='parent'>{Row}<object>{Row}</object><row>{Row}{Row}</row></column></object>"), null);
            own.Step();
            foreach (var (kind, which, value) in steps)
            {
                var rects = screen.GetComponentsInChildren<RectTransform>().Skip(1).ToArray();
                if (rects.Length == 0)
                    return;
                var rect = rects[which % rects.Length];
                switch (kind)
                {
                    case 0: screen.Rect.SizeDelta = new(300 + value * 50, 900); break;
                    case 1: rect.SceneObject.SetActive(!rect.SceneObject.ActiveSelf); break;
                    case 2: rect.SetAsFirstSibling(); break;
                    case 3: rect.SceneObject.AddComponent<LayoutElement>().MinHeight = value * 10; break;
                    case 4 when rect.GetComponent<LayoutGroup>() is { } group: group.Inset = new(value, 2, value, 3); break;
                    case 5 when rect.GetComponent<LayoutElement>() is { } element: element.Enabled = !element.Enabled; break;
                    case 6 when which > 50: rect.SceneObject.Destroy(); break;
                    case 7 when rect.GetComponent<LinearGroup>() is { } line: line.Control = (Axes)(value % 4); break;
                    default:
                        foreach (var dough in rect.SceneObject.GetComponentsInChildren<Dough>())
                        {
                            dough.area = value * 3000;
                            dough.MarkForLayout();
                        }
                        break;
                }
                if (value > 3)
                    own.Step();
            }

            string Look(SceneObject item) => string.Join("\n", item.GetComponentsInChildren<RectTransform>().Where(x => x.SceneObject.ActiveInHierarchy)
                .Select(x => $"{x.SceneObject.Path.Split('/').Length} {x.Size} {x.AnchoredPosition}"));
            own.Run(0.1);
            var anew = ObjectCopier.Copy(screen, null);
            own.Run(0.1);
            Assert.Equal(Look(anew), Look(screen));
        }, iter: 500);
    }
}
