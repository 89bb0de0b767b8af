using System.Numerics;

namespace Nightlore.Engine;

/// <summary>A smooth curve through all its points, along which objects move at an even speed.</summary>
internal sealed class TweenPath
{
    private const int StepsPerPart = 16;
    private readonly Vector3[] samples;
    private readonly float[] distances;

    public TweenPath(IReadOnlyList<Vector3> points)
    {
        if (points.Count == 0)
            throw new ArgumentException("A path needs a point.");
        samples = new Vector3[(points.Count - 1) * StepsPerPart + 1];
        distances = new float[samples.Length];
        for (var i = 0; i < samples.Length; i++)
        {
            samples[i] = Interpolate(points, i / StepsPerPart, (float)(i % StepsPerPart) / StepsPerPart);
            if (i > 0)
                distances[i] = distances[i - 1] + Vector3.Distance(samples[i - 1], samples[i]);
        }
    }

    /// <summary>Returns the place at a time from 0 to 1. Beyond these, the path continues in a straight line, for easings that overshoot.</summary>
    public Vector3 At(float t)
    {
        if (samples.Length == 1 || distances[^1] == 0)
            return samples[^1];
        var distance = t * distances[^1];
        var at = Array.BinarySearch(distances, distance);
        at = Math.Clamp(at < 0 ? ~at : at, 1, samples.Length - 1);
        var part = distances[at] - distances[at - 1];
        return part == 0 ? samples[at] : samples[at - 1] + (samples[at] - samples[at - 1]) * ((distance - distances[at - 1]) / part);
    }

    private static Vector3 Interpolate(IReadOnlyList<Vector3> points, int index, float t)
    {
        Vector3 Point(int i) => points[Math.Clamp(i, 0, points.Count - 1)];
        Vector3 a = Point(index - 1), b = Point(index), c = Point(index + 1), d = Point(index + 2);
        return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
    }
}
