using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>A few boxes that cover everything that changed on a target. Boxes near each other are merged, because each box is painted separately.</summary>
internal sealed class ChangedParts
{
    private const int Most = 8;

    /// <summary>The cost of one more box, counted in pixels that may be painted needlessly instead.</summary>
    private const long Overhead = 4000;

    public List<SKRectI> Parts { get; } = [];

    /// <summary>The bounds of the target.</summary>
    public SKRectI Target { get; private set; }

    public bool IsEmpty => Parts.Count == 0;

    /// <summary>The area of all boxes in pixels. Where boxes overlap, pixels count twice.</summary>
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

        // The merged box may be near another one, so the search is repeated.
        while (FindBest(part, out var merged) is var best and >= 0)
        {
            part = merged;
            Parts[best] = Parts[^1];
            Parts.RemoveAt(Parts.Count - 1);
        }
        Parts.Add(part);
    }

    /// <summary>Returns the index of the box that can be merged with this part at the least cost; -1 if it is cheaper to keep them apart.</summary>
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
