using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Fields with different costs, and the cheapest way between two of them.</summary>
public sealed class WayGrid
{
    private const float Diagonal = 1.41421356f;
    private static readonly (int X, int Y, float Way)[] neighbours =
        [(1, 0, 1), (-1, 0, 1), (0, 1, 1), (0, -1, 1), (1, 1, Diagonal), (1, -1, Diagonal), (-1, 1, Diagonal), (-1, -1, Diagonal)];

    private readonly float[] costs;
    private readonly float[] costTo;
    private readonly int[] cameFrom;
    private readonly int[] visitedIn;
    private readonly PriorityQueue<int, float> open = new();
    private readonly List<int> fields = [];
    private int search;

    public WayGrid(int width, int height)
    {
        (Width, Height) = (width, height);
        (costs, costTo, cameFrom, visitedIn) = (new float[width * height], new float[width * height], new int[width * height], new int[width * height]);
        Array.Fill(costs, 1);
    }

    public int Width { get; }
    public int Height { get; }

    /// <summary>The cost of crossing a field, 1 or more. 0 is a wall, as is everything outside the grid.</summary>
    public float this[int x, int y]
    {
        get => x >= 0 && y >= 0 && x < Width && y < Height ? costs[y * Width + x] : 0;
        set => costs[y * Width + x] = value;
    }

    /// <summary>
    /// Finds a path between two points, in fields: 0.5 is the middle of the first. From or into a wall, it leads through the nearest free field.
    /// </summary>
    /// <param name="way">Gets all corners after the start; the last one is the destination.</param>
    /// <returns>False if there is no free path. It then leads as near as possible, and from there straight through the wall.</returns>
    public bool Find(Vector2 from, Vector2 to, List<Vector2> way)
    {
        way.Clear();
        if (NearestFree(from) is not { } start || NearestFree(to) is not { } end)
        {
            way.Add(to);
            return false;
        }
        var reached = Search(start, end);
        fields.Clear();
        for (var at = reached; at >= 0; at = cameFrom[at])
            fields.Add(at);
        fields.Reverse();
        SmoothPath(from, way);
        if (way.Count > 0 && reached == end && this[(int)to.X, (int)to.Y] > 0)
            way.RemoveAt(way.Count - 1);
        way.Add(to);
        return reached == end;
    }

    /// <returns>The end, or the field nearest to it that can be reached.</returns>
    private int Search(int start, int end)
    {
        search++;
        open.Clear();
        Visit(start, -1, 0, end);
        var (nearest, distance) = (start, Heuristic(start, end));
        while (open.TryDequeue(out var at, out var priority))
        {
            if (at == end)
                return end;
            if (priority > costTo[at] + Heuristic(at, end) + 0.001f)
                continue;
            if (Heuristic(at, end) < distance)
                (nearest, distance) = (at, Heuristic(at, end));

            var (x, y) = (at % Width, at / Width);
            foreach (var (dx, dy, way) in neighbours)
            {
                var cost = this[x + dx, y + dy];
                // A walker doesn't fit between two corners.
                if (cost <= 0 || dx != 0 && dy != 0 && (this[x + dx, y] <= 0 || this[x, y + dy] <= 0))
                    continue;
                Visit((y + dy) * Width + x + dx, at, costTo[at] + way * (cost + costs[at]) / 2, end);
            }
        }
        return nearest;
    }

    private void Visit(int field, int from, float cost, int end)
    {
        if (visitedIn[field] == search && costTo[field] <= cost)
            return;
        (visitedIn[field], costTo[field], cameFrom[field]) = (search, cost, from);
        open.Enqueue(field, cost + Heuristic(field, end));
    }

    private float Heuristic(int a, int b)
    {
        var (dx, dy) = (Math.Abs(a % Width - b % Width), Math.Abs(a / Width - b / Width));
        return Math.Max(dx, dy) + (Diagonal - 1) * Math.Min(dx, dy);
    }

    /// <summary>Leaves out corners wherever the straight line costs no more.</summary>
    private void SmoothPath(Vector2 from, List<Vector2> way)
    {
        var (at, index) = (from, 0);
        while (index < fields.Count - 1)
        {
            // Further corners are tried in growing steps, so long ways stay cheap.
            var next = index + 1;
            for (var step = 1; index + 1 + step < fields.Count; step *= 2)
            {
                var further = Math.Min(index + 1 + step, fields.Count - 1);
                if (!IsAsGood(at, index, further))
                    break;
                next = further;
            }
            while (next + 1 < fields.Count && IsAsGood(at, index, next + 1))
                next++;
            at = Middle(fields[next]);
            way.Add(at);
            index = next;
        }
    }

    private bool IsAsGood(Vector2 from, int index, int to)
    {
        var straight = CostOfLine(from, Middle(fields[to]));
        return straight > 0 && straight <= (costTo[fields[to]] - costTo[fields[index]]) * 1.02f + 0.2f;
    }

    /// <summary>The cost of walking in a straight line; 0 if a wall is in the way.</summary>
    private float CostOfLine(Vector2 from, Vector2 to)
    {
        var length = Vector2.Distance(from, to);
        var steps = Math.Max(1, (int)(length * 3));
        var sum = 0f;
        var comesOutOfWall = true;
        for (var i = 0; i <= steps; i++)
        {
            var at = Vector2.Lerp(from, to, (float)i / steps);
            var cost = this[(int)MathF.Floor(at.X), (int)MathF.Floor(at.Y)];
            if (cost <= 0 && !comesOutOfWall)
                return 0;
            comesOutOfWall &= cost <= 0;
            sum += cost;
        }
        return sum / (steps + 1) * length + 1e-6f;
    }

    private Vector2 Middle(int field) => new(field % Width + 0.5f, field / Width + 0.5f);

    private int? NearestFree(Vector2 point)
    {
        var (x, y) = ((int)Math.Clamp(point.X, 0, Width - 1), (int)Math.Clamp(point.Y, 0, Height - 1));
        for (var ring = 0; ring < Math.Max(Width, Height); ring++)
        {
            int? best = null;
            var shortest = float.MaxValue;
            for (var dy = -ring; dy <= ring; dy++)
            {
                for (var dx = -ring; dx <= ring; dx += Math.Abs(dy) == ring ? 1 : Math.Max(1, 2 * ring))
                {
                    if (this[x + dx, y + dy] <= 0)
                        continue;
                    var distance = Vector2.DistanceSquared(new(x + dx + 0.5f, y + dy + 0.5f), point);
                    if (distance < shortest)
                        (best, shortest) = ((y + dy) * Width + x + dx, distance);
                }
            }
            if (best is not null)
                return best;
        }
        return null;
    }
}
