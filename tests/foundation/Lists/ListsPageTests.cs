/*
 * Drives the gallery's list and carousel pages with clicks, drags and the wheel, and checks what
 * is on the screen afterwards. The constructor opens the Lists page for each test, and Dispose
 * fails a test whose run logged anything, so an error counts even where no assertion looks for it.
 * AssertSeamless is the shared check for lists whose rows have different heights; tests call it
 * after each movement because a gap may last for just one frame.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Lists;

/// <summary>The gallery's lists, driven as a player does.</summary>
public sealed class ListsPageTests : IDisposable
{
    private readonly GalleryScene scene;
    private readonly List<string> log = [];

    public ListsPageTests()
    {
        TypeRegistry.Add(typeof(ListsPage).Assembly);
        scene = GalleryScene.Open("Lists");
        scene.Host.LogSink = x => log.Add($"{x.Message} {x.Exception}");
        scene.Run(0.5);
    }

    /// <summary>
    /// The scene is disposed before the log is checked, so complaints made while closing count as
    /// well.
    /// </summary>
    public void Dispose()
    {
        scene.Dispose();
        Assert.Empty(log);
    }

    private ListLayoutGroup Tales => scene.Find<ListLayoutGroup>("TaleList");

    private float Top(string name) => Corner(name, 1).Y;

    /// <summary>
    /// Corner 0 is the lower left and corner 1 the upper left; Top relies on the latter.
    /// </summary>
    private Vector2 Corner(string name, int corner)
    {
        var corners = new Vector3[4];
        scene.Object(name).Rect.GetWorldCorners(corners);
        return new(corners[corner].X, corners[corner].Y);
    }

    /// <summary>Every row in view has a cell, none covers another, and no gap is wider than the list's.</summary>
    private static void AssertSeamless(ListLayoutGroup list)
    {
        // The range runs from first up to, but not including, end. The lower bound of two rows
        // keeps an empty list from passing, and the upper one catches a list that makes cells for
        // far more than its view.
        var (first, end) = list.ViewIndexRange;
        Assert.InRange(end - first, 2, 40);
        Assert.Equal(end - first, list.VisibleCount);
        for (var row = first + 1; row < end; row++)
        {
            // Row numbers grow upwards in a reversed list, so the pair is swapped before the lower
            // edge of the one above is compared with the upper edge of the one below.
            var (above, below) = (list.ElementAt(row - 1)!, list.ElementAt(row)!);
            if (list.Reverse)
                (above, below) = (below, above);
            Assert.Equal(above.LocalPosition.Y + above.Rect.Y, below.LocalPosition.Y + below.Rect.YMax, 0.1f);
        }
        var (from, to) = (list.ElementAt(first)!, list.ElementAt(end - 1)!);
        // The cells must reach both ends of the view, unless the list itself ends there: at row 0,
        // or at the last row that the cached layout counts.
        Assert.True(Distance(list, from) <= list.ViewMin + 0.1f || first == 0);
        Assert.True(Distance(list, to) + to.Height >= list.ViewMax - 0.1f || end == list.CachedLayout.CacheCount);
    }

    /// <summary>
    /// Measures from the start of the list to the nearer edge of a cell, growing with the row
    /// number. A cell whose top is 300 below the start has -300 there and gives 300; a reversed
    /// list grows upwards and uses the lower edge as it is.
    /// </summary>
    private static float Distance(ListLayoutGroup list, RectTransform cell) =>
        list.Reverse ? cell.LocalPosition.Y + cell.Rect.Y : -cell.LocalPosition.Y - cell.Rect.YMax;

    [Fact]
    public void A_thousand_rows_of_unknown_height_never_show_a_gap()
    {
        AssertSeamless(Tales);
        var view = scene.Find<ScrollViewBase>("TaleList");
        // Steps of 3 down and 4 up make the two ways stop at different places, 75 down and 60 up,
        // so rows are not met twice in the same position.
        for (var i = 0; i < 40; i++)
        {
            scene.Scroll("TaleList", i < 25 ? -3 : 4);
            AssertSeamless(Tales);
        }
        // 1 is the start of the list and 0 its end. A jump lands among rows that may not have been
        // measured, and their true heights come in over the next frames, so each of the twenty
        // frames is checked.
        foreach (var place in new[] { 0.5f, 0, 0.97f, 0.2f, 1 })
        {
            view.verticalNormalizedPosition = place;
            for (var i = 0; i < 20; i++)
            {
                scene.Host.Step();
                AssertSeamless(Tales);
            }
            if (place == 0)
                Assert.Equal(1000, Tales.ViewIndexRange.End);
        }
        Assert.Equal(0, Tales.ViewIndexRange.First);
        scene.Run(0.5);
        // Once nothing moves, the layout must stop asking for work; one that kept correcting
        // itself would not come to rest.
        Assert.True(scene.Host.Part<CanvasScheduler>().IsAtRest);
        scene.SavePicture("lists-tales");
    }

    [Fact]
    public void Rows_above_that_turn_out_longer_or_shorter_leave_what_is_read_in_its_place()
    {
        var view = scene.Find<ScrollViewBase>("TaleList");
        view.verticalNormalizedPosition = 0.5f;
        scene.Run(0.2);
        var row = Tales.ViewIndexRange.First + 1;
        // A quarter of a notch moves the content by 30. Jumping to the middle left the rows above
        // unmeasured, so they get their true heights as they come in, and any difference from the
        // assumed ones would show up as more or less than 30. The row is chosen anew each time,
        // since 60 steps would carry the first one out of view.
        for (var i = 0; i < 60; i++)
        {
            var before = Top($"{row} Tale");
            scene.Scroll("TaleList", 0.25f);
            Assert.Equal(before - 30, Top($"{row} Tale"), 0.2f);
            row = Tales.ViewIndexRange.First + 1;
        }
    }

    [Fact]
    public void A_press_chooses_a_tale_and_a_swipe_across_turns_the_page()
    {
        scene.Click("2 Tale");
        scene.Host.Step();
        Assert.True(scene.Has("2 Tale/Chosen"));
        scene.Click("4 Tale");
        scene.Host.Step();
        Assert.True(scene.Has("4 Tale/Chosen"));
        Assert.False(scene.Has("2 Tale/Chosen"));

        // The drag goes mostly sideways but also 40 upwards. It has to turn the page and leave the
        // list under it unscrolled, with its choice intact.
        scene.Drag("3 Tale", new(-600, 40), 20);
        scene.Run(1);
        Assert.Equal(48, Corner("TreasureList", 0).X, 1f);
        Assert.Equal(0, scene.Find<ListLayoutGroup>("TaleList").ViewIndexRange.First);
        Assert.True(scene.Has("4 Tale/Chosen"));
    }

    [Fact]
    public void A_chat_opens_at_its_end_and_keeps_its_place_while_letters_come_at_both_ends()
    {
        scene.Click("Letters");
        scene.Run(0.5);
        // The list is reversed: row 0 is at the bottom and holds the last letter of the model.
        var (list, view, page) = (scene.Find<ListLayoutGroup>("LetterList"), scene.Find<ScrollViewBase>("LetterList"), scene.Find<ListsPageView>("Lists"));
        var bottom = Corner("LetterList", 0).Y;
        Assert.Equal(bottom, Corner("0 Letter", 0).Y, 0.1f);
        Assert.Equal(page.Letters[^1], list.ElementAt(0)!.GetComponent<ListsPageLetterCell>()!.Item);

        // When the list is at its end, a new letter pushes the others up.
        scene.Click("Write");
        scene.Run(0.2);
        Assert.Equal(page.Letters[^1], list.ElementAt(0)!.GetComponent<ListsPageLetterCell>()!.Item);
        Assert.Equal(bottom, Corner("0 Letter", 0).Y, 0.1f);
        AssertSeamless(list);

        // Further up, letters may be added at either end: what the player reads stays in place.
        scene.Scroll("LetterList", 5);
        // The letter is remembered by its item, not by its row, because each new letter at the
        // bottom raises the row numbers of the others by one.
        var read = list.ElementAt(list.ViewIndexRange.First + 2)!;
        var (item, place) = (read.GetComponent<ListsPageLetterCell>()!.Item, read.Position.Y);
        scene.Click("Write");
        scene.Run(0.2);
        Assert.Equal(place, CellOf(item!).Position.Y, 0.1f);
        AssertSeamless(list);

        var count = page.Letters.Count;
        // Scrolling up makes the page load older letters. At least twelve must have come, and the
        // position must stay short of 1, so that there is still something above to scroll to.
        for (var i = 0; i < 10; i++)
        {
            scene.Scroll("LetterList", 8);
            AssertSeamless(list);
        }
        Assert.True(page.Letters.Count >= count + 12);
        Assert.True(view.verticalNormalizedPosition < 1);
        scene.SavePicture("lists-letters");

        RectTransform CellOf(ListsPageLetter letter) =>
            Enumerable.Range(list.ViewIndexRange.First, list.VisibleCount).Select(x => list.ElementAt(x)!)
                .First(x => ReferenceEquals(x.GetComponent<ListsPageLetterCell>()!.Item, letter));
    }

    [Fact]
    public void Slow_post_shows_placeholders_that_fade_over_to_the_friends()
    {
        scene.Click("Friends");
        scene.Run(0.2);
        Assert.False(scene.Has("0 Friend"));
        scene.Run(0.8);
        // The same part is looked at throughout: the cell that shows the placeholder goes on to
        // show the friend, and the two alphas cross while the root stays whole.
        var part = scene.Find<ListElementSkeletonLoading>("1 Friend");
        Assert.Equal((1f, 0f), (part.RootAlpha, part.ContentAlpha));
        Assert.InRange(part.LoadingAlpha, 0.01f, 1);
        scene.SavePicture("lists-waiting");

        scene.Run(1.4);
        Assert.Equal("Abe", scene.Text("1 Friend/Content/Column/Name"));
        Assert.InRange(part.ContentAlpha, 0.01f, 0.99f);
        scene.Run(2);
        Assert.Equal((1f, 1f, 0f), (part.RootAlpha, part.ContentAlpha, part.LoadingAlpha));

        // Later loads keep the friends on the screen until the new ones are there.
        scene.Click("Again");
        scene.Run(1);
        Assert.Equal("Abe", scene.Text("1 Friend/Content/Column/Name"));
        scene.SavePicture("lists-friends");
    }

    [Fact]
    public void Postcards_turn_faces_go_round_and_questions_unfold()
    {
        scene.Host.Part<GalleryPages>().Open("Carousels");
        scene.Run(0.2);
        // The second press follows without a pause, so both have to count, and postcard 2 comes to
        // rest in the middle.
        scene.Click("Next");
        scene.Click("Next");
        scene.Run(1);
        Assert.Equal(540, scene.Object("2 Postcard").Transform.Position.X, 1f);
        Assert.Equal("PCBrackenspire", scene.Find<ListsPagePostcardCell>("2 Postcard").Item);

        var next = Top("Stairs");
        // Unfolding the first question pushes the next one down by 186.
        scene.Click("Lamps/Head");
        scene.Run(0.6);
        Assert.Equal(next - 186, Top("Stairs"), 1f);
        scene.Drag("Faces", new(-400, 0));
        scene.Run(0.5);
        Assert.True(scene.Find<CircularListView>("Faces").ViewIndexRange.First >= 2);
        scene.SavePicture("carousels");
    }
}
