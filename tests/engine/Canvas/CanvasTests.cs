using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Canvas;

public sealed class CanvasTests : IDisposable
{
    private readonly Host host = new();
    private readonly GalleryScene scene;
    private readonly List<string> told = [];

    public CanvasTests()
    {
        scene = new(host);
        host.Part<Theme>().AddFolder(Path.Combine(ContentFolder.Find(), "theme"));
    }

    public void Dispose() => host.Dispose();

    private SceneObject Open(string text)
    {
        var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse(text), null);
        foreach (var button in root.GetComponentsInChildren<Button>())
            button.OnClick.AddListener(() => told.Add(button.Name));
        host.Step();
        return root;
    }

    private string Click(float x, float y)
    {
        told.Clear();
        scene.ClickAt(new(x, y));
        return string.Join(", ", told);
    }

    private Color PixelAt(float x, float y)
    {
        var size = host.Part<GameScreen>().Size;
        using var picture = new RenderTexture(size.X, size.Y, 0.5f);
        host.Part<SceneRenderer>().DrawFrame(picture.Begin(Color.Black));
        picture.End();
        var pixels = picture.ReadPixels();
        var at = ((int)((size.Y - y) / 2) * (int)(size.X / 2) + (int)(x / 2)) * 4;
        return new(pixels[at] / 255f, pixels[at + 1] / 255f, pixels[at + 2] / 255f);
    }

    [Theory]
    [InlineData(540, 1170)]
    [InlineData(1600, 900)]
    [InlineData(300, 2000)]
    public void A_click_lands_where_the_thing_is_drawn(float width, float height)
    {
        host.Part<GameScreen>().FitTo(width, height);
        Open("""
            <object><Canvas/><GraphicRaycaster/>
              <object name="red" anchor="top-right" position="-100 -50" size="200 100" rotation="90" scale="1.5"><Image color="#FF0000"/><Button/></object>
            </object>
            """);
        var top = host.Part<GameScreen>().Size.Y;
        // Turned by 90 degrees about its top right corner: it reaches 150 to the right and 300 down.
        foreach (var (x, y, isInside) in new[] { (985f, top - 55, true), (1075, top - 345, true), (970, top - 55, false), (985, top - 355, false) })
        {
            Assert.Equal(isInside ? "red" : "", Click(x, y));
            Assert.Equal(isInside ? 1 : 0, PixelAt(x, y).R);
        }
    }

    [Fact]
    public void A_film_that_comes_and_goes_opens_the_mask_of_its_screen_only_while_it_takes_the_window()
    {
        Open("""
            <object><Canvas/><GraphicRaycaster/>
              <object name="page" size="400 400"><RectMask taker="@film"/>
                <object name="wide" size="1000 100"><Image color="#00FF00"/><Button/></object>
                <object id="film" name="film"><TakesWindow/></object>
              </object>
            </object>
            """);
        var beside = host.Part<GameScreen>().Size / 2 + new Vector2(300, 0);
        var film = scene.Object("film");
        Assert.Equal("wide", Click(beside.X, beside.Y));
        film.SetActive(false);
        Assert.Equal("", Click(beside.X, beside.Y));
        film.SetActive(true);
        Assert.Equal("wide", Click(beside.X, beside.Y));
    }

    [Fact]
    public void Order_groups_masks_and_hidden_canvases_count_for_touches_as_for_drawing()
    {
        var root = Open("""
            <object><Canvas/><GraphicRaycaster/>
              <object name="mask" size="400 400"><RectMask/>
                <object name="cell" size="800 200"><Canvas/><GraphicRaycaster/>
                  <object name="low" fill="parent"><Image color="#00FF00"/><Button/></object>
                </object>
                <object name="group" size="100 100"><CanvasGroup/>
                  <object name="high" fill="parent"><Image color="#0000FF"/><Button/></object>
                </object>
                <object name="beyond" size="50 50" position="-250 0"><Canvas overrideSorting="true" order="5"/><GraphicRaycaster/><Image color="#FFFF00"/><Button/></object>
              </object>
              <object name="tip" size="50 50"><Canvas overrideSorting="true" order="5"/><GraphicRaycaster/><Image color="#FF0000"/><Button/></object>
              <object name="under" size="1000 1000"><Canvas overrideSorting="true" order="-5"/><GraphicRaycaster/><Image color="#FFFFFF"/><Button/></object>
            </object>
            """);
        var middle = host.Part<GameScreen>().Size / 2;
        (string, Color) At(float dx) => (Click(middle.X + dx, middle.Y), PixelAt(middle.X + dx, middle.Y));

        Assert.Equal(("tip", new(1, 0, 0)), At(0));
        Assert.Equal(("high", new(0, 0, 1)), At(40));
        Assert.Equal(("low", new(0, 1, 0)), At(100));
        Assert.Equal(("under", new(1, 1, 1)), At(210));
        Assert.Equal(("beyond", new(1, 1, 0)), At(-250));

        scene.Object("tip").GetComponent<Nightlore.Engine.Canvas>()!.Enabled = false;
        scene.Object("group").GetComponent<CanvasGroup>()!.BlocksRaycasts = false;
        Assert.Equal(("low", new(0, 0, 1)), At(0));
        scene.Object("group").GetComponent<CanvasGroup>()!.Alpha = 0.5f;
        Assert.Equal(0.5, At(0).Item2.B, 0.01);

        // A group that takes no touches also applies to the canvases inside it, such as the cells of a list.
        var hidden = scene.Object("mask").AddComponent<CanvasGroup>();
        hidden.BlocksRaycasts = false;
        Assert.Equal(("under", new(0, 1, 0)), At(100));
        hidden.BlocksRaycasts = true;

        scene.Object("cell").GetComponent<Nightlore.Engine.Canvas>()!.Enabled = false;
        Assert.Equal(("under", new(1, 1, 1)), At(100));
        Assert.True(scene.Object("low").ActiveInHierarchy);

        root.AddComponent<CanvasGroup>().Interactable = false;
        Assert.Equal("", Click(middle.X + 210, middle.Y));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_canvas_of_a_camera_fills_its_view_and_takes_touches_through_it(bool orthographic)
    {
        var eye = new SceneObject("eye", null);
        eye.Transform.LocalPosition = new(50, 60, -10);
        eye.Transform.LocalEulerAngles = new(0, 30, 0);
        var camera = eye.AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize) = (orthographic, 5);
        var root =
            Open("<object><Canvas mode='Camera' planeDistance='3'/><GraphicRaycaster/><object name='red' anchor='bottom-left' size='100 200'><Image color='#FF0000'/><Button/></object></object>");
        root.GetComponent<Nightlore.Engine.Canvas>()!.WorldCamera = camera;

        Assert.Equal("red", Click(95, 195));
        Assert.Equal("", Click(105, 195));
        Assert.Equal("", Click(95, 205));
        Assert.Equal(new Color(1, 0, 0), PixelAt(95, 195));
        Assert.Equal(new Color(0, 0, 0), PixelAt(105, 205));

        eye.Transform.LocalPosition = new(-500, 0, 0);
        (camera.OrthographicSize, camera.FieldOfView) = (50, 20);
        host.Step();
        Assert.Equal("red", Click(95, 195));
        Assert.Equal("", Click(105, 195));

        eye.Destroy();
        host.Step();
        host.Step();
        Assert.Equal("red", Click(95, 195));
    }

    /// <summary>Needed because two scenes may be placed one behind the other.</summary>
    [Fact]
    public void What_lies_beyond_a_cameras_sight_is_not_drawn()
    {
        using var picture = new RenderTexture(10, 10);
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        (camera.TargetTexture, camera.OrthographicSize, camera.FarClipPlane) = (picture, 5, 100);
        var quad = new SceneObject("Quad").AddComponent<MeshRenderer>();
        (quad.Mesh, quad.Color) = (new(), new(1, 0, 0));
        quad.Mesh.AddQuad(new(-5, -5, 10, 10), new(0, 0, 1, 1), VertexColor.White);
        quad.Transform.Position = new(0, 0, 50);
        PixelAt(10, 10);
        Assert.Equal([255, 0, 0, 255], picture.ReadPixels()[..4]);

        quad.Transform.Position = new(0, 0, 5000);
        PixelAt(10, 10);
        Assert.NotEqual(255, picture.ReadPixels()[0]);
    }

    [Fact]
    public void A_picture_of_a_picture_is_never_a_frame_late()
    {
        void Film(int layer, Texture? shown, RenderTexture into)
        {
            var camera = new SceneObject("Camera").AddComponent<Camera>();
            (camera.TargetTexture, camera.OrthographicSize, camera.CullingMask) = (into, 50, Layers.MaskOf(layer));
            var quad = new SceneObject("Quad") { Layer = layer }.AddComponent<MeshRenderer>();
            (quad.Mesh, quad.Texture, quad.Color) = (new(), shown, shown is null ? new(1, 0, 0) : Color.White);
            quad.Mesh.AddQuad(new(-50, -50, 100, 100), new(0, 0, 1, 1), VertexColor.White);
        }

        using var near = new RenderTexture(100, 100);
        using var far = new RenderTexture(100, 100);
        Film(7, far, near);
        Film(8, null, far);
        PixelAt(10, 10);
        Assert.Equal([255, 0, 0, 255], near.ReadPixels()[..4]);
    }

    [Fact]
    public void A_drag_is_no_click_a_hold_can_refuse_it_and_a_block_drops_everything()
    {
        Open("""
            <object><Canvas/><GraphicRaycaster/>
              <object name="slider" size="400 100"><Image/><Slider knob="@knob"/><object id="knob" name="knob" size="10 10"/>
                <object name="button" size="100 100" anchor="left"><Image/><Button/></object></object>
            </object>
            """);
        var slider = scene.Find<Slider>("slider");
        scene.Drag("button", new(300, 0));
        Assert.Empty(told);
        Assert.Equal(350 / 400f, slider.Value, 1e-4);

        scene.Press("button");
        host.Part<EventSystem>().PointerOf(0).EligibleForClick = false;
        scene.Release();
        Assert.Empty(told);

        var events = host.Part<EventSystem>();
        using (events.Blocks.Block("test"))
        {
            scene.ClickAt(events.PointerOf(0).Position);
            Assert.True(events.HasRefused);
        }
        Assert.Empty(told);
        Assert.False(events.HasRefused);
        scene.Click("button");
        Assert.Equal(["button"], told);
    }

    /// <summary>Needed because the game may send a request, which blocks the input, in any frame.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void A_click_of_a_test_comes_through_whenever_the_input_is_blocked(int frames)
    {
        Open("<object><Canvas/><GraphicRaycaster/><object name='button' size='100 100'><Image/><Button/></object></object>");
        BlockAsync().Forget();
        scene.Click("button");
        Assert.Equal(["button"], told);

        async Task BlockAsync()
        {
            await Wait.Frames(frames);
            using (host.Part<EventSystem>().Blocks.Block("a request"))
                await Wait.Frames(3);
        }
    }

    [Fact]
    public void Keys_reach_nothing_behind_a_screen_though_it_sticks_out_of_the_window()
    {
        Open("""
            <object>
              <object name="Below"><Canvas order="1"/><GraphicRaycaster/>
                <object name="Wide" anchor="right" position="100 0" size="300 100"><Image/><Button/></object>
              </object>
              <object name="Above"><Canvas order="2"/><GraphicRaycaster/>
                <object name="Cover" fill="parent"><Image/><Button/><NotByTab/></object>
                <object name="Close" size="200 100"><Image/><Button/></object>
              </object>
            </object>
            """);
        for (var i = 0; i < 3; i++)
        {
            scene.Key(Key.Tab);
            Assert.Equal("Close", host.Part<EventSystem>().Selected?.Name);
        }
    }

    /// <summary>
    /// Two columns of shortcuts beside a big figure, a row that holds a button, and a Back button that is first on the screen but last in the template.
    /// </summary>
    [Fact]
    public void Tab_goes_as_eyes_do_and_arrows_to_the_nearest_on_their_side()
    {
        Open("""
            <object fill="parent"><Canvas/><GraphicRaycaster/>
              <object name="Figure" size="1000 900"><Image/><Button/></object>
              <object name="Right">
                <object name="Arena" position="400 300" size="100 100"><Image/><Button/></object>
                <object name="Tower" position="400 150" size="100 100"><Image/><Button/></object>
              </object>
              <object name="Left">
                <object name="Letters" position="-400 150" size="100 100"><Image/><Button/></object>
                <object name="Tasks" position="-400 300" size="100 100"><Image/><Button/></object>
              </object>
              <object name="Row" position="0 -600" size="900 120"><Image/><Button/>
                <object name="Gift" position="380 0" size="100 100"><Image/><Button/></object>
              </object>
              <object name="Back" position="-400 900" size="100 100"><Image/><Button/></object>
            </object>
            """);
        host.Step();
        Assert.Equal("Back, Tasks, Letters, Arena, Tower, Figure, Row, Gift, Back", Walk("Tab Tab Tab Tab Tab Tab Tab Tab Tab"));
        Assert.Equal("Tasks, Figure, Arena, Tower, Figure, Letters, Tasks, Back", Walk("Down Right Right Down Left Left Up Up"));
        Assert.Equal("Tasks, Letters, Figure, Row, Gift, Row", Walk("Down Down Down Down Right Left"));
    }

    /// <summary>
    /// A big figure behind a bar whose middle is slightly to the right of a button there, and a row with a gap wider than the distance to the next row.
    /// </summary>
    [Fact]
    public void Arrows_to_the_side_stay_in_the_row()
    {
        Open("""
            <object fill="parent"><Canvas/><GraphicRaycaster/>
              <object name="Figure" size="1000 1400"><Image/><Button/></object>
              <object name="Spirit" position="-300 950" size="150 150"><Image/><Button/></object>
              <object name="Jewels" position="400 950" size="150 150"><Image/><Button/></object>
              <object name="Stats" position="180 770" size="200 120"><Image/><Button/></object>
              <object name="Home" position="-220 -600" size="160 120"><Image/><Button/></object>
              <object name="Friends" position="-40 -600" size="160 120"><Image/><Button/></object>
              <object name="Campus" position="140 -600" size="160 120"><Image/><Button/></object>
            </object>
            """);
        host.Part<EventSystem>().Selected = scene.Object("Jewels");
        Assert.Equal("Spirit, Jewels", Walk("Left Right"));
        host.Part<EventSystem>().Selected = scene.Object("Home");
        Assert.Equal("Friends, Campus, Friends, Home", Walk("Right Right Left Left"));
    }

    /// <summary>Two columns, below them a wide banner that is nearer to one of them, and below that a row.</summary>
    [Fact]
    public void The_opposite_arrow_leads_back_and_the_same_one_on_in_its_column()
    {
        Open("""
            <object fill="parent"><Canvas/><GraphicRaycaster/>
              <object name="More" position="-420 0" size="100 100"><Image/><Button/></object>
              <object name="Story" position="300 -150" size="300 100"><Image/><Button/></object>
              <object name="Banner" position="0 -350" size="900 200"><Image/><Button/></object>
              <object name="Home" position="-400 -600" size="160 120"><Image/><Button/></object>
              <object name="Friends" position="0 -600" size="160 120"><Image/><Button/></object>
            </object>
            """);
        host.Part<EventSystem>().Selected = scene.Object("More");
        Assert.Equal("Banner, More, Banner, Home, Banner", Walk("Down Up Down Down Up"));
        scene.Object("More").SetActive(false);
        Assert.Equal("Story, Banner, Story", Walk("Up Down Up"));
    }

    private string Walk(string keys)
    {
        var names = new List<string?>();
        foreach (var name in keys.Split(' '))
        {
            if (name == "Tab")
                scene.Key(Key.Tab);
            else
                host.Part<EventSystem>().Focus.WalkToward(Enum.Parse<Key>(name));
            names.Add(host.Part<EventSystem>().Selected?.Name);
        }
        return string.Join(", ", names);
    }

    [Fact]
    public void The_ring_lies_above_neighbours_and_fits_at_the_edge_of_a_list_and_of_the_screen()
    {
        Open("""
            <object fill="parent"><Canvas/><GraphicRaycaster/>
              <object name="List" size="400 400"><RectMask/>
                <object name="Cell" position="-100 0" size="200 200"><Panel/><Button/></object>
                <object name="Next" position="100 0" size="200 200"><Image color="#000000"/><Button/></object>
                <object name="Away" position="0 500" size="200 200"><Image color="#000000"/><Button/></object>
              </object>
              <object name="Letters" position="0 -500" size="200 200"><Image color="#000000"/><Button/>
                <object name="Badge" anchor="top-right" size="60 60" position="20 20"><Image color="#FF0000" raycastTarget="false"/><AboveRing/></object>
              </object>
              <object name="Low" anchor="bottom" size="200 100"><Image color="#000000"/><Button/></object>
            </object>
            """);
        var events = host.Part<EventSystem>();
        var middle = host.Part<GameScreen>().Size / 2;
        events.WalkTo(scene.Object("Cell"));
        foreach (var (x, y) in new[] { (-210, 0), (10, 0), (-100, 110) })
            Assert.True(PixelAt(middle.X + x, middle.Y + y).G > 0.5, $"There is no ring at {x}, {y}.");
        events.WalkTo(scene.Object("Low"));
        Assert.True(PixelAt(middle.X, 2).G > 0.5);
        events.WalkTo(scene.Object("Letters"));
        Assert.True(PixelAt(middle.X - 80, middle.Y - 392).G > 0.5);
        Assert.Equal(0, PixelAt(middle.X + 90, middle.Y - 392).G);
        events.WalkTo(scene.Object("Away"));
        Assert.Equal(0, PixelAt(middle.X, middle.Y + 390).G);
    }

    /// <summary>A list, above which a question opens and closes while the input is blocked.</summary>
    [Fact]
    public void Whoever_walks_by_keys_has_a_place_after_each_opening_and_closing()
    {
        var root = Open("""
            <object fill="parent"><Canvas/><GraphicRaycaster/>
              <object name="First" position="0 600" size="200 100"><Image/><Button/></object>
              <object name="Second" position="0 400" size="200 100"><Image/><Button/></object>
              <object name="Successor" position="0 400" size="200 100" active="false"><Image/><Button/></object>
              <object name="Question" fill="parent" active="false"><Image/><AnswerByEnter/>
                <object name="No" position="-200 0" size="200 100"><Panel style="button"/><Button/></object>
                <object name="Yes" position="200 0" size="200 100"><Panel style="main-button"/><Button/></object>
              </object>
              <object name="News" fill="parent" active="false"><Image/><AnswerByEnter/>
                <object name="Close" size="200 100"><Panel style="button"/><Button/></object>
              </object>
            </object>
            """);
        var events = host.Part<EventSystem>();
        Show("Question", true);
        Assert.Null(events.Selected);
        Show("Question", false);

        events.WalkTo(scene.Object("Second"));
        Show("Question", true);
        Assert.Equal("Yes", events.Selected?.Name);
        // The key that opened the question is still held.
        host.Part<InputQueue>().Add(new KeyInput(Key.Enter, true, IsRepeat: true));
        host.Step();
        Assert.Empty(told);
        events.WalkTo(scene.Object("No"));
        Show("Question", false);
        Assert.Equal("Second", events.Selected?.Name);
        Show("Question", true);
        Assert.Equal("Yes", events.Selected?.Name);
        Show("Question", false);

        Show("News", true);
        scene.Key(Key.Enter);
        Assert.Equal(["Close"], told);
        Show("News", false);

        // After a click the selection isn't shown: the first Enter only shows the question's answer, the second one presses it.
        Show("Question", true);
        scene.Click("No");
        scene.Key(Key.Enter);
        Assert.Equal(["Close", "No"], told);
        Assert.Equal(("Yes", true), (events.Selected?.Name, events.ShowsFocus));
        scene.Key(Key.Enter);
        Assert.Equal(["Close", "No", "Yes"], told);
        Show("Question", false);

        // While the question is open, another button replaces the second one. It is selected afterwards, and not the first one.
        events.WalkTo(scene.Object("First"));
        events.WalkTo(scene.Object("Second"));
        Show("Question", true);
        Show("Second", false);
        Show("Successor", true);
        Show("Question", false);
        Assert.Equal("Successor", events.Selected?.Name);

        void Show(string name, bool isOpen)
        {
            using (events.Blocks.Block("a popup"))
                root.Transform.Find(name)!.SceneObject.SetActive(isOpen);
            host.Step();
            host.Step();
        }
    }

    /// <summary>Where the ring goes to a way back by itself, another Enter leaves the screen.</summary>
    [Theory]
    [InlineData(false, "Back")]
    [InlineData(true, "First")]
    public void After_a_box_the_ring_is_at_the_way_back_only_if_the_player_had_stayed_there(bool goesOn, string place)
    {
        var screen = Open("""
            <object fill="parent"><Canvas/><GraphicRaycaster/>
              <object name="Back" position="0 600" size="200 100"><Image/><Button/></object>
              <object name="First" position="0 400" size="200 100"><Image/><Button/></object>
              <object name="Second" position="0 200" size="200 100"><Image/><Button/></object>
            </object>
            """);
        scene.Object("Back").AddComponent<WayBack>();
        var events = host.Part<EventSystem>();
        events.WalkTo(scene.Object("Back"));
        if (goesOn)
            events.WalkTo(scene.Object("Second"));
        var box = Open(
            """<object fill="parent"><Canvas order="1"/><GraphicRaycaster/><Image/><object name="Answer" size="200 100"><Image/><Button/></object></object>""");
        events.WalkTo(scene.Object("Answer"));
        using (events.Blocks.Block("a popup"))
            box.SetActive(false);
        screen.Transform.Find("Second")!.SceneObject.SetActive(false);
        host.Step();
        host.Step();
        Assert.Equal(place, events.Selected?.Name);
    }

    private sealed class WayBack : Component, IWayBack;

    /// <summary>A tutorial lifts a button of the screen above its guide.</summary>
    [Theory]
    [InlineData(10, 1)]
    [InlineData(-10, 0)]
    public void Keys_reach_what_lies_above_a_screen_though_a_part_of_it_is_lifted_higher(int order, int heard)
    {
        Open("""
            <object fill="parent"><Canvas/><GraphicRaycaster/><AnswerByEnter isScreen="true"/><Image/>
              <object size="200 100"><Canvas overrideSorting="true" order="1000"/><GraphicRaycaster/><Image/></object>
            </object>
            """);
        var guide = Open($"""<object fill="parent"><Canvas order="{order}"/><GraphicRaycaster/><Image/></object>""").AddComponent<Listener>();
        scene.Key(Key.Enter);
        Assert.Equal(heard, guide.Keys);
    }

    private sealed class Listener : Component
    {
        public int Keys;
        protected override void OnEnabled() => Host.Part<EventSystem>().KeyPressed += Hear;
        private void Hear(KeyInput key) => Keys++;
    }

    [Theory]
    [InlineData("100 100", true)]
    [InlineData("20 20", false)]
    public void A_ring_stands_round_the_panel_of_a_button_but_not_round_a_mark_on_it(string size, bool isPanel)
    {
        var button = Open($"""<object size="100 100"><Button/><object size="{size}"><Panel/></object></object>""");
        Assert.Equal(isPanel, Panel.FramingOf(button) is not null);
    }

    [Fact]
    public void A_slider_starts_between_its_ends() =>
        Assert.Equal(2, Open("<object><Slider min='2' max='5'/></object>").GetComponent<Slider>()!.Value);

    private sealed class Blocker : Component, IPointerUp, IPointerClick
    {
        public int Ups;
        public void OnPointerUp(PointerEvent e) => Ups++;
        public void OnPointerClick(PointerEvent e) => Host.Part<EventSystem>().Blocks.Block("a click");
    }

    [Fact]
    public void A_click_that_blocks_the_input_lets_go_once()
    {
        var blocker = Open("<object><Canvas/><GraphicRaycaster/><object name='button' size='100 100'><Image/></object></object>")
            .Transform.GetChild(0).SceneObject.AddComponent<Blocker>();
        scene.Click("button");
        Assert.Equal(1, blocker.Ups);
    }
}
