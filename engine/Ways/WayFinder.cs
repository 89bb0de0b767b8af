using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Knows the ways of a map: around every <see cref="WayObstacle"/>, and along its roads where that isn't much longer. Agents of the same host ask it.</summary>
public sealed class WayFinder : Component
{
    /// <summary>Fields along a cell: small ones lead closer around corners.</summary>
    private const int Fineness = 2;

    [Authored] private IsometricGrid grid = null!;
    [Authored] private WayPlan? plan;

    /// <summary>How many cells the map is long on both axes; the grid's own place is its middle.</summary>
    [Authored] private int cells = 64;

    /// <summary>How much more one minds walking beside the roads.</summary>
    [Authored] private float meadowEffort = 2.5f;

    private WayGrid? fields;

    /// <summary>Another number whenever ways have opened or closed.</summary>
    public int Version { get; private set; }

    public IsometricGrid Grid => grid;

    internal static WayFinder? Of(Host host) => host.Part<WayFinders>().Current;

    /// <summary>In the world; see <see cref="WayGrid.Find"/>.</summary>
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

    private WayGrid Measure()
    {
        var measured = new WayGrid(cells * Fineness, cells * Fineness);
        for (var y = 0; y < measured.Height; y++)
        {
            for (var x = 0; x < measured.Width; x++)
            {
                var world = ToWorld(new(x + 0.5f, y + 0.5f));
                measured[x, y] = plan is null ? 1 : !plan.IsLand(world) ? 0 : plan.IsRoad(world) ? 1 : meadowEffort;
            }
        }
        foreach (var obstacle in Host.Part<WayFinders>().Obstacles)
        {
            var area = obstacle.CellsOn(grid);
            var (min, max) = ((area.Min + new Vector2(cells / 2f)) * Fineness, (area.Max + new Vector2(cells / 2f)) * Fineness);
            for (var y = Math.Max(0, (int)MathF.Round(min.Y)); y < Math.Min(measured.Height, MathF.Round(max.Y)); y++)
            {
                for (var x = Math.Max(0, (int)MathF.Round(min.X)); x < Math.Min(measured.Width, MathF.Round(max.X)); x++)
                    measured[x, y] = 0;
            }
        }
        return measured;
    }

    private Vector2 ToField(Vector2 world) => (grid.WorldToCell(world) + new Vector2(cells / 2f)) * Fineness;

    private Vector2 ToWorld(Vector2 field) => grid.CellToWorld(field / Fineness - new Vector2(cells / 2f));
}

internal sealed class WayFinders
{
    public WayFinders(Host host) => _ = host;

    public WayFinder? Current { get; set; }
    public List<WayObstacle> Obstacles { get; } = [];
}
