using System.Numerics;

namespace Duskmere;

/// <summary>
/// The lie of the land in a war: castles in rings of one, two and three points around the middle, and the ways between them. Whoever wants the middle must
/// climb. Lengths are those of the map, whose middle is the origin.
/// </summary>
public sealed class WarMapPlan
{
    /// <summary>What the picture of a map covers.</summary>
    public static readonly Vector2 Size = new(24, 46);

    private static readonly Vector2[] rings = [new(8.7f, 16.6f), new(5.5f, 10f), new(1.8f, 3.9f)];

    public WarMapPlan(IReadOnlyDictionary<int, int> castlesByPoints)
    {
        foreach (var (points, count) in castlesByPoints.OrderBy(x => x.Key))
        {
            for (var place = 0; place < count; place++)
                Castles.Add(Name(points, place), new(points, PlaceOf(points, place, count)));
        }
        foreach (var (points, count) in castlesByPoints.OrderBy(x => x.Key))
        {
            for (var place = 0; place < count; place++)
            {
                Join(Name(points, place), Name(points, (place + 1) % count));
                if (castlesByPoints.TryGetValue(points + 1, out var further))
                    Join(Name(points, place), Name(points + 1, place * further / count));
            }
        }
    }

    /// <summary>By name, always in one order.</summary>
    public OrderedDictionary<string, Castle> Castles { get; } = [];

    public List<Way> Ways { get; } = [];

    public readonly record struct Castle(int Points, Vector2 Place);

    public readonly record struct Way(string From, string To);

    /// <summary>Paths bend a little, as paths do.</summary>
    public static Vector2 Along(Vector2 from, Vector2 to, float part)
    {
        var side = new Vector2(from.Y - to.Y, to.X - from.X);
        var bend = 0.09f * MathF.Sin(from.X + to.Y) * 4 * part * (1 - part);
        return Vector2.Lerp(from, to, part) + side * bend;
    }

    private void Join(string one, string other)
    {
        if (one != other && !Ways.Contains(new(one, other)) && !Ways.Contains(new(other, one)))
            Ways.Add(new(one, other));
    }

    private static string Name(int points, int place) => $"{(char)('a' + points - 1)}{place}";

    /// <summary>Evenly around the ring, but for some steps to the side.</summary>
    private static Vector2 PlaceOf(int points, int place, int count)
    {
        var (sin, cos) = MathF.SinCos((place + 0.5f) / count * MathF.Tau + points * 0.2f);
        var seed = place * 7 + points * 13;
        return rings[points - 1] * new Vector2(sin, cos) + new Vector2(seed % 5 - 2, seed % 3 - 1) * 0.35f;
    }
}
