using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>A few boxes that cover all that changed on a target. Boxes near each other become one, as each is painted by itself.</summary>
internal sealed class ChangedParts
{
    private const int Most = 8;

    /// <summary>The cost of one more box, counted in pixels that may be painted needlessly instead.</summary>
    private const long Overhead = 4000;

    public List<SKRectI> Parts { get; } = [];

    /// <summary>All pixels there are.</summary>
    public SKRectI Target { get; private set; }

    public bool IsEmpty => Parts.Count == 0;

    /// <summary>In pixels; where boxes overlap, they count twice.</summary>
    public long Area
    {
        get
        {
            var sum = 0L;
            foreach (var part in Parts)
                sum += AreaOf(part);
            return sum;
        }
    }

    public void Clear(SKRectI all)
    {
        Parts.Clear();
        Target = all;
    }

    public void Add(SKRectI part)
    {
        part = SKRectI.Intersect(part, Target);
        if (part.IsEmpty)
            return;
        for (var i = 0; i < Parts.Count; i++)
        {
            if (Parts[i].Contains(part))
                return;
        }

        // What grows may reach another one.
        while (FindBest(part, out var merged) is var best and >= 0)
        {
            part = merged;
            Parts[best] = Parts[^1];
            Parts.RemoveAt(Parts.Count - 1);
        }
        Parts.Add(part);
    }

    /// <summary>The box that becomes one with this part at the least cost; -1 if both had better stay apart.</summary>
    private int FindBest(SKRectI part, out SKRectI merged)
    {
        var (best, least) = (-1, Parts.Count >= Most ? long.MaxValue : Overhead);
        merged = part;
        for (var i = 0; i < Parts.Count; i++)
        {
            var union = SKRectI.Union(Parts[i], part);
            var cost = AreaOf(union) - AreaOf(Parts[i]) - AreaOf(part);
            if (cost > least)
                continue;
            (best, least, merged) = (i, cost, union);
        }
        return best;
    }

    private static long AreaOf(SKRectI box) => (long)box.Width * box.Height;
}
