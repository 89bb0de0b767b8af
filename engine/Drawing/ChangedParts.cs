using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>A few boxes that cover all that changed on a target. Boxes near each other become one, as each is painted by itself.</summary>
internal sealed class ChangedParts
{
    private const int Most = 8;

    /// <summary>What a box more costs, as pixels that may be painted in vain instead.</summary>
    private const long Overhead = 4000;

    private readonly List<SKRectI> parts = [];

    public List<SKRectI> Parts => parts;

    /// <summary>All pixels there are.</summary>
    public SKRectI Target { get; private set; }

    public bool IsEmpty => parts.Count == 0;

    /// <summary>In pixels; where boxes overlap, they count twice.</summary>
    public long Area
    {
        get
        {
            var sum = 0L;
            foreach (var part in parts)
                sum += AreaOf(part);
            return sum;
        }
    }

    public void Clear(SKRectI all)
    {
        parts.Clear();
        Target = all;
    }

    public void Add(SKRectI part)
    {
        part = SKRectI.Intersect(part, Target);
        if (part.IsEmpty)
            return;
        for (var i = 0; i < parts.Count; i++)
        {
            if (parts[i].Contains(part))
                return;
        }

        // What grows may reach another one.
        while (FindBest(part, out var merged) is var best and >= 0)
        {
            part = merged;
            parts[best] = parts[^1];
            parts.RemoveAt(parts.Count - 1);
        }
        parts.Add(part);
    }

    /// <summary>The box that becomes one with this part at the least cost; -1 if both had better stay apart.</summary>
    private int FindBest(SKRectI part, out SKRectI merged)
    {
        var (best, least) = (-1, parts.Count >= Most ? long.MaxValue : Overhead);
        merged = part;
        for (var i = 0; i < parts.Count; i++)
        {
            var union = SKRectI.Union(parts[i], part);
            var cost = AreaOf(union) - AreaOf(parts[i]) - AreaOf(part);
            if (cost > least)
                continue;
            (best, least, merged) = (i, cost, union);
        }
        return best;
    }

    private static long AreaOf(SKRectI box) => (long)box.Width * box.Height;
}
