/*
 * Checks the searches through a tree of transforms and the calculations for rectangles inside a
 * parent or a screen. The constructor builds House with lamp 3, below it Hall without a lamp and
 * Room with 1, then Hook with 2 under Hall and Shelf with 0 under Room. Each lamp has a different
 * Light, so the number found tells which object a search reached.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Hierarchy;

public sealed class HierarchyTests : IDisposable
{
    private readonly Host host = new();
    private readonly Transform house, room, shelf;

    public HierarchyTests()
    {
        house = Put("House", null, 3);
        var hall = Put("Hall", house, null);
        room = Put("Room", house, 1);
        shelf = Put("Shelf", room, 0);
        Put("Hook", hall, 2);
    }

    public void Dispose() => host.Dispose();

    private sealed class Lamp : Component
    {
        public int Light;
    }

    private static Transform Put(string name, Transform? parent, int? light)
    {
        var item = new SceneObject(name);
        if (parent is not null)
            item.Transform.SetParent(parent);
        // Null leaves the object without a lamp, while 0 still adds one.
        if (light is { } strength)
            item.AddComponent<Lamp>().Light = strength;
        return item.Transform;
    }

    [Fact]
    public void A_search_upwards_passes_what_is_refused_or_destroyed()
    {
        Assert.True(shelf.TryGetInSelfOrAncestor<Lamp>(out var lamp));
        Assert.Equal(0, lamp.Light);
        Assert.True(shelf.TryGetInSelfOrAncestor(x => x.Light > 1, out lamp));
        Assert.Equal(3, lamp.Light);
        // Starts at the far end: House with 3 is refused, and Room with 1 comes before Shelf,
        // although Shelf's 0 would pass too.
        Assert.True(shelf.TryGetInSelfOrRoot(x => x.Light < 3, out lamp));
        Assert.Equal(1, lamp.Light);
        Assert.False(house.TryGetAncestor(out lamp));
        var lamps = new List<Lamp>();
        // Shelf's own lamp is left out, and the nearest ancestor comes first.
        Assert.True(shelf.GetComponentsInAncestor(null, lamps));
        Assert.Equal([1, 3], lamps.Select(x => x.Light));

        room.SceneObject.GetComponent<Lamp>()!.DestroyNow();
        Assert.True(shelf.TryGetAncestor(out lamp));
        Assert.Equal(3, lamp.Light);
    }

    [Fact]
    public void A_search_downwards_goes_level_by_level_or_along_a_path()
    {
        // Level by level, Room's 1 is met before Hook's 2, which a search down each branch would
        // find first.
        Assert.Equal(1, house.FindComponent<Lamp>(x => x.Light < 3)!.Light);
        Assert.True(house.TryFindRecursive("Room/Shelf", out var found));
        Assert.Same(shelf, found);
        Assert.False(house.TryFindRecursive("Cellar/Shelf", out _));
        var lamps = new List<Lamp>();
        house.GetComponentsRecursively(lamps);
        // Here each branch is finished before the next: House, Hook below Hall, then Room and
        // Shelf.
        Assert.Equal([3, 2, 1, 0], lamps.Select(x => x.Light));
    }

    [Fact]
    public void A_rect_keeps_its_part_of_the_parent()
    {
        var wall = SceneObject.Detached("Wall").Rect;
        wall.SizeDelta = new(100, 50);
        var picture = new SceneObject("Picture", wall).Rect;
        // The inset and size become anchors on a wall 100 wide: 10 / 100 = 0.1 and (10 + 20) / 100
        // = 0.3, with nothing left for the offsets.
        picture.AnchorInsetAndSizeFromParentEdge(Edge.Left, 10, 20);
        Assert.Equal((0.1f, 0.3f, 0f, 0f), (picture.AnchorMin.X, picture.AnchorMax.X, picture.OffsetMin.X, picture.OffsetMax.X));
        picture.AnchorInsetAndSizeFromParentEdge(Edge.Bottom, 40, 20);
        Assert.Equal((0.4f, 0.8f), (picture.AnchorMin.Y, picture.AnchorMax.Y));
    }

    /// <summary>
    /// A square of 1080 is too wide: 1080 * 9 / 16 = 607.5 is used, which leaves (1080 - 607.5) / 2
    /// = 236.25 on either side.
    /// </summary>
    [Theory]
    [InlineData(1080, 1920, 0, 0)]
    [InlineData(1080, 2400, 0, 60)]
    [InlineData(1080, 1080, 236.25, 0)]
    public void A_screen_of_an_odd_shape_leaves_a_margin(float width, float height, float x, float y)
    {
        var padding = BrindleRectTransformUtility.GetCanvasPadding(new(width, height), new Vector2(width, height));
        Assert.Equal((x, y), (MathF.Round(padding.X, 2), MathF.Round(padding.Y, 2)));
    }
}
