using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Lists;

/// <summary>The gallery's lists, driven as a player does.</summary>
public sealed class ListsPageTests : IDisposable
{
    private static readonly string pictures = Path.Combine(Path.GetDirectoryName(ContentFolder.Find())!, "artifacts", "pictures");
    private readonly GalleryScene scene;
    private readonly List<string> log = [];

    public ListsPageTests()
    {
        TypeRegistry.Add(typeof(ListsPage).Assembly);
        scene = GalleryScene.Open("Lists");
        scene.Host.LogSink = x => log.Add($"{x.Message} {x.Exception}");
        scene.Run(0.5);
    }

    public void Dispose()
    {
        scene.Dispose();
        Assert.Empty(log);
    }

    private ListLayoutGroup Tales => scene.Find<ListLayoutGroup>("TaleList");

    private float Top(string name) => Corner(name, 1).Y;

    private Vector2 Corner(string name, int corner)
    {
        var corners = new Vector3[4];
        scene.Object(name).Rect.GetWorldCorners(corners);
        return new(corners[corner].X, corners[corner].Y);
    }

    /// <summary>Every row in view has a cell, none covers another, and no gap is wider than the list's.</summary>
    private static void AssertSeamless(ListLayoutGroup list)
    {
        var (first, end) = list.ViewIndexRange;
        Assert.InRange(end - first, 2, 40);
        Assert.Equal(end - first, list.VisibleCount);
        for (var row = first + 1; row < end; row++)
        {
            var (above, below) = (list.ElementAt(row - 1)!, list.ElementAt(row)!);
            if (list.Reverse)
                (above, below) = (below, above);
            Assert.Equal(above.LocalPosition.Y + above.Rect.Y, below.LocalPosition.Y + below.Rect.YMax, 0.1f);
        }
        var (from, to) = (list.ElementAt(first)!, list.ElementAt(end - 1)!);
        Assert.True(Distance(list, from) <= list.ViewMin + 0.1f || first == 0);
        Assert.True(Distance(list, to) + to.Height >= list.ViewMax - 0.1f || end == list.CachedLayout.CacheCount);
    }

    private static float Distance(ListLayoutGroup list, RectTransform cell) =>
        list.Reverse ? cell.LocalPosition.Y + cell.Rect.Y : -cell.LocalPosition.Y - cell.Rect.YMax;

    [Fact]
    public void A_thousand_rows_of_unknown_height_never_show_a_gap()
    {
        AssertSeamless(Tales);
        var view = scene.Find<ScrollViewBase>("TaleList");
        for (var i = 0; i < 40; i++)
        {
            scene.Scroll("TaleList", i < 25 ? -3 : 4);
            AssertSeamless(Tales);
        }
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
        scene.SavePicture(Path.Combine(pictures, "lists-tales.png"));
    }

    [Fact]
    public void Look()
    {
        scene.Click("Treasures");
        scene.Run(1);
        scene.SavePicture(Path.Combine(pictures, "lists-treasures.png"));
        scene.Click("Friends");
        scene.Run(1);
        scene.SavePicture(Path.Combine(pictures, "lists-waiting.png"));
        scene.Run(3);
        scene.SavePicture(Path.Combine(pictures, "lists-friends.png"));
        scene.Click("Letters");
        scene.Run(1);
        scene.SavePicture(Path.Combine(pictures, "lists-letters.png"));
    }
}
