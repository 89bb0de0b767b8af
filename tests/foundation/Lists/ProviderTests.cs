/*
 * Checks how providers turn a model, or the result of a task, into the cells of a list. Shelf
 * holds the data that templates bind to, Books shows a live ListModel, and PostBooks loads its
 * items from Post and then follows News. A typical test opens a template with Open, assigns to the
 * shelf, and reads the labels back with Shown, which runs one frame first. Several other test
 * classes open templates with these components, so their names and members are part of those
 * templates too.
 */
using Brindle;
using CommunityToolkit.Mvvm.Input;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Lists;

public sealed partial class ProviderTests
{
    public sealed partial class Shelf : ObservableComponent
    {
        public readonly List<int> Pressed = [];
        /// <summary>
        /// The setters go through SetProperty, which raises a change for a different value only;
        /// this is what moves the bindings of the templates.
        /// </summary>
        public ListModel<string>? Books { get; set => SetProperty(ref field, value); }
        public Task<List<string>>? Post { get; set => SetProperty(ref field, value); }
        public ListModel<string>? News { get; set => SetProperty(ref field, value); }
        /// <summary>
        /// Both -1 and null stand for no choice. The number counts in the model, not in the order
        /// shown.
        /// </summary>
        public int? Chosen { get; set => SetProperty(ref field, value); } = -1;
        public int Allowed = 9;
        public List<string> Kinds { get; } = ["Widgets/Pill"];

        /// <summary>
        /// The generated command is called TakeCommand, the name by which a template binds it.
        /// Pressed thus collects the numbers that the list reports.
        /// </summary>
        [RelayCommand]
        private void Take(int book) => Pressed.Add(book);

        [Wired]
        private int CountAllowed() => Allowed;
    }

    public sealed class Book : ListElementT<string>;

    /// <summary>
    /// The cell templates of these tests contain no Book of their own, yet tests find one on the
    /// cells, because this attribute names the element to be added.
    /// </summary>
    [DefaultListElement(typeof(Book))]
    public sealed class Books : ListModelContentProvider<string>
    {
        public Comparison<string>? Order;
        public Func<string, bool>? Filter;
        /// <summary>
        /// Runs while a cell is being filled, so a test can disturb the list at that moment.
        /// </summary>
        public Action<RectTransform>? Filling;

        protected override void OnUpdateItem(RectTransform element, int index, string item) => Filling?.Invoke(element);

        /// <summary>
        /// Without an order or a filter DoSortFilter is not called, and the model is shown as it
        /// is.
        /// </summary>
        protected override void OnSortAndFilter()
        {
            if (Order is not null || Filter is not null)
                DoSortFilter(Order, Filter);
        }
    }

    [DefaultListElement(typeof(Book))]
    public sealed class PostBooks : ListContentProviderAsync<string>
    {
        /// <summary>
        /// Lets a test choose the template row by row.
        /// </summary>
        public Func<int, string> KeyOf = _ => "";

        protected override string GetTemplateKeyAt(int rowAt) => KeyOf(rowAt);
    }

    /// <summary>A view with room for five rows of 100. A cell contains only a label that is bound to its item.</summary>
    private static ListStage Open(string provider) => new($"""
        <object id="shelf" name="Shelf" size="400 500"><ProviderTests.Shelf/>
          <object id="list" name="List" fill="parent"><ScrollViewBase m_Content="@content" m_Horizontal="false"/><Image/>
            {provider}
            <object id="content" name="Content" anchor="top" size="400 0"><ListLayoutGroup m_MinSizeRel="100"/></object>
            <object id="cell" name="Book" size="400 100"><Label/><BindingsPageText m_Value="Item" whenEmpty="-"/></object>
          </object>
        </object>
        """.Replace("ProviderTests.", ""));

    private const string Plain = """<Books m_Binding="Books" m_ContentLayoutTransform="@content" m_ItemTemplate="@cell"/>""";

    /// <summary>
    /// Reads rows 0 to VisibleCount - 1, so it is meant for a list that stands at its start; after
    /// scrolling, row 0 may have no cell.
    /// </summary>
    private static string Shown(ListStage stage)
    {
        stage.Host.Step();
        var list = stage.Get<ListLayoutGroup>("Content");
        return string.Join(" ", Enumerable.Range(0, list.VisibleCount).Select(x => list.ElementAt(x)!.GetComponent<Label>()!.Text));
    }

    [Fact]
    public void A_list_follows_its_model_whether_it_shows_it_as_it_is_or_sorted()
    {
        using var stage = Open(Plain);
        var (shelf, books) = (stage.Get<Shelf>("Shelf"), stage.Get<Books>("List"));
        Assert.Equal("", Shown(stage));
        shelf.Books = ["5", "1", "4", "2"];
        Assert.Equal("5 1 4 2", Shown(stage));
        // The model goes from 5 1 4 2 to 5 1 4 2 3, then 5 6 4 2 3, and moving the 5 to place 3
        // gives 6 4 2 5 3.
        shelf.Books.Add("3");
        shelf.Books[1] = "6";
        shelf.Books.Move(0, 3);
        Assert.Equal("6 4 2 5 3", Shown(stage));
        Assert.False(stage.Scene.Has("Book"));

        (books.Order, books.Filter) = (string.CompareOrdinal, x => x != "5");
        books.ApplySort();
        Assert.Equal("2 3 4 6", Shown(stage));
        // The source is still 6 4 2 5 3. The first row shown is "2" from place 2, and place 3
        // holds the "5" that the filter hides, hence -1.
        Assert.Equal((2, -1, 0), (books.ElementIndexToSourceIndex(0), books.SourceIndexToElementIndex(3), books.SourceIndexToElementIndex(2)));
        // Changes to the model pass through order and filter without another ApplySort: the source
        // is now 7 4 2 5 1 and shows as 1 2 4 7.
        shelf.Books.Remove("3");
        shelf.Books.Add("1");
        shelf.Books[0] = "7";
        Assert.Equal("1 2 4 7", Shown(stage));

        // An order that throws must be reported and not stop the frame. Sorting may wrap the
        // exception in one of its own, so either message will do.
        books.Order = (_, _) => throw new InvalidOperationException("Too alike.");
        books.ApplySort();
        Shown(stage);
        Assert.Contains(stage.Log, x => x.Contains("Too alike") || x.Contains("Failed to compare"));
        shelf.Books = null;
        Assert.Equal("", Shown(stage));
    }

    /// <summary>One list shows the first three, the other one the rest.</summary>
    [Fact]
    public void Two_lists_share_one_model_without_showing_anybody_twice()
    {
        using var steps = Open(Plain.Replace("<Books ", "<Books m_Most=\"3\" "));
        using var rest = Open(Plain.Replace("<Books ", "<Books m_From=\"3\" "));
        // The insertion at the front pushes "c" from the first list into the second: of x a b c d
        // e one shows x a b and the other c d e. Removing place 2 until two are left keeps x and
        // a, so the second list becomes empty.
        foreach (var (stage, first, then, few) in new[] { (steps, "a b c", "x a b", "x a"), (rest, "d e", "c d e", "") })
        {
            var books = stage.Get<Shelf>("Shelf").Books = ["a", "b", "c", "d", "e"];
            Assert.Equal(first, Shown(stage));
            books.Insert(0, "x");
            Assert.Equal(then, Shown(stage));
            while (books.Count > 2)
                books.RemoveAt(2);
            Assert.Equal(few, Shown(stage));
            Assert.Empty(stage.Log);
        }
        Assert.Equal(0, steps.Get<Books>("List").ElementIndexToSourceIndex(0));
        rest.Get<Shelf>("Shelf").Books = ["a", "b", "c", "d", "e"];
        Shown(rest);
        // Element 1 of a list that begins at 3 is place 3 + 1 = 4 of the source.
        Assert.Equal(4, rest.Get<Books>("List").ElementIndexToSourceIndex(1));
    }

    [Fact]
    public void Cells_are_used_again_and_never_after_they_were_destroyed()
    {
        using var stage = Open(Plain);
        stage.Get<Shelf>("Shelf").Books = [.. Enumerable.Range(0, 50).Select(x => $"{x}")];
        Shown(stage);
        var (content, list) = (stage.Rect("Content"), stage.Get<ListLayoutGroup>("Content"));
        // Five rows fill the view. The number of children stays between 5 and 8 over thirty
        // notches, which shows that cells that leave are used for the rows that come.
        for (var i = 0; i < 30; i++)
        {
            stage.Scene.Scroll("List", -1);
            Assert.InRange(content.ChildCount, 5, 8);
        }
        // Going back puts cells aside, which stay children under a name that ends in "removed".
        // They are destroyed behind the list's back, and the way up must not hand one of them out
        // again.
        stage.Scene.Scroll("List", 3);
        var hidden = content.Children.Where(x => x.Name.EndsWith("removed")).ToArray();
        Assert.NotEmpty(hidden);
        Assert.All(hidden, x => Assert.False(ContentLayoutUtility.IsContentActive((RectTransform)x)));
        foreach (var cell in hidden)
            cell.SceneObject.DestroyNow();
        for (var i = 0; i < 30; i++)
            stage.Scene.Scroll("List", 1);
        Assert.Equal("0", list.ElementAt(0)!.GetComponent<Label>()!.Text);
        Assert.Empty(stage.Log);
    }

    [Fact]
    public void Rows_that_scroll_sideways_leave_the_wheel_to_their_list_and_each_begins_at_its_start()
    {
        using var stage = new ListStage("""
            <object name="Shelf" size="400 500"><Shelf/>
              <object name="List" fill="parent"><ScrollViewBase m_Content="@content" m_Horizontal="false"/><Image/>
                <Books m_Binding="Books" m_ContentLayoutTransform="@content" m_ItemTemplate="@cell"/>
                <object id="content" name="Content" anchor="top" size="400 0"><ListLayoutGroup/></object>
                <object id="cell" name="Book" size="400 100"><Image/>
                  <ScrollViewBase m_Content="@pages" m_Vertical="false" m_AttachAsNestedScroll="true" m_NestedScrollType="LockedByAxis"/>
                  <object id="pages" name="Pages" anchor="left" size="2000 100"/>
                </object>
              </object>
            </object>
            """);
        stage.Get<Shelf>("Shelf").Books = [.. Enumerable.Range(0, 50).Select(x => $"{x}")];
        stage.Host.Run(0.1);
        var (content, list) = (stage.Rect("Content"), stage.Get<ListLayoutGroup>("Content"));
        // Row 0 is moved sideways on its own. When its cell is later used for another row, that
        // row must begin at 0 and not where row 0 was left.
        stage.Scene.Drag("0 Book", new(-300, 0));
        stage.Host.Run(0.5);
        Assert.True(list.ElementAt(0)!.GetChild(0).LocalPosition.X < -200);

        for (var i = 0; i < 30; i++)
        {
            stage.Scene.Scroll("List", i < 15 ? -1 : 1);
            // Row 0 is left out, since it was the one moved. Rows above the view have no cell and
            // give null.
            Assert.All(Enumerable.Range(1, list.ViewIndexRange.End - 1).Select(list.ElementAt),
                static x => Assert.True(x is null || x.GetChild(0).SceneObject.Rect.AnchoredPosition.X == 0));
            // Fifteen notches of 120 arrived at the outer list in full, so the sideways views
            // under the pointer took none of them.
            if (i == 14)
                Assert.Equal(15 * 120, content.AnchoredPosition.Y, 1f);
        }
        Assert.Empty(stage.Log);
    }

    [Fact]
    public void A_cell_may_change_its_list_while_it_is_filled()
    {
        using var stage = Open(Plain);
        var (shelf, books, list) = (stage.Get<Shelf>("Shelf"), stage.Get<Books>("List"), stage.Get<ListLayoutGroup>("Content"));
        foreach (var (act, expected) in new (Action<RectTransform>, string)[]
        {
            (_ => list.RebuildImmediately(), "a b c"),
            (x => x.SceneObject.DestroyNow(), "a b c"),
            (_ => shelf.Books!.RemoveAt(0), "b c"),
            (_ => shelf.Books = ["d"], "d"),
        })
        {
            shelf.Books = ["a", "b", "c"];
            Shown(stage);
            // The hook removes itself before it acts. The actions make the list fill cells again,
            // and otherwise they would run over and over.
            books.Filling = x =>
            {
                books.Filling = null;
                act(x);
            };
            list.MarkForRebuild();
            // The first frame carries out the action in the middle of a fill; the second shows the
            // state in which the list settles.
            Shown(stage);
            Assert.Equal(expected, Shown(stage));
        }
        Assert.Empty(stage.Log);
    }

    [Fact]
    public void A_layout_that_changes_its_provider_keeps_no_cell_of_the_former_one()
    {
        using var stage = Open(Plain + """<object name="News"><Books m_Binding="News" m_ContentLayoutTransform="@content" m_ItemTemplate="@cell"/></object>""");
        var (shelf, list, books, news) = (stage.Get<Shelf>("Shelf"), stage.Get<ListLayoutGroup>("Content"), stage.Get<Books>("List"), stage.Get<Books>("News"));
        (shelf.Books, shelf.News) = (["a", "b", "c"], ["x", "y"]);
        // Both providers name the same content, so the one in charge is set by hand.
        list.ContentProvider = books;
        Assert.Equal("a b c", Shown(stage));
        list.ContentProvider = news;
        Assert.Equal("x y", Shown(stage));
        Assert.Same(news, list.ElementAt(0)!.GetComponent<Book>()!.ContentProvider);
        // Destroying the provider that is in charge must not take the layout with it. Three active
        // children at the end mean that no cell of the former provider was left showing.
        news.DestroyNow();
        list.ContentProvider = books;
        Assert.Equal("a b c", Shown(stage));
        Assert.Equal(3, stage.Rect("Content").Children.Count(x => ContentLayoutUtility.IsContentActive((RectTransform)x)));
    }

    [Fact]
    public void Presses_and_the_selection_speak_of_the_item_however_it_is_sorted()
    {
        using var stage = Open(Plain.Replace("<Books", "<Books reverse=\"true\"")
            + """<ListContentProviderSelectionCommandHandler m_SelectedIndex="Chosen" m_SelectCommand="TakeCommand"/>""");
        var (shelf, books, list) = (stage.Get<Shelf>("Shelf"), stage.Get<Books>("List"), stage.Get<ListLayoutGroup>("Content"));
        shelf.Books = ["a", "b", "c"];
        // The list shows c b a, and both the choice and the press speak of place 2 in the model,
        // which is "c" in the first row.
        shelf.Chosen = 2;
        Assert.Equal("c b a", Shown(stage));
        Assert.Equal("c", Selected());
        list.ElementAt(0)!.GetComponent<Book>()!.SendElementSelect();
        Assert.Equal([2], shelf.Pressed);

        books.Order = string.CompareOrdinal;
        books.ApplySort();
        // A given order decides alone: the rows read a b c although the provider is set to
        // reverse.
        Assert.Equal("a b c", Shown(stage));
        Assert.Equal("c", Selected());
        books.Filter = x => x != "c";
        books.ApplySort();
        Assert.Equal("a b", Shown(stage));
        // A chosen item that the filter hides leaves no cell selected; in particular, the choice
        // does not pass to the row that now has its number.
        Assert.Equal("", Selected());
        shelf.Chosen = 0;
        Shown(stage);
        Assert.Equal("a", Selected());
        shelf.Chosen = null;
        Shown(stage);
        Assert.Equal("", Selected());

        string Selected() => string.Concat(Enumerable.Range(0, list.VisibleCount).Select(x => list.ElementAt(x)!.GetComponent<Book>()!)
            .Where(x => x.Selected).Select(x => x.Item));
    }

    private const string Slow = """<PostBooks m_ListBindingAsync="Post" m_UpdateList="News" m_ContentLayoutTransform="@content" m_ItemTemplate="@cell"/>""";

    /// <summary>
    /// Plays a slow service: it waits, then answers with the words of the text as items, or fails
    /// when the text is empty.
    /// </summary>
    private static async Task<List<string>> After(double seconds, string books)
    {
        await Wait.Seconds(seconds);
        return books == "" ? throw new IOException("The owl is lost.") : [.. books.Split(' ')];
    }

    [Fact]
    public void Placeholders_come_only_when_a_load_takes_long_and_go_when_it_fails()
    {
        using var stage = Open(Slow);
        var (shelf, list) = (stage.Get<Shelf>("Shelf"), stage.Get<ListLayoutGroup>("Content"));
        var provider = stage.Get<PostBooks>("List");
        shelf.Post = After(1, "");
        // Nothing is shown at 0.25 seconds, so quick loads do not flicker. At 0.5 five
        // placeholders fill the view of 500, and after the failure at 1 second they are gone.
        stage.Host.Run(0.25);
        Assert.Equal(0, list.VisibleCount);
        stage.Host.Run(0.25);
        Assert.Equal((5, ListContentProviderLoadingState.Running), (list.VisibleCount, provider.LoadingState));
        stage.Host.Run(1);
        Assert.Equal((0, ListContentProviderLoadingState.NotLoading), (list.VisibleCount, provider.LoadingState));
        Assert.Contains(stage.Log, x => x.Contains("The owl is lost."));

        stage.Log.Clear();
        // Rows whose template has no placeholder of its own get a general one.
        shelf.Post = After(0.6, "a b");
        stage.Host.Run(0.5);
        Assert.Equal((5, null), (list.VisibleCount, list.ElementAt(0)!.GetComponent<Book>()));
        // The answer came at 0.6, so at 0.75 the cells are still fading in, and the first must be
        // ahead of the second by at least 0.1.
        stage.Host.Run(0.25);
        Assert.Equal("a b", Shown(stage));
        // They appear one after the other.
        Assert.InRange(Alpha(0), Alpha(1) + 0.1f, 0.9f);
        stage.Host.Run(1);
        Assert.Equal((1, 1), (Alpha(0), Alpha(1)));

        // A failure later on leaves the list and its updates as they were.
        shelf.News = ["a", "b"];
        // The failed load comes after the update list was set, and that list must remain
        // connected: its next value still reaches the screen.
        shelf.Post = After(0.1, "");
        stage.Host.Run(0.3);
        Assert.Equal("a b", Shown(stage));
        shelf.News = ["a", "b", "c"];
        Assert.Equal("a b c", Shown(stage));

        float Alpha(int row) => list.ElementAt(row)!.GetComponent<CanvasGroup>()!.Alpha;
    }

    [Fact]
    public void The_placeholder_of_a_plain_row_gives_way_to_the_first_book()
    {
        using var stage = new ListStage("""
            <object name="Shelf" size="900 100"><Shelf/>
              <row id="row" name="Row" size="900 100"><SimpleLayoutGroupExtensions m_LayoutGroup="@row"/></row>
              <object name="List"><PostBooks m_ListBindingAsync="Post" m_ContentLayoutTransform="@row" m_ItemTemplate="@cell"/></object>
              <object id="cell" name="Book" size="100 100"/>
            </object>
            """);
        stage.Get<Shelf>("Shelf").Post = After(0.6, "a b");
        stage.Host.Run(0.5);
        // A plain row gets one placeholder, which has no Book and therefore reads as null.
        Assert.Equal([null], Books());
        stage.Host.Run(1);
        Assert.Equal(["a", "b"], Books());

        IEnumerable<string?> Books() => stage.Rect("Row").Children.Select(static x => x.GetComponent<Book>()?.Item);
    }

    [Fact]
    public void A_slow_list_that_was_hidden_comes_back_with_its_news()
    {
        using var stage = Open(Slow);
        var shelf = stage.Get<Shelf>("Shelf");
        shelf.Post = After(0.1, "a b");
        stage.Host.Run(0.3);
        shelf.News = ["a", "b", "c"];
        Assert.Equal("a b c", Shown(stage));
        var list = stage.Rect("List").SceneObject;
        // Hiding and showing must not go back to the loaded "a b", which is older than the update
        // list. The list must also listen again afterwards, which the added "d" shows.
        list.SetActive(false);
        stage.Host.Run(0.1);
        list.SetActive(true);
        stage.Host.Run(0.5);
        Assert.Equal("a b c", Shown(stage));
        shelf.News.Add("d");
        Assert.Equal("a b c d", Shown(stage));
    }

    [Fact]
    public void A_list_that_opens_late_begins_with_what_came_since_it_was_loaded()
    {
        using var stage = Open(Slow);
        var (shelf, list) = (stage.Get<Shelf>("Shelf"), stage.Rect("List").SceneObject);
        list.SetActive(false);
        // Both values arrive while the list is inactive. The news was assigned after the load and
        // so wins on opening; below, the new load comes after the news and wins in turn. The order
        // of the assignments is the point of the test.
        shelf.Post = Task.FromResult(new List<string> { "a", "b" });
        shelf.News = ["new", "a", "b"];
        list.SetActive(true);
        Assert.Equal("new a b", Shown(stage));
        // What was there before a load is older than its result.
        shelf.Post = After(0.1, "c d");
        stage.Host.Run(0.5);
        Assert.Equal("c d", Shown(stage));
    }

    [Fact]
    public void A_list_stays_whole_and_follows_its_news_when_no_other_is_on_its_way()
    {
        using var stage = Open(Slow.Replace("/>", " m_OnlyShowLoadingSkeletonFirstTime=\"false\"/>"));
        var (shelf, list, template) = (stage.Get<Shelf>("Shelf"), stage.Get<ListLayoutGroup>("Content"), stage.Get<PostBooks>("List").ItemTemplate);
        // The template gets its own placeholder, whose root group is the one that a fade would
        // change. Row 49 first appears after the task was taken away, and it must not be stuck at
        // an alpha below 1.
        template.GetOrAddComponent<ListElementSkeletonLoading>().RootCanvasGroup = template.GetOrAddComponent<CanvasGroup>();
        shelf.Post = Task.FromResult(Enumerable.Range(0, 50).Select(x => $"{x}").ToList());
        stage.Host.Step();
        shelf.Post = null;
        list.JumpNormalized(1);
        stage.Host.Step();
        Assert.Equal(1, list.ElementAt(49)!.GetComponent<CanvasGroup>()!.Alpha);
        // With no load under way, the update list replaces the loaded items by itself.
        shelf.News = ["a", "b"];
        stage.Host.Run(1);
        Assert.Equal("a b", Shown(stage));
    }

    [Theory]
    [InlineData("true")]
    [InlineData("false")]
    public void An_older_answer_never_takes_the_place_of_a_newer_one(string onlyFirstTime)
    {
        using var stage = Open(Slow.Replace("/>", $" m_OnlyShowLoadingSkeletonFirstTime=\"{onlyFirstTime}\"/>"));
        var shelf = stage.Get<Shelf>("Shelf");
        // The old answer is due at 0.6 seconds, the new one at about 0.2. When the old one arrives
        // last, it has to be dropped.
        shelf.Post = After(0.6, "old");
        stage.Host.Run(0.1);
        shelf.Post = After(0.1, "new");
        stage.Host.Run(1);
        Assert.Equal("new", Shown(stage));
        shelf.Post = After(0.1, "newest");
        // The step lets the load begin, then the provider goes away before the answer comes. The
        // late answer must find nothing to do and log nothing.
        stage.Host.Step();
        stage.Get<PostBooks>("List").DestroyNow();
        stage.Host.Run(0.5);
        Assert.Empty(stage.Log);
    }

    [Fact]
    public void A_bad_row_is_reported_once_and_spoils_no_other()
    {
        using var stage = new ListStage("""
            <object name="List" size="400 500"><ScrollViewBase m_Content="@content" m_Horizontal="false"/><Image/>
              <CountedRows m_ContentLayoutTransform="@content" count="0"/>
              <object id="content" name="Content" anchor="top" size="400 0"><ListLayoutGroup/></object>
            </object>
            """);
        var (rows, list) = (stage.Get<CountedRows>("List"), stage.Get<ListLayoutGroup>("Content"));
        rows.BadRows.Add(0);
        rows.BadRows.Add(3);
        rows.Set(20);
        stage.Host.Run(0.5);
        // Row 0 could not be made, so the range begins at 1. Row 3 lies inside it and simply has
        // no cell.
        Assert.Equal((1, 6), list.ViewIndexRange);
        Assert.Null(list.ElementAt(3));
        // Two entries for two bad rows, although the list ran for half a second: a failed row is
        // not tried again in each frame.
        Assert.Equal(2, stage.Log.Count(x => x.Contains("Nobody can draw this.")));
        Assert.Contains(stage.Log, x => x.Contains("making row 3") && x.Contains("ListLayoutGroup") && x.Contains("CountedRows"));

        rows.BadRows.Clear();
        // Setting the count again is what makes the list try the failed rows once more. End equals
        // the number of visible rows only when the range starts at row 0 again.
        rows.Set(20);
        stage.Host.Step();
        Assert.Equal(list.ViewIndexRange.End, list.VisibleCount);
    }

    [Fact]
    public void Unknown_templates_are_replaced_by_the_usual_one()
    {
        using var stage = Open(Slow);
        // Both rows ask for the unknown template, yet there is a single message for the name.
        stage.Get<PostBooks>("List").KeyOf = _ => "Nowhere";
        stage.Get<Shelf>("Shelf").Post = Task.FromResult(new List<string> { "a", "b" });
        Assert.Equal("a b", Shown(stage));
        Assert.Single(stage.Log, x => x.Contains("'Nowhere'"));
    }

    public sealed class Lamp : Component
    {
        /// <summary>
        /// Starts lit, so a dark lamp proves that the event told it to go out.
        /// </summary>
        public bool IsOn = true;

        [Wired]
        public void Light(bool isOn) => IsOn = isOn;
    }

    [Fact]
    public void The_target_with_the_selected_number_is_on_and_all_others_are_off()
    {
        using var stage = new ListStage("""
            <object name="Shelf"><Shelf/>
              <object id="a" name="A"><Lamp/></object><object id="b" name="B"><Lamp/></object><object id="c" name="C"><Lamp/></object>
              <object name="Switch"><ToggleValueChangeForSelectedIndexEvent m_SelectedIndex="Chosen"><m_ToggledItem>
                <lamp><calls><call target="@a.Lamp" method="Light"/></calls></lamp>
                <lamp><calls><call target="@b.Lamp" method="Light"/></calls></lamp>
                <lamp><calls><call target="@c.Lamp" method="Light"/></calls></lamp>
              </m_ToggledItem></ToggleValueChangeForSelectedIndexEvent></object>
            </object>
            """);
        var lamps = stage.Root.GetComponentsInChildren<Lamp>();
        // Chosen is -1 already, so the first round changes nothing and shows that the lamps were
        // put out on opening. 5 is past the last target and puts out all three. No frame is run in
        // between, so the switch has to act at once.
        foreach (var (chosen, lit) in new[] { (-1, "   "), (0, "*  "), (2, "  *"), (5, "   "), (1, " * ") })
        {
            stage.Get<Shelf>("Shelf").Chosen = chosen;
            Assert.Equal(lit, string.Concat(lamps.Select(x => x.IsOn ? '*' : ' ')));
        }
        Assert.Empty(stage.Log);
    }
}
