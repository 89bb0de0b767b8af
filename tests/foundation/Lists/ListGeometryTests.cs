/*
 * Checks the arithmetic that places list rows and grid cells, first on a bare
 * ListLayoutGroupCachedLayout and then on whole lists opened in a ListStage. The table tests feed
 * lengths to AddMain and compare positions and ranges worked out by hand. The stage tests mostly
 * set a count on a CountedRows provider, step the host so that the layout catches up, and then
 * compare rectangles, cells and the range in view.
 */
using System.Numerics;
using Brindle;
using Xunit;

namespace Nightlore.Tests.Lists;

public sealed class ListGeometryTests
{
    [Fact]
    public void Measured_rows_are_kept_in_runs_and_found_by_their_place()
    {
        var table = new ListLayoutGroupCachedLayout();
        // An empty table answers (-1, 0), the same pair that stands for a span past the last row.
        Assert.Equal((-1, 0), table.FindVisibleIndex(0, 10, 0, 1000));
        table.ResizeCache(100);
        // The first length is taken for all 100 rows, measured or not, so five calls give a total
        // of 100 x 80 = 8000. AddMain returns true when it changes the table, which here only row
        // 0 does.
        for (var row = 0; row < 5; row++)
            Assert.Equal(row == 0, table.AddMain(row, 80));
        Assert.Equal((1, 8000f, 4000f), (table.RunCount, table.MainTotalSize, table.GetPosition(50)));

        // Row 3 splits the single run into rows 0 to 2, row 3 and rows 4 to 99, and its extra 40
        // moves row 50 from 4000 to 4040. Giving it 80 again joins the runs.
        Assert.True(table.AddMain(3, 120));
        Assert.Equal((3, 8040f, 4040f), (table.RunCount, table.MainTotalSize, table.GetPosition(50)));
        Assert.True(table.AddMain(3, 80));
        Assert.Equal(1, table.RunCount);

        // With the spacings, row r is between 90 r and 90 r + 80.
        Assert.Equal((89, 100), table.FindVisibleIndex(0, 10, 8085, 9000));
        // The range is half open. Row 1 starts at 90 and is still in, row 2 starts at 180 and is
        // not, which gives (0, 2). Row 99 ends at 8990, so a span from 9001 finds nothing.
        Assert.Equal((0, 2), table.FindVisibleIndex(0, 10, -50, 95));
        Assert.Equal((-1, 0), table.FindVisibleIndex(0, 10, 9001, 9500));

        // A row past the end lengthens the table to 121, and rows 100 to 119 get the common 80.
        // Outside the table GetSize answers -1. Shrinking to 50 drops the odd row 120 too, which
        // leaves 50 x 80 = 4000.
        table.AddMain(120, 50);
        Assert.Equal((121, 80f, 50f, -1f), (table.CacheCount, table.GetSize(119), table.GetSize(120), table.GetSize(121)));
        table.ResizeCache(50);
        Assert.Equal((50, 4000f), (table.CacheCount, table.MainTotalSize));
    }

    [Fact]
    public void Rows_that_come_or_go_in_front_move_the_lengths_of_the_others()
    {
        var table = new ListLayoutGroupCachedLayout();
        table.ResizeCache(10);
        for (var row = 0; row < 10; row++)
            table.AddMain(row, 100 + row);
        // The old row 0 moves to place 3, and the three new rows in front of it take over its
        // length of 100.
        table.Renumber(0, 3);
        Assert.Equal([100, 100, 100, 100, 101, 102, 103, 104, 105, 106, 107, 108, 109], Enumerable.Range(0, 13).Select(table.GetSize));
        Assert.Equal(400, table.GetPosition(4));
        // Row 5 becomes row 0 and the five before it are lost, so 102 comes first. Row 2 then
        // starts at 102 + 103 = 205.
        table.Renumber(5, -5);
        Assert.Equal([102, 103, 104, 105, 106, 107, 108, 109, -1], Enumerable.Range(0, 9).Select(table.GetSize));
        Assert.Equal(205, table.GetPosition(2));
    }

    /// <summary>A grid of 10 items of 100 x 100 in a view of 350 x 300.</summary>
    private static ListStage OpenGrid(string settings) => new($"""
        <object name="Scroll" size="350 300"><ScrollViewBase m_Content="@content" m_Horizontal="false"/><Image/>
          <object id="content" name="Content" anchor="top" size="350 0"><GridView {settings.Replace('\'', '"')}/></object>
          <CountedRows m_ContentLayoutTransform="@content" count="10"/>
        </object>
        """);

    [Theory]
    [InlineData("", 7, 100, 200, 400)]
    [InlineData("m_ChildAlignment='Top'", 0, 25, 0, 400)]
    [InlineData("m_StartCorner='LowerRight'", 7, 100, 100, 400)]
    [InlineData("m_Spacing='20 10'", 4, 120, 110, 430)]
    [InlineData("m_UseFixedCountForCrossAxis='true' m_FixedCount='2'", 7, 100, 300, 500)]
    [InlineData("m_CellSize='50% 100'", 3, 175, 100, 500)]
    [InlineData("m_Compact='false'", 9, 0, 300, 300)]
    [InlineData("m_MainSizeMin='900'", 9, 0, 300, 900)]
    public void The_place_of_a_grid_cell_follows_from_its_index(string settings, int index, float x, float y, float length)
    {
        using var stage = OpenGrid(settings);
        var grid = stage.Get<GridView>("Content");
        Assert.Equal(new(x, y), grid.RectAt(index).Min);
        Assert.Equal(length, stage.Rect("Content").Height);
        // Item 9 begins where the view ends and may have no cell, so a missing one is passed over.
        // Otherwise the cell's place is turned into the terms of RectAt: local x counts from the
        // middle of the 350, hence + 175, and local y rises upwards, hence the minus.
        if (grid.ElementAt(index) is { } cell)
            Assert.Equal(new(x, y), new Vector2(cell.LocalPosition.X + cell.Rect.X + 175, -(cell.LocalPosition.Y + cell.Rect.YMax)));
    }

    [Theory]
    [InlineData("")]
    [InlineData("m_StartCorner='LowerLeft'")]
    [InlineData("m_StartCorner='UpperRight' m_Spacing='7'")]
    public void A_grid_keeps_the_lines_in_view_wherever_it_is_scrolled(string settings)
    {
        using var stage = OpenGrid(settings);
        var (grid, rows, content) = (stage.Get<GridView>("Content"), stage.Get<CountedRows>("Scroll"), stage.Rect("Content"));
        rows.Set(200);
        foreach (var place in new[] { 0f, 1234, 3000, 6300, 10 })
        {
            content.AnchoredPosition = new(0, place);
            stage.Host.Step();
            for (var i = 0; i < 200; i++)
            {
                var rect = grid.RectAt(i);
                // Both comparisons are strict, so a cell that merely touches an edge of the view
                // needs no cell.
                var isInView = rect.Y < place + 300 && rect.YMax > place;
                Assert.True(!isInView || grid.ElementAt(i) is not null, $"{i} at {rect} has no cell with the view at {place}");
            }
            // With three columns this is three to five lines; a grid that made cells for all 200
            // items would fail here.
            Assert.InRange(grid.VisibleCount, 9, 15);
        }
        grid.JumpTo(100, 0.5f, 0.5f);
        stage.Host.Step();
        Assert.Equal(stage.Rect("Scroll").Position.Y, grid.ElementAt(100)!.TransformPoint(new(grid.ElementAt(100)!.Rect.Center, 0)).Y, 0.1f);
    }

    [Fact]
    public void A_cell_that_leaves_a_grid_lets_the_others_move_up()
    {
        using var stage = OpenGrid("");
        var (grid, rows) = (stage.Get<GridView>("Content"), stage.Get<CountedRows>("Scroll"));
        var (third, fifth) = (grid.ElementAt(3)!, grid.ElementAt(5)!);
        rows.TakeCalls();
        // The grid is told first and the count follows before the next frame, so both agree on
        // nine items when the grid is laid out again.
        grid.DeleteItem(grid.ElementAt(4)!);
        rows.Set(9);
        stage.Host.Step();
        Assert.StartsWith("-4 =0", rows.TakeCalls());
        // The cells are kept, not made anew: that of item 5 becomes item 4 and stands one column
        // of 100 to the right of item 3.
        Assert.Equal((third, fifth), (grid.ElementAt(3), grid.ElementAt(4)));
        Assert.Equal(third.Position.X + 100, fifth.Position.X, 0.1f);
        Assert.Throws<KeyNotFoundException>(() => grid.DeleteItemAtIndex(50));
    }

    [Fact]
    public void A_list_of_told_sizes_scrolls_to_a_row()
    {
        using var stage = new ListStage("""
            <object name="Scroll" size="300 400"><ScrollViewBase m_Content="@content" m_Horizontal="false"/><Image/>
              <object id="content" name="Content" anchor="top" size="300 0"><ListView m_Spacing="10"/></object>
              <CountedRows m_ContentLayoutTransform="@content" count="0"/>
            </object>
            """);
        var list = stage.Get<ListView>("Content");
        // Rows are 50, 60 and 70 long in turn, with 10 between them. Row 6 would begin at 420,
        // past the view of 400, which leaves six.
        list.OnGetCellSize = (row, _) => new(100, 50 + row % 3 * 10);
        stage.Get<CountedRows>("Scroll").Set(60);
        stage.Host.Step();
        Assert.Equal([0f, 60, 130, 210, 270, 340], Enumerable.Range(0, 6).Select(x => list.RectAt(x).Y));
        Assert.Equal(6, list.VisibleCount);

        var arrived = list.ScrollToAsync(5, 0, 0, 0.2f);
        stage.Host.Run(0.1);
        Assert.False(arrived.IsCompleted);
        Assert.InRange(stage.Rect("Content").AnchoredPosition.Y, 20, 320);
        stage.Host.Run(0.2);
        Assert.True(arrived.IsCompletedSuccessfully);
        // The view is 400 high and row 5 is 70, so + 200 and + 35 give their top edges, which must
        // meet.
        Assert.Equal(stage.Rect("Scroll").Position.Y + 200, list.ElementAt(5)!.Position.Y + 35, 1f);

        var interrupted = list.ScrollToAsync(40, 0, 0, 1);
        stage.Host.Run(0.1);
        // Pull keeps the pointer down until Release. Taking hold of the list ends the scroll: its
        // task completes without an error, and the content stays where it is held.
        stage.Pull("Scroll", new(0, 100));
        var held = stage.Rect("Content").AnchoredPosition.Y;
        stage.Host.Run(0.2);
        Assert.True(interrupted.IsCompletedSuccessfully);
        Assert.Equal(held, stage.Rect("Content").AnchoredPosition.Y, 0.1f);
        stage.Scene.Release();
        stage.Get<CountedRows>("Scroll").Set(0);
        stage.Host.Step();
        Assert.Equal(0, list.VisibleCount);
        stage.Get<CountedRows>("Scroll").Set(30);
        stage.Host.Run(1);
        Assert.Equal((0, 6), list.ViewIndexRange);
        Assert.Empty(stage.Log);
    }

    [Theory]
    [InlineData("Vertical", false)]
    [InlineData("Vertical", true)]
    [InlineData("Horizontal", false)]
    [InlineData("Horizontal", true)]
    public void Rows_start_at_the_edge_that_the_list_names_and_both_ends_can_be_jumped_to(string direction, bool reverse)
    {
        using var stage = new ListStage($"""
            <object name="Scroll" size="500 500"><ScrollViewBase m_Content="@content"/><Image/>
              <object id="content" name="Content" anchor="top-left" size="500 500"><ListLayoutGroup m_Direction="{direction}" m_Reverse="{reverse}" m_Spacing="2%" m_Padding="5 10 15 20"/></object>
              <CountedRows m_ContentLayoutTransform="@content" count="0"/>
            </object>
            """);
        var (list, rows, axis) = (stage.Get<ListLayoutGroup>("Content"), stage.Get<CountedRows>("Scroll"), direction == "Vertical" ? 1 : 0);
        (rows.HeightOf, rows.Axis) = (row => 60 + row % 4 * 20, axis);
        // Lengths are 60, 80, 100 and 120 in turn, and 2% of 500 puts 10 between rows, which gives
        // the starts 0, 70, 160 and 270 below.
        rows.Set(200);
        stage.Host.Step();

        var view = ContentLayoutUtility.GetWorldBounds(stage.Rect("Scroll"));
        // World y rises upwards, so a plain vertical list starts at Max and a plain horizontal one
        // at Min; m_Reverse swaps the edge. The padding is given as left, top, right, bottom, and
        // the one at the starting edge counts.
        var isEndEdge = reverse == (axis == 0);
        var startPadding = (direction, reverse) switch { ("Vertical", false) => 10, ("Vertical", true) => 20, (_, false) => 5, _ => 15 };
        foreach (var (row, start) in new[] { (0, 0f), (1, 70), (2, 160), (3, 270) })
        {
            var cell = ContentLayoutUtility.GetWorldBounds(list.ElementAt(row)!);
            Assert.Equal(startPadding + start, isEndEdge ? view.Max[axis] - cell.Max[axis] : cell.Min[axis] - view.Min[axis], 0.1f);
            Assert.Equal(500 - (axis == 1 ? 20 : 30), cell.Size[1 - axis], 0.1f);
        }

        // The condition comes down to whether the list is reversed: 0 leads to row 0 of a plain
        // list but to row 199 of a reversed one, and 1 to the other end.
        var (near, far) = isEndEdge == (axis == 1) ? (0, 199) : (199, 0);
        foreach (var (place, row) in new[] { (1f, far), (0, near), (1, far) })
        {
            list.JumpNormalized(place);
            stage.Host.Run(0.5);
            Assert.NotNull(list.ElementAt(row));
            Assert.InRange(list.VisibleCount, 4, 8);
        }
        Assert.Empty(stage.Log);
    }
}
