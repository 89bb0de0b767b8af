using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Dots at even distances along a smooth line through some points, such as a path on a map.</summary>
public sealed class DottedLine : Graphic
{
    private const int StepsBetweenPoints = 32;

    /// <summary>Counted from the middle of the object.</summary>
    [Authored] private Vector2[] points = [];

    [Authored] private float size = 8;

    /// <summary>Distance between the middles of two dots. It is adjusted so that the last dot is exactly on the last point.</summary>
    [Authored] private float distance = 27;

    private Vector2[] dots = [];
    private Rect reach;

    public IReadOnlyList<Vector2> Dots => dots;

    protected internal override Rect Bounds => reach with { X = reach.X + Rect.Rect.Center.X, Y = reach.Y + Rect.Rect.Center.Y };

    protected override void OnCreated()
    {
        dots = [.. Spread()];
        if (dots.Length == 0)
            return;
        var (min, max) = (dots.Aggregate(Vector2.Min), dots.Aggregate(Vector2.Max));
        reach = new Rect(min.X, min.Y, max.X - min.X, max.Y - min.Y).Grow(size / 2);
    }

    protected internal override void Draw(Painter painter)
    {
        var corner = Rect.Rect.Center - new Vector2(size / 2);
        foreach (var dot in dots)
            painter.FillOval(new(corner.X + dot.X, corner.Y + dot.Y, size, size), Color);
    }

    private IEnumerable<Vector2> Spread()
    {
        if (points.Length < 2)
            return points;
        var line = new List<Vector2> { points[0] };
        var lengths = new List<float> { 0 };
        for (var i = 0; i + 1 < points.Length; i++)
        {
            for (var step = 1; step <= StepsBetweenPoints; step++)
            {
                var next = Between(i, (float)step / StepsBetweenPoints);
                lengths.Add(lengths[^1] + Vector2.Distance(line[^1], next));
                line.Add(next);
            }
        }
        var gaps = Math.Max(1, (int)MathF.Round(lengths[^1] / distance));
        return Enumerable.Range(0, gaps + 1).Select(i => At(lengths[^1] * i / gaps));

        Vector2 At(float length)
        {
            var end = Math.Clamp(lengths.FindIndex(x => x >= length), 1, line.Count - 1);
            var piece = lengths[end] - lengths[end - 1];
            return piece > 0 ? Vector2.Lerp(line[end - 1], line[end], (length - lengths[end - 1]) / piece) : line[end];
        }
    }

    /// <summary>A Catmull-Rom curve: it passes through every point, in the direction from the one before to the one after.</summary>
    private Vector2 Between(int i, float part)
    {
        var (from, to) = (points[i], points[i + 1]);
        var before = points[Math.Max(0, i - 1)];
        var after = points[Math.Min(points.Length - 1, i + 2)];
        var (square, cube) = (part * part, part * part * part);
        return 0.5f * (2 * from + (to - before) * part + (2 * before - 5 * from + 4 * to - after) * square + (3 * from - before - 3 * to + after) * cube);
    }
}
