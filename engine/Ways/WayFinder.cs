using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// Finds paths on a map: around every <see cref="WayObstacle"/>, and along roads where that isn't much longer. All agents of the same host use it.
/// </summary>
public sealed class WayFinder : Component
{
    [Authored] private IsometricGrid grid = null!;
    [Authored] private WayPlan? plan;

    /// <summary>How many cells the map is long on both axes; the grid's own place is its middle.</summary>
    [Authored] private int cells = 64;

    /// <summary>How many fields there are along a cell. With more of them, paths lead closer around corners.</summary>
    [Authored] private int fineness = 2;

    /// <summary>How many times the effort of walking on a road it takes to walk beside it.</summary>
    [Authored] private float meadowEffort = 2.5f;

    private WayGrid? fields;
    private float[]? ground;

    /// <summary>Changes whenever an obstacle appears or disappears.</summary>
    public int Version { get; private set; }

    public IsometricGrid Grid => grid;

    internal static WayFinder? Of(Host host) => host.Part<WayFinders>().Current;

    /// <summary>Finds a path between two points of the world; see <see cref="WayGrid.Find"/>.</summary>
    public bool Find(Vector2 from, Vector2 to, List<Vector2> way)
    {
        fields ??= Measure();
        var isFound = fields.Find(ToField(from), ToField(to), way);
        for (var i = 0; i < way.Count - 1; i++)
            way[i] = ToWorld(way[i]);
        way[^1] = to;
        return isFound;
    }

    public bool IsFree(Vector2 world)
    {
        fields ??= Measure();
        var field = ToField(world);
        return fields[(int)MathF.Floor(field.X), (int)MathF.Floor(field.Y)] > 0;
    }

    protected override void OnEnabled() => Host.Part<WayFinders>().Current = this;

    protected override void OnDisabled()
    {
        var finders = Host.Part<WayFinders>();
        if (ReferenceEquals(finders.Current, this))
            finders.Current = null;
    }

    internal void Forget() => (fields, Version) = (null, Version + 1);

    /// <summary>Measures the cost of each field. The ground is measured only once, the obstacles every time.</summary>
    private WayGrid Measure()
    {
        var measured = new WayGrid(cells * fineness, cells * fineness);
        ground ??= plan?.Measure(measured.Width, meadowEffort, ToField, ToWorld);
        for (var i = 0; i < ground?.Length; i++)
            measured[i % measured.Width, i / measured.Width] = ground[i];
        foreach (var obstacle in Host.Part<WayFinders>().Obstacles)
        {
            var area = obstacle.CellsOn(grid);
            var (min, max) = ((area.Min + new Vector2(cells / 2f)) * fineness, (area.Max + new Vector2(cells / 2f)) * fineness);
            for (var y = Math.Max(0, (int)MathF.Round(min.Y)); y < Math.Min(measured.Height, MathF.Round(max.Y)); y++)
            {
                for (var x = Math.Max(0, (int)MathF.Round(min.X)); x < Math.Min(measured.Width, MathF.Round(max.X)); x++)
                {
                    if (obstacle.Blocks(ToWorld(new(x + 0.5f, y + 0.5f))))
                        measured[x, y] = 0;
                }
            }
        }
        return measured;
    }

    private Vector2 ToField(Vector2 world) => (grid.WorldToCell(world) + new Vector2(cells / 2f)) * fineness;

    private Vector2 ToWorld(Vector2 field) => grid.CellToWorld(field / fineness - new Vector2(cells / 2f));
}

internal sealed class WayFinders
{
    public WayFinder? Current { get; set; }
    public List<WayObstacle> Obstacles { get; } = [];
}
