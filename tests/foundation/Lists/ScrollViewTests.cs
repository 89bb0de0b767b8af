/*
 * Drives scroll views with simulated input and checks where their content comes to rest. Each test
 * builds its own stage from markup, finds components and rectangles on it by object name, feeds in
 * wheel, key or finger input, lets the host take single steps or run for a while, and then
 * compares positions, speeds or the selected object. Input put straight into the InputQueue takes
 * effect only with the host's next step, so a Step or Run has to stand between Add and the
 * assertion. The stages are disposed at the end of each test, so no state passes from one to the
 * next.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Lists;

/// <summary>
/// In the scene that Open builds, the content can travel 1000 - 400 = 600 sideways and 2000 - 500 =
/// 1500 down. Its anchored position starts at (0, 0); y grows as the list is scrolled down, and x
/// falls as it is scrolled to the right, so the far corner is (-600, 1500).
/// </summary>
public sealed class ScrollViewTests
{
    /// <summary>A view of 400 x 500 over a content of 1000 x 2000, whose upper left corner it shows.</summary>
    private static ListStage Open(string settings) => new($"""
        <object id="scroll" name="Scroll" size="400 500">
          <ScrollViewBase m_Content="@content" m_Viewport="@view" {settings}/>
          <object id="view" name="View" fill="parent"><Image/><RectMask/>
            <object id="content" name="Content" anchor="top-left" size="1000 2000"/>
          </object>
        </object>
        """);

    /// <summary>
    /// Checks that the item lies within the height of the object named Scroll, which the stage must
    /// contain. Sideways places are not looked at. The item must not be taller than the view, or
    /// else the range is empty and the check fails.
    /// </summary>
    private static void AssertSeen(ListStage stage, SceneObject item)
    {
        var (cell, view) = (ContentLayoutUtility.GetWorldBounds(item.Rect), ContentLayoutUtility.GetWorldBounds(stage.Rect("Scroll")));
        // The lower edge may lie between the bottom of the view and its top less the item's own
        // height, so the upper edge is inside, too. The 0.1 allows for rounding.
        Assert.InRange(cell.Y, view.Y - 0.1f, view.YMax - cell.Height + 0.1f);
    }

    /// <summary>
    /// Compares the anchored position axis by axis. Tests pass a wider tolerance where the distance
    /// of a drag can't be told exactly.
    /// </summary>
    private static void AssertAt(float x, float y, RectTransform content, float tolerance = 0.05f)
    {
        Assert.Equal(x, content.AnchoredPosition.X, tolerance);
        Assert.Equal(y, content.AnchoredPosition.Y, tolerance);
    }

    /// <summary>
    /// One notch moves the content by 120 times the sensitivity. A view that scrolls along one axis
    /// takes the wheel's other axis for it as well: with horizontal off, x = 1 at a sensitivity of
    /// 2 gives 240 downwards, and with vertical off, y = -1 gives -120 sideways.
    /// </summary>
    [Theory]
    [InlineData("m_Horizontal='false'", 0, -1, 0, 120)]
    [InlineData("m_Horizontal='false' m_ScrollSensitivity='2'", 1, 0, 0, 240)]
    [InlineData("m_Vertical='false'", 0, -1, -120, 0)]
    [InlineData("m_Vertical='false'", 1, 0, -120, 0)]
    [InlineData("", 1, -1, -120, 120)]
    public void The_wheel_leads_down_and_right_to_what_comes_later(string settings, float x, float y, float atX, float atY)
    {
        // The attributes are written with single quotes to keep the test data readable and are
        // turned into double ones here. Clamped matters for the way back, which has to stop
        // exactly at the edge.
        using var stage = Open(settings.Replace('\'', '"') + " m_MovementType=\"Clamped\"");
        stage.Host.Part<InputQueue>().Add(new WheelInput(new(540, 1170), new(x, y)));
        stage.Host.Step();
        AssertAt(atX, atY, stage.Rect("Content"));

        // Three times the way back would be 360 for the 120 travelled, so only the clamping can
        // make the content end at 0.
        stage.Host.Part<InputQueue>().Add(new WheelInput(new(540, 1170), new(-3 * x, -3 * y)));
        stage.Host.Run(1);
        AssertAt(0, 0, stage.Rect("Content"));
    }

    [Fact]
    public void Beyond_its_edge_the_content_follows_less_and_less_and_comes_back()
    {
        // No movement type is given, so this relies on the default one letting the content pass
        // its edge.
        using var stage = Open("m_Horizontal=\"false\"");
        stage.Pull("Scroll", new(0, -100));
        // The content follows only from where the drag was recognised, 20 from where the finger came down.
        var pulled = 100 - 20;
        // With 80 pulled over a view of 500, the formula gives (1 - 1 / 1.088) * 500, or about 40:
        // half of the finger's way. The tolerance of 6 leaves room for a slightly different start
        // of the drag.
        AssertAt(0, -ScrollMotionRubber(pulled, 500), stage.Rect("Content"), 6);
        stage.Scene.Release();
        stage.Host.Run(1);
        AssertAt(0, 0, stage.Rect("Content"));

        // The result is 0 for no pull and comes ever closer to the size of the view without
        // reaching it, so the content can't be pulled away completely.
        static float ScrollMotionRubber(float over, float view) => (1 - 1 / (over * 0.55f / view + 1)) * view;
    }

    [Fact]
    public void A_fling_glides_on_loses_speed_and_stops_at_a_touch()
    {
        using var stage = Open("m_Horizontal=\"false\"");
        var (view, content) = (stage.Get<ScrollViewBase>("Scroll"), stage.Rect("Content"));
        // The content is made so long that the glide can't reach its end, which would slow it down
        // as well and spoil the numbers below.
        content.SizeDelta = new(1000, 100000);
        view.velocity = new(0, 2000);
        stage.Host.Run(1);
        // In one second the speed falls to 0.135 of what it was: 2000 * 0.135 = 270. The way
        // covered under such a decay is 2000 * 0.865 / 2.0, about 864, which the next range
        // encloses.
        Assert.Equal(270, view.velocity.Y, 15f);
        Assert.InRange(content.AnchoredPosition.Y, 800, 900);

        stage.Scene.Press("Scroll");
        Assert.Equal(Vector2.Zero, view.velocity);
        stage.Scene.Release();

        // Decay alone would leave about 0.013 of the 300 after five seconds. Zero is expected
        // exactly, so a very small speed has to be cut off to nothing.
        view.velocity = new(0, 300);
        stage.Host.Run(5);
        Assert.Equal(Vector2.Zero, view.velocity);

        var before = content.AnchoredPosition.Y;
        stage.Scene.Drag("Scroll", new(0, 200), 4);
        stage.Host.Step();
        Assert.True(view.velocity.Y > 300);
        stage.Host.Run(0.2);
        // The finger moves by 200 only, so more than 250 proves that the content went on gliding
        // after it was let go.
        Assert.True(content.AnchoredPosition.Y > before + 250);
    }

    [Fact]
    public void A_drag_that_is_blocked_half_way_ends_and_the_content_returns()
    {
        using var stage = Open("m_Horizontal=\"false\"");
        var view = stage.Get<ScrollViewBase>("Scroll");
        // Pull leaves the finger down, so the drag is still going on when BlockDrag is set. The
        // content is beyond its upper edge at this point and must not get stuck there.
        stage.Pull("Scroll", new(0, -300));
        Assert.True(view.Dragging);
        view.BlockDrag = true;
        stage.Scene.Release();
        stage.Host.Run(1);
        Assert.False(view.Dragging);
        AssertAt(0, 0, stage.Rect("Content"));

        // While the block lasts, a new drag doesn't start at all. Once it is lifted, the same
        // gesture scrolls again.
        stage.Scene.Drag("Scroll", new(0, 300));
        AssertAt(0, 0, stage.Rect("Content"));
        view.BlockDrag = false;
        stage.Scene.Drag("Scroll", new(0, 300));
        Assert.True(stage.Rect("Content").AnchoredPosition.Y > 200);
    }

    [Fact]
    public void Positions_run_from_the_lower_left_and_only_changes_count()
    {
        using var stage = Open("");
        var (view, content) = (stage.Get<ScrollViewBase>("Scroll"), stage.Rect("Content"));
        // The start shows the left and upper end: x counts from the left, but y from the bottom,
        // so the top is 1.
        Assert.Equal(new(0, 1), view.normalizedPosition);
        var told = new List<Vector2>();
        view.onValueChanged.AddListener(told.Add);

        // Half of 600 to the right is x = -300, and y = 0 is the lower end, 1500 down.
        view.normalizedPosition = new(0.5f, 0);
        AssertAt(-300, 1500, content);
        // This differs by 0.00001 * 600 = 0.006 units, too little to count as a change. The list
        // of calls below must therefore hold just the first position.
        view.horizontalNormalizedPosition = 0.50001f;
        AssertAt(-300, 1500, content);
        stage.Host.Run(0.2);
        Assert.Equal([new(0.5f, 0)], told);

        // JumpTo takes a single number and so needs a view that scrolls along one axis. With both
        // switched on it throws instead of choosing one.
        var error = Assert.Throws<InvalidOperationException>(() => view.JumpTo(120));
        Assert.Equal("Can't determine scroll direction", error.Message);
        view.horizontal = false;
        view.JumpTo(120);
        // The number goes to the vertical axis with its sign turned, and x keeps the -300 from
        // before.
        AssertAt(-300, -120, content);

        // Content that fits counts as scrolled to an end; a division by zero must not give any other number.
        content.SizeDelta = new(100, 100);
        stage.Host.Run(1);
        Assert.Contains(view.verticalNormalizedPosition, new[] { 0f, 1 });
    }

    [Fact]
    public void Arrow_and_page_keys_scroll_the_list_under_the_pointer_or_around_the_selection()
    {
        using var stage = Open("m_Horizontal=\"false\"");
        var content = stage.Rect("Content");
        // Without a pointer, the keys scroll the list in the middle of the screen.
        stage.Scene.Key(Key.Down);
        AssertAt(0, 120, content);
        // Returns to the top, because the walk below counts from 0.
        stage.Scene.Key(Key.Up);

        stage.Scene.MoveTo(new(540, 1170));
        // An arrow moves by 120 and a page by 450, nine tenths of the view's 500. Up at the top
        // and Down at the end change nothing, and neither does Left, since the view doesn't scroll
        // sideways.
        foreach (var (key, at) in new[] { (Key.Down, 120f), (Key.Up, 0), (Key.Up, 0), (Key.PageDown, 450),
            (Key.Left, 450), (Key.End, 1500), (Key.Down, 1500), (Key.Home, 0) })
        {
            stage.Scene.Key(key);
            AssertAt(0, at, content);
        }

        // The pointer is moved off the list, so that the selected object alone decides which list
        // the key scrolls.
        stage.Scene.MoveTo(new(1, 1));
        stage.Host.Part<EventSystem>().Selected = content.SceneObject;
        stage.Scene.Key(Key.Down);
        AssertAt(0, 120, content);

        // A selected button outside the list doesn't use the keys, so they scroll the list under the pointer.
        stage.Host.Part<EventSystem>().Selected = new SceneObject("Elsewhere");
        stage.Scene.MoveTo(new(540, 1170));
        stage.Scene.Key(Key.Down);
        AssertAt(0, 240, content);
    }

    /// <summary>
    /// Each step of a walk names a key and the row that must be selected after it. The grid has
    /// three columns of 100, so Down from 5 leads to 8. The last line holds only 9, which Down
    /// reaches from 8 although it is in another column. Steps that repeat a number are those at an
    /// edge, where the selection stays.
    /// </summary>
    [Theory]
    [InlineData("""<GridView m_CellSize="100"/>""",
        "Down 3, Right 4, Right 5, Right 5, Down 8, Down 9, Up 6, Left 6, Up 3, End 9, Home 0, PageDown 3, PageDown 6, PageDown 9")]
    [InlineData("""<ListLayoutGroup/>""", "Down 1, Down 2, Down 3, Right 3, Down 4, Up 3, Up 2, Up 1, Up 0, Up 0, End 9, Home 0, PageDown 2, PageUp 0")]
    public void Once_keys_choose_arrows_lead_from_cell_to_cell(string layout, string walk)
    {
        using var stage = new ListStage($"""
            <object name="Scroll" size="300 270"><ScrollViewBase m_Content="@content" m_Horizontal="false"/><Image/> <RectMask/>
              <object id="content" name="Content" anchor="top" size="300 0">{layout}</object>
              <CountedRows m_ContentLayoutTransform="@content" count="10" buttons="true"/>
            </object>
            """);
        var events = stage.Host.Part<EventSystem>();
        // Tab makes the first selection. Without one, the arrows would scroll the list instead of
        // moving from cell to cell.
        stage.Scene.Key(Key.Tab);
        Assert.Equal("Row 0", events.Selected!.Name);
        foreach (var step in walk.Split(", "))
        {
            stage.Scene.Key(Enum.Parse<Key>(step.Split(' ')[0]));
            Assert.Equal($"Row {step.Split(' ')[1]}", events.Selected!.Name);
            AssertSeen(stage, events.Selected);
        }

        // Tab also scrolls to rows that are only partly in view.
        for (var i = 0; i < 12; i++)
        {
            stage.Scene.Key(Key.Tab);
            AssertSeen(stage, events.Selected!);
        }

        // A button that is scrolled out of view is deselected, so that Enter no longer presses it.
        stage.Scene.Scroll("Scroll", -20);
        stage.Host.Run(0.5);
        Assert.Null(events.Selected);
    }

    /// <summary>An example is a chat, in which a player's own messages are between those of others.</summary>
    [Fact]
    public void Arrows_pass_rows_on_which_nothing_can_be_pressed()
    {
        using var stage = new ListStage("""
            <object name="Scroll" size="300 270"><ScrollViewBase m_Content="@content" m_Horizontal="false"/><Image/> <RectMask/>
              <object id="content" name="Content" anchor="top" size="300 0"><ListLayoutGroup/></object>
              <CountedRows m_ContentLayoutTransform="@content" count="10" buttons="true"/>
            </object>
            """);
        // These rows get no button to select. Two in a row and the very last one are chosen to
        // test a wider gap and an end that can't be reached.
        stage.Get<CountedRows>("Scroll").PlainRows.UnionWith([4, 5, 9]);
        var events = stage.Host.Part<EventSystem>();
        stage.Scene.Key(Key.Tab);
        var walked = new List<string?>();
        // Down leaps from 3 to 6, and the seventh press stays on 8 because only the plain row 9
        // follows. Up takes the same leap back.
        foreach (var key in new[] { Key.Down, Key.Down, Key.Down, Key.Down, Key.Down, Key.Down, Key.Down, Key.Up, Key.Up, Key.Up })
        {
            stage.Scene.Key(key);
            // Cuts off "Row " and keeps the number; null would show that the selection was lost.
            walked.Add(events.Selected?.Name[4..]);
        }
        Assert.Equal(["1", "2", "3", "6", "7", "8", "8", "7", "6", "3"], walked);
        AssertSeen(stage, events.Selected!);
    }

    /// <summary>Left and then Enter choose the other answer, although none was shown as selected.</summary>
    [Fact]
    public void Where_nothing_scrolls_the_first_arrow_leaves_what_Enter_would_press()
    {
        using var stage = new ListStage("""
            <object fill="parent"><Image/><AnswerByEnter/>
              <object name="No" position="-200 0" size="200 100"><Panel style="button"/><Button/></object>
              <object name="Yes" position="200 0" size="200 100"><Panel style="main-button"/><Button/></object>
            </object>
            """);
        // The result isn't used. Asking the host for the part is all that is needed here, in a
        // scene that has no scroll view.
        stage.Host.Part<ScrollKeys>();
        var events = stage.Host.Part<EventSystem>();
        stage.Scene.Key(Key.Left);
        Assert.Equal(("No", true), (events.Selected?.Name, events.ShowsFocus));

        // A click hides the focus ring. The arrow only shows it again, because there is nothing further to the right.
        stage.Scene.Click("Yes");
        stage.Scene.Key(Key.Right);
        Assert.Equal(("Yes", true), (events.Selected?.Name, events.ShowsFocus));
    }

    /// <summary>The view shows 300 of 1,200: two buttons, one far below, and one beside the view.</summary>
    [Theory]
    [InlineData("Tab First, Tab Second, Tab Last, Tab Below, Tab First")]
    [InlineData("Tab First, Down Second, Down Last, Down Below, Up Last, Up Second")]
    public void Keys_reach_what_is_scrolled_away_and_leave_the_view_at_its_end(string walk)
    {
        using var stage = new ListStage("""
            <object fill="parent">
              <object name="Scroll" size="300 300"><ScrollViewBase m_Content="@content" m_Horizontal="false"/><Image/> <RectMask/>
                <object id="content" name="Content" anchor="top" size="300 1200">
                  <object name="First" anchor="top" size="200 80"><Image/><Button/></object>
                  <object name="Second" anchor="top" size="200 80" position="0 -100"><Image/><Button/></object>
                  <object name="Last" anchor="bottom" size="200 80"><Image/><Button/></object>
                </object>
              </object>
              <object name="Below" size="300 80" position="0 -250"><Image/><Button/></object>
            </object>
            """);
        foreach (var step in walk.Split(", "))
        {
            stage.Scene.Key(Enum.Parse<Key>(step.Split(' ')[0]));
            // One more step after the key, so that the place of the row is checked after the view
            // has had a frame to follow.
            stage.Host.Step();
            var reached = stage.Host.Part<EventSystem>().Selected!;
            Assert.Equal(step.Split(' ')[1], reached.Name);
            // Below stands under the view and not in it, so being seen within the view can't be
            // asked of it.
            if (reached.Name != "Below")
                AssertSeen(stage, reached);
        }
    }

    /// <summary>
    /// Every turn asks for 3 * 120 = 360 further up while the list is at its top already. The
    /// content may give way by no more than 250, half the height of the view, however often that is
    /// repeated, and comes back when the wheel rests.
    /// </summary>
    [Fact]
    public void A_wheel_that_spins_freely_does_not_push_the_content_out_of_view()
    {
        using var stage = Open("m_Horizontal=\"false\"");
        for (var i = 0; i < 60; i++)
        {
            stage.Host.Part<InputQueue>().Add(new WheelInput(new(540, 1170), new(0, 3)));
            stage.Host.Step();
            Assert.InRange(stage.Rect("Content").AnchoredPosition.Y, -250, 0);
        }
        stage.Host.Run(1);
        AssertAt(0, 0, stage.Rect("Content"));
    }

    [Fact]
    public void Scrollbars_show_the_place_can_be_pulled_and_take_room_only_when_needed()
    {
        using var stage = new ListStage("""
            <object name="Scroll" size="400 500">
              <ScrollViewBase m_Content="@content" m_Viewport="@view" m_VerticalScrollbar="@bar" m_HorizontalScrollbar="@low" m_VerticalScrollbarSpacing="8"
                m_VerticalScrollbarVisibility="AutoHideAndExpandViewport" m_HorizontalScrollbarVisibility="AutoHideAndExpandViewport"/>
              <object id="view" name="View" fill="parent"><Image/>
                <object id="content" name="Content" anchor="top-left" size="300 2000"/>
              </object>
              <use id="bar" template="Widgets/Scrollbar" name="Bar"/>
              <object id="low" name="Low" anchor="bottom" fill="width" height="32"><Image/><Scrollbar direction="LeftToRight" handle="@lowHandle"/>
                <object id="lowHandle" fill="parent"/>
              </object>
            </object>
            """);
        var (content, view) = (stage.Rect("Content"), stage.Rect("View"));
        // The vertical bar takes 32 and its spacing 8 from the width of 400. The content of 300
        // still fits into 360, so the lower bar stays hidden and the height is whole.
        Assert.Equal(new(360, 500), view.Size);
        Assert.False(stage.Scene.Has("Low"));
        // The handle's share is what the view shows of the content: 500 of 2000.
        Assert.Equal(0.25f, stage.Get<Scrollbar>("Bar").Size, 0.001f);

        // The handle is a quarter of 500, or 125, and has 375 to travel. Pulling it by 200 moves
        // the content by 200 / 375 * 1500 = 800. The bar's value is 1 at the top and falls on the
        // way down.
        stage.Scene.Drag("Bar/Handle", new(0, -200));
        stage.Host.Step();
        AssertAt(0, 800, content, 1);
        Assert.Equal(1 - 800 / 1500f, stage.Get<Scrollbar>("Bar").Value, 0.001f);

        // The vertical scrollbar leaves a width of 360: the content is now too wide, so the horizontal one appears, too.
        content.SizeDelta = new(380, 2000);
        stage.Host.Run(0.1);
        // The lower bar takes its height of 32 from 500; no spacing is set for it.
        Assert.Equal(new(360, 468), view.Size);
        Assert.True(stage.Scene.Has("Low"));

        // This fits only into the view without bars: 400 is more than 360 and 500 more than 468.
        // Measured against the reduced view, each bar would keep the other one in place for ever.
        content.SizeDelta = new(400, 500);
        stage.Host.Run(0.1);
        Assert.Equal(new(400, 500), view.Size);
        Assert.False(stage.Scene.Has("Bar"));
    }

    [Fact]
    public void What_the_wheel_brings_under_a_mouse_that_rests_lights_up()
    {
        using var stage = new ListStage("""
            <object name="Scroll" size="300 500"><ScrollViewBase m_Content="@content" m_Horizontal="false"/><Image/>
              <object id="content" name="Content" anchor="top" size="300 0"><ListLayoutGroup/></object>
              <CountedRows m_ContentLayoutTransform="@content" count="50" buttons="true"/>
            </object>
            """);
        stage.Scene.MoveTo(new(540, 1170));
        Assert.Equal("Row 2", Lit());
        // The notch moves the rows by 120 while the mouse rests, so the highlight has to be found
        // anew without any movement of the pointer.
        stage.Scene.Scroll("Scroll", -1);
        stage.Host.Step();
        Assert.Equal("Row 3", Lit());
        // Cancel takes the pointer away, and no row may stay lit without one.
        stage.Host.Part<InputQueue>().Add(new PointerInput(PointerAction.Cancel, default));
        stage.Host.Run(0.1);
        Assert.Equal("", Lit());

        // Joins the names of all highlighted buttons, so a row that wrongly stays lit beside the
        // new one makes the comparison fail.
        string Lit() =>
            string.Join(" ", stage.Root.GetComponentsInChildren<Button>().Where(static x => x.State == SelectionState.Highlighted).Select(static x => x.Name));
    }

    [Fact]
    public void Of_two_fingers_the_content_follows_the_one_that_came_last()
    {
        // Without inertia the content moves only with a finger, so the places can be checked
        // exactly.
        using var stage = Open("m_Horizontal=\"false\" m_Inertia=\"false\"");
        var (view, content) = (stage.Get<ScrollViewBase>("Scroll"), stage.Rect("Content"));
        Touch(PointerAction.Down, 0, 1000);
        // This first move of 50 only starts the drag. The content follows from here on, so the
        // next 100 give 100 and not 150. The second finger starts in the same way.
        Touch(PointerAction.Move, 0, 1050);
        Touch(PointerAction.Move, 0, 1150);
        AssertAt(0, 100, content);

        // A second finger comes down and drags while the first one stays on the screen.
        Touch(PointerAction.Down, 1, 950);
        Touch(PointerAction.Move, 1, 1000);
        Touch(PointerAction.Move, 1, 1100);
        AssertAt(0, 200, content);
        // The first finger still moves and is then lifted, but the content has gone over to the
        // second one: it neither follows these 20 nor ends its drag.
        Touch(PointerAction.Move, 0, 1170);
        Touch(PointerAction.Up, 0, 1170);
        Touch(PointerAction.Move, 1, 1150);
        AssertAt(0, 250, content);
        Touch(PointerAction.Up, 1, 1150);
        Assert.False(view.Dragging);

        // Runs a step for each event, so that no two of them fall into the same frame. The fingers
        // are told apart by their number and stand 50 apart.
        void Touch(PointerAction action, int finger, float y)
        {
            stage.Host.Part<InputQueue>().Add(new PointerInput(action, new(500 + finger * 50, y), finger));
            stage.Host.Step();
        }
    }

    [Fact]
    public void Who_catches_a_list_that_flies_past_presses_nothing_in_it()
    {
        using var stage = new ListStage("""
            <object name="Scroll" size="300 500"><ScrollViewBase m_Content="@content" m_Horizontal="false"/><Image/>
              <object id="content" name="Content" anchor="top" size="300 9000"><object name="Button" fill="parent"><Image/><Button/><ButtonHoldEvent/></object></object>
            </object>
            """);
        // Clicks and holds raise the same counter, so a single comparison with 0 rules out both.
        var pressed = 0;
        stage.Get<Button>("Button").OnClick.AddListener(() => pressed++);
        stage.Get<ButtonHoldEvent>("Button").OnHoldStarted.AddListener(() => pressed++);
        stage.Get<ScrollViewBase>("Scroll").velocity = new(0, 1500);
        // The list has to be in motion when the finger comes down, since the touch counts as a
        // catch only then.
        stage.Host.Step();
        stage.Scene.Press("Scroll");
        stage.Host.Run(0.5);
        stage.Scene.Release();
        Assert.Equal((0, Vector2.Zero), (pressed, stage.Get<ScrollViewBase>("Scroll").velocity));
        // The same button does react once the list is at rest, which shows that the 0 above came
        // from the catch.
        stage.Scene.Click("Scroll");
        Assert.Equal(1, pressed);
    }

    /// <summary>
    /// LockedByAxis gives the whole drag to the view along its longer direction, Freeform moves
    /// both at once, and with None the list keeps the drag to itself and the pager stays where it
    /// is.
    /// </summary>
    [Theory]
    [InlineData("LockedByAxis", 200, 30, true, false)]
    [InlineData("LockedByAxis", 30, 200, false, true)]
    [InlineData("Freeform", 200, 150, true, true)]
    [InlineData("None", 200, 150, false, true)]
    public void A_drag_in_a_list_inside_a_pager_moves_the_one_that_it_means(string kind, float x, float y, bool movesPager, bool movesList)
    {
        using var stage = new ListStage($"""
            <object name="Pager" size="400 500"><ScrollViewBase m_Content="@pages" m_Vertical="false"/><Image/>
              <object id="pages" name="Pages" anchor="left" size="2000 500">
                <object name="List" anchor="left" size="400 500"><Image/>
                  <ScrollViewBase m_Content="@rows" m_Horizontal="false" m_AttachAsNestedScroll="true" m_NestedScrollType="{kind}"/>
                  <object id="rows" name="Rows" anchor="top" size="400 3000"/>
                </object>
              </object>
            </object>
            """);
        var (pager, list) = (stage.Get<ScrollViewBase>("Pager"), stage.Get<ScrollViewBase>("List"));
        stage.Pull("List", new(-x, y), 20);
        // Half of the finger's way is enough to count as moved, because the part before the drag
        // is recognised is lost.
        Assert.Equal(movesPager, stage.Rect("Pages").AnchoredPosition.X < -x / 2);
        Assert.Equal(movesList, stage.Rect("Rows").AnchoredPosition.Y > y / 2);
        // The pager takes part in the drag whenever the list is nested, even where the axis lock
        // keeps it from moving, as with 30 to 200.
        Assert.Equal(kind != "None", pager.Dragging);
        Assert.True(MathF.Abs(stage.Rect("Rows").AnchoredPosition.Y) < 1 || movesList);

        // When the list disappears during a drag, the drag of the pager ends, too.
        list.SceneObject.SetActive(false);
        stage.Scene.Release();
        Assert.False(pager.Dragging);
        Assert.Empty(pager.ScrollChildren);
        Assert.Empty(stage.Log);
    }

    [Fact]
    public void A_view_that_moves_to_another_place_belongs_to_the_view_around_it()
    {
        const string Nested = "m_AttachAsNestedScroll=\"true\" m_NestedScrollType=\"Freeform\"";
        using var stage = new ListStage($"""
            <object name="Outer" size="400 500"><ScrollViewBase m_Content="@pages" {Nested}/>
              <object id="pages" name="Pages" size="400 500">
                <object name="Middle" size="400 500"><ScrollViewBase m_Content="@rows" {Nested}/>
                  <object id="rows" name="Rows" size="400 500"><object name="Inner" size="400 500"><ScrollViewBase {Nested}/></object></object>
                </object>
              </object>
            </object>
            """);
        var (outer, middle, inner) = (stage.Get<ScrollViewBase>("Outer"), stage.Get<ScrollViewBase>("Middle"), stage.Get<ScrollViewBase>("Inner"));
        // Two chains are kept side by side, one of the views and one of their SharedScroll
        // objects, and both must name the nearest view around.
        Assert.Equal((middle, middle.SharedScroll), (inner.ScrollViewParent, inner.SharedScroll!.Parent));
        Assert.Equal((outer, outer.SharedScroll), (middle.ScrollViewParent, middle.SharedScroll!.Parent));

        // A new parent takes effect at once, without a step: Inner leaves Middle's children and
        // joins Outer's, in both chains.
        inner.Transform.SetParent(stage.Rect("Pages"));
        Assert.Equal((outer, outer.SharedScroll), (inner.ScrollViewParent, inner.SharedScroll.Parent));
        Assert.Empty(middle.ScrollChildren);
        // Middle goes after Inner has moved out, so only Middle may vanish from Outer's children.
        middle.SceneObject.DestroyNow();
        Assert.Equal([inner], outer.ScrollChildren);
        Assert.Equal([inner.SharedScroll], outer.SharedScroll!.Children!);
    }

    [Fact]
    public void Linked_views_follow_the_one_that_is_dragged()
    {
        // The contents are 1000, 1500 and 2000 high in views of 500, so they can travel 500, 1000
        // and 1500. With lengths that differ, the views agree only if the share is passed on and
        // not the distance.
        var views = string.Concat(Enumerable.Range(0, 3).Select(i => $"""
            <object id="view{i}" name="View{i}" anchor="top-left" size="300 500" position="{i * 340} -200"><Image/><ScrollViewBase m_Content="@rows{i}" m_Horizontal="false"/>
              <object id="rows{i}" name="Rows{i}" anchor="top" size="300 {1000 + i * 500}"/>
            </object>
            """));
        using var stage = new ListStage($"""<object name="Group" fill="parent"><TandemScrollRect ScrollRects="@view0,@view1,@view2"/>{views}</object>""");
        stage.Pull("View1", new(0, 270));
        stage.Host.Step();
        var places = Enumerable.Range(0, 3).Select(i => stage.Get<ScrollViewBase>($"View{i}").verticalNormalizedPosition).ToArray();
        // Of the 270 pulled, about 20 go by before the drag is recognised. The other 250 of 1000
        // leave the middle view at 0.75, and its neighbours must show the same share.
        Assert.InRange(places[1], 0.7f, 0.8f);
        Assert.All(places, x => Assert.Equal(places[1], x, 0.001f));
        stage.Scene.Release();
    }
}
