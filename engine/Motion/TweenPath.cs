using System.Numerics;

namespace Nightlore.Engine;

/// <summary>A smooth curve through all its points, along which objects move at an even speed.</summary>
internal sealed class TweenPath
{
    private const int StepsPerPart = 16;
    private readonly Vector3[] places;
    private readonly float[] ways;

    public TweenPath(IReadOnlyList<Vector3> points)
    {
        if (points.Count == 0)
            throw new ArgumentException("A path needs a point.");
        places = new Vector3[(points.Count - 1) * StepsPerPart + 1];
        ways = new float[places.Length];
        for (var i = 0; i < places.Length; i++)
        {
            places[i] = Between(points, i / StepsPerPart, (float)(i % StepsPerPart) / StepsPerPart);
            if (i > 0)
                ways[i] = ways[i - 1] + Vector3.Distance(places[i - 1], places[i]);
        }
    }

    /// <summary>Returns the place at a time from 0 to 1. Beyond these, the path continues in a straight line, for easings that overshoot.</summary>
    public Vector3 At(float t)
    {
        if (places.Length == 1 || ways[^1] == 0)
            return places[^1];
        var way = t * ways[^1];
        var at = Array.BinarySearch(ways, way);
        at = Math.Clamp(at < 0 ? ~at : at, 1, places.Length - 1);
        var part = ways[at] - ways[at - 1];
        return part == 0 ? places[at] : places[at - 1] + (places[at] - places[at - 1]) * ((way - ways[at - 1]) / part);
    }

    private static Vector3 Between(IReadOnlyList<Vector3> points, int index, float t)
    {
        Vector3 Point(int i) => points[Math.Clamp(i, 0, points.Count - 1)];
        Vector3 a = Point(index - 1), b = Point(index), c = Point(index + 1), d = Point(index + 2);
        return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
    }
}
