using System.Numerics;
using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>Where one can walk on a map: inside its shore, and most easily on its roads. In the map's own space.</summary>
public sealed class WayPlan
{
    private WayPlan(Vector2[] shore, Road[] roads) => (Shore, Roads) = (shore, roads);

    public IReadOnlyList<Vector2> Shore { get; }
    public IReadOnlyList<Road> Roads { get; }

    public static WayPlan Read(ResourceLocation location) => Read(File.ReadAllText(location.File));

    public static WayPlan Read(string text)
    {
        var file = JsonSerializer.Deserialize<PlanFile>(text) ?? throw new InvalidDataException("A plan of ways is empty.");
        return new([.. file.Shore.Select(ToPoint)], [.. file.Roads.Select(static x => new Road(x.Width, [.. x.Points.Select(ToPoint)]))]);
    }

    public bool IsLand(Vector2 point)
    {
        var isInside = Shore.Count == 0;
        for (int i = 0, j = Shore.Count - 1; i < Shore.Count; j = i++)
        {
            var (a, b) = (Shore[i], Shore[j]);
            if (a.Y > point.Y != b.Y > point.Y && point.X < (b.X - a.X) * (point.Y - a.Y) / (b.Y - a.Y) + a.X)
                isInside = !isInside;
        }
        return isInside;
    }

    public bool IsRoad(Vector2 point)
    {
        foreach (var road in Roads)
        {
            for (var i = 1; i < road.Points.Count; i++)
            {
                var (from, along) = (road.Points[i - 1], road.Points[i] - road.Points[i - 1]);
                var part = Math.Clamp(Vector2.Dot(point - from, along) / MathF.Max(1e-6f, along.LengthSquared()), 0, 1);
                if (Vector2.DistanceSquared(point, from + along * part) <= road.Width * road.Width / 4)
                    return true;
            }
        }
        return false;
    }

    private static Vector2 ToPoint(float[] numbers) => new(numbers[0], numbers[1]);

    public sealed record Road(float Width, IReadOnlyList<Vector2> Points);

    private sealed record PlanFile(float[][] Shore, RoadFile[] Roads);

    private sealed record RoadFile(float Width, float[][] Points);
}
