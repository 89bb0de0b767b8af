using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Campus;

public sealed class IsometricTests : IDisposable
{
    private readonly Host host = new();
    private readonly IsometricTransform house;

    public IsometricTests()
    {
        TypeRegistry.Add(typeof(IsometricTransform).Assembly);
        var map = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object id="map"><transform position="0 0 0"/><IsometricGrid id="grid"/>
              <object name="House"><transform position="3 3.5 0"/><IsometricTransform m_NavigationGrid="@grid"/></object></object>
            """), null);
        house = map.GetComponentInChildren<IsometricTransform>()!;
    }

    public void Dispose() => host.Dispose();

    [Fact]
    public void It_covers_a_box_of_cells()
    {
        // A cell is 1 wide and half as high: this place is cell (10, 4).
        var corners = new Vector3[4];
        house.GetCellCorners(corners);
        Assert.Equal([new(8.5f, 2.5f, 0), new(8.5f, 5.5f, 0), new(11.5f, 5.5f, 0), new(11.5f, 2.5f, 0)], corners);

        house.CellSize = Vector3.Zero;
        Assert.Equal(new Vector2(3, 3.5f), house.RandomPointInside());
    }

    [Theory]
    [InlineData("in the middle", 3, 3.5f, 0)]
    [InlineData("on the edge", 3, 2.75f, 0)]
    [InlineData("before it", 3, 2.7f, -1)]
    [InlineData("behind it", 3, 4.3f, 1)]
    [InlineData("before its right side", 4, 3.2f, -1)]
    public void Who_stands_lower_on_the_screen_stands_before_it(string where, float x, float y, int expected) =>
        Assert.True(house.RelativePosition(new(x, y)) == expected, where);
}
