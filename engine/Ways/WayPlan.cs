using System.Numerics;
using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>
/// Where characters can walk on a map: on land but not in the woods, and most easily on roads, which also cross water. In the map's own space.
/// </summary>
public sealed class WayPlan
{
    /// <summary>Trees are part of the ground, so a walker behind one would be drawn in front of it: the fields behind trees are closed.</summary>
    private static readonly (Vector2 Middle, Vector2 Radius) crown = (new(0, 1), new(0.8f, 1.35f));

    private readonly Vector2[][] land;
    private readonly (Vector2 Place, float Size)[] woods;

    private WayPlan(Vector2[][] land, Road[] roads, (Vector2, float)[] woods) => (this.land, Roads, this.woods) = (land, roads, woods);

    public IReadOnlyList<Road> Roads { get; }

    public static WayPlan Read(ResourceLocation location) => Read(File.ReadAllText(location.File));

    public static WayPlan Read(string text)
    {
        var file = JsonSerializer.Deserialize<PlanFile>(text) ?? throw new InvalidDataException("A plan of ways is empty.");
        return new([.. file.Land.Select(static x => x.Select(ToPoint).ToArray())],
            [.. file.Roads.Select(static x => new Road(x.Width, [.. x.Points.Select(ToPoint)]))],
            [.. (file.Woods ?? []).Select(static x => (ToPoint(x), x[2]))]);
    }

    /// <summary>
    /// Returns the cost of crossing each field of a square map: 1 on roads, more on meadows, 0 where walking is impossible.
    /// To be quick, it checks only the fields near each road and tree: a large map has tens of thousands, and is measured while its screen opens.
    /// </summary>
    public float[] Measure(int width, float meadow, Func<Vector2, Vector2> toField, Func<Vector2, Vector2> toWorld)
    {
        var costs = new float[width * width];
        foreach (var shore in land)
            Fill([.. shore.Select(toField)]);
        foreach (var (place, size) in woods)
        {
            var (middle, radius) = (place + crown.Middle * size, crown.Radius * size);
            Mark(middle - radius, middle + radius, 0, x => ((x - middle) / radius).LengthSquared() < 1);
        }
        foreach (var road in Roads)
        {
            var edge = new Vector2(road.Width / 2);
            for (var i = 1; i < road.Points.Count; i++)
            {
                var (from, to) = (road.Points[i - 1], road.Points[i]);
                Mark(Vector2.Min(from, to) - edge, Vector2.Max(from, to) + edge, 1, x => IsBeside(x, from, to - from, road.Width / 2));
            }
        }
        return costs;

        void Fill(Vector2[] shore)
        {
            var crossings = new List<float>();
            for (var y = 0; y < width; y++)
            {
                crossings.Clear();
                for (int i = 0, j = shore.Length - 1; i < shore.Length; j = i++)
                {
                    var (a, b) = (shore[i], shore[j]);
                    if (a.Y > y + 0.5f != b.Y > y + 0.5f)
                        crossings.Add((b.X - a.X) * (y + 0.5f - a.Y) / (b.Y - a.Y) + a.X);
                }
                crossings.Sort();
                for (var i = 1; i < crossings.Count; i += 2)
                {
                    var (first, end) = (Math.Clamp((int)MathF.Round(crossings[i - 1]), 0, width), Math.Clamp((int)MathF.Round(crossings[i]), 0, width));
                    costs.AsSpan(y * width + first, Math.Max(0, end - first)).Fill(meadow);
                }
            }
        }

        void Mark(Vector2 min, Vector2 max, float cost, Func<Vector2, bool> reaches)
        {
            Vector2[] corners = [toField(min), toField(max), toField(new(min.X, max.Y)), toField(new(max.X, min.Y))];
            var (first, end) = (Vector2.Max(Vector2.Zero, corners.Aggregate(Vector2.Min)), Vector2.Min(new(width), corners.Aggregate(Vector2.Max)));
            for (var y = (int)first.Y; y < end.Y; y++)
            {
                for (var x = (int)first.X; x < end.X; x++)
                {
                    if (reaches(toWorld(new(x + 0.5f, y + 0.5f))))
                        costs[y * width + x] = cost;
                }
            }
        }
    }

    private static bool IsBeside(Vector2 point, Vector2 from, Vector2 along, float distance)
    {
        var part = Math.Clamp(Vector2.Dot(point - from, along) / MathF.Max(1e-6f, along.LengthSquared()), 0, 1);
        return Vector2.DistanceSquared(point, from + along * part) <= distance * distance;
    }

    private static Vector2 ToPoint(float[] numbers) => new(numbers[0], numbers[1]);

    public sealed record Road(float Width, IReadOnlyList<Vector2> Points);

    private sealed record PlanFile(float[][][] Land, RoadFile[] Roads, float[][]? Woods = null);

    private sealed record RoadFile(float Width, float[][] Points);
}
