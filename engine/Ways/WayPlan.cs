using System.Numerics;
using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>Where one can walk on a map: on land but not in the woods, and most easily on the roads, which also cross the water. In the map's own space.</summary>
public sealed class WayPlan
{
    /// <summary>A tree hides whoever stands behind it; as it is part of the ground, nobody may.</summary>
    private static readonly (Vector2 Middle, Vector2 Radius) crown = (new(0, 1), new(0.8f, 1.35f));

    private readonly Vector2[][] land;
    private readonly (Vector2 Place, float Size)[] woods;

    private WayPlan(Vector2[][] land, Road[] roads, (Vector2, float)[] woods) => (this.land, Roads, this.woods) = (land, roads, woods);

    public IReadOnlyList<Road> Roads { get; }

    public static WayPlan Read(ResourceLocation location) => Read(File.ReadAllText(location.File));

    public static WayPlan Read(string text)
    {
        var file = JsonSerializer.Deserialize<PlanFile>(text) ?? throw new InvalidDataException("A plan of ways is empty.");
        return new([.. file.Land.Select(static x => x.Select(ToPoint).ToArray())], [.. file.Roads.Select(static x => new Road(x.Width, [.. x.Points.Select(ToPoint)]))],
            [.. (file.Woods ?? []).Select(static x => (ToPoint(x), x[2]))]);
    }

    public bool IsLand(Vector2 point)
    {
        foreach (var (place, size) in woods)
        {
            if (((point - place - crown.Middle * size) / (crown.Radius * size)).LengthSquared() < 1)
                return false;
        }
        foreach (var shore in land)
        {
            if (IsInside(shore, point))
                return true;
        }
        return false;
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

    private static bool IsInside(Vector2[] shore, Vector2 point)
    {
        var isInside = false;
        for (int i = 0, j = shore.Length - 1; i < shore.Length; j = i++)
        {
            var (a, b) = (shore[i], shore[j]);
            if (a.Y > point.Y != b.Y > point.Y && point.X < (b.X - a.X) * (point.Y - a.Y) / (b.Y - a.Y) + a.X)
                isInside = !isInside;
        }
        return isInside;
    }

    private static Vector2 ToPoint(float[] numbers) => new(numbers[0], numbers[1]);

    public sealed record Road(float Width, IReadOnlyList<Vector2> Points);

    private sealed record PlanFile(float[][][] Land, RoadFile[] Roads, float[][]? Woods = null);

    private sealed record RoadFile(float Width, float[][] Points);
}
