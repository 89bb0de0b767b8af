/*
 * Checks what surrounds the rows of a list: plain rows without a scroll view, the events of a
 * selection, cells that enter with an animation, and templates that differ from row to row. The
 * tests write a small template, open it in a ListStage and change a model, mostly through the
 * Shelf, Books and PostBooks types of ProviderTests. They then let the host run for a measured
 * time and read the cells, so the durations in the templates and the times given to Run belong
 * together.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Lists;

public sealed class ListPartsTests
{
    [Fact]
    public void A_plain_row_has_a_cell_for_every_item_that_its_screen_allows()
    {
        using var stage = new ListStage("""
            <object id="shelf" name="Shelf" size="900 500"><Shelf/>
              <row id="row" name="Row" size="900 100" align="Left"><SimpleLayoutGroupExtensions m_LayoutGroup="@row"/></row>
              <object name="List">
                <Books m_Binding="Books" m_ContentLayoutTransform="@row" m_ItemTemplate="@cell">
                  <m_OnCountEvent><m_PersistentCall m_Target="@shelf.Shelf" m_MethodName="CountAllowed" m_Mode="NoArgument"/></m_OnCountEvent>
                </Books>
                <ListContentProviderSelectionSerializedEventHandler m_SelectedIndex="Chosen"/>
              </object>
              <object id="cell" name="Book" size="100 100"><LayoutElement width="100"/><Label/><BindingsPageText m_Value="Item"/></object>
            </object>
            """);
        var (shelf, row) = (stage.Get<ProviderTests.Shelf>("Shelf"), stage.Rect("Row"));
        var (provider, handler) = (stage.Get<ProviderTests.Books>("List"), stage.Get<ListContentProviderSelectionSerializedEventHandler>("List"));
        shelf.Books = ["a", "b", "c", "d"];
        Assert.Equal("a0 b100 c200 d300", Shown());
        // Allowed is a plain field and tells nobody of its change. The provider asks for it
        // through CountAllowed when it counts its items, so the removal below brings both changes
        // into effect: "a" goes and "d" is no longer allowed.
        shelf.Allowed = 2;
        shelf.Books.RemoveAt(0);
        Assert.Equal("b0 c100", Shown());
        shelf.Allowed = 9;
        shelf.Books[1] = "x";
        shelf.Chosen = 2;
        Assert.Equal("b0 x100 d200", Shown());

        var told = new List<string>();
        handler.SelectEvent.AddListener(x => told.Add($"pressed {x}"));
        handler.HeldEvent.AddListener(x => told.Add($"held {x}"));
        handler.ToggleEvent.AddListener(x => told.Add($"{x.Item} is {x.Status}"));
        var last = provider.ContentLayout!.ElementAt(2)!.GetComponent<ProviderTests.Book>()!;
        Assert.True(last.Selected);
        // A press and a hold report the row's number, while the toggle reports the item itself.
        last.SendElementSelect();
        last.SendElementHeld();
        handler.HandleOnToggleSelected(last.Item, true);
        Assert.Equal(["pressed 2", "held 2", "d is True"], told);
        Assert.Empty(stage.Log);

        string Shown()
        {
            stage.Host.Step();
            // The left edge is the local position plus the start of the cell's own rect, counted
            // from the left edge of the row, so cells of 100 read 0, 100, 200.
            return string.Join(" ",
                row.Children.Cast<RectTransform>().Select(x => $"{x.GetComponent<Label>()!.Text}{x.LocalPosition.X + x.Rect.X - row.Rect.X:0}"));
        }
    }

    [Fact]
    public void A_bad_row_of_a_plain_row_is_left_out_until_it_can_be_made()
    {
        using var stage = new ListStage("""
            <row id="row" name="Row" size="900 100"><SimpleLayoutGroupExtensions m_LayoutGroup="@row"/><CountedRows m_ContentLayoutTransform="@row" count="0"/></row>
            """);
        var rows = stage.Get<CountedRows>("Row");
        rows.BadRows.Add(1);
        // The first round leaves out row 1 and logs it. The second runs after the bad rows were
        // cleared and has to put row 1 between its neighbours, not behind them. The single log
        // entry covers both rounds.
        foreach (var expected in new[] { "Row 0, Row 2", "Row 0, Row 1, Row 2" })
        {
            rows.Set(3);
            stage.Host.Step();
            Assert.Equal(expected, string.Join(", ", stage.Rect("Row").Children.Select(x => x.Name)));
            rows.BadRows.Clear();
        }
        Assert.Single(stage.Log);
    }

    /// <summary>A list's cell gets its new row late in the frame, and a plain row inside it must not show the previous row's items.</summary>
    [Fact]
    public void A_plain_row_in_a_cell_that_is_filled_now_is_filled_now()
    {
        using var stage = new ListStage("""
            <row id="row" name="Row" size="900 100"><SimpleLayoutGroupExtensions m_LayoutGroup="@row"/><CountedRows m_ContentLayoutTransform="@row" count="1"/></row>
            """);
        // The count changes in the Scroll step of the very frame that Step runs, so the three
        // children must be there without a further frame. The handler is disposed before the
        // stage, as usings end in reverse order.
        using var list = stage.Host.On(FrameStep.Scroll, () => stage.Get<CountedRows>("Row").Set(3));
        stage.Host.Step();
        Assert.Equal(3, stage.Rect("Row").ChildCount);
    }

    /// <summary>
    /// Rows of 100 enter a view of 600 in sets of two, half a second apart. Within 0.2 seconds a
    /// cell fades in, moves 50 to its place and shrinks from double to single width.
    /// </summary>
    private static ListStage OpenEntering(bool initialOnly) => new($"""
        <object name="Shelf" size="400 600"><Shelf/>
          <object name="List" fill="parent"><ScrollViewBase m_Content="@content" m_Horizontal="false"/><Image/>
            <Books m_Binding="Books" m_ContentLayoutTransform="@content" m_ItemTemplate="@cell" m_AnimateElements="true">
              <m_Animation fadeDuration="0.2" moveDuration="0.2" moveVector="50 0" scaleDuration="0.2" scaleVector="1 0" delayPerSet="0.5" elementsInSet="2" initialOnly="{initialOnly}"/>
            </Books>
            <object id="content" name="Content" anchor="top" size="400 0"><GridView m_CellSize="400 100"/></object>
            <object id="cell" name="Book" size="400 100"/>
          </object>
        </object>
        """);

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Cells_that_move_on_while_they_enter_end_whole_and_in_their_places(bool initialOnly)
    {
        using var stage = OpenEntering(initialOnly);
        var (grid, shelf) = (stage.Get<GridView>("Content"), stage.Get<ProviderTests.Shelf>("Shelf"));
        shelf.Books = [.. Enumerable.Range(0, 12).Select(x => $"{x}")];
        stage.Host.Run(0.1);
        // The scroll and the insertion come after 0.1 seconds, while the first set is halfway and
        // later ones still wait. Cells change their row in that state, and what the animation left
        // in scale, alpha or position must not stay with them.
        stage.Scene.Scroll("List", -3);
        shelf.Books.Insert(4, "new");
        // Thirteen rows are seven sets, of which the last would begin after 6 x 0.5 = 3 seconds,
        // so 8 seconds let them all come to rest.
        stage.Host.Run(8);
        for (var row = grid.ViewIndexRange.First; row < grid.ViewIndexRange.End; row++)
        {
            var cell = grid.ElementAt(row)!;
            Assert.Equal((1f, 1f), (cell.LocalScale.X, cell.GetComponent<CanvasGroup>()!.Alpha));
            // The middle of a cell is at 200 of the 400 in width, and 50 below the start of its
            // row.
            Assert.Equal(new(200, -50 - row * 100), cell.AnchoredPosition);
        }
    }

    [Fact]
    public void Cells_enter_set_after_set_and_only_the_first_ones()
    {
        using var stage = OpenEntering(initialOnly: true);
        var grid = stage.Get<GridView>("Content");
        stage.Get<ProviderTests.Shelf>("Shelf").Books = [.. Enumerable.Range(0, 30).Select(x => $"{x}")];
        // Row 1 belongs to the first set and is halfway through its 0.2 seconds, between 150 and
        // 200 in place and between 2 and 1 in scale. Rows 2 and 4 belong to later sets and are
        // still invisible.
        stage.Host.Run(0.1);
        Assert.InRange(Alpha(1), 0.1f, 0.9f);
        Assert.InRange(grid.ElementAt(1)!.LocalScale.X, 1.1f, 1.9f);
        Assert.InRange(grid.ElementAt(1)!.AnchoredPosition.X, 155, 195);
        Assert.Equal((0f, 0f), (Alpha(2), Alpha(4)));
        // At 0.6 seconds the first set is done, and row 3, whose set began at 0.5, is halfway. The
        // set of row 5 begins at 1.0 and is over when the next second has passed.
        stage.Host.Run(0.5);
        Assert.Equal((1f, 1f), (Alpha(0), grid.ElementAt(1)!.LocalScale.X));
        Assert.InRange(Alpha(3), 0.1f, 0.9f);
        stage.Host.Run(1);
        Assert.Equal(1, Alpha(5));
        Assert.Equal(200, grid.ElementAt(4)!.AnchoredPosition.X, 0.1f);

        // With initialOnly, a row that scrolls into view after the opening is whole at once.
        stage.Scene.Scroll("List", -5);
        Assert.Equal(1, Alpha(grid.ViewIndexRange.End - 1));
        Assert.Empty(stage.Log);

        float Alpha(int row) => grid.ElementAt(row)!.GetComponent<CanvasGroup>()!.Alpha;
    }

    [Fact]
    public void Templates_that_single_rows_need_are_fetched_with_the_list()
    {
        using var stage = new ListStage("""
            <object name="Shelf" size="400 600" active="false"><Shelf/>
              <object name="List" fill="parent"><ScrollViewBase m_Content="@content" m_Horizontal="false"/>
                <PostBooks m_ListBindingAsync="Post" m_AssetTemplates="Kinds" m_ContentLayoutTransform="@content" m_ItemTemplate="@cell" loadingSkeletonMaxElements="3"/>
                <object id="content" name="Content" anchor="top" size="400 0"><GridView m_CellSize="400 100"/></object>
                <object id="cell" name="Book" size="400 100"/>
              </object>
            </object>
            """);
        var shelf = stage.Root.Transform.Find("Shelf")!.SceneObject;
        var provider = shelf.Transform.Find("List")!.GetComponent<ProviderTests.PostBooks>()!;
        // The shelf starts inactive, so the catalogue and KeyOf are in place before the provider
        // wakes with SetActive. Set later, they would miss the moment at which the list begins to
        // load.
        provider.Constructor(null!, new AssetCatalogService(null!, null!, null!), null!);
        provider.KeyOf = row => row == 1 ? "Widgets/Pill" : "BASE";
        shelf.SetActive(true);

        // The source keeps the load open until SetResult, so the placeholders can be looked at
        // without a race. There are three of them, as loadingSkeletonMaxElements says, though the
        // view has room for six, and row 1 shows the usual template until its item is there.
        var post = new TaskCompletionSource<List<string>>();
        shelf.GetComponent<ProviderTests.Shelf>()!.Post = post.Task;
        stage.Host.Run(0.5);
        Assert.Equal("0 Book, 1 Book, 2 Book", Shown());
        post.SetResult(["a", "b"]);
        stage.Host.Until(() => provider.LoadingState == ListContentProviderLoadingState.Complete, 0);
        // The placeholders have faded away.
        stage.Host.Run(1);
        Assert.Equal("0 Book, 1 Pill", Shown());
        Assert.Empty(stage.Log);

        // Cells put aside remain children of the content, so inactive ones are left out. Sorting
        // the names makes the result independent of the order of the children.
        string Shown() =>
            string.Join(", ", stage.Rect("Content").Children.Where(x => ContentLayoutUtility.IsContentActive((RectTransform)x)).Select(x => x.Name).Order());
    }
}
