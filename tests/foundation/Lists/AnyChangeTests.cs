using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Lists;

/// <summary>Lists that change, scroll, sort and filter by chance: after every single frame the view shows the items of its rows, without a gap.</summary>
public sealed class AnyChangeTests
{
    private const float Height = 500;
    private const float WidestGap = 7;

    /// <summary>Makes a book's row higher the longer its title is.</summary>
    public sealed class BookSize : Component
    {
        public static float Of(string title) => 40 + title.Length % 5 * 30;

        protected override void OnCreated()
        {
            var book = GetComponent<ProviderTests.Book>()!;
            book.PropertyChanged += (_, _) => SceneObject.Rect.SetSizeWithCurrentAnchors(1, Of(book.Item ?? ""));
        }
    }

    [Theory]
    [InlineData("ListLayoutGroup", "")]
    [InlineData("ListLayoutGroup", "m_Reverse='true' m_Spacing='7'")]
    [InlineData("ListLayoutGroup", "m_DontStartItemsWithMinSize='true'")]
    [InlineData("ListView", "m_Spacing='3'")]
    [InlineData("GridView", "m_CellSize='120 80' m_Spacing='5'")]
    [InlineData("GridView", "m_CellSize='120 80' m_StartCorner='LowerRight'")]
    public void The_view_is_never_wrong_for_a_frame(string layout, string settings)
    {
        for (var seed = 0; seed < 6; seed++)
        {
            using var stage = new ListStage($"""
                <object name="Shelf" size="400 {Height}"><Shelf/>
                  <object name="List" fill="parent"><ScrollViewBase m_Content="@content" m_Horizontal="false" m_MovementType="Clamped"/><Image/>
                    <Books m_Binding="Books" m_ContentLayoutTransform="@content" m_ItemTemplate="@cell"/>
                    <ListContentProviderSelectionCommandHandler m_SelectedIndex="Chosen"/>
                    <object id="content" name="Content" anchor="top" size="400 0"><{layout} {settings.Replace('\'', '"')}/></object>
                    <object id="cell" name="Book" size="400 100"><Book/><BookSize/></object>
                  </object>
                </object>
                """);
            if (stage.Get<VirtualLayout>("Content") is ListView list)
                list.OnGetCellSize = (row, _) => new(400, BookSize.Of(stage.Get<ProviderTests.Books>("List").List![row]));
            var chance = new Random(seed);
            for (var step = 0; step < 80; step++)
            {
                var change = Change(stage, chance);
                stage.Host.Step();
                if (Fault(stage) is { } fault)
                    Assert.Fail($"Seed {seed}, step {step}, {change}: {fault}");
            }
            Assert.Empty(stage.Log);
        }
    }

    private static string Change(ListStage stage, Random chance)
    {
        var (shelf, view, provider) = (stage.Get<ProviderTests.Shelf>("Shelf"), stage.Get<ScrollViewBase>("List"), stage.Get<ProviderTests.Books>("List"));
        var books = shelf.Books ??= [];
        var (at, to) = (chance.Next(books.Count + 1), chance.Next(Math.Max(books.Count, 1)));
        switch (chance.Next(books.Count == 0 ? 2 : 13))
        {
            case 0:
                shelf.Books = [.. Enumerable.Range(0, chance.Next(60)).Select(_ => Title())];
                return $"{shelf.Books.Count} other books";
            case 1:
                for (var i = 0; i < 5; i++)
                    books.Insert(at, Title());
                return $"5 more at {at}";
            case 2:
                books.Add(Title());
                return "one more at the end";
            case 3:
                books.RemoveAt(to);
                return $"without {to}";
            case 4:
                books[to] = Title();
                return $"another {to}";
            case 5:
                books.Move(to, Math.Min(at, books.Count - 1));
                return $"{to} moved to {at}";
            case 6:
                view.verticalNormalizedPosition = chance.NextSingle();
                return "a jump";
            case 7 or 8:
                stage.Scene.Scroll("List", chance.Next(-4, 5));
                return "a turn of the wheel";
            case 9:
                view.velocity = new(0, chance.Next(-5000, 5000));
                return "a fling";
            case 10:
                provider.Order = provider.Order is null ? string.CompareOrdinal : null;
                provider.ApplySort();
                return "another order";
            case 11:
                provider.Filter = provider.Filter is null ? x => x.Length % 3 != 0 : null;
                provider.ApplySort();
                return "another filter";
            default:
                shelf.Chosen = to;
                return $"{to} chosen";
        }

        string Title() => new string('x', chance.Next(7)) + chance.Next(1000);
    }

    private static string? Fault(ListStage stage)
    {
        var (view, list, provider) = (stage.Get<ScrollViewBase>("List"), stage.Get<VirtualLayout>("Content"), stage.Get<ProviderTests.Books>("List"));
        view.GetContentAndView(out var content, out var seen);
        // Content that became shorter is moved back into the view in the next frame.
        if (provider.Count == 0 || content.Y > seen.Y + 1 || content.YMax < seen.YMax - 1)
            return null;

        var cells = new List<Rect>();
        for (var row = 0; row < provider.Count; row++)
        {
            if (list.ElementAt(row) is not { } cell)
                continue;
            var book = cell.GetComponent<ProviderTests.Book>()!;
            if (book.Item != provider.List![row] || !ContentLayoutUtility.IsContentActive(cell))
                return $"row {row} shows {book.Item} instead of {provider.List[row]}";
            if (book.Selected != (provider.ElementIndexToSourceIndex(row) == stage.Get<ProviderTests.Shelf>("Shelf").Chosen))
                return $"row {row} is lit wrongly";
            cells.Add(ContentLayoutUtility.CalculateBounds(cell, stage.Rect("List")));
        }

        if (list is GridView)
        {
            var (first, end) = list.ViewIndexRange;
            return cells.Count == Math.Min(end, provider.Count) - first ? null : $"{cells.Count} cells for the rows {first} to {end} of {provider.Count}";
        }
        var edge = Math.Min(seen.YMax, content.YMax);
        foreach (var cell in cells.OrderByDescending(x => x.YMax))
        {
            if (cells.Count < provider.Count && cell.YMax < edge - WidestGap - 0.1f)
                return $"a gap from {edge} to {cell.YMax}";
            edge = Math.Min(cell.Y, seen.YMax);
        }
        return cells.Count < provider.Count && edge > seen.Y + WidestGap ? $"nothing below {edge}" : null;
    }
}
