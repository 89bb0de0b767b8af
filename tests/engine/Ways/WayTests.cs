/*
 * Tests the finding of ways, both with walkers on a running host and directly on grids. xUnit
 * makes a new instance for each test, so each gets its own host and a map without walls from the
 * constructor. Walk sends an agent off, and the tests then step the host until it arrives. The
 * last two tests leave that map alone and use WayPlan and WayGrid directly.
 */
using System.Numerics;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Ways;

public sealed class WayTests : IDisposable
{
    private readonly Host host = new();
    private readonly WayFinder finder;

    public WayTests()
    {
        var map = Open("""
            <object id="map"><transform position="0 0 0"/><IsometricGrid id="grid"/><WayFinder grid="@grid" cells="24"/></object>
            """);
        finder = map.GetComponent<WayFinder>()!;
    }

    public void Dispose() => host.Dispose();

    private SceneObject Open(string text) => ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse(text), null);

    private WayAgent Walk(Vector2 from, Vector2 to)
    {
        var agent = Open($"""<object name="Walker"><transform position="{from.X} {from.Y} 0"/><WayAgent speed="2" canMove="true"/></object>""")
            .GetComponent<WayAgent>()!;
        // The destination has to be set first, as the search takes no arguments.
        agent.Destination = to;
        agent.SearchPath();
        return agent;
    }

    private static Vector2 PlaceOf(WayAgent agent) => new(agent.Transform.Position.X, agent.Transform.Position.Y);

    /// <summary>
    /// A way that starts or ends within the wall must cross blocked cells, so only the first case
    /// asks for free ones throughout.
    /// </summary>
    [Theory]
    [InlineData("around a wall", -4, 0, 4, 0, true)]
    [InlineData("into a wall", -4, 0, 0, 0.1f, false)]
    [InlineData("out of a wall", 0, 0.1f, 4, 0, false)]
    public void Whoever_is_sent_somewhere_arrives_there(string way, float x, float y, float toX, float toY, bool staysFree)
    {
        Open("""<object name="Wall"><transform position="0 0 0"/><WayObstacle cells="2 8"/></object>""");
        var agent = Walk(new(x, y), new(toX, toY));
        // The limit makes a walker that never arrives fail at the comparison below instead of
        // looping forever.
        for (var frame = 0; frame < 1200 && PlaceOf(agent) != agent.Destination; frame++)
        {
            host.Step();
            Assert.True(!staysFree || finder.IsFree(PlaceOf(agent)), $"{way}: walks through the wall at {PlaceOf(agent)}");
        }
        Assert.Equal(new(toX, toY), PlaceOf(agent));
        host.Step();
        Assert.Equal(Vector2.Zero, agent.DesiredVelocity);
    }

    [Fact]
    public void A_wall_that_is_built_meanwhile_is_walked_around()
    {
        var agent = Walk(new(-4, 0), new(4, 0));
        // After half a second at speed 2 the walker is about 1 along, still well before the wall.
        // The test doesn't call SearchPath again, so the agent has to notice the wall by itself.
        host.Run(0.5);
        Open("""<object name="Wall"><transform position="0 0 0"/><WayObstacle cells="2 8"/></object>""");
        for (var frame = 0; frame < 1200 && PlaceOf(agent) != agent.Destination; frame++)
        {
            host.Step();
            Assert.True(finder.IsFree(PlaceOf(agent)));
        }
        Assert.Equal(agent.Destination, PlaceOf(agent));
    }

    [Fact]
    public void Roads_are_preferred_and_the_shore_is_the_end()
    {
        var plan = WayPlan.Read("""{"Land":[[[-5,-5],[5,-5],[5,5],[-5,5]]],"Woods":[[0,-4,1]],"Roads":[{"Width":1,"Points":[[-4,0],[-4,3],[4,3],[4,0]]}]}""");
        // The two functions shift by 6 between the plan's centre and the grid's corner, so land
        // from -5 to 5 covers 1 to 11 in the grid.
        var efforts = plan.Measure(12, 4, static x => x + new Vector2(6), static x => x - new Vector2(6));
        var grid = new WayGrid(12, 12);
        for (var i = 0; i < efforts.Length; i++)
            grid[i % 12, i / 12] = efforts[i];
        List<Vector2> way = [];
        Assert.True(grid.Find(new(1.5f, 5.5f), new(9.5f, 5.5f), way));
        // The road runs along y = 3 in the plan, which is 9 in the grid. Its cells cost 1 and open
        // land 4, so the detour is cheaper than the straight way at 5.5.
        Assert.Contains(way, x => x.Y > 8);
        // 0 means blocked: (11, 6) lies beyond the shore and (6, 3) by the woods.
        Assert.Equal([0, 4, 1, 4, 0], new[] { (11, 6), (10, 3), (9, 6), (8, 6), (6, 3) }.Select(x => grid[x.Item1, x.Item2]));
    }

    [Fact]
    public void Behind_a_wall_without_a_gap_one_goes_as_near_as_possible_and_then_straight_through()
    {
        var grid = new WayGrid(9, 9);
        for (var y = 0; y < 9; y++)
            grid[4, y] = 0;
        List<Vector2> way = [];
        Assert.False(grid.Find(new(0.5f, 0.5f), new(8.5f, 6.5f), way));
        // Column 4 is closed, so the nearest free cell is (3, 6), in the target's row. The target
        // itself still follows it, though Find returns false.
        Assert.Equal([new(3.5f, 6.5f), new(8.5f, 6.5f)], way.TakeLast(2));
    }
}
